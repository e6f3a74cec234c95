/*
 * Shows a message with one button, which closes the popup with a fixed answer.
 */
import { Component, inject, input } from '@angular/core';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';

/** What a community tells its members before they fill in a field. */
@Component({
  selector: 'page-popup-age',
  template: `
    <p dir="auto">{{ message() }}</p>
    <button type="button" class="button text" (click)="close('openDatePicker')">{{ labels()['OK'] }}</button>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: 8px;
      padding: 24px 20px 12px;
      text-align: center;
    }
    p {
      font: var(--type-body);
      overflow-wrap: anywhere;
    }
  `,
})
export class PopupAgePage {
  readonly message = input('');
  /**
   * The type allows no other answer than this exact word, so a caller that compares with it has to
   * change along with it.
   */
  readonly close = closing<'openDatePicker'>();

  protected readonly labels = inject(LanguagesProvider).section('POPUPAGE');
}
