/*
 * Turns a number into the text of a badge and into the name of the button around it. `shown`
 * decides both: when it is empty, no badge is drawn and the label stands alone.
 */
import { Component, computed, input } from '@angular/core';
import { Icon } from './icon';

/** An icon in a header that counts what waits behind it. */
@Component({
  selector: 'badge-button',
  imports: [Icon],
  template: `
    <button type="button" class="icon-button" [attr.aria-label]="name()">
      <app-icon [icon]="icon()" aria-hidden="true" />
      @if (shown(); as count) {
        <span class="badge" aria-hidden="true">{{ count }}</span>
      }
    </button>
  `,
  styles: `
    .icon-button {
      position: relative;
    }
    .badge {
      position: absolute;
      top: 1px;
      inset-inline: 13px -9px;
      width: max-content;
      margin-inline: auto;
      box-shadow: 0 0 0 2px var(--ground);
    }
  `,
})
export class BadgeButton {
  readonly icon = input.required<string>();
  readonly label = input.required<string>();
  readonly count = input<number | null>();
  /** Higher counts show as "99+". */
  readonly highest = input(99);

  protected readonly shown = computed(() => {
    // A missing count is taken as 0. With `highest` at 99, 99 gives "99", 100 gives "99+", and 0
    // or less gives no text.
    const count = this.count() ?? 0;
    return count > this.highest() ? `${this.highest()}+` : count > 0 ? String(count) : '';
  });
  /**
   * Carries the number, since the badge itself is hidden from screen readers.
   */
  protected readonly name = computed(() => (this.shown() ? `${this.label()}, ${this.shown()}` : this.label()));
}
