import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/** Stands where the entries of a list will appear. */
@Component({
  selector: 'list-loader',
  imports: [IonIcon],
  host: { role: 'status', 'aria-label': 'Loading' },
  template: `<ion-icon src="assets/images/loader.svg" aria-hidden="true" />`,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      padding: 32px 0;
    }
    ion-icon {
      color: var(--accent);
      font-size: 60px;
    }
  `,
})
export class ListLoader {}
