import { Component, input } from '@angular/core';
import { IonBackButton } from '@ionic/angular/ion-back-button';

/**
 * The header of a page that was opened from another one: back, the title on one line, and what the page puts inside,
 * a person's picture before the title and buttons after it.
 */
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
