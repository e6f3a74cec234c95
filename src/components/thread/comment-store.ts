import { inject, Injectable, type Signal } from '@angular/core';
import { CardStore } from '../../providers/card-store';
import { MemberState } from '../../providers/member-state';
import { RecordStore } from '../../providers/record-store';
import type { Comment } from '../../records/comments';
import type { Id } from '../../records/common';
import { type Entry, isPending, replaced } from '../writing/entries';

type Comments = Entry<Comment>[];

/** The comments under each card, with their replies, once for every page that shows them. */
@Injectable({ providedIn: 'root' })
export class CommentStore {
  private readonly cards = inject(CardStore);
  private readonly lists = new RecordStore<Comments>();

  constructor() {
    inject(MemberState).onDrop(() => this.lists.clear());
  }

  of(card: Id): Signal<Comments | undefined> {
    return this.lists.get(card);
  }

  /** Begins with what came with the card, of which long lists bring only the last ones whole, and with what is on its way. */
  begin(card: Id): void {
    const comments = this.cards.get(card)()?.feed.comments ?? [];
    const whole = comments.filter(comment => 'user' in comment);
    this.lists.put(card, replaced(this.of(card)() ?? [], whole));
  }

  change(card: Id, change: (comments: Comments) => Comments): void {
    const list = change(this.of(card)() ?? []);
    this.lists.put(card, list);
    // The card's own count and latest comments follow, wherever it stands.
    const comments = list.filter(entry => !isPending(entry));
    this.cards.change(card, item => ({
      ...item,
      feed: { ...item.feed, comments, latest_comments: comments.slice(-5) },
    }));
  }
}
