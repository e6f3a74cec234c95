/*
 * Sends what stands in a card's reply box in one of three ways: as a response to a post, as a
 * comment, or as a new answer to a question. The first two share a send step that empties the box
 * before the request and refills it on failure. A new answer instead appears in the card store
 * before the request and is taken back if that fails. All three hand the box's sending a delivery
 * that describes how to send and how to recognise the entry on the card afterwards.
 */
import { inject, Injectable } from '@angular/core';
import { wait } from '../../device/waiting';
import { CardApi, type SentText } from '../../providers/api/card-api';
import { CardStore } from '../../providers/card-store';
import { GlobalStore } from '../../providers/global-store';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { type FeedItem, isQuestion, type Story } from '../../records/card';
import { addRecommendation, takeBackRecommendation } from '../../records/card-changes';
import type { Id } from '../../records/common';
import { straighten } from '../../text/encode';
import { folded } from '../../text/folded';
import { sameMember } from '../../text/ids';
import { LONGEST, refusalOf } from '../../text/lengths';
import { NO_TEXT, sentForm } from '../../text/mentions';
import { attachmentsOf, NO_MEDIA } from '../media/picked-media';
import { type Delivery, isSameText, WAITED_MS } from '../writing/sending';
import type { TextBox } from '../writing/text-box';
import { CardEvents } from './card-events';
import { CardPage } from './card-page';

// The keyboard still completes its last word when the button is tapped.
const LAST_WORD_MS = 500;

/** Sends what a member writes under a card: a comment, or on a question an answer that others can vote for. */
@Injectable()
export class Replies {
  private readonly api = inject(CardApi);
  private readonly cards = inject(CardStore);
  private readonly events = inject(CardEvents);
  private readonly profile = inject(ProfileService);
  private readonly overlays = inject(Overlays);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(CardPage);
  private readonly store = inject(GlobalStore);

  async submitComment(item: FeedItem): Promise<void> {
    const { reply } = this.page.state.of(item.feed.id);
    // Read before the wait, so that a change during it can be noticed.
    const identity = this.store.identity();
    await wait(LAST_WORD_MS);
    // A text goes out as who tapped: after a change of identity it stays in its box.
    if (reply.isEmpty() || identity !== this.store.identity()) return;
    // An answer needs words to vote for; attachments alone go out as a comment even on a question.
    if (isQuestion(item.feed) && reply.hasText()) return this.addRecommendation(item);
    void this.events.log('discuss_response', item.feed);
    return item.feed.type === 'Story.Post' ? this.respond(item) : this.postAsComment(item);
  }

  private async respond({ feed }: FeedItem): Promise<void> {
    const answer = await this.send(feed.id, sent => this.api.respond(feed.id, sent));
    // Null means that send has already told the member why, so there is nothing more to report.
    if (!answer) return;
    this.cards.put(answer);
    this.events.succeeded('response');
  }

  private async postAsComment({ feed }: FeedItem): Promise<void> {
    const answer = await this.send(feed.id, sent => this.api.comment(feed.id, sent));
    if (!answer) return;
    const { comments, latest_comments } = answer.feed;
    // Takes over only the comments from the server's answer and merges them into the card as the
    // store holds it by then, where respond replaces the whole card.
    this.cards.change(feed.id, item => ({ ...item, feed: { ...item.feed, comments, latest_comments } }));
    this.events.succeeded('comment');
  }

  /** The box is empty while its text is on the way, and gets it back when it is refused. */
  private async send(id: string, ask: (sent: SentText) => Promise<FeedItem>): Promise<FeedItem | null> {
    const { reply } = this.page.state.of(id);
    // Has to come before take: a text that is too long then never leaves its box.
    if (await this.isTooLong(reply, LONGEST.comment)) return null;
    const unsent = reply.take();
    const sent = { text: sentForm(unsent.draft), attachments: attachmentsOf(unsent.media, 'reply') };
    const delivery = this.delivery(
      id,
      ({ comments }) => comments,
      comment => 'user' in comment && isSameText(comment.description, comment.attachments, sent),
      request_id => ask({ ...sent, request_id }),
    );
    try {
      return await this.overlays.during(this.page.label('loading'), () => reply.sending.deliver(sent, delivery));
    } catch (error) {
      // The text is back in its box before the failure is told, so it is not lost while the
      // message is open.
      reply.giveBack(unsent);
      await this.overlays.tellFailure(error, { ok: this.page.label('OK') });
      return null;
    }
  }

