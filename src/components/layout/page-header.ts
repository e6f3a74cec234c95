import { Component, input } from '@angular/core';
import { IonBackButton } from '@ionic/angular/ion-back-button';

/**
 * The header of a page that was opened from another one: back, a picture if the page puts one inside, the title on one line, and the page's own buttons. */
@Component({
  selector: 'page-header',
  imports: [IonBackButton],
  template: `
    <header class="bar">
      <ion-back-button />
      <ng-content select="person-picture" />
      <h1 class="bar-title one-line" dir="auto">{{ title() }}</h1>
      <div class="bar-buttons"><ng-content /></div>
    </header>
  `,
})
export class PageHeader {
  readonly title = input('');
}
