/*
 * Takes a rating or a "not sure" for a card, asks the member to confirm it and sends it. Both ways
 * in write to the card's rating in the page's state and then meet in the same question; the
 * sending step reads the rating back from that state instead of being handed it. Cancelling
 * empties the rating and leaves a mark there, which both ways in check before they ask again. A
 * saved answer goes into the card store.
 */
import { inject, Injectable } from '@angular/core';
import { CardApi } from '../../providers/api/card-api';
import { CardStore } from '../../providers/card-store';
import { Overlays } from '../../providers/overlays';
import { type FeedItem, isAnswered } from '../../records/card';
import { LONGEST, refusalOf } from '../../text/lengths';
import { NO_TEXT, sentForm } from '../../text/mentions';
import { CardEvents } from './card-events';
import { CardPage } from './card-page';
import { sliderColour } from './rating-colour';

/** Ratings from 0 to 10 or "not sure", each confirmed before it is sent. */
@Injectable()
export class Ratings {
  private readonly api = inject(CardApi);
  private readonly cards = inject(CardStore);
  private readonly events = inject(CardEvents);
  private readonly overlays = inject(Overlays);
  private readonly page = inject(CardPage);

  /** The slider has come to rest: is its value meant? */
  async myMethod(item: FeedItem, value: number): Promise<void> {
    const { rating, pulse } = this.page.state.of(item.feed.id);
    if (this.page.variant.sendPulses) pulse.set(true);
    // Unlike the rating, this colour is held once for the page's state and not per card. A 0
    // leaves it as it was.
    this.page.state.sliderColour.update(colour => sliderColour(value, colour));
    // The mark of a cancelled rating survives only a 0, where the knob rests anyway: after a
    // cancel, a 0 asks nothing, while a 7 lifts the mark and brings the question.
    rating.update(({ cancelled }) => ({ value, notSure: false, cancelled: cancelled && value === 0 }));
    if (rating().cancelled) return;
    const { label } = this.page;
    await this.ask(item, `${label('you_rated').trim()} ${value} ${label('out_of_10')}`);
  }

  async updateCheckbox(item: FeedItem, notSure: boolean): Promise<void> {
    const { rating } = this.page.state.of(item.feed.id);
    // Ticking "not sure" drops the value and lifts the mark of an earlier cancel, so the question
    // comes up again.
    rating.update(({ value, cancelled }) => ({
      value: notSure ? null : value,
      notSure,
      cancelled: cancelled && !notSure,
    }));
    if (!rating().cancelled) await this.ask(item, this.page.label('rate_not_sure'));
  }

  private async ask(item: FeedItem, message: string): Promise<void> {
    const { label } = this.page;
    const buttons = { cancel: label('cancel'), confirm: label('confirm') };
    // An answer that is neither of the two sends nothing and leaves the rating as it stands.
    const answer = await this.overlays.ask({ message, buttons, closesOutside: this.page.variant.dialogsClose });
    if (answer === 'cancel') this.cancelRating(item);
    if (answer === 'confirm') await this.done(item);
  }

  /**
   * Takes the reply text away too, since on a rating card it goes along with the rating.
   */
  private cancelRating(item: FeedItem): void {
    const view = this.page.state.of(item.feed.id);
    view.rating.set({ value: null, notSure: false, cancelled: true });
    view.reply.draft.set(NO_TEXT);
  }

  /** Sends the rating, with the text that stands in the card's reply box. */
  private async done({ feed }: FeedItem): Promise<void> {
    const { label } = this.page;
    const view = this.page.state.of(feed.id);
    const { value, notSure } = view.rating();
    // Three outcomes: "not_sure", a number, or null when nothing was chosen. A 0 is a real rating,
    // so the check below compares with null.
    const rating = notSure ? 'not_sure' : value;
    void this.events.log('review_response', feed);
    if (rating === null) return this.overlays.toast(label(this.page.variant.rateFirst).trim());
    // Refused before anything is sent, so text and rating stay and the member can shorten the
    // text.
    const refusal = refusalOf(view.reply.draft(), LONGEST.card);
    if (refusal) return this.overlays.tell(refusal);
    const text = sentForm(view.reply.draft());
    const delivery = {
      // No earlier entries need telling apart, because find only looks at whether the member has
      // answered.
      known: () => [],
      send: (request_id: string) => this.api.rate(feed.id, text, rating, request_id),
      // Nobody rates a card twice.
      find: async () => [await this.api.card(feed.id)].find(({ user }) => isAnswered(user)),
    };
    try {
      const save = () => view.reply.sending.deliver({ text, rating }, delivery);
      this.cards.put(await this.overlays.during(label('save_rating'), save, null));
    } catch {
      return this.overlays.toast(label('something_went_wrong'));
    }
    // Emptied only after the save. On a failure the method has already returned, and the text is
    // still there for another try.
    view.reply.draft.set(NO_TEXT);
    this.events.succeeded('rating');
    await this.overlays.toast(label('response_saved'));
  }
}