  /**
   * Looks for the same answer on the card first, then lets the member choose between answer and
   * comment, and only then shows and sends it. Any other choice, a missing profile or a text that
   * is too long ends here with the draft still in the box.
   */
  private async addRecommendation(item: FeedItem): Promise<void> {
    const { label } = this.page;
    const identity = this.store.identity();
    // The store may hold answers that were added after this item was drawn; the item serves only
    // if the store has no card.
    const { feed } = this.cards.get(item.feed.id)() ?? item;
    const { reply } = this.page.state.of(feed.id);
    // Kept from here on: the box is emptied before the request, and this copy is what is sent and,
    // on failure, given back.
    const draft = reply.draft();
    const name = straighten(draft.text).trim();

    // Both names pass through folded, so answers that differ only in what it evens out count as
    // the same.
    if (feed.options?.some(option => folded(option.name) === folded(name))) {
      const answer = await this.overlays.ask({
        message: label('already_recommended'),
        buttons: { ok: label('OK') },
        closesOutside: this.page.variant.dialogsClose,
      });
      // Closed in another way, the text can still be changed.
      if (answer) reply.draft.set(NO_TEXT);
      return;
    }
    const choice = await this.navigation.popover('PopupPostRecOptionPage', { option: name });
    // The popup can stay open for long, so the identity is compared once more, as after the wait
    // for the last word.
    if (identity !== this.store.identity()) return;
    // The draft has not been touched yet, so the comment path can take it from the box and measure
    // it against its own limit.
    if (choice === 'post_comment') return this.postAsComment(item);
    const me = this.profile.me();
    if (choice !== 'post_answer' || !me || (await this.isTooLong(reply, LONGEST.card))) return;

    void this.events.log('recommendation_add', feed);
    // Shows the new answer at once. The server's card replaces this one when it arrives; on
    // failure the answer is removed again by the same name.
    this.cards.change(feed.id, card => addRecommendation(card, name, me));
    reply.draft.set(NO_TEXT);
    const text = sentForm(draft);
    const delivery = this.delivery(
      feed.id,
      ({ options = [] }) => options,
      option => isSameText(option.name, [], { text }),
      request_id => this.api.recommend(feed.id, text, request_id),
    );
    try {
      this.cards.put(await reply.sending.deliver({ text }, delivery));
    } catch (error) {
      this.cards.change(feed.id, card => takeBackRecommendation(card, name));
      // Only the draft was taken out of the box, so no media go back with it.
      reply.giveBack({ draft, media: NO_MEDIA });
      await this.overlays.tellFailure(error, { ok: label('OK') });
    }
  }

  /**
   * More than a check: it also tells the member about the refusal, and callers just have to stop.
   */
  private async isTooLong({ draft }: TextBox, longest: number): Promise<boolean> {
    const refusal = refusalOf(draft(), longest);
    if (refusal) await this.overlays.tell(refusal);
    return !!refusal;
  }

  /** What is said under a card is found by reading the card again. */
  private delivery<T extends { id: Id; user?: { id: Id } }>(
    id: Id,
    listOf: (feed: Story) => readonly T[],
    isSame: (entry: T) => boolean,
    send: (request_id: string) => Promise<FeedItem>,
  ): Delivery<FeedItem> {
    const isMine = ({ user }: T) => sameMember(user?.id, this.profile.me()?.id);
    const entries = (item?: FeedItem) => (item ? listOf(item.feed) : []);
    return {
      // The ids the store has for this card, which keep an older entry with the same words from
      // passing as the new one. If the member wrote "Yes" earlier as entry 7, only a "Yes" under
      // another id counts as found.
      known: () => entries(this.cards.get(id)()).map(entry => entry.id),
      send,
      find: async ({ known }) => {
        const item = await this.api.card(id);
        // The entry must be new, by this member and equal in content. Someone else's identical
        // comment does not count, and undefined says that nothing was found.
        return entries(item).some(entry => !known.has(entry.id) && isMine(entry) && isSame(entry)) ? item : undefined;
      },
      persists: WAITED_MS,
    };
  }
}
