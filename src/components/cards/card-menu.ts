/*
 * Waits for the card's popup to finish, then looks whether its own button is still in the document
 * to decide if the focus must move.
 */
import { Directive, ElementRef, inject, input } from '@angular/core';
import { controlNames } from '../../providers/control-names';
import { focusNext } from '../layout/focus-next';
import { CardActions } from './card-actions';
import type { CardEntry } from './card-list';

/** The button that opens the menu of a card. When the card goes, the focus goes on to its neighbour. */
@Directive({ selector: 'button[cardMenu]', host: { '[attr.aria-label]': 'names().card_options', '(click)': 'open()' } })
export class CardMenu {
  readonly entry = input.required<CardEntry>({ alias: 'cardMenu' });

  protected readonly names = controlNames();
  private readonly actions = inject(CardActions);
  private readonly focusNext = focusNext();
  private readonly button = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected async open(): Promise<void> {
    // Noted before the popup opens: once the card has left the feed, its place among the others
    // can't be found any more.
    const cards = [...(this.button.closest('card-feed')?.querySelectorAll('article') ?? [])];
    const place = cards.findIndex(card => card.contains(this.button));
    await this.actions.morePopup(this.entry());
    // For the last of three cards `place` is 2: `cards[3]` is undefined, so `cards[1]` is next.
    if (!this.button.isConnected) this.focusNext(() => cards[place + 1] ?? cards[place - 1]);
  }
}
