import { Directive, ElementRef, inject, input } from '@angular/core';
import type { TagChoice } from './tag-choice';

/** Makes a text field one in which #tags are typed: `<input [typesTags]="choice" />`. */
@Directive({
  selector: 'input[typesTags]',
  host: {
    type: 'text',
    enterkeyhint: 'done',
    autocapitalize: 'off',
    autocomplete: 'off',
    dir: 'auto',
    '[value]': 'choice().typed()',
    '(input)': 'type()',
    '(keydown.enter)': 'enter()',
  },
})
export class TypesTags {
  readonly choice = input.required<TagChoice>({ alias: 'typesTags' });
  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  protected type(): void {
    this.choice().changeHashTag(this.field.value);
    this.showTyped();
  }

  protected enter(): void {
    this.choice().enterTag();
    this.showTyped();
  }

  /** At once: the next letter must not find a tag that is chosen already. */
  private showTyped(): void {
    this.field.value = this.choice().typed();
  }
}
