import { inject, Injectable } from '@angular/core';
import { CardApi } from '../../providers/api/card-api';
import { CardStore } from '../../providers/card-store';
import { Overlays } from '../../providers/overlays';
import type { FeedItem } from '../../records/card';
import { straighten } from '../../text/encode';
import { NO_TEXT } from '../../text/mentions';
import { CardEvents } from './card-events';
import type { CardPage } from './card-page';
import { sliderColour } from './rating-colour';

/** Ratings from 0 to 10 or "not sure", each confirmed before it is sent. */
@Injectable({ providedIn: 'root' })
export class Ratings {
  private readonly api = inject(CardApi);
  private readonly cards = inject(CardStore);
  private readonly events = inject(CardEvents);
  private readonly overlays = inject(Overlays);

  /** The slider has come to rest. */
  async myMethod(item: FeedItem, value: number, page: CardPage): Promise<void> {
    const { rating, pulse } = page.state.of(item.feed.id);
    if (page.variant.sendPulses) pulse.set(true);
    page.state.sliderColour.update(colour => sliderColour(value, colour));
    rating.update(({ cancelled }) => ({ value, notSure: false, cancelled: cancelled && value === 0 }));
    if (rating().cancelled) return;
    const { label } = page;
    await this.ask(item, `${label('you_rated').trim()} ${value} ${label('out_of_10')}`, page);
  }

  async updateCheckbox(item: FeedItem, notSure: boolean, page: CardPage): Promise<void> {
    const { rating } = page.state.of(item.feed.id);
    rating.update(({ value, cancelled }) => ({
      value: notSure ? null : value,
      notSure,
      cancelled: cancelled && !notSure,
    }));
    if (!rating().cancelled) await this.ask(item, page.label('rate_not_sure'), page);
  }

  private async ask(item: FeedItem, message: string, page: CardPage): Promise<void> {
    const { label } = page;
    const buttons = { cancel: label('cancel'), confirm: label('confirm') };
    const answer = await this.overlays.ask({ message, buttons, closesOutside: page.variant.dialogsClose });
    if (answer === 'cancel') this.cancelRating(item, page);
    if (answer === 'confirm') await this.done(item, page);
  }

  private cancelRating(item: FeedItem, page: CardPage): void {
    const view = page.state.of(item.feed.id);
    view.rating.set({ value: null, notSure: false, cancelled: true });
    view.reply.draft.set(NO_TEXT);
  }

  /** What stands in the card's reply box goes along. */
  private async done({ feed }: FeedItem, page: CardPage): Promise<void> {
    const { label } = page;
    const view = page.state.of(feed.id);
    const { value, notSure } = view.rating();
    const rating = notSure ? 'not_sure' : value;
    void this.events.log('review_response', feed);
    if (rating === null) return this.overlays.toast(label(page.variant.rateFirst).trim());
    try {
      const text = straighten(view.reply.draft().text);
      this.cards.put(
        await this.overlays.during(label('save_rating'), () => this.api.rate(feed.id, text, rating), null),
      );
    } catch {
      return this.overlays.toast(label('something_went_wrong'));
    }
    view.reply.draft.set(NO_TEXT);
    this.events.succeeded('rating', page);
    await this.overlays.toast(label('response_saved'));
  }
}
