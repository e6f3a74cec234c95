import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { FeedItem } from '../../src/records/card.ts';
import { Database } from '../data/database.ts';
import { Outbox } from '../realtime/outbox.ts';
import { openTestServer } from '../test-server.ts';
import { prepareDemo } from './demo.ts';
import { day } from './seed.ts';

test('a later start keeps the ages of untouched cards and the dates of touched ones', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'merrow-'));
  const db = new Database(folder);
  prepareDemo(db);
  const published = () => db.column<number>('SELECT published_at FROM cards ORDER BY id');
  const commented = () => db.value<number>('SELECT created_at FROM comments ORDER BY id DESC LIMIT 1')!;
  const [before, comment] = [published(), commented()];
  new Outbox({ db, channels: { send() {} } } as unknown as ConstructorParameters<typeof Outbox>[0]).card(1);

  // As if the first start had been a month ago.
  db.run("UPDATE settings SET value = value - ? WHERE name = 'demo_clock'", [30 * day]);
  prepareDemo(db);
  const moved = published().map((time, n) => Math.round((time - before[n]) / day));
  expect(moved).toEqual([0, ...Array(before.length - 1).fill(30)]);
  expect(Math.round((commented() - comment) / day)).toBe(30);

  db.close();
  await rm(folder, { recursive: true });
});

test('every kind of card, text and attachment stands in the feed of the main member', async () => {
  const server = await openTestServer();
  const asha = await server.signIn('asha');
  const { data } = await asha.get<{ stories: FeedItem[] }>('/me/feed?page_size=200');
  const has = (what: (card: FeedItem) => boolean) => data.stories.some(what);
  const by = (name: string) => data.stories.filter(({ feed }) => feed.user.name === name);
  const kinds = (cards: FeedItem[]) =>
    new Set(cards.map(({ feed }) => feed.poll_type ?? feed.review_type ?? feed.type)).size;

  expect(data.stories.length).toBeGreaterThan(45);
  expect(by('Asha Menon').length).toBeGreaterThanOrEqual(12);
  expect(by('Night Owl').length).toBeGreaterThanOrEqual(6);
  expect([kinds(data.stories), kinds(by('Asha Menon'))]).toEqual([7, 7]);
  const attached = data.stories.flatMap(({ feed }) => feed.attachments);
  expect(new Set(attached.map(file => file.attachment_type)).size).toBe(4);
  for (const { url } of new Map(attached.map(file => [file.url, file])).values())
    expect((await fetch(url)).status, url).toBe(200);
  expect([130, 140].map(length => has(({ feed }) => feed.description.length === length))).toEqual([true, true]);
  expect(has(({ feed }) => feed.comments.length >= 60)).toBe(true);
  expect(has(({ feed }) => feed.opinions_count === 25)).toBe(true);
  expect(has(({ feed }) => !!feed.link_preview?.image)).toBe(true);
  await server.close();
});
