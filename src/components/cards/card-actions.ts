/*
 * Carries out what a member chooses for a card: comment, share, load more discoveries, or an entry
 * of its menu. Most ways go through a popover whose answer decides the next step, then a request,
 * then a change in the card store or a reload of the page. Deleting and removing wait for the
 * server before they touch the store, while reporting hides the card first. Texts come partly from
 * the page's labels and partly from the menu's own section.
 */
import { inject, Injectable } from '@angular/core';
import { AppConfig } from '../../editions/app-config';
import { serverAddress } from '../../providers/api/api';
import { isRefusal } from '../../providers/api/failure';
import { CardApi } from '../../providers/api/card-api';
import { CardStore } from '../../providers/card-store';
import { EventLog } from '../../providers/event-log';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import type { DiscoverResult, FeedItem, Story } from '../../records/card';
import type { Id } from '../../records/common';
import { CardEvents } from './card-events';
import type { CardEntry } from './card-list';
import { CardPage } from './card-page';

/** What the menu, the thread and the ways of sharing a card do. */
@Injectable()
export class CardActions {
  private readonly api = inject(CardApi);
  private readonly cards = inject(CardStore);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly page = inject(CardPage);
  private readonly events = inject(CardEvents);
  private readonly eventLog = inject(EventLog);
  /**
   * A function, called anew in each action, so the texts are those loaded by then.
   */
  private readonly menuLabels = inject(LanguagesProvider).section('POPUPDELETE');

  /** Opens the conversation under a card. */
  async commenting({ feed }: FeedItem): Promise<void> {
    // Not awaited, since logging may first have to load the profile; the conversation opens
    // meanwhile.
    void this.events.log('card_comment', feed);
    await this.navigation.push('CommentPage', { id: feed.id });
  }

  /** Asks where the card is to go: into the community again, or out of it. */
  async sharePopover(item: FeedItem, event: Event): Promise<void> {
    const { id, title } = item.feed;
    const permalink = serverAddress(AppConfig.shareCardUrl);
    this.eventLog.log('card_share', { content_type: 'card', item_id: id, item_name: title });
    // Closing the popover without a choice matches neither line below, and nothing more happens.
    const where = await this.navigation.popover('SharePopupPage', { permalink, storyId: id, isinternal: true });
    if (where === 'internal_share') this.page.isInternal(item);
    if (where === 'external') await this.shareOutside({ permalink, storyId: id }, event);
  }

  /** A single discovery leaves the community by its own address. */
  async shareDiscovery({ feed }: FeedItem, { feed: { permalink } }: DiscoverResult, event: Event): Promise<void> {
    // The id is that of the surrounding card, while the address shared below belongs to the single
    // result.
    this.eventLog.log('card_share', { content_type: 'card', item_id: feed.id, item_name: feed.discoveries });
    await this.shareOutside({ permalink, storyId: feed.id }, event);
  }

  /**
   * The same popover page as in `sharePopover`, but without `isinternal` and placed by the event
   * of the tap.
   */
  private async shareOutside(card: { permalink: string; storyId: Id }, event: Event): Promise<void> {
    await this.navigation.popover('SharePopupPage', card, { event, height: 22 });
  }

  /** Adds the next ten discoveries to their card. False when there are no more. */
  async discoverMore({ feed }: FeedItem): Promise<boolean> {
    const { label } = this.page;
    // Kept for the whole call: the page number, the joined list and the check for a new reading
    // all refer to this state.
    const known = feed.results ?? [];
    // The first ten came with the card.
    const page_no = Math.max(1, Math.ceil(known.length / 10)) + 1;
    // With 10 known results this asks for page 2, with 20 for page 3. A card without results also
    // gives 2, because of the lower limit of 1.
    this.eventLog.log('discover_scroll', { content_type: 'card', item_name: feed.title, page_no });
    // A failed request isn't caught here; it rejects for the caller, so `false` really means the
    // end of the list.
    const more = await this.overlays.during(label('getting_discover'), () =>
      this.api.moreDiscoveries(feed.id, page_no),
    );
    if (!more.length) {
      await this.overlays.toast(label('no_more_discover'));
      return false;
    }
    // A card that was read again meanwhile has started anew.
    this.cards.change(feed.id, item =>
      item.feed.results === feed.results ? { ...item, feed: { ...item.feed, results: [...known, ...more] } } : item,
    );
    // Also true when the card was read again and the new results were dropped: the server did have
    // more.
    return true;
  }

