/*
 * Checks that late answers don't overwrite newer cards in `CardStore`, and that a change still
 * waiting in the queue ends with the member's identity. Requests are promises that the tests
 * settle by hand, so each test decides which answer overtakes which.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import type { FeedItem } from '../records/card';
import { CardApi } from './api/card-api';
import { CardStore } from './card-store';
import { MemberState } from './member-state';
import { Realtime } from './realtime';

/**
 * The store files a card under `feed.id`, here `1`, not under `id`; `complete` fills in the lists
 * left out.
 */
const card = (likes: number) => ({ id: 'entry', feed: { id: '1', likes } }) as FeedItem;

it('never ends with an answer that is older than the last change', async () => {
  const answers: ((item: FeedItem) => void)[] = [];
  const api = { card: vi.fn(() => new Promise<FeedItem>(answer => answers.push(answer))) };
  TestBed.configureTestingModule({
    providers: [
      { provide: CardApi, useValue: api },
      { provide: Realtime, useValue: {} },
    ],
  });
  const store = TestBed.inject(CardStore);
  store.put(card(0));

  const reading = store.reread('1');
  // Comes while the first read is running, so it sends no request at once but makes a second one
  // follow.
  void store.reread('1');
  answers[0](card(1));
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  // Replaces the record after the second read noted its `before`, so the answer with 1 like is
  // discarded and a third read follows. That one finds the record unchanged, and its 3 likes are
  // shown.
  store.put(card(2));
  answers[1](card(1));
  await vi.waitFor(() => expect(answers).toHaveLength(3));
  answers[2](card(3));
  await reading;
  expect(store.get('1')()?.feed.likes).toBe(3);
  expect(api.card).toHaveBeenCalledTimes(3);
});

it('keeps a like on the screen, also when a list that was asked for before brings the card as it was', async () => {
  let reread!: (item: FeedItem) => void;
  const api = { card: vi.fn(() => new Promise<FeedItem>(resolve => (reread = resolve))) };
  TestBed.configureTestingModule({
    providers: [
      { provide: CardApi, useValue: api },
      { provide: Realtime, useValue: {} },
    ],
  });
  const store = TestBed.inject(CardStore);
  const likes = () => store.get('1')()?.feed.likes;
  const list = () => {
    let come!: (items: FeedItem[]) => void;
    const read = store.readAll(() => new Promise(resolve => (come = resolve)));
    return (likes: number) => (come([card(likes)]), read);
  };
  await list()(0);
  const [early, late] = [list(), list()];

  store.change('1', () => card(1));
  let answer!: (item: FeedItem) => void;
  const liked = store.send('1', () => new Promise(resolve => (answer = resolve)));
  // The like is still in `sent`, so `putAll` skips the card.
  await early(0);
  expect(likes()).toBe(1);
  answer(card(2));
  await liked;
  // Asked for before the 2 likes were put, so the card is in its `changed` set: the 0 is ignored
  // and a single reread starts, which brings the 4.
  await late(0);
  expect(likes()).toBe(2);
  reread(card(4));
  await vi.waitFor(() => expect(likes()).toBe(4));
  await list()(5);
  expect(likes()).toBe(5);
  expect(api.card).toHaveBeenCalledOnce();
});

it('sends nothing as the mask that was tapped by the member', async () => {
  TestBed.configureTestingModule({ providers: [{ provide: Realtime, useValue: {} }] });
  const store = TestBed.inject(CardStore);
  let answer!: (item: FeedItem) => void;
  const undo = vi.fn();
  const liked = store.send('1', () => new Promise(resolve => (answer = resolve)));
  // Queued behind the first change. The drop comes before its turn, so `check()` throws and `undo`
  // isn't called.
  const undone = store.send('1', undo);
  TestBed.inject(MemberState).drop(true);
  answer(card(1));
  await liked;
  await expect(undone).rejects.toThrow();
  expect(undo).not.toHaveBeenCalled();
  expect(store.get('1')()).toBeUndefined();
});
