import { computed, DestroyRef, inject, signal } from '@angular/core';
import { CardStore } from '../../providers/card-store';
import { following } from '../../providers/following';
import { GlobalStore } from '../../providers/global-store';
import { onReturning } from '../../providers/on-returning';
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

/** So many cards come at once. */
const PAGE = 10;
const GROUP = 25;

/** The cards of a page in their order. The records stand in the store, so that every page shows the same card. */
export class CardList {
  private readonly cards = inject(CardStore);
  private readonly store = inject(GlobalStore);
  private readonly load: (page: number, after?: Id) => Promise<FeedItem[]>;
  private readonly pages: PagedList<CardEntry>;
  private readonly followed = new Map<Id, () => void>();
  /** Whatever may have happened to the cards while nobody told of it shows. */
  private readonly refresh = following(() => this.readAgain());
  private readonly more = signal(false);
  private readonly known = signal(false);
  private giveFeedBack: (() => void) | undefined;
  private lastKey = 0;
  private identity: number | null = null;

  readonly variant: CardVariant;

  /** `load` asks for a page; from the second on it names the last entry of the list, behind which the page begins. */
  constructor(variant: CardVariant, load: (page: number, after?: Id) => Promise<FeedItem[]>) {
    this.variant = variant;
    this.load = load;
    this.pages = new PagedList(async page => {
      const last = page > 1 ? this.pages.items().at(-1) : undefined;
      return this.take(await this.cards.readAll(() => load(page, last?.entryId)));
    });
    inject(DestroyRef).onDestroy(() => this.pause());
    onReturning(() => {
      if (this.followed.size) void this.refresh();
    });
  }

  readonly entries = computed<readonly CardEntry[]>(() => {
    const gone = this.cards.gone();
    const hidden = this.variant.readsHidden ? this.cards.hidden() : gone;
    return this.pages.items().filter(({ cardId }) => !gone.has(cardId) && !hidden.has(cardId));
  });
  /** There may be a further page. Ready lists have none. */
  readonly isPaged = this.more.asReadonly();
  /** The list has come, even if it is empty. */
  readonly isKnown = this.known.asReadonly();

  /** The other identity has read it: the member has put the mask on or off since. */
  get isForeign(): boolean {
    return this.identity !== null && this.identity !== this.store.identity();
  }

  get loading() {
    return this.pages.loading;
  }
  get loadingMore() {
    return this.pages.loadingMore;
  }
  get emptyPage() {
    return this.pages.emptyPage;
  }
  get isLost() {
    return this.pages.isLost;
  }
  get failure() {
    return this.pages.failure;
  }

  /**
   * The old cards stay until the new ones have come; a failure is thrown and changes nothing. False when other cards have been
   * put in place meanwhile, or when these aren't wanted any more.
   */
  async first(isWanted?: () => boolean): Promise<boolean> {
    // The cards of the other identity went with it.
    if (this.isForeign) {
      this.pages.show([], 0);
      this.giveFeedBack = undefined;
    }
    this.identity = this.store.identity();
    if (!(await this.pages.first(isWanted))) return false;
    // The connection may be another identity's by now: everything is joined afresh.
    this.pause();
    this.listed();
    this.giveFeedBack = undefined;
    return true;
  }

  async next(): Promise<void> {
    await this.pages.next();
    if (this.variant.live === 'every-card') this.follow();
  }

  /**
   * Adds the cards that came since the list was read. Those that are listed stay as they are, in the order that holds by now, and what
   * the member has hidden stays so.
   */
  async catchUp(): Promise<void> {
    const news = this.cards.readAll(() => this.load(1));
    await this.pages.updateWith(news, (listed, items) => {
      for (const { feed } of items) this.followCard(feed.id);
      return withNews(
        listed,
        items.map(item => this.entryOf(item)),
      );
    });
  }

  /** Puts ready cards in place of the list: a filter's, or a single one. */
  show(items: FeedItem[]): void {
    this.identity = this.store.identity();
    this.cards.putAll(items);
    this.pages.show(this.take(items));
    this.listed(false);
  }

