import { inject, Injectable } from '@angular/core';
import { CardApi } from '../../providers/api/card-api';
import { CardStore } from '../../providers/card-store';
import type { FeedItem } from '../../records/card';
import { dislike, like, undoReaction } from '../../records/card-changes';
import { type Id, isOn } from '../../records/common';
import { CardEvents } from './card-events';
import type { CardPage } from './card-page';

/** Likes and dislikes show at once. A refused one keeps its look until the card is read again. */
@Injectable({ providedIn: 'root' })
export class Reactions {
  private readonly api = inject(CardApi);
  private readonly cards = inject(CardStore);
  private readonly events = inject(CardEvents);
  private readonly latest = new Map<Id, Promise<FeedItem>>();

  /** A tap on a reaction that is set takes it back. The store knows better than the screen what the last tap did. */
  tap(reaction: 'like' | 'dislike', shown: FeedItem, page: CardPage): Promise<void> {
    const item = this.cards.get(shown.feed.id)() ?? shown;
    if (isOn(reaction === 'like' ? item.user.liked : item.user.disliked)) return this.undoAction(item, reaction, page);
    return reaction === 'like' ? this.likeButton(item, page) : this.unlikeButton(item, page);
  }

  private async likeButton({ feed }: FeedItem, page: CardPage): Promise<void> {
    void this.events.log('card_like', feed);
    this.cards.change(feed.id, like);
    if (await this.send(feed.id, () => this.api.like(feed.id))) this.events.succeeded('like', page);
  }

  private async unlikeButton({ feed }: FeedItem, page: CardPage): Promise<void> {
    this.cards.change(feed.id, dislike);
    if (await this.send(feed.id, () => this.api.dislike(feed.id))) this.events.succeeded('dislike', page);
  }

  private async undoAction({ feed }: FeedItem, reaction: 'like' | 'dislike', page: CardPage): Promise<void> {
    this.cards.change(feed.id, item => undoReaction(item, reaction));
    if (await this.send(feed.id, () => this.api.undoReaction(feed.id))) this.events.succeeded('undo', page);
  }

  /** Quick taps on one card reach the server in their order, and only the answer to the last one is shown. */
  private async send(id: Id, ask: () => Promise<FeedItem>): Promise<boolean> {
    const request = this.latest.get(id)?.then(ask, ask) ?? ask();
    this.latest.set(id, request);
    const isLatest = () => this.latest.get(id) === request;
    try {
      const answer = await request;
      if (isLatest()) this.cards.put(answer);
      return true;
    } catch {
      return false;
    } finally {
      if (isLatest()) this.latest.delete(id);
    }
  }
}
