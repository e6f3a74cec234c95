/*
 * Checks the seeded community through the answers of test servers: what a restart changes, who
 * gets in, and whether the stories offer enough to show. Tests with a restart make a folder of
 * their own, close one server before they open the next on it, and remove the folder at the end.
 * Many limits here are counts of what the stories contain, so cutting or adding stories can fail a
 * test without any change to the code.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { FeedItem } from '../../src/records/card.ts';
import type { ChatListItem, ChatMessage } from '../../src/records/chats.ts';
import type { ZoneHashtag } from '../../src/records/hashtags.ts';
import type { Notification } from '../../src/records/notifications.ts';
import type { QuizCard } from '../../src/records/prompts.ts';
import type { ZoneMentor, ZonesOverview } from '../../src/records/zones.ts';
import { day } from '../community/times.ts';
import { Database } from '../data/database.ts';
import { allCards, b64, openTestServer } from '../test-server.ts';
import { demoCode, demoMember } from './accounts.ts';
import { communityIn } from './demo.ts';

/** As if the community had last been opened a month ago. */
function aMonthLater(dataDir: string): void {
  // Opens the data in the folder directly, between the close of one server and the start of the
  // next.
  const db = new Database(dataDir);
  // Moves the stored clock back instead of faking the present, so the next start finds a gap of 30
  // days to make up for.
  db.run("UPDATE settings SET value = value - ? WHERE name = 'demo_clock'", [30 * day]);
  db.close();
}

test('a later start keeps the ages of what nobody has touched, and what was read stays read', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'merrow-'));
  let server = await openTestServer({ folder });
  let asha = await server.signIn('asha');
  // Reading is part of the test. The counts are fetched before the timelines of the private zones
  // are opened, so the first call leaves everything read and the second shows whether that has
  // lasted.
  const dates = async () => {
    const { stories_count } = (await asha.get('/me/feed')).data;
    const stories = await allCards(asha);
    const { PRIVATE } = (await asha.post<ZonesOverview>('/zone/all/overview', { s: '' })).data;
    for (const { zone } of PRIVATE.list) await asha.get(`/zone/${zone.id}/timeline`);
    const cards = stories.map(({ feed }): [string, number] => [feed.id, Date.parse(feed.published_at)]);
    const comments = stories.flatMap(({ feed }) => feed.latest_comments);
    return {
      cards: new Map(cards),
      comments: comments.map(comment => Date.parse(comment.created_at)).sort((a, b) => a - b),
      news: [stories_count, ...PRIVATE.list.map(({ count }) => count)],
      shared: stories.find(({ feed }) => feed.original_story_id)!.feed,
    };
  };
  const before = await dates();
  // A like touches the card, the one that it shares, and no other.
  await asha.post(`/story/${before.shared.id}/like`);
  await server.close();
  aMonthLater(folder);

  server = await openTestServer({ folder });
  asha = await server.signIn('asha');
  const after = await dates();
  // Whole days, so that the time the test itself takes does not count.
  const moved = (id: string) => Math.round((after.cards.get(id)! - before.cards.get(id)!) / day);
  const { id, original_story_id } = before.shared;
  expect([id, original_story_id!].map(moved)).toEqual([0, 0]);
  // The liked card and the one it shares are among these, and the limit leaves room for few
  // others. A card missing after the restart gives NaN, which is not 30 and so counts here too.
  const still = [...before.cards.keys()].filter(card => moved(card) !== 30);
  expect(still.length).toBeLessThan(5);
  // The comments are sorted by time, so this compares the newest one before with the newest one
  // after.
  expect(Math.round((after.comments.at(-1)! - before.comments.at(-1)!) / day)).toBe(30);
  // As a set the counts shrink to a single 0 only if the feed and each private zone have nothing
  // new.
  expect(new Set(after.news)).toEqual(new Set([0]));
  await server.close();
  await rm(folder, { recursive: true });
});

test('a community that began without the demo stays without it, and no public code opens it', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'merrow-'));
  let server = await openTestServer({ folder, empty: true });
  // Joins with the address of the demo's own member, so the login refused below fails although
  // that address is known here.
  const first = await server.join(demoMember);
  const { roles, fields } = (await first.get('/util/get/onboarding/labels/MERROW')).data;
  expect(fields[roles[0].value].map(({ key }: { key: string }) => key)).toContain('name');
  expect((await first.post('/user/membership/update', { name: b64('Asha') })).status).toBe(1);
  expect((await first.get('/me/feed')).data.stories).toEqual([]);
  await server.close();

  // The usual start, by somebody who forgot how it began.
  server = await openTestServer({ folder });
  const answer = await server.client().post('/user/login', { user_name: demoMember, code: demoCode });
  expect(answer).toMatchObject({ httpStatus: 400, status: 0 });
  // The token from before the restart still works, and finding a single user shows that the second
  // start added no demo members.
  expect((await server.client(first.token).post('/user/search', {})).data.users).toHaveLength(1);
  expect(communityIn(folder)).toBe('own');
  await server.close();
  await rm(folder, { recursive: true });
});

