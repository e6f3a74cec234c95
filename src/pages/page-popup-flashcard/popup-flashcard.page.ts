/*
 * Shows a single checkbox and an OK button, and reports the box's state as the popup's result. The
 * template reads the box directly at the click, so no state is kept in the class.
 */
import { Component, inject } from '@angular/core';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';

/** Asks whether a closed flash card may come back. */
@Component({
  selector: 'page-popup-flashcard',
  template: `
    <label class="option-row">
      <input #box type="checkbox" />
      {{ labels()['dont_show_this_again'] }}
    </label>
    <div class="popover-foot">
      <span></span>
      <button type="button" class="button" (click)="close(box.checked ? 'checked' : 'close')">
        {{ labels()['OK'] }}
      </button>
    </div>
  `,
  styles: `
    .option-row {
      padding-block: 20px;
    }
  `,
})
export class PopupFlashcardPage {
  /**
   * 'checked' means that the card should not be shown again; 'close' leaves things as they were.
   */
  readonly close = closing<'checked' | 'close'>();

  protected readonly labels = inject(LanguagesProvider).section('POPUPFLASHCARD');
}
