/*
 * Builds the Thread for a card's comments or for one comment's replies, by tying it to the API and
 * the stores. Both kinds read and change the same comment list of the card, since replies live
 * inside their comment. The member's reactions are kept with the card in the card store. Answers
 * from the server go back into these stores, and the screen follows through computed signals.
 */
import { computed, inject, Injectable, type Signal } from '@angular/core';
import { CardApi, type CommentReaction } from '../../providers/api/card-api';
import { CardStore } from '../../providers/card-store';
import { GlobalStore } from '../../providers/global-store';
import { ProfileService } from '../../providers/profile';
import type { StoryViewerState } from '../../records/card';
import type { Comment, Reply } from '../../records/comments';
import type { Id } from '../../records/common';
import { sameMember } from '../../text/ids';
import { TextBoxes } from '../writing/text-boxes';
import { CommentStore } from './comment-store';
import { type Entry, replaced } from '../writing/entries';
import { Thread } from './thread';

/**
 * The two records in a card's user state that hold the member's reactions by entry id.
 */
type Reactions = 'comment_reactions' | 'comment_reply_reactions';

/** The two kinds of conversations: what is said under a card, and the replies to one comment. */
@Injectable({ providedIn: 'root' })
export class Threads {
  private readonly api = inject(CardApi);
  private readonly boxes = inject(TextBoxes);
  private readonly cards = inject(CardStore);
  private readonly comments = inject(CommentStore);
  private readonly store = inject(GlobalStore);
  private readonly me = inject(ProfileService).me;

  underCard(card: Id): Thread<Comment> {
    return new Thread<Comment>({
      ...this.common(card, 'comment_reactions'),
      box: this.boxes.of(`card ${card}`),
      entries: computed(() => this.comments.of(card)() ?? []),
      // Taken from the card's own feed, not from the comment store, so ids count as known even
      // before the comments themselves are loaded. Empty while the card isn't there.
      known: () =>
        this.cards
          .get(card)()
          ?.feed.comments.map(({ id }) => id) ?? [],
      change: change => this.comments.change(card, change),
      read: () => this.api.comments(card),
      // When the request fails, it throws before any state is touched, and the thread deals with
      // the failure.
      send: async sent => {
        const { comment, user } = await this.api.addComment(card, sent);
        this.takeState(card, user);
        return comment;
      },
      // Only hands back the function that applies the answer. The thread calls it if no later
      // reaction was made meanwhile.
      react: async (id, reaction) => this.takeAll(card, await this.api.reactToComment(id, reaction)),
      delete: id => this.interact(this.api.deleteComment(id)),
    });
  }

  underComment(card: Id, comment: Id): Thread<Reply> {
    const entries = computed(() => this.comment(card, comment)()?.replies ?? []);
    return new Thread<Reply>({
      ...this.common(card, 'comment_reply_reactions'),
      box: this.boxes.of(`comment ${comment}`),
      entries,
      known: () => entries().map(({ id }) => id),
      // Rebuilds only the comment in question; the others stay the same objects, so they needn't
      // be drawn again. If the comment is gone, nothing changes.
      change: change =>
        this.comments.change(card, comments =>
          comments.map(entry => (entry.id === comment ? { ...entry, replies: change(entry.replies) } : entry)),
        ),
      read: () => this.api.replies(comment),
      send: async sent => {
        const { reply, user } = await this.api.addReply(comment, sent);
        this.takeState(card, user);
        return reply;
      },
      // The answer to a reaction on a reply also carries all comments of the card, so it is taken
      // over the same way.
      react: async (id, reaction) => this.takeAll(card, await this.api.reactToReply(id, reaction)),
      delete: id => this.interact(this.api.deleteReply(id)),
    });
  }

  /**
   * Undefined while the comments aren't loaded, and once the comment is no longer among them.
   */
  comment(card: Id, id: Id): Signal<Entry<Comment> | undefined> {
    return computed(() =>
      this.comments
        .of(card)()
        ?.find(entry => entry.id === id),
    );
  }

  private common(card: Id, kind: Reactions) {
    return {
      isMine: (entry: Reply) => sameMember(entry.user.id, this.me()?.id),
      reactions: computed(() => this.cards.get(card)()?.user[kind] ?? {}),
      // Copies each level instead of writing into it, so that the signals notice. With one value
      // per id, a new reaction replaces the old one.
      mark: (id: Id, reaction: CommentReaction) =>
        void this.cards.change(card, item => ({
          ...item,
          user: { ...item.user, [kind]: { ...item.user[kind], [id]: reaction } },
        })),
    };
  }

  private takeState(card: Id, user: StoryViewerState): void {
    this.store.cardInteracted.set(true);
    this.cards.change(card, item => ({ ...item, user }));
  }

  /**
   * Waits to be called, so an outdated answer can be dropped. `replaced` keeps comments and
   * replies that are still being sent.
   */
  private takeAll(card: Id, answer: { feed: { comments: Comment[] }; user: StoryViewerState }): () => void {
    return () => {
      this.comments.change(card, comments => replaced(comments, answer.feed.comments));
      this.cards.change(card, item => ({ ...item, user: answer.user }));
    };
  }

  /**
   * The flag is set only after success. A failure passes through to the thread, which then checks
   * whether the entry still exists.
   */
  private async interact(request: Promise<unknown>): Promise<void> {
    await request;
    this.store.cardInteracted.set(true);
  }
}