test('everybody has a picture and can save the profile as it stands, also where the demo began with other pictures', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'merrow-'));
  let server = await openTestServer({ folder });
  // Takes the folder back to an earlier state: one person gets the old picture path, and the
  // record of the migration is deleted, so the next start counts it as not yet done.
  server.rows("UPDATE identities SET image = '/demo/person-manoj.svg' WHERE image = '/demo/faces/5.svg'");
  server.rows("DELETE FROM migrations WHERE name = '080-faces.sql'");
  await server.close();

  server = await openTestServer({ folder });
  for (const name of ['asha', 'member1', 'member6']) {
    const member = await server.signIn(name);
    const { url } = (await member.get('/me/profile')).data.profile_image;
    expect((await fetch(url)).status, url).toBe(200);
    // Sends the picture back exactly as the profile gave it, as happens when somebody saves
    // without changing anything.
    expect((await member.post('/user/profile/update', { profile_image: url })).status, url).toBe(1);
  }
  await server.close();
  await rm(folder, { recursive: true });
});

test('every kind of card, text and attachment stands in the feed of the main member', async () => {
  const server = await openTestServer();
  const asha = await server.signIn('asha');
  const stories = await allCards(asha);
  const has = (what: (card: FeedItem) => boolean) => stories.some(what);
  const by = (name: string) => stories.filter(({ feed }) => feed.user.name === name);
  // Polls and reviews count by their own type, other cards by their general one, so two sorts of
  // poll are two kinds.
  const kinds = (cards: FeedItem[]) =>
    new Set(cards.map(({ feed }) => feed.poll_type ?? feed.review_type ?? feed.type)).size;

  expect(stories.length).toBeGreaterThan(45);
  expect(by('Asha Menon').length).toBeGreaterThanOrEqual(12);
  expect(by('Night Owl').length).toBeGreaterThanOrEqual(6);
  // Asha's cards are part of the feed, so equal numbers mean that she has written each of the
  // seven kinds herself.
  expect([kinds(stories), kinds(by('Asha Menon'))]).toEqual([7, 7]);
  const attached = stories.flatMap(({ feed }) => feed.attachments);
  expect(new Set(attached.map(file => file.attachment_type)).size).toBe(4);
  // The map is keyed by address, so a file attached to several cards is fetched once.
  for (const { url } of new Map(attached.map(file => [file.url, file])).values())
    expect((await fetch(url)).status, url).toBe(200);
  // These are exact lengths, so editing the text of the one card that has such a length can fail
  // this line.
  expect([130, 140].map(length => has(({ feed }) => feed.description.length === length))).toEqual([true, true]);
  expect(has(({ feed }) => feed.comments.length >= 60)).toBe(true);
  expect(has(({ feed }) => feed.opinions_count === 25)).toBe(true);
  expect(has(({ feed }) => !!feed.link_preview?.image)).toBe(true);
  await server.close();
});

test('each interest that a newcomer can choose brings several cards of the last days', async () => {
  const server = await openTestServer();
  const dev = await server.signIn('dev');
  const { qcards } = (await dev.post<{ qcards: QuizCard[] }>('/qcard/list')).data;
  expect(qcards).toHaveLength(1);
  // The options of the newcomer's question are used as hashtags, so a new option needs at least
  // three cards from the last five days.
  for (const tag of qcards[0].options) {
    const { stories } = (await dev.get<{ stories: FeedItem[] }>(`/util/hashtags/feed?hashtag=${tag}`)).data;
    // The date comes without a time zone and would be read as local time; the `Z` makes it UTC.
    const fresh = stories.filter(({ feed }) => Date.parse(`${feed.published_at}Z`) > Date.now() - 5 * day);
    expect(fresh.length, tag).toBeGreaterThanOrEqual(3);
  }
  await server.close();
});

