/*
 * Offers three orders as buttons and emits the one tapped, for the parent to read the tags by.
 * Which button looks pressed is kept here alone: the parent can't set it, and it starts with none.
 */
import { Component, input, output, signal } from '@angular/core';
import type { TagOrder } from '../../providers/api/hashtag-api';
import type { LabelsOf } from '../../text/labels';

/** In which order the member wants to see the #tags. A tap on the chosen one reads them again. */
@Component({
  selector: 'sort-by-hash-tags',
  template: `
    <span class="second">{{ labels()['sort_by'] }}</span>
    @for (order of orders; track order) {
      <button type="button" class="chip" [attr.aria-pressed]="order === sortBy()" (click)="selectSortPriority(order)">
        {{ labels()[order] }}
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: center;
      gap: 8px;
      padding: 0 8px 12px;
    }
    button {
      padding-inline: 10px;
      border-color: transparent;
      background: var(--card);
      color: var(--ink-2);
      font-size: 0.8125rem;
    }
  `,
})
export class SortByHashTagsComponent {
  readonly labels = input.required<LabelsOf<'FOLLOWHASHTAGS'>>();
  readonly sortedBy = output<TagOrder>();

  /**
   * Each name is at once the value emitted and the key of its label, so a new order also needs a
   * text in `FOLLOWHASHTAGS`.
   */
  protected readonly orders = ['most_followed', 'most_used', 'most_recent'] as const;
  protected readonly sortBy = signal<TagOrder | null>(null);

  protected selectSortPriority(order: TagOrder): void {
    this.sortBy.set(order);
    // Emitted without comparing it to the former order, which is what makes a repeated tap count.
    this.sortedBy.emit(order);
  }
}
