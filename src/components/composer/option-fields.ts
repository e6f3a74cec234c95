import {
  afterNextRender,
  Component,
  type ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  model,
  viewChildren,
} from '@angular/core';
import { isOption } from './card-draft';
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
        (input)="inputWatch(row, field)"
        (blur)="leave(row, $event.relatedTarget)"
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
  readonly labels = input.required<Record<string, string>>();

  private readonly injector = inject(Injector);
  private readonly fields = viewChildren<ElementRef<HTMLInputElement>>('field');
  protected readonly rows = linkedSignal<readonly string[], OptionRow[]>({
    source: this.options,
    computation: (options, before) => rowsOf(options, before?.value),
  });

  protected inputWatch({ key }: OptionRow, field: HTMLInputElement): void {
    this.change(key, field.value);
    // An emptied field is gone; the next letter must not go into another option.
    this.focusAfter(() => (field.value ? field : this.fields()[this.options().length]?.nativeElement));
  }

  protected leave({ key }: OptionRow, next: EventTarget | null): void {
    const row = this.rows().find(entry => entry.key === key);
    if (!row?.text || isOption(row.text)) return;
    this.change(key, '');
    if (next instanceof HTMLElement) this.focusAfter(() => next);
  }

  /** Fields that move up are taken out of the page for a moment, which costs them the focus. */
  private focusAfter(field: () => HTMLElement | undefined): void {
    afterNextRender(() => field()?.focus(), { injector: this.injector });
  }

  private change(key: number, text: string): void {
    const rows = retypeRow(this.rows(), key, text);
    this.rows.set(rows);
    this.options.set(rows.map(row => row.text).filter(Boolean));
  }
}