  /** Opens the menu of a card and does what the member chooses there. */
  async morePopup({ entryId, cardId }: CardEntry): Promise<void> {
    // The card may have left the store since it was drawn; then there is no menu.
    const item = this.cards.get(cardId)();
    if (!item) return;
    const { feed } = item;
    const isOthers = feed.type === 'Story.Article' && !this.page.variant.deletesShowcase;
    // The menu gets the story just where the variant can pin, and `leads` where the page has them.
    const choice = await this.navigation.popover('PopupDeletePage', {
      userId: isOthers ? '' : feed.user?.id,
      story: this.page.variant.canPin ? feed : null,
      leads: this.page.leads?.(),
    });
    // These strings must match the popover's answers to the letter, capitals and spaces included.
    // Any other answer, or none, does nothing.
    switch (choice) {
      case 'viewcards':
        await this.navigation.push('ViewbyHashTopicsPage', { storyId: cardId });
        break;
      case 'edit_card':
        return this.editCard(feed);
      case 'delete Card':
        return this.deleteCard(feed);
      case 'remove Card':
        return this.removeCard(feed, entryId);
      case 'report Card':
        return this.report(feed);
      case 'Pin this Card':
      // Both answers lead to one method, which takes the direction from the card's own
      // `pinstatus`.
      case 'Un Pin this Card':
        return this.togglePin(feed);
    }
  }

  private async editCard({ id }: Story): Promise<void> {
    // A finger beside it would take along what was written.
    const options = { cssClass: 'custom-editcard', closesOutside: false };
    const result = await this.navigation.popover('PopupEditCardPage', { storyId: id }, options);
    if (result === 'update_card') this.page.reload();
  }

  private async deleteCard({ id }: Story): Promise<void> {
    const { label } = this.page;
    // On `false` the member has already been told, so the method just ends and the card stays.
    const done = await this.attempt(() => this.api.delete(id));
    if (!done) return;
    this.cards.remove(id);
    await this.overlays.tell(label('delete_card_msg'), { title: label('success'), ok: label('OK') });
  }

  private async removeCard({ id }: Story, entryId: string): Promise<void> {
    const texts = this.menuLabels();
    // The feed is told the id of the entry, not of the card; the store below goes by the card's
    // id.
    const done = await this.attempt(() => this.api.removeFromFeed(entryId));
    if (!done) return;
    this.cards.hide(id);
    await this.overlays.tell(texts['you_removed_this_card_from_feed'], { title: texts['success'], ok: texts['OK'] });
  }

  /** The card disappears at once and for good, whatever the server says. */
  private async report({ id }: Story): Promise<void> {
    const texts = this.menuLabels();
    this.cards.hide(id);
    try {
      await this.api.report(id);
    } catch {
      // No thanks without a successful report, but no error message either. The card stays hidden.
      return;
    }
    const options = { title: texts['alert'], ok: texts['OK'], closesOutside: true };
    await this.overlays.tell(texts['thanks_for_reporting'], options);
  }

  private async togglePin({ id, zone, pinstatus }: Story): Promise<void> {
    // The request needs the id of the zone, so a card without one can't be pinned.
    if (!zone) return;
    try {
      // The request is awaited, and its answer is the text of the toast; the toast itself isn't
      // awaited.
      void this.overlays.toast(await this.api.togglePin(id, zone.id, !!pinstatus));
    } catch (error) {
      // What the server refuses, it doesn't offer.
      if (!isRefusal(error)) void this.overlays.toastFailure(error);
      return;
    }
    // `pinstatus` is the state from before the request. Unpinning changes the card where it
    // stands; pinning reads the list again, from the top.
    if (pinstatus) {
      this.cards.change(id, item => ({ ...item, feed: { ...item.feed, pinstatus: false } }));
    } else {
      this.page.scrollUp();
      this.page.reload();
    }
  }

  /**
   * Takes a function, so that the request starts under the waiting message. Any failure is told
   * here and becomes `false`, which callers must check before changing the store.
   */
  private async attempt(work: () => Promise<unknown>): Promise<boolean> {
    const texts = this.menuLabels();
    try {
      await this.overlays.during(texts['deleting_your_card'], work);
      return true;
    } catch {
      await this.overlays.tell(texts['something_went_wrong'], { title: texts['oops'], ok: texts['OK'] });
      return false;
    }
  }
}
