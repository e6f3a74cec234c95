/*
 * Drives a CardList with a loader that answers from `pages` and a Realtime that notes its
 * channels. Tests change `pages`, load, and compare the card ids in a row, such as 'abc'. `asked`
 * and `behind` hold the page numbers and the entries named with them, `joined` the channels
 * listened to at the moment. The CardStore is the real one, so removing and hiding reach the list
 * through it.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, it } from 'vitest';
import { Failure } from '../../providers/api/failure';
import { CardApi } from '../../providers/api/card-api';
import { CardStore } from '../../providers/card-store';
import { Realtime } from '../../providers/realtime';
import type { FeedItem } from '../../records/card';
import { cardBlocks } from './card-blocks';
import { CardList, inGroups } from './card-list';
import { HOME_CARDS, RELATED_CARDS } from './card-variants';

/**
 * Entry and card have different ids: card 'b' comes in 'entry-b'. This lets a test see which of
 * the two is passed on.
 */
const card = (id: string, title = '') =>
  ({ id: `entry-${id}`, feed: { id, title, websocket_channel: `channel-${id}` }, user: {} }) as unknown as FeedItem;

describe('CardList', () => {
  let joined: string[];
  let heard: Map<string, () => void>;
  let pages: Record<number, FeedItem[] | Error>;
  let asked: number[];
  let behind: (string | undefined)[];
  let store: CardStore;
  let list: CardList;
  let load: (page: number, after?: string) => Promise<FeedItem[]>;

  beforeEach(() => {
    joined = [];
    heard = new Map();
    asked = [];
    behind = [];
    pages = { 1: [card('a'), card('b')], 2: [card('c')], 3: [] };
    const listen = (channel: string, _event: string, listener: () => void) => {
      joined.push(channel);
      heard.set(channel, listener);
      // Takes out one mention of the channel, so one that was joined twice and left once would
      // still be listed.
      return () => void joined.splice(joined.indexOf(channel), 1);
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: Realtime, useValue: { listen } },
        { provide: CardApi, useValue: { card: async (id: string) => card(id, 'changed') } },
      ],
    });
    store = TestBed.inject(CardStore);
    load = async (page: number, after?: string) => {
      asked.push(page);
      behind.push(after);
      const answer = pages[page];
      // An Error in `pages` makes the request fail, after its number has been noted.
      if (answer instanceof Error) throw answer;
      return answer;
    };
    list = TestBed.runInInjectionContext(() => new CardList(HOME_CARDS, load));
  });

  const ids = () =>
    list
      .entries()
      .map(entry => entry.cardId)
      .join('');

  it('goes on page by page and asks again after an empty one', async () => {
    await list.first();
    await list.next();
    await list.next();
    expect([ids(), list.emptyPage()]).toEqual(['abc', true]);
    // Page 3 was empty but counts as read, so the next request is for page 4 and not for 3 again.
    pages[4] = [card('d')];
    await list.next();
    expect([ids(), asked]).toEqual(['abcd', [1, 2, 3, 4]]);
  });

  it('names the last entry that came, though the member has removed its card', async () => {
    await list.first();
    // With 'b' hidden, 'a' is the last card to be seen, yet 'entry-b' must be named, as the server
    // has already sent that far. A first page names nothing.
    store.hide('b');
    await list.next();
    await list.first();
    expect(behind).toEqual([undefined, 'entry-b', undefined]);
  });

  it('has no further pages where a page lists everything at once', async () => {
    const related = TestBed.runInInjectionContext(() => new CardList(RELATED_CARDS, load));
    await related.first();
    expect(related.isPaged()).toBe(false);
  });

  it('keeps the words of a refusal until something is listed', async () => {
    pages[1] = new Failure('Sorry, this card is not available');
    await expect(list.first()).rejects.toThrow();
    expect(list.failure()).toBe('Sorry, this card is not available');
    list.show([]);
    expect(list.failure()).toBe(null);
  });

  it('keeps the cards when a first page fails', async () => {
    await list.first();
    pages[1] = new Error();
    await expect(list.first()).rejects.toThrow();
    expect(ids()).toBe('ab');
    // The failed first page must not set the count back: page 2 follows and gives 'abc', where
    // page 1 would fail again.
    await list.next();
    expect(ids()).toBe('abc');
  });

  it('shows a card twice that two pages bring, each with its own key', async () => {
    pages[2] = [card('b')];
    await list.first();
    await list.next();
    expect(ids()).toBe('abb');
    // Three entries need three keys, although two of them show the same card.
    expect(new Set(list.entries().map(entry => entry.key)).size).toBe(3);
  });

  it('gives the feed back after a filter, where it was', async () => {
    await list.first();
    await list.next();
    // Puts the feed aside with its page count. The cards stay in view until `show` replaces them,
    // but paging stops at once. After `giveBack` the next request is for page 3.
    list.keep();
    expect([ids(), list.isPaged()]).toEqual(['abc', false]);
    list.show([card('x')]);
    expect([ids(), list.isPaged()]).toEqual(['x', false]);
    expect(list.giveBack()).toBe(true);
    expect([ids(), list.isPaged()]).toEqual(['abc', true]);
    await list.next();
    expect(asked).toEqual([1, 2, 3]);
    expect(list.giveBack()).toBe(false);
  });

  it('leaves a filter alone when a slow feed arrives behind it', async () => {
    await list.first();
    // Asked for before the filter is set and answered after it. It reports false and leaves both
    // the filter and the feed that was put aside alone.
    const slow = list.first();
    list.keep();
    list.show([card('x')]);
    expect(await slow).toBe(false);
    expect([ids(), list.isPaged()]).toEqual(['x', false]);
    expect(list.giveBack()).toBe(true);
  });

  it('drops deleted and hidden cards, until a load brings a hidden one again', async () => {
    await list.first();
    store.remove('a');
    store.hide('b');
    expect(ids()).toBe('');
    // The server lists both cards again. 'a' stays away because it was removed, while 'b' was just
    // hidden and comes back.
    await list.first();
    expect(ids()).toBe('b');
  });

  it('follows exactly the cards that it lists', async () => {
    await list.first();
    await list.next();
    expect(joined).toEqual(['channel-a', 'channel-b', 'channel-c']);
    heard.get('channel-b')?.();
    // The event makes the card load anew, and its answer needs these turns to arrive.
    await Promise.resolve();
    await Promise.resolve();
    expect(store.get('b')()?.feed.title).toBe('changed');
    list.show([card('c')]);
    expect(joined).toEqual(['channel-c']);
    list.pause();
    expect(joined).toEqual([]);
  });

  // The list is 'abc' before. `now` is the new first page and `all` what should stand afterwards,
  // still with the hidden 'a'. A page that shares a card with the list is joined to the rest, so
  // 'nab' gives 'nabc'; 'xyz' shares none and replaces everything.
  it.each([
    { what: 'a new card', now: 'nab', all: 'nabc' },
    { what: 'a card pinned from further down', now: 'cab', all: 'cab' },
    { what: 'a card that its author has deleted', now: 'b', all: 'bc' },
    { what: 'more cards than a page holds', now: 'xyz', all: 'xyz' },
  ])('catches up with $what, and hides what the member has hidden', async ({ now, all }) => {
    await list.first();
    await list.next();
    // This is the key of 'b'. It has to outlast catching up, or the card would be drawn anew.
    const key = list.entries()[1].key;
    store.hide('a');
    pages[1] = [...now].map(id => card(id));
    await list.catchUp();
    expect(ids()).toBe(all.replace('a', ''));
    if (all.includes('b')) expect(list.entries().find(({ cardId }) => cardId === 'b')?.key).toBe(key);
    expect(joined).toContain(`channel-${now[0]}`);
  });

  it('keeps its order where it is drawn in groups, and draws nothing anew for a card that comes above', async () => {
    const page = (number: number) => Array.from({ length: 10 }, (_, place) => card(`${number}${place}`));
    pages = { 1: page(1), 2: page(2), 3: page(3), 4: page(4) };
    const names = () => inGroups(list.entries()).map(([name]) => name);
    const isInOrder = () => {
      // Groups laid end to end must give the list again, and no name may come twice.
      expect(inGroups(list.entries()).flatMap(([, entries]) => entries)).toEqual(list.entries());
      expect(new Set(names()).size).toBe(names().length);
    };
    await list.first();
    await list.next();
    await list.next();
    const drawn = names();
    pages[1] = [card('new'), ...page(1)];
    await list.catchUp();
    isInOrder();
    // The new card gets a group of its own in front, and the names of the groups already drawn
    // stay the same.
    expect(names().slice(1)).toEqual(drawn);
    // One from further down is pinned
    pages[1] = [card('38'), card('new'), ...page(1)];
    await list.catchUp();
    await list.next();
    isInOrder();
  });

  it('leaves a filter alone that was set while it catches up', async () => {
    await list.first();
    const news = list.catchUp();
    // Comes while page 1 is still on its way, so the late answer has to be dropped.
    list.show([card('x')]);
    await news;
    expect(ids()).toBe('x');
  });

  it('takes what a server leaves out as empty', async () => {
    // Here the attachments are null, and the topics, the comments and even the user are missing.
    // Working out the blocks must not fail on any of it.
    pages[1] = [{ id: 'e', feed: { id: 'a', attachments: null } } as unknown as FeedItem];
    await list.first();
    const item = store.get('a')()!;
    expect(cardBlocks(item, HOME_CARDS, null)).toMatchObject({ media: false, topics: false, latestComments: false });
  });
});
