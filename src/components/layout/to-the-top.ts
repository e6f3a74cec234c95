/*
 * Draws a round button fixed to the bottom corner at the end of the line, and reports a click on
 * it. It scrolls nothing itself: the component that puts it on the page has to listen and do the
 * scrolling.
 */
import { Component, output } from '@angular/core';
import { controlNames } from '../../providers/control-names';
import { Icon } from './icon';
import { toTheTop } from './icons';

/** Floats over a long list that has left its beginning behind. */
@Component({
  selector: 'to-the-top',
  imports: [Icon],
  template: `
    <button type="button" [attr.aria-label]="names().to_top" (click)="tapped.emit()">
      <app-icon [icon]="icon" aria-hidden="true" />
    </button>
  `,
  styles: `
    /* 36 wide to the eye, a little more to the finger, and at the very edge: the buttons of the cards beneath stay free. */
    button {
      position: fixed;
      inset-inline-end: 0;
      /* The room that the end of the list leaves to the phone's own buttons. */
      bottom: var(--padding-bottom, 0);
      z-index: 1;
      padding-block: 4px;
      padding-inline-start: 4px;
    }
    app-icon {
      padding: 8px;
      border: 1px solid var(--line);
      border-radius: 50%;
      background: var(--card);
      box-shadow: var(--shadow);
      font-size: 18px;
    }
  `,
})
export class ToTheTop {
  /**
   * Fires without a value, for a key press as well, since it hangs on a native button.
   */
  readonly tapped = output();
  protected readonly names = controlNames();
  /**
   * Hidden from screen readers in the template, so the label alone names the button.
   */
  protected readonly icon = toTheTop;
}
