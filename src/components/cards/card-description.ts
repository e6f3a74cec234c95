import { Component, computed, inject, input } from '@angular/core';
import type { Story } from '../../records/card';
import { CardPage } from './card-page';
import { CardText } from '../writing/card-text';

/** A long one shows four lines until the member asks for the rest. */
const LONG = 130;

@Component({
  selector: 'card-description',
  imports: [CardText],
  template: `
    <card-text
      [text]="isCut() ? cut() : card().description"
      [breaks]="true"
      [lines]="isCut() ? 4 : 0"
      [mentionLook]="page.mentionLook"
    />
    @if (card().description.length > variant.seeMoreAbove) {
      <button type="button" [attr.aria-expanded]="isOpen()" (click)="toggle()">
        {{ label(isOpen() ? 'see_less' : 'see_more') }}
      </button>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    button {
      display: block;
      min-height: 44px;
      margin-block: 0 -12px;
      margin-inline: auto 0;
      color: var(--accent);
      font-style: italic;
    }
  `,
})
export class CardDescription {
  readonly card = input.required<Story>();

  protected readonly page = inject(CardPage);
  protected readonly variant = this.page.variant;
  protected readonly label = this.page.label;
  private readonly view = computed(() => this.page.state.of(this.card().id));
  protected readonly isOpen = computed(() => this.view().descriptionOpen());
  protected readonly isCut = computed(() => this.card().description.length > LONG && !this.isOpen());
  /** Its four lines are lines with words: an empty one could be the last, with nothing but the dots. */
  protected readonly cut = computed(() => this.card().description.replace(/\n\s+/g, '\n'));

  protected toggle(): void {
    this.view().descriptionOpen.update(open => !open);
  }
}
