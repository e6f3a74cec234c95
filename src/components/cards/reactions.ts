import { inject, Injectable } from '@angular/core';
import { CardApi } from '../../providers/api/card-api';
import { CardStore } from '../../providers/card-store';
import type { FeedItem } from '../../records/card';
import { dislike, like, undoReaction } from '../../records/card-changes';
import { type Id, isOn } from '../../records/common';
import { CardEvents } from './card-events';
import type { CardAction } from './card-variants';

/** Likes and dislikes show at once. A refused one keeps its look until the card is read again. */
@Injectable()
export class Reactions {
  private readonly api = inject(CardApi);
  private readonly cards = inject(CardStore);
  private readonly events = inject(CardEvents);

  /** A tap on a reaction that is set takes it back. The store knows better than the screen what the last tap did. */
  tap(reaction: 'like' | 'dislike', shown: FeedItem): Promise<void> {
    const item = this.cards.get(shown.feed.id)() ?? shown;
    if (isOn(reaction === 'like' ? item.user.liked : item.user.disliked)) return this.undoAction(item, reaction);
    return reaction === 'like' ? this.likeButton(item) : this.unlikeButton(item);
  }

  private likeButton({ feed }: FeedItem): Promise<void> {
    void this.events.log('card_like', feed);
    this.cards.change(feed.id, like);
    return this.send('like', feed.id, () => this.api.like(feed.id));
  }

  /** Dislikes the card. */
  private unlikeButton({ feed }: FeedItem): Promise<void> {
    this.cards.change(feed.id, dislike);
    return this.send('dislike', feed.id, () => this.api.dislike(feed.id));
  }

  private undoAction({ feed }: FeedItem, reaction: 'like' | 'dislike'): Promise<void> {
    this.cards.change(feed.id, item => undoReaction(item, reaction));
    return this.send('undo', feed.id, () => this.api.undoReaction(feed.id));
  }

  private async send(action: CardAction, id: Id, ask: () => Promise<FeedItem>): Promise<void> {
    try {
      await this.cards.send(id, ask);
    } catch {
      return;
    }
    this.events.succeeded(action);
  }
}
