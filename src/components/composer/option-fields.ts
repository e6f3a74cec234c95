/*
 * Edits the options of a poll as a list of text fields that grows and shrinks while the member
 * types. What is typed goes through retypeRow into the rows, and the filled rows go out through
 * the options model. That change comes back to the linked signal, where rowsOf recognises its own
 * rows and keeps them. Options set from outside with other texts give fresh rows instead.
 */
import { Component, type ElementRef, input, linkedSignal, model, viewChildren } from '@angular/core';
import type { SharedLabels } from '../../text/labels';
import { isOption } from './card-draft';
import type { ComposerVariant } from './composer-variants';
import { type OptionRow, retypeRow, rowsOf } from './option-rows';

/** The answers of a poll. There is always an empty field for one more; "Any Other" closes every poll. */
@Component({
  selector: 'option-fields',
  template: `
    <h2 class="caps">{{ labels()['enter_poll_option'] }}</h2>
    @for (row of rows(); track row.key) {
      <input
        #field
        class="field"
        type="text"
        dir="auto"
        [attr.aria-label]="labels()['option'] + ' ' + ($index + 1)"
        [placeholder]="labels()['option'] + ' ' + ($index + 1)"
        [value]="row.text"
        (input)="inputWatch(row, field.value)"
        (blur)="leave(row, field.value)"
      />
    }
    <p class="fixed">{{ labels()['any_other'] }}</p>
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
    }
    .fixed {
      min-height: 48px;
      padding: 12px 14px;
      border: 1px solid var(--line);
      border-radius: var(--radius-field);
      color: var(--ink-2);
      font: var(--type-body);
    }
  `,
})
export class OptionFields {
  readonly options = model.required<readonly string[]>();
  readonly labels = input.required<SharedLabels<ComposerVariant['labels']>>();

  private readonly fields = viewChildren<ElementRef<HTMLInputElement>>('field');
  protected readonly rows = linkedSignal<readonly string[], readonly OptionRow[]>({
    source: this.options,
    // The rows before are handed in so that their keys survive the echo of each keystroke. With
    // new keys the loop would build new inputs, and the one being typed in would lose its focus.
    computation: (options, before) => rowsOf(options, before?.value),
  });

  /**
   * Focus moves while the emptied field still stands; the last field is the one kept empty.
   */
  protected inputWatch({ key }: OptionRow, text: string): void {
    const rows = retypeRow(this.rows(), key, text);
    // The emptied field goes; what is typed next must not land in another option.
    if (!rows.some(row => row.key === key)) this.fields().at(-1)?.nativeElement.focus();
    this.take(rows);
  }

  /**
   * Empty text needs nothing here, as the input event has already dealt with it.
   */
  protected leave({ key }: OptionRow, text: string): void {
    if (text && !isOption(text)) this.take(retypeRow(this.rows(), key, ''));
  }

  private take(rows: readonly OptionRow[]): void {
    this.rows.set(rows);
    // Empty rows stay on the screen only: rows 'A', '' and 'B' give the options 'A' and 'B'.
    this.options.set(rows.map(row => row.text).filter(Boolean));
  }
}
