/*
 * Draws a switch whose position comes wholly from its input. A tap just emits an event and changes
 * nothing here, so the parent has to do the switching and then pass the new value in. If the
 * parent's attempt fails, the switch has nothing to undo.
 */
import { Component, inject, input, output } from '@angular/core';
import { eyeOffOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { LanguagesProvider } from '../../providers/languages';

/** Puts the mask on or off. It shows who the member is, not what was tapped: the two differ while the server decides. */
@Component({
  selector: 'mask-switch',
  imports: [Icon],
  host: { class: 'card' },
  template: `
    <button type="button" role="switch" [attr.aria-checked]="isOn()" (click)="tapped.emit()">
      <app-icon [icon]="eyeOffOutline" aria-hidden="true" />
      <span>{{ labels()[isOn() ? 'mask_on' : 'mask_off'] }}</span>
      <span class="switch"></span>
    </button>
  `,
  styles: `
    :host {
      display: block;
      padding: 0;
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 56px;
      padding: 8px 16px;
      font: var(--type-strong);
    }
    app-icon {
      font-size: 24px;
    }
    .switch {
      box-sizing: border-box;
      width: 44px;
      height: 26px;
      margin-inline-start: auto;
      padding: 3px;
      border: 2px solid var(--ink-2);
      border-radius: 13px;
      transition: background-color var(--ease);

      &::before {
        display: block;
        width: 16px;
        height: 16px;
        border-radius: 50%;
        background: var(--ink-2);
        transition: margin var(--ease);
        content: '';
      }
    }
    [aria-checked='true'] .switch {
      padding: 1px;
      border-color: var(--accent);
      background: var(--accent);

      &::before {
        width: 20px;
        height: 20px;
        margin-inline-start: 18px;
        background: var(--card);
      }
    }
  `,
})
export class MaskSwitch {
  /**
   * Sets the spoken state, the caption and, through aria-checked, the look. When it is true the
   * knob sits at the far end: 44 pixels less two borders of 2 and two paddings of 1 leave 38,
   * which the margin of 18 and the knob of 20 fill.
   */
  readonly isOn = input.required<boolean>();
  /**
   * Carries no value, since the parent already knows the present state.
   */
  readonly tapped = output();

  protected readonly labels = inject(LanguagesProvider).section('YOURPROFILE');
  protected readonly eyeOffOutline = eyeOffOutline;
}
