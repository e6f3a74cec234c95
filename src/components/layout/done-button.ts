/*
 * Draws a text button with a check mark and passes its click on as `tapped`; what follows is up to
 * the parent. While `disabled` is set the browser sends no click, so nothing is emitted.
 */
import { Component, input, output } from '@angular/core';
import { checkmarkCircle } from 'ionicons/icons';
import { Icon } from './icon';

/** Ends the editing of a page, from its header. */
@Component({
  selector: 'done-button',
  imports: [Icon],
  template: `
    <button type="button" class="button text" [disabled]="disabled()" (click)="tapped.emit()">
      {{ label() }}
      <app-icon [icon]="checkmarkCircle" aria-hidden="true" />
    </button>
  `,
  styles: `
    .button {
      min-height: 44px;
      padding: 8px 12px;
      font: 600 15px / 24px var(--font);
      letter-spacing: var(--caps-spacing);
      text-transform: uppercase;
    }
    app-icon {
      font-size: 22px;
    }
  `,
})
export class DoneButton {
  readonly label = input.required<string | undefined>();
  /**
   * Set by the parent alone: a tap doesn't lock the button against a second one.
   */
  readonly disabled = input(false);
  readonly tapped = output();

  protected readonly checkmarkCircle = checkmarkCircle;
}