test('no link leads into nowhere', async () => {
  const server = await openTestServer();
  const asha = await server.signIn('asha');
  const answers = await Promise.all([
    allCards(asha),
    asha.post('/flash_cards/list', { app_version: '1.0.0' }),
    asha.post('/zone/all/public', { s: '' }),
  ]);
  // Searches the raw JSON, so links are found in whatever field they stand. The pattern stops at a
  // quote, a space or a backslash, since a line break in a text is written there as `\n`.
  const links = new Set(JSON.stringify(answers).match(/https?:\/\/[^/]+\/[^\s"\\]+/g));
  // Without this the loop below would pass with nothing to check, as no match gives an empty set.
  expect(links.size).toBeGreaterThan(100);
  for (const link of links) expect((await fetch(link)).status, link).toBe(200);
  await server.close();
});

test('zones, chats and notifications of the main member go beyond every page', async () => {
  const server = await openTestServer();
  const asha = await server.signIn('asha');
  const { PUBLIC, PRIVATE } = (await asha.post<ZonesOverview>('/zone/all/overview', { s: '' })).data;
  expect(PUBLIC.total).toBeGreaterThanOrEqual(14);
  // Asha has read nearly everything; others find more news than a badge can hold.
  const tara = await server.signIn('tara');
  const zonesOfTara = (await tara.post<ZonesOverview>('/zone/all/overview', { s: '' })).data;
  // The highest number of news in any one zone of the lists, not the sum over them.
  const most = ({ PUBLIC, PRIVATE }: ZonesOverview) =>
    Math.max(...[...PUBLIC.list, ...PRIVATE.list].map(({ count }) => count));
  // Tara keeps the marks that are set for everybody, while `catchUp` brings Asha nearly up to
  // date; the two limits show both sides.
  expect(most(zonesOfTara)).toBeGreaterThanOrEqual(120);
  expect(most({ PUBLIC, PRIVATE })).toBeLessThan(10);
  expect((await asha.get('/me/profile')).data.unread_messages_count).toBeLessThan(10);
  expect(PUBLIC.list.some(({ zone }) => zone.zone_meta_type)).toBe(true);
  expect(PUBLIC.list.some(({ zone }) => !zone.thumbnail_image)).toBe(true);
  const roles = await Promise.all(
    PRIVATE.list.map(async ({ zone }) => (await asha.get(`/zone/${zone.id}/status`)).data.message),
  );
  // Counts the different roles that Asha holds over her private zones; `flatMap` also takes lists
  // of roles apart.
  expect(new Set(roles.flatMap(({ role }) => role)).size).toBe(3);
  expect(roles.some(({ mute }) => mute)).toBe(true);
  expect(PRIVATE.list.some(({ zone }) => zone.members_count === 8 && zone.member_limit === 10)).toBe(true);
  expect(PRIVATE.list.some(({ zone }) => zone.members_count >= 60)).toBe(true);

  // This is the zone that `catchUp` leaves out, so something is still unread for Asha here.
  const circle = PRIVATE.list.find(({ zone }) => zone.name === 'Design Circle')!.zone;
  // Five cards on the third page prove that the timeline goes on after two pages.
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
  // Depends on `unread` in the chat stories, which `markRead` turns into read marks.
  expect(personal.filter(({ user }) => user.unread)).toHaveLength(3);
  const { id } = personal[0].chat;
  // Four pages of 20 hold 80 messages at most. With 70 or more, at least ten of them stand on the
  // fourth page.
  const pages = await Promise.all(
    [1, 2, 3, 4].map(page => asha.post<ChatMessage[]>(`/chat/${id}/messages`, { page, page_size: 20 })),
  );
  const messages = pages.flatMap(({ data }) => data);
  expect(messages.length).toBeGreaterThanOrEqual(70);
  const links = messages.flatMap(({ message }) => message.match(/http:\S+/g) ?? []);
  for (const link of links) expect((await fetch(link)).status, link).toBe(200);
  // Takes the first message with a meeting in its preview. That has to be the running one and not
  // the ended one, or the check for `Active` below fails.
  const running = messages.find(({ link_preview }) => link_preview?.url?.includes('/meet/'))!;
  // Reads the id out of the link that `addMeeting` has built, where it stands between `/meet/` and
  // `?pwd=`.
  const [, meeting] = running.message.match(/\/meet\/(\d+)\?pwd=/)!;
  expect((await asha.get(`/zone/meeting/available/${meeting}`)).data.message).toBe('Active');

  // The large page brings the notifications in one answer, so the number and the kinds below are
  // not cut off by a smaller page.
  const { notifications } = (await asha.get<{ notifications: Notification[] }>('/me/notification/list?page_size=200'))
    .data;
  expect(notifications.length).toBeGreaterThanOrEqual(60);
  expect(new Set(notifications.map(({ notification_type }) => notification_type)).size).toBe(9);
  // Asked after the list was fetched, so fetching the list must not reset the number of new ones.
  expect((await asha.get('/me/profile')).data.new_notification_count).toBe(5);
  await server.close();
});
