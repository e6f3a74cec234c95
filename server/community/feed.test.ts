/*
 * Checks through requests to one test server who finds which card in the feed, and what a mask may
 * learn from the lists it reads. Ten members sign in once and their clients are shared: cards,
 * follows and zones made in one test are still there in the next, so the order of the tests
 * counts. A typical test writes a card as one member and reads the lists of others. Some states,
 * such as a member who has left, are set directly in the database.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
/**
 * The type promises a client for whatever key, but a name that isn't signed in below gives
 * undefined and fails at its first request.
 */
const as: Record<string, Client> = {};
beforeAll(async () => {
  server = await openTestServer();
  for (const name of ['asha', 'ben', 'chitra', 'esha', 'fatima', 'gurpreet', 'lakshmi', 'meera', 'noor', 'zoya'])
    as[name] = await server.signIn(name);
});
afterAll(() => server.close());

const tag = (name: string) => ({ hashtag: b64(name), language: 'english' });

async function zone(name: string): Promise<string> {
  return (await as.asha.post('/user/zones/grouped', { s: name })).data[0].id;
}

/**
 * Reads the 50 newest cards. That a title is missing therefore proves something just for a card
 * written shortly before, which would stand near the top.
 */
async function feedOf(name: string): Promise<string[]> {
  const { data } = await as[name].get('/me/feed?page=1&page_size=50');
  return data.stories.map((item: { feed: { title: string } }) => item.feed.title);
}

// Asha founds and leads the private Design Circle; Ben, Fatima and Meera are in it.
test.each([
  { card: 'for everybody', body: {}, reaches: ['asha', 'ben', 'chitra', 'noor'], misses: [] },
  {
    card: 'with a tag',
    body: { hashtags: [tag('C++')] },
    reaches: ['asha', 'chitra', 'meera'],
    misses: ['ben', 'noor'],
  },
  {
    card: 'with tags in a private zone',
    zone: 'Design Circle',
    body: { hashtags: [tag('design'), tag('books')] },
    reaches: ['asha', 'fatima', 'meera'],
    misses: ['ben', 'chitra', 'noor'],
  },
  {
    card: 'to all members of a zone',
    zone: 'Design Circle',
    body: { hashtags: [tag('allmembers')] },
    reaches: ['ben', 'fatima', 'meera'],
    misses: ['chitra', 'gurpreet'],
  },
  {
    card: 'for an age band',
    body: { target_method: 'age_range', target_values: { min: 50, max: 120 }, hashtags: [tag('books')] },
    reaches: ['asha', 'lakshmi'],
    misses: ['chitra', 'noor'],
  },
  {
    card: 'for a city',
    body: { target_method: 'location', target_values: { city: 'bengaluru' }, hashtags: [tag('running')] },
    reaches: ['meera'],
    misses: ['zoya'],
  },
])('a card $card reaches $reaches and not $misses', async ({ card, zone: name, body, reaches, misses }) => {
  const zone_id = name ? await zone(name) : '';
  // The empty hashtags come before the body, so that a row with tags replaces them. The row's name
  // serves as title and is what the feeds are searched for.
  expect(await as.asha.post('/story/post/create', { title: b64(card), hashtags: [], ...body, zone_id })).toMatchObject({
    status: 1,
  });
  // The second argument of expect names the member when a check fails.
  for (const member of reaches) expect(await feedOf(member), member).toContain(card);
  for (const member of misses) expect(await feedOf(member), member).not.toContain(card);
});

test('what was written while the clock was ahead lies below what comes once it is right', async () => {
  const { id } = (await as.asha.get('/me/profile')).data;
  const write = (title: string) => as.ben.post('/story/post/create', { title: b64(`${title} @[${id}]`), hashtags: [] });
  // Puts the clock 7 × 86,400,000 ms ahead, which is a week. Timers stay real, since the request
  // still has to run and be answered.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 7 * 86_400_000 });
  await write('Next week');
  vi.useRealTimers();
  // Each look at the clock takes a moment.
  let now = Date.now();
  // Each reading is one millisecond after the last, so no two moments within the request are
  // equal. The card still gets an earlier time than the one written a week ahead.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => ++now);
  await write('Today');
  clock.mockRestore();
  const [today, nextWeek] = (await as.ben.get('/me/feed')).data.stories.map((item: any) => item.feed); // eslint-disable-line @typescript-eslint/no-explicit-any
  expect([today, nextWeek].map(card => card.title.split(' {')[0])).toEqual(['Today', 'Next week']);
  const { notifications } = (await as.asha.get('/me/notification/list')).data;
  const told: string[] = notifications.map((one: { data: { story_id: string } }) => one.data.story_id);
  // Both titles mention Asha, so her notifications must follow the same order as the feed. Other
  // notifications are filtered out; a second one for either card would make the lists differ.
  expect(told.filter(id => [today.id, nextWeek.id].includes(id))).toEqual([today.id, nextWeek.id]);
});

