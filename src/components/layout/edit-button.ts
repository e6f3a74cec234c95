/*
 * Draws a small button and passes its click on as `tapped`, without changing anything itself. Its
 * spoken name is the visible word, or that word followed by `what` when this is given.
 */
import { Component, input, output } from '@angular/core';
import { createOutline } from 'ionicons/icons';
import { Icon } from './icon';

/** Opens something for editing: a pencil over its word. */
@Component({
  selector: 'edit-button',
  imports: [Icon],
  template: `
    <button type="button" [attr.aria-label]="what() ? label() + ' ' + what() : null" (click)="tapped.emit()">
      <app-icon [icon]="createOutline" aria-hidden="true" />
      {{ label() }}
    </button>
  `,
  styles: `
    button {
      display: grid;
      justify-items: center;
      min-width: 44px;
      min-height: 44px;
      margin-inline-end: -8px;
      padding-inline: 8px;
      color: var(--accent);
      font: var(--type-second);
    }
    app-icon {
      font-size: 20px;
    }
  `,
})
export class EditButton {
  /**
   * "Edit" with `what` as "Name" is read as "Edit Name". Without `what` the attribute is left out,
   * and the visible word names the button.
   */
  readonly label = input.required<string | undefined>();
  /** For who can't see beside what it stands. */
  readonly what = input<string>();
  readonly tapped = output();

  protected readonly createOutline = createOutline;
}
