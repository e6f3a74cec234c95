import { computed, DestroyRef, inject, signal } from '@angular/core';
import { CardStore } from '../../providers/card-store';
import { PagedList } from '../../providers/paged-list';
import type { FeedItem } from '../../records/card';
import type { Id } from '../../records/common';
import type { CardVariant } from './card-variants';

/** A place in a list. A card that the server lists twice has two. */
export interface CardEntry {
  readonly key: number;
  /** The entry's own id, for taking it out of the feed. */
  readonly entryId: Id;
  readonly cardId: Id;
}

/** The cards of a page in their order. The records stand in the store, so that every page shows the same card. */
export class CardList {
  private readonly store = inject(CardStore);
  private readonly pages: PagedList<CardEntry>;
  private readonly variant: CardVariant;
  private readonly followed = new Map<Id, () => void>();
  private readonly under = signal<CardEntry[] | null>(null);
  private lastKey = 0;

  constructor(variant: CardVariant, load: (page: number) => Promise<FeedItem[]>) {
    this.variant = variant;
    this.pages = new PagedList(async page => this.take(await load(page)));
    inject(DestroyRef).onDestroy(() => this.follow([]));
  }

  readonly entries = computed<readonly CardEntry[]>(() => {
    const gone = this.store.gone();
    const hidden = this.variant.readsHidden ? this.store.hidden() : gone;
    return this.pages.items().filter(({ cardId }) => !gone.has(cardId) && !hidden.has(cardId));
  });
  get loading() {
    return this.pages.loading;
  }
  get emptyPage() {
    return this.pages.emptyPage;
  }

  async first(): Promise<void> {
    await this.pages.first();
    this.follow(this.pages.items());
  }

  async next(): Promise<void> {
    await this.pages.next();
    if (this.variant.live === 'every-card') this.follow(this.pages.items());
  }

  /** Puts ready cards in place of the list: a filter's, found ones, a single one. */
  show(items: FeedItem[]): void {
    this.pages.show(this.take(items));
    this.follow(this.pages.items());
  }

  /** Remembers the feed before a filter covers it. */
  keep(): void {
    this.under.update(kept => kept ?? this.pages.items());
  }

  giveBack(): void {
    const kept = this.under();
    if (kept) this.pages.show(kept);
    this.under.set(null);
  }

  private take(items: FeedItem[]): CardEntry[] {
    this.store.putAll(items);
    return items.map(({ id, feed }) => ({ key: ++this.lastKey, entryId: id, cardId: feed.id }));
  }

  private follow(entries: readonly CardEntry[]): void {
    const listed = new Set(entries.map(entry => entry.cardId));
    for (const [id, leave] of this.followed) {
      if (listed.has(id)) continue;
      leave();
      this.followed.delete(id);
    }
    for (const id of listed) if (!this.followed.has(id)) this.followed.set(id, this.store.follow(id));
  }
}
