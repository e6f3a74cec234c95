import { afterAll, beforeAll, expect, test } from 'vitest';
import type { FeedItem } from '../../src/records/card.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let [tara, rahul]: Client[] = [];
let [taraId, zone]: string[] = [];

beforeAll(async () => {
  server = await openTestServer();
  [tara, rahul] = await Promise.all(['tara', 'rahul'].map(server.signIn));
  taraId = (await tara.get('/me/profile')).data.id;
  zone = (await tara.post('/zone/create', { name: b64('Log book') })).data.zone.id;
  await tara.post(`/zone/${zone}/invite`, { invite_members: { users: [(await rahul.get('/me/profile')).data.id] } });
});
afterAll(() => server.close());

const publish = (title: string) =>
  tara.post('/story/post/create', { title: b64(title), hashtags: [{ hashtag: b64('allmembers') }], zone_id: zone });

type Page = (page: number, after: string) => Promise<FeedItem[]>;
const lists: Record<string, Page> = {
  'the feed': async (page, after) => (await rahul.get(`/me/feed?page=${page}&page_size=3&after=${after}`)).data.stories,
  'a search': async (page, after) =>
    (await rahul.post('/story/search', { page, page_size: 3, search_string: 'entry', after })).data.stories,
  "a member's cards": async (page, after) =>
    (await rahul.get(`/user/${taraId}/collection?page=${page}&page_size=3&after=${after}`)).data.stories,
  "a zone's cards": async (page, after) =>
    (await rahul.get(`/zone/${zone}/timeline?page=${page}&page_size=3&after=${after}`)).data,
};

test.each(Object.entries(lists))('%s neither skips nor repeats a card while others come and go', async (name, read) => {
  const titles = Array.from({ length: 12 }, (_, n) => `Entry ${n} for ${name}`).reverse();
  for (const title of titles.toReversed()) await publish(title);
  const seen: FeedItem[] = [];
  for (let page = 1; seen.length < titles.length; page++) {
    const cards = await read(page, seen.at(-1)?.id ?? '');
    expect(cards).toHaveLength(3);
    seen.push(...cards);
    // Two new ones arrive; of those just read one is removed, and the last one deleted.
    await publish('News');
    await publish('More news');
    await rahul.post(`/feed/${cards[0].id}/delete`);
    await tara.post(`/story/${cards[2].feed.id}/delete`);
  }
  expect(seen.map(({ feed }) => feed.title)).toEqual(titles);
});

test('behind a pinned card that stands alone on its page come all others', async () => {
  const [newest, second] = await lists["a zone's cards"](1, '');
  await tara.post(`/story/${second.feed.id}/pincard/toggle`, { zone_id: zone });
  const page = async (page: number, after = '') =>
    (await rahul.get(`/zone/${zone}/timeline?page=${page}&page_size=1&after=${after}`)).data[0].id;
  expect([await page(1), await page(2, second.id), await page(2)]).toEqual([second.id, newest.id, newest.id]);
});
