/*
 * Exercises the routes of the card menu over HTTP, with five clients for four members on one test
 * server. Cards are published and read back through the routes, so the checks see what a client
 * sees. The server and its data are shared by all tests: cards of earlier tests stay in the feeds,
 * which is why the checks look at the newest cards or go by title.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { FeedItem } from '../../src/records/card.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let asha: Client;
let ashaMasked: Client;
let ben: Client;
let chitra: Client;
let fatima: Client;
let designCircle: string;

// Asha founds and leads the private Design Circle, Fatima leads it, Ben is a member, Chitra a stranger.
beforeAll(async () => {
  server = await openTestServer();
  [asha, ben, chitra, fatima] = await Promise.all(['asha', 'ben', 'chitra', 'fatima'].map(server.signIn));
  // The mask signs in with the same token under another prefix, so asha and ashaMasked are two
  // identities of one member.
  ashaMasked = server.client(asha.token.replace('member.', 'mask.'));
  designCircle = (await asha.post('/user/zones/grouped', { s: 'Design Circle' })).data[0].id;
});
afterAll(() => server.close());

/**
 * Takes the first story of the feed for the new card, since the newest comes first. Calls of one
 * test have to be awaited in turn, or the card of another call might stand there.
 */
async function publish(as: Client, title: string, more: object = {}): Promise<FeedItem> {
  await as.post('/story/post/create', { title: b64(title), ...more });
  return (await as.get('/me/feed?page=1')).data.stories[0];
}
const read = async (as: Client, id: string) => as.get<FeedItem>(`/feed/story/${id}`);
/**
 * The edit route takes both fields, so an edit made with this helper also empties the description.
 */
const edited = (title: string) => ({ title: b64(title), description: b64('') });

test('who may do what to a card of a private zone', async () => {
  const { feed } = await publish(ben, 'Private draft', { zone_id: designCircle });
  const requests: [string, object][] = [
    ['edit', edited('Mine now')],
    ['delete', {}],
    ['pincard/toggle', { zone_id: designCircle }],
    ['report/abuse', {}],
    ['share/count/increment', { channel: 'email' }],
  ];
  const answers = async (as: Client) =>
    Promise.all(requests.map(async ([path, body]) => (await as.post(`/story/${feed.id}/${path}`, body)).httpStatus));

  // A stranger gets 404 rather than 403, so the answers do not tell that the card exists.
  expect(await answers(chitra)).toEqual([404, 404, 404, 404, 404]);
  // Leading the zone allows pinning but not changing or deleting the words of another member,
  // while reporting and sharing are open to whoever sees the card.
  expect(await answers(fatima)).toEqual([403, 403, 200, 200, 200]);
  expect((await ben.post(`/story/${feed.id}/pincard/toggle`, { zone_id: designCircle })).httpStatus).toBe(403);
  // Only Fatima's requests got through: her one toggle pinned the card and her one share was
  // counted. Neither Chitra's refused requests nor Ben's refused toggle changed anything.
  expect((await read(ben, feed.id)).data.feed).toMatchObject({ title: 'Private draft', pinstatus: true, shares: 1 });

  expect((await ben.post(`/story/${feed.id}/delete`)).status).toBe(1);
  // Deleted cards are gone for their author as well.
  expect((await read(ben, feed.id)).httpStatus).toBe(404);
});

test('a new pin replaces the old one, and a card is pinned in its own zone only', async () => {
  const first = await publish(asha, 'First', { zone_id: designCircle });
  const second = await publish(asha, 'Second', { zone_id: designCircle });
  const elsewhere = await publish(asha, 'Elsewhere');
  const toggle = (item: FeedItem) => asha.post(`/story/${item.feed.id}/pincard/toggle`, { zone_id: designCircle });
  const pins = () =>
    Promise.all([first, second].map(async ({ feed }) => (await read(asha, feed.id)).data.feed.pinstatus));

  await toggle(first);
  await toggle(second);
  expect(await pins()).toEqual([false, true]);
  // Asha leads the zone and wrote the card, yet it lies outside the zone, so the zone has no such
  // card to pin.
  expect((await toggle(elsewhere)).httpStatus).toBe(404);
  // Toggling the card that is pinned takes the pin away and does not bring back the first one.
  await toggle(second);
  expect(await pins()).toEqual([false, false]);
});

test('a member edits what either identity wrote, and the card stays the identity’s', async () => {
  const { feed } = await publish(ashaMasked, 'Half a thougt');
  // The open identity edits a card of the mask. Ben must still see the mask's name afterwards, and
  // the link in the new title must have produced a preview.
  expect((await asha.post(`/story/${feed.id}/edit`, edited('Half a thought: https://example.org/half'))).status).toBe(
    1,
  );
  const { data } = await read(ben, feed.id);
  expect(data.feed).toMatchObject({ title: 'Half a thought: https://example.org/half', user: { name: 'Night Owl' } });
  expect(data.feed.link_preview?.title).toBe('Half');
  // A title of blanks counts as missing.
  expect((await asha.post(`/story/${feed.id}/edit`, edited(' '))).httpStatus).toBe(400);
});

