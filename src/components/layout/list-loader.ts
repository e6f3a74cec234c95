import { Component } from '@angular/core';
import { LoaderIcon } from './loader-icon';

/** Stands where the entries of a list will appear. */
@Component({
  selector: 'list-loader',
  imports: [LoaderIcon],
  host: { role: 'status', 'aria-label': 'Loading' },
  template: `<loader-icon />`,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      padding: 32px 0;
    }
    loader-icon {
      font-size: 60px;
    }
  `,
})
export class ListLoader {}