test('a card for the members of a zone never becomes one for everybody', async () => {
  // Without further arguments the card has no zone and carries nothing but the audience mark.
  const publish = (who: string, title: string, zone_id = '', mark = 'AllMembers') =>
    as[who].post('/story/post/create', { title: b64(title), hashtags: [tag(mark)], zone_id });
  const open = await zone('Bengaluru Makers');
  // Neither another mark in the title, nor this zone, nor a space and # before the mark makes up
  // for a real tag. In the Design Circle the same mark was accepted in the table above.
  const refused = [
    await publish('asha', 'Just us'),
    await publish('asha', '#allfollowers'),
    await publish('asha', 'We', open),
    await publish('asha', 'Us', '', ' #allmembers'),
  ];
  // A card that was accepted by mistake would give undefined here and fail the comparison.
  expect(refused.map(({ error }) => error?.message)).toEqual(
    Array(4).fill('To post the card, add at least one #tag..'),
  );
  // The #word in the title counts as a tag, so the card has somebody to reach although no zone is
  // given.
  expect((await publish('asha', 'Just us and #chess')).status).toBe(1);
});

test('under the mask no card comes that reaches only a few: an answer would tell whose mask it is', async () => {
  const { asha, noor } = as;
  // The same account under its other identity. If the token didn't contain the replaced part, this
  // would be Asha as a member, and the four cards below would show up.
  const mask = server.client(asha.token.replace('member.', 'mask.'));
  const titles = (cards: any[]): string[] => cards.map(item => item.feed.title); // eslint-disable-line @typescript-eslint/no-explicit-any
  const home = async (who: Client) => titles((await who.get('/me/feed?page=1&page_size=20')).data.stories);
  const publish = (who: Client, title: string, more: object) =>
    who.post('/story/post/create', { title: b64(title), hashtags: [], ...more });

  const aimed = { hashtags: [tag('design')] };
  // For a mask the feed query takes age -1 and an empty city: -1 isn't between 30 and 40, and an
  // empty city fits no place. As a member Asha fits both cards.
  await publish(noor, 'Who is 35?', { ...aimed, target_method: 'age_range', target_values: { min: 30, max: 40 } });
  await publish(noor, 'Who lives here?', { ...aimed, target_method: 'location', target_values: { city: 'Bengaluru' } });
  // Asha is the one follower so far, which is under the five that a mask needs. She must follow
  // enough tags for her feed to be a chosen one, or everything public would come under the mask
  // too.
  await asha.post('/user/hashtags/follow', { hashtags: [tag('sextants')] });
  await publish(noor, 'Who has a sextant?', { hashtags: [tag('sextants')] });
  // A zone that is open to everybody, and has two members.
  const { id } = (await noor.post('/zone/create', { name: b64('Sailors') })).data.zone;
  server.rows("UPDATE zones SET zone_type = 'PUBLIC' WHERE id = ?", [id]);
  const join = (...members: Client[]) => Promise.all(members.map(who => who.post(`/zone/${id}/join`)));
  await join(asha);
  await publish(noor, 'Who sails?', { zone_id: id, hashtags: [tag('allmembers')] });
  const few = ['Who sails?', 'Who has a sextant?', 'Who lives here?', 'Who is 35?'];
  // Asha must see all four first: otherwise their absence under the mask could just mean that they
  // were never written or lie beyond page 1.
  expect(await home(asha)).toEqual(expect.arrayContaining(few));
  expect((await home(mask)).filter(title => few.includes(title))).toEqual([]);

  // With Asha these four make five followers and five zone members beside the author Noor, exactly
  // the least number that counts as many.
  const others = ['ben', 'chitra', 'meera', 'zoya'].map(name => as[name]);
  for (const who of others) await who.post('/user/hashtags/follow', { hashtags: [tag('sextants')] });
  await join(...others);
  expect(await home(mask)).toEqual(expect.arrayContaining(['Who sails?', 'Who has a sextant?']));
  // Who has left reads nothing.
  const change = (status: string) =>
    server.rows("UPDATE members SET status = ? WHERE email = 'meera@example.org'", [status]);
  change('deleted');
  // And whoever asks is none of those who could answer.
  await noor.post('/user/hashtags/follow', { hashtags: [tag('sextants')] });
  // Without Meera four active followers are left. Noor now follows the tag too, but as the card's
  // author she isn't counted, so it stays at four.
  expect(await home(mask)).not.toContain('Who has a sextant?');
  change('active');
});

