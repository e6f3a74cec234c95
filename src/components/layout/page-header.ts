import { Component, inject, input } from '@angular/core';
import { arrowBack } from 'ionicons/icons';
import { Navigation } from '../../providers/navigation';
import { Icon } from './icon';

/**
 * The header of a page that was opened from another one: back, the title on one line, and what the page puts inside,
 * a person's picture before the title and buttons after it.
 */
@Component({
  selector: 'page-header',
  imports: [Icon],
  template: `
    <header class="bar">
      <button type="button" class="icon-button back" aria-label="Back" (click)="navigation.pop()">
        <app-icon [icon]="arrowBack" aria-hidden="true" />
      </button>
      <ng-content select="person-picture" />
      <h1 class="bar-title one-line" dir="auto">{{ title() }}</h1>
      <div class="bar-buttons"><ng-content /></div>
    </header>
  `,
  styles: `
    .back {
      display: none;
    }
    /* The stack marks the pages that have another one below. */
    :host-context(.can-go-back) .back {
      display: inline-flex;
    }
  `,
})
export class PageHeader {
  readonly title = input('');

  protected readonly navigation = inject(Navigation);
  protected readonly arrowBack = arrowBack;
}