test('whoever an edit mentions hears of it from the identity that wrote the card', async () => {
  const { feed } = await publish(ashaMasked, 'Thank you');
  const { data: profile } = await ben.get('/me/profile');
  await ben.post('/me/device/register', { device_id: 'phone', platform: 'android' });
  // Emptied in place, so that only lines printed by the two edits below are compared.
  server.printed.length = 0;
  await asha.post(`/story/${feed.id}/edit`, edited(`Thank you, @[${profile.id}]`));
  // Ben was already mentioned in the text before this edit, so it must not notify him a second
  // time.
  await asha.post(`/story/${feed.id}/edit`, edited(`Thank you again, @[${profile.id}]`));
  expect(server.printed).toEqual([expect.stringContaining('Night Owl mentioned you')]);
});

// Covers the three ways to change shared words: creating a copy with other words, editing one's
// own copy, and editing a copy made by the author's own mask.
test('nobody puts words into the mouth of the first author, not even the author’s mask', async () => {
  const { feed } = await publish(asha, 'My own words', { description: b64('And a few more') });
  const again = { original_story_id: feed.id };
  // The app puts title and description of the first card into the new title.
  const copy = await publish(ben, 'My own words. And a few more', again);
  expect(copy.feed.originally_posted_user?.name).toBe('Asha Menon');
  const refused = [
    await ben.post('/story/post/create', { title: b64('Other words'), ...again }),
    await ben.post(`/story/${copy.feed.id}/edit`, edited('Other words')),
  ];
  // The copy itself is accepted because its words are the same. Only the edit is refused, although
  // the same member is behind both identities.
  const masked = await publish(ashaMasked, 'My own words', again);
  refused.push(await ashaMasked.post(`/story/${masked.feed.id}/edit`, edited('Other words')));
  expect(refused.map(answer => answer.httpStatus)).toEqual([403, 403, 403]);
});

test('a removed or reported card leaves that member’s feed and no other list', async () => {
  const removed = await publish(ben, 'To be removed');
  const reported = await publish(ben, 'To be reported');
  const titles = async (as: Client) =>
    (await as.get('/me/feed?page=1')).data.stories.map((item: FeedItem) => item.feed.title);
  // The id of what is read here names Asha's feed entry, not the card, which has its own id in
  // feed.id. Chitra therefore cannot use it, although the card is public.
  const { data } = await read(asha, removed.feed.id);
  expect((await chitra.post(`/feed/${data.id}/delete`)).httpStatus).toBe(404);
  await asha.post(`/feed/${data.id}/delete`);
  await asha.post(`/story/${reported.feed.id}/report/abuse`);

  expect(await titles(asha)).not.toEqual(expect.arrayContaining(['To be removed']));
  expect(await titles(asha)).not.toEqual(expect.arrayContaining(['To be reported']));
  expect((await titles(ben)).slice(0, 2)).toEqual(['To be reported', 'To be removed']);
  // Reporting hides the card from the feed, but it can still be opened by its id.
  expect((await read(asha, reported.feed.id)).status).toBe(1);

  const gone = await publish(ben, 'To be deleted by its author');
  // The entry's id has to be fetched before Ben deletes the card, as the card cannot be read
  // afterwards. Removing the entry then still counts as a success.
  const { id } = (await read(asha, gone.feed.id)).data;
  await ben.post(`/story/${gone.feed.id}/delete`);
  expect((await asha.post(`/feed/${id}/delete`)).status).toBe(1);
});

test('a showcase goes on with its link, and only a showcase does', async () => {
  const { data } = await ben.post('/story/search', { search_string: 'kitchen garden on a balcony' });
  const [{ feed }] = data.stories as FeedItem[];
  const share = (id: string) =>
    ben.post('/story/showcase/create', {
      cover_image: feed.cover_image?.url,
      description: b64(feed.description),
      title: b64(feed.title),
      hashtags: feed.hashtags,
      original_story_id: id,
      zone_id: '',
    });
  expect((await share(feed.id)).status).toBe(1);
  const [copy] = (await ben.get('/me/feed?page=1')).data.stories as FeedItem[];
  const { type, title, link, domain, cover_image, hashtags } = feed;
  expect(copy.feed).toMatchObject({ type, title, link, domain, cover_image, hashtags, original_story_id: feed.id });
  // An ordinary post with the very title of the showcase is refused, so it is the kind of the
  // shared card that decides, not its words.
  const post = await publish(ben, feed.title);
  expect((await share(post.feed.id)).httpStatus).toBe(400);
});
