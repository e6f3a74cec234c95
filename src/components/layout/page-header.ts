import { Component, inject, input } from '@angular/core';
import { arrowBack } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { Navigation } from '../../providers/navigation';
import { Icon } from './icon';

/**
 * The header of a page that was opened from another one: back, the title on one line, and what the page puts inside: a person's
 * picture or what is marked `start` before the title, buttons after it.
 */
@Component({
  selector: 'page-header',
  imports: [Icon],
  template: `
    <header class="bar">
      <button type="button" class="icon-button back" [attr.aria-label]="names().back" (click)="navigation.pop()">
        <app-icon class="way" [icon]="arrowBack" aria-hidden="true" />
      </button>
      <ng-content select="person-picture, [start]" />
      @if (title()) {
        <h1 class="bar-title one-line" [class.counted]="count()" [class.capitals]="titleCase()" dir="auto">
          @if (titleTap(); as tap) {
            <button type="button" class="one-line" (click)="tap()">{{ title() }}</button>
          } @else {
            <span class="one-line">{{ title() }}</span>
            @if (count()) {
              <span>&nbsp;({{ count() }})</span>
            }
          }
        </h1>
      }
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
    .capitals {
      text-transform: capitalize;
    }
    .counted {
      display: flex;
    }
    h1 button {
      width: 100%;
      min-height: 44px;
    }
  `,
})
export class PageHeader {
  /** While it is empty, the page has no heading. */
  readonly title = input('');
  /** Stands behind the title, whole even where that is cut. */
  readonly count = input(0);
  /** What a tap on the title does. */
  readonly titleTap = input<() => void>();
  /** Each word begins with a capital, as names do. */
  readonly titleCase = input(false);

  protected readonly navigation = inject(Navigation);
  protected readonly names = controlNames();
  protected readonly arrowBack = arrowBack;
}