test('under the mask cards of private zones stand on the page of their zone alone', async () => {
  const { asha, ben } = as;
  const mask = server.client(asha.token.replace('member.', 'mask.'));
  const zone_id = await zone('Design Circle');
  const { id } = (await ben.get('/me/profile')).data;
  // One copy goes into the private zone and one to no zone, under the same title, so that the
  // lists can be compared by counting.
  for (const more of [{ zone_id }, {}]) {
    await ben.post('/story/post/create', { title: b64('Crooked lines'), hashtags: [tag('design')], ...more });
  }
  const lists = async (who: Client) => {
    // Behind the pinned one.
    const [, { feed }] = (await who.get(`/zone/${zone_id}/timeline`)).data;
    expect(feed.title).toBe('Crooked lines');
    // The results keep the order of these requests, and the expected numbers below stand in that
    // order.
    const found = await Promise.all([
      who.get('/me/feed?page=1'),
      who.post('/story/search', { search_string: 'crooked' }),
      who.get('/util/hashtags/feed?hashtag=design'),
      who.get(`/user/${id}/collection`),
      who.get(`/story/${feed.id}/related`),
    ]);
    return found.map(({ data }) => data.stories.filter((item: any) => item.feed.title === 'Crooked lines').length); // eslint-disable-line @typescript-eslint/no-explicit-any
  };
  // The card itself isn't related to itself.
  expect(await lists(asha)).toEqual([2, 2, 2, 2, 1]);
  // The mask loses the zone's copy in the first four lists. The last starts from that copy and so
  // finds the other one for both. The timeline of the zone itself still opens under the mask.
  expect(await lists(mask)).toEqual([1, 1, 1, 1, 1]);
  const counted = async (who: Client) => {
    const asked = { search_string: b64('design'), group_type: 'WORK', filter_by: 'FOLLOWED' };
    return (await who.post('/util/search/hashtags', asked)).data.hashtags[0].hashtag.stories_count;
  };
  // Asha's number adds the cards of her private zones to the public ones; the mask gets the public
  // ones alone.
  expect(await counted(mask)).toBeLessThan(await counted(asha));
  const { stories } = (await mask.get(`/util/hashtags/feed?hashtag=design&zone_id=${zone_id}`)).data;
  expect(stories[0].feed.title).toBe('Crooked lines');
});

test('every public card comes until the member follows five tags', async () => {
  const { esha } = as;
  await as.ben.post('/story/post/create', { title: b64('Tagged for few'), hashtags: [tag('somethingrare')] });
  expect((await feedOf('esha'))[0]).toBe('Tagged for few');
  // Four tags are still too few to narrow the feed, and the fifth below does it. This holds as
  // long as Esha follows no others beforehand.
  await esha.post('/user/hashtags/follow', { hashtags: ['tea', 'chess', 'sleep', 'yoga'].map(tag) });
  expect((await feedOf('esha'))[0]).toBe('Tagged for few');
  await esha.post('/user/hashtags/follow', { hashtags: [tag('guitar')] });
  expect(await feedOf('esha')).not.toContain('Tagged for few');
});

test('pages follow on one another, and only cards by others count as new', async () => {
  const { asha } = as;
  // Reading page 1 marks what is there as seen, so the count below starts from here.
  await asha.get('/me/feed?page=1&page_size=3');
  await as.ben.post('/story/post/create', { title: b64('News') });
  await asha.post('/story/post/create', { title: b64('My own') });
  const first = (await asha.get('/me/feed?page=1&page_size=3')).data;
  const second = (await asha.get('/me/feed?page=2&page_size=3')).data;
  // Ben's card counts and Asha's own doesn't. Page 2 repeats the number of page 1; counted anew it
  // would be 0.
  expect([first.stories_count, second.stories_count]).toEqual([1, 1]);
  // One page of six must equal two pages of three, without a gap or a card twice.
  const both = (await asha.get('/me/feed?page=1&page_size=6')).data.stories;
  expect([...first.stories, ...second.stories].map(item => item.id)).toEqual(
    both.map((item: { id: string }) => item.id),
  );
  expect((await asha.get('/me/feed?page=500')).data.stories).toEqual([]);
});

test('a card of a private zone is nowhere to be found for strangers', async () => {
  const { data } = await as.asha.get('/me/feed?page_size=50');
  // Needs a card of this zone among the 50 newest; without one the destructuring fails before
  // anything is checked.
  const { feed } = data.stories.find(
    (item: { feed: { zone?: { name: string } } }) => item.feed.zone?.name === 'Design Circle',
  );
  for (const request of [
    as.chitra.get(`/feed/story/${feed.id}`),
    as.chitra.post(`/story/${feed.id}/like`),
    as.chitra.post(`/story/${feed.id}/comment`, { description: b64('Hi') }),
  ]) {
    // Reading, liking and commenting all answer as if there were no such card, rather than with a
    // refusal that would confirm it.
    expect((await request).httpStatus).toBe(404);
  }
});

test('a card that names somebody who was removed from the database can still be read by all', async () => {
  const fay = await server.join('fay@example.org');
  await fay.post('/user/membership/update', { name: b64('Fay') });
  const { id } = (await fay.get('/me/profile')).data;
  await as.asha.post('/story/post/create', { title: b64(`Welcome @[${id}]`), hashtags: [] });
  server.rows("DELETE FROM members WHERE email = 'fay@example.org' RETURNING email");
  // The mention outlives its member: the title still comes, with a general word where the name
  // stood.
  expect((await feedOf('ben'))[0]).toBe('Welcome @User');
});
