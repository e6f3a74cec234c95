/*
 * Lists the given choices as buttons and closes with the value of the one tapped. It keeps no
 * selection of its own: the mark and `aria-selected` come from comparing each value with `chosen`,
 * and whoever opened the list gets the answer.
 */
import { Component, input } from '@angular/core';
import { checkmark } from 'ionicons/icons';
import { Icon } from '../layout/icon';
import { closing } from '../../providers/navigation';

/**
 * `value` must be unique within a list, since the template tracks the rows by it and two equal
 * ones would both be marked.
 */
export interface Choice {
  value: string;
  label: string;
}

/** One of a few answers, picked from a list. Closes with the picked value. */
@Component({
  selector: 'choice-list',
  imports: [Icon],
  template: `
    <h2 class="popover-title" id="choice-title">{{ title() }}</h2>
    <div role="listbox" aria-labelledby="choice-title">
      @for (choice of choices(); track choice.value) {
        <button
          type="button"
          role="option"
          class="option-row"
          [attr.aria-selected]="choice.value === chosen()"
          (click)="close(choice.value)"
        >
          <span>{{ choice.label }}</span>
          @if (choice.value === chosen()) {
            <app-icon [icon]="checkmark" aria-hidden="true" />
          }
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding-bottom: 12px;
      overflow-y: auto;
    }
    .popover-title {
      padding-bottom: 8px;
    }
    span {
      flex: 1;
      min-width: 0;
    }
  `,
})
export class ChoiceList {
  readonly title = input('');
  readonly choices = input<Choice[]>([]);
  readonly chosen = input('');
  /**
   * A tap on the choice already marked closes with that same value, so an answer need not be a
   * change.
   */
  readonly close = closing<string>();

  protected readonly checkmark = checkmark;
}