  /** Empties the list; it goes on with its first page. */
  clear(): void {
    this.pages.show([], 0);
    this.listed();
  }

  /** Remembers the feed that a filter is about to cover. From now on no further page comes, also if the filter's cards don't. */
  keep(): void {
    this.giveFeedBack ??= this.pages.keep();
    this.more.set(false);
  }

  /** Ends the filter. False when there is no feed to go back to. */
  giveBack(): boolean {
    const giveFeedBack = this.giveFeedBack;
    if (!giveFeedBack) return false;
    giveFeedBack();
    this.giveFeedBack = undefined;
    this.listed();
    return true;
  }

  /** What others do to the cards is no longer followed, until `follow`. */
  pause(): void {
    for (const leave of this.followed.values()) leave();
    this.followed.clear();
  }

  follow(): void {
    const listed = new Set(this.pages.items().map(entry => entry.cardId));
    for (const [id, leave] of this.followed) {
      if (listed.has(id)) continue;
      leave();
      this.followed.delete(id);
    }
    for (const id of listed) this.followCard(id);
  }

  private followCard(id: Id): void {
    if (!this.followed.has(id))
      this.followed.set(
        id,
        this.cards.follow(id, () => void this.refresh()),
      );
  }

  /** A page of the list brings many cards at once. Those that it no longer brings are read by themselves. */
  private async readAgain(): Promise<void> {
    const listed = new Set(this.followed.keys());
    const pages = this.isPaged() ? Math.ceil(listed.size / PAGE) : 0;
    let last: FeedItem | undefined;
    for (let page = 1; page <= pages && listed.size; page++) {
      const items = await this.cards.readAll(() => this.load(page, last?.id));
      last = items.at(-1);
      for (const { feed } of items) listed.delete(feed.id);
      if (!last) break;
    }
    await Promise.all([...listed].slice(0, PAGE).map(id => this.cards.reread(id)));
  }

  private listed(isPaged = this.variant.paged): void {
    this.more.set(isPaged);
    this.known.set(true);
    this.follow();
  }

  private take(items: FeedItem[]): CardEntry[] {
    this.cards.unhide(items);
    return items.map(item => this.entryOf(item));
  }

  private entryOf({ id, feed }: FeedItem): CardEntry {
    return { key: ++this.lastKey, entryId: id, cardId: feed.id };
  }
}

/**
 * `first` is the first page as it is by now. Behind its last card the list goes on as before; where that card isn't listed, more has
 * come than one page holds, and the list begins anew.
 */
function withNews(listed: readonly CardEntry[], first: readonly CardEntry[]): CardEntry[] {
  const placeOf = ({ cardId }: CardEntry) => listed.findIndex(entry => entry.cardId === cardId);
  const last = first.length ? placeOf(first[first.length - 1]) : -1;
  const rest = last < 0 ? [] : listed.slice(last + 1).filter(({ cardId }) => !first.some(one => one.cardId === cardId));
  return [...first.map(entry => listed[placeOf(entry)] ?? entry), ...rest];
}

/**
 * The browser looks at a few groups outside the screen more quickly than at hundreds of cards. One that comes near the screen costs
 * something of its own, however small it is, so there are not too many.
 *
 * Cards that come later, or move up, divide a group: each part has a name of its own. Counted from the end, most of what is drawn
 * already keeps its name, and isn't drawn anew.
 */
export function inGroups(entries: readonly CardEntry[]): [name: string, entries: CardEntry[]][] {
  const groups: [string, CardEntry[]][] = [];
  const parts = new Map<number, number>();
  let last: number | undefined;
  for (const entry of [...entries].reverse()) {
    const number = Math.floor(entry.key / GROUP);
    if (number !== last) {
      const part = (parts.get(number) ?? 0) + 1;
      parts.set(number, part);
      groups.unshift([`${number}.${part}`, []]);
    }
    groups[0][1].unshift(entry);
    last = number;
  }
  return groups;
}
