import { afterRenderEffect, Component, type ElementRef, input, viewChild } from '@angular/core';
import { OfferCount } from '../layout/offer-count';
import { ChosenTags } from './chosen-tags';
import type { TagChoice } from './tag-choice';
import { TypesTags } from './types-tags';

/** Where #tags are typed, with those that others use for what is being typed, and those chosen so far. */
@Component({
  selector: 'tag-field',
  imports: [ChosenTags, OfferCount, TypesTags],
  template: `
    <input
      #field
      class="field"
      [typesTags]="choice()"
      [attr.aria-label]="label()"
      [placeholder]="placeholder()"
      (focus)="field.scrollIntoView()"
    />
    <offer-count [count]="choice().typed() ? choice().suggested().length : 0" />
    @if (choice().typed() && choice().suggested().length) {
      <div #suggestions class="suggestions">
        <p class="caps">{{ heading() }}</p>
        @for (tag of choice().suggested(); track tag) {
          <button type="button" dir="auto" (click)="choice().choose([tag]); field.focus()">#{{ tag }}</button>
        }
      </div>
    }
    <chosen-tags [choice]="choice()" [icon]="icon()" (edited)="edit($event)" />
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
    }
    .field {
      scroll-margin: 48px;
    }
    .suggestions {
      height: 100px;
      padding: 8px 0;
      border: 1px solid var(--line);
      border-radius: var(--radius-field);
      overflow-y: auto;
    }
    .caps,
    .suggestions button {
      padding: 0 14px;
    }
    .suggestions button {
      display: block;
      width: 100%;
      min-height: 44px;
      font: var(--type-body);
      overflow-wrap: anywhere;
    }
  `,
})
export class TagField {
  readonly choice = input.required<TagChoice>();
  /** Names the field for screen readers. */
  readonly label = input.required<string>();
  readonly placeholder = input.required<string>();
  /** Over the tags that others use. */
  readonly heading = input.required<string>();
  /** Stands before each chosen tag. */
  readonly icon = input('');

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private readonly suggestions = viewChild<ElementRef<HTMLElement>>('suggestions');

  constructor() {
    // They would open behind the keyboard.
    afterRenderEffect(() => this.suggestions()?.nativeElement.scrollIntoView({ block: 'nearest' }));
  }

  /** The tag goes back to where it was typed. */
  protected edit(tag: string): void {
    this.choice().editHashTag(tag);
    this.field().nativeElement.focus();
  }
}
