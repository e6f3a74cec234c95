import { Component, computed, inject, input } from '@angular/core';
import type { Story } from '../../records/card';
import { CardPage } from './card-page';
import { CardText } from '../writing/card-text';
import { SeeMore } from './see-more';

/** A long one shows four lines until the member asks for the rest. */
const LONG = 130;

@Component({
  selector: 'card-description',
  imports: [CardText, SeeMore],
  template: `
    <card-text
      [text]="isCut() ? cut() : card().description"
      [breaks]="true"
      [lines]="isCut() ? 4 : 0"
      [mentionLook]="page.mentionLook"
    />
    @if (card().description.length > variant.seeMoreAbove) {
      <see-more [open]="open()()" (toggled)="open().set(!open()())" />
    }
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class CardDescription {
  readonly card = input.required<Story>();

  protected readonly page = inject(CardPage);
  protected readonly variant = this.page.variant;
  protected readonly open = computed(() => this.page.state.of(this.card().id).descriptionOpen);
  protected readonly isCut = computed(() => this.card().description.length > LONG && !this.open()());
  /** Its four lines are lines with words: an empty one could be the last, with nothing but the dots. */
  protected readonly cut = computed(() => this.card().description.replace(/\n\s+/g, '\n'));
}
