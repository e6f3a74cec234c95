import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { FeedItem } from '../../src/records/card.ts';
import type { ChatListItem, ChatMessage } from '../../src/records/chats.ts';
import type { ZoneHashtag } from '../../src/records/hashtags.ts';
import type { Notification } from '../../src/records/notifications.ts';
import type { ZoneMentor, ZonesOverview } from '../../src/records/zones.ts';
import { countNewCards } from '../community/feed.ts';
import type { Viewer } from '../community/viewer.ts';
import { markSeen, zoneTiles } from '../community/zones.ts';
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

test('what was read stays read when the dates of the demo community move', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'merrow-'));
  const db = new Database(folder);
  prepareDemo(db);
  const memberId = db.value<number>("SELECT id FROM members WHERE email = 'asha@example.org'")!;
  const viewer = { memberId, identityId: memberId } as Viewer;
  const zones = db.column<number>('SELECT zone_id FROM zone_members WHERE member_id = ?', [memberId]);
  const news = () => [countNewCards(db, viewer, 1), ...zoneTiles(db, viewer, zones).map(tile => tile.count)];
  news();
  for (const zone of zones) markSeen(db, viewer, zone);
  db.run("UPDATE settings SET value = value - ? WHERE name = 'demo_clock'", [30 * day]);
  prepareDemo(db);
  expect(new Set(news())).toEqual(new Set([0]));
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

test('zones, chats and notifications of the main member go beyond every page', async () => {
  const server = await openTestServer();
  const asha = await server.signIn('asha');
  const { PUBLIC, PRIVATE } = (await asha.post<ZonesOverview>('/zone/all/overview', { s: '' })).data;
  expect(PUBLIC.total).toBeGreaterThanOrEqual(14);
  expect(PUBLIC.list.some(({ count }) => count >= 120)).toBe(true);
  expect(PUBLIC.list.some(({ zone }) => zone.zone_meta_type)).toBe(true);
  expect(PUBLIC.list.some(({ zone }) => !zone.thumbnail_image)).toBe(true);
  const roles = await Promise.all(
    PRIVATE.list.map(async ({ zone }) => (await asha.get(`/zone/${zone.id}/status`)).data.message),
  );
  expect(new Set(roles.flatMap(({ role }) => role)).size).toBe(3);
  expect(roles.some(({ mute }) => mute)).toBe(true);
  expect(PRIVATE.list.some(({ zone }) => zone.members_count === 8 && zone.member_limit === 10)).toBe(true);
  expect(PRIVATE.list.some(({ zone }) => zone.members_count >= 60)).toBe(true);

  const circle = PRIVATE.list.find(({ zone }) => zone.name === 'Design Circle')!.zone;
  expect((await asha.get(`/zone/${circle.id}/timeline?page=3`)).data.length).toBeGreaterThanOrEqual(5);
  const tags: ZoneHashtag[] = (await asha.get(`/zone/${circle.id}/hashtags`)).data;
  expect(tags.filter(tag => tag.new)).toHaveLength(2);
  expect(new Set(tags.map(({ hashtag }) => hashtag.hashtag_group_type)).size).toBe(3);
  const { mentors } = (await asha.get<{ mentors: ZoneMentor[] }>(`/zone/${circle.id}/mentors`)).data;
  expect(mentors.length).toBeGreaterThanOrEqual(4);
  expect(mentors.filter(({ is_following }) => is_following)).toHaveLength(1);
  expect(Math.max(...mentors.map(({ mentor }) => mentor.followers_count))).toBeGreaterThanOrEqual(12);

  const list = (await asha.get<ChatListItem[]>('/chat/new/list')).data;
  const personal = list.filter(({ type }) => type === 'Personal');
  expect(personal.length).toBeGreaterThan(12);
  expect(personal.filter(({ user }) => user.unread)).toHaveLength(3);
  const { id } = personal[0].chat;
  const pages = await Promise.all(
    [1, 2, 3, 4].map(page => asha.post<ChatMessage[]>(`/chat/${id}/messages`, { page, page_size: 20 })),
  );
  const messages = pages.flatMap(({ data }) => data);
  expect(messages.length).toBeGreaterThanOrEqual(70);
  const links = messages.flatMap(({ message }) => message.match(/http:\S+/g) ?? []);
  for (const link of links) expect((await fetch(link)).status, link).toBe(200);
  const running = messages.find(({ link_preview }) => link_preview?.url?.includes('/meet/'))!;
  const [, meeting] = running.message.match(/\/meet\/(\d+)\?pwd=/)!;
  expect((await asha.get(`/zone/meeting/available/${meeting}`)).data.message).toBe('Active');

  const { notifications } = (await asha.get<{ notifications: Notification[] }>('/me/notification/list?page_size=200'))
    .data;
  expect(notifications.length).toBeGreaterThanOrEqual(60);
  expect(new Set(notifications.map(({ notification_type }) => notification_type)).size).toBe(9);
  expect((await asha.get('/me/profile')).data.new_notification_count).toBe(5);
  await server.close();
});
