/*
 * Checks over HTTP how #tags are made, sorted, followed, listed, suggested and counted, and which
 * members get to see them. All tests share one server and its data, set up once before the first
 * of them, and what a test leaves behind is still there for the next. That is why nearly every
 * test works with tag names and titles of its own. The small helpers build request bodies, with
 * names in Base64, and boil the answers down to names and numbers that are easy to compare.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { FeedItem } from '../../src/records/card.ts';
import type { HashtagEntry } from '../../src/records/hashtags.ts';
import type { MemberSummary } from '../../src/records/members.ts';
import type { ZonesOverview } from '../../src/records/zones.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let asha: Client;
let ashaMasked: Client;
let ben: Client;
let chitra: Client;

beforeAll(async () => {
  server = await openTestServer();
  [asha, ben, chitra] = await Promise.all(['asha', 'ben', 'chitra'].map(server.signIn));
  // The same sign-in under the mask: only the beginning of the token differs, and what is
  // published through this client shows the avatar's name instead of Asha's.
  ashaMasked = server.client(asha.token.replace('member.', 'mask.'));
});
afterAll(() => server.close());

const tag = (name: string, hashtag_type?: string) => ({ hashtag: b64(name), language: 'english', hashtag_type });
const names = (entries: HashtagEntry[]) => entries.map(entry => entry.hashtag.name);
const follow = (as: Client, ...tags: string[]) =>
  as.post('/user/hashtags/follow', { hashtags: tags.map(name => tag(name)) });
const publish = (as: Client, title: string, tags: string[], zone_id = '') =>
  as.post('/story/post/create', { title: b64(title), hashtags: tags.map(name => tag(name)), zone_id });

/**
 * The fields in `more` come last and so replace the defaults, such as page or group. The default
 * group WORK also finds tags that are sorted as BOTH or not at all.
 */
async function list(as: Client, filter_by: string, search = '', more: object = {}) {
  const body = { search_string: b64(search), page: 1, page_size: 50, group_type: 'WORK', filter_by, ...more };
  const { data } = await as.post<{ hashtags: HashtagEntry[]; total_count: number }>('/util/search/hashtags', body);
  return { names: names(data.hashtags), total: data.total_count, entries: data.hashtags };
}

test('a new tag has no category until somebody sorts it, and its first spelling stays', async () => {
  // The first two names differ only in capitals and "#", so they must end up as one tag.
  // 'allmembers' passes the filter below as well, and would show up there if it were reported as
  // uncategorised.
  await follow(ben, 'BeeKeeping', '#beekeeping', 'allmembers');
  const uncategorised = async (as: Client) =>
    names((await as.get('/user/hashtags/uncategorised')).data.uncategoriesed_tags);
  expect((await uncategorised(ben)).filter(name => /bee|all/i.test(name))).toEqual(['BeeKeeping']);
  expect(await uncategorised(chitra)).not.toContain('BeeKeeping');
  // Until then the others find it in either of the two.
  for (const group_type of ['WORK', 'LIFE'])
    expect((await list(chitra, 'NEW', 'beek', { group_type })).names).toEqual(['BeeKeeping']);

  // The category goes out in small letters on purpose, since the route accepts it in either case.
  expect((await ben.post('/hashtags/edit/group_type', { hashtags: [tag('beekeeping', 'work')] })).status).toBe(1);
  expect(await uncategorised(ben)).not.toContain('BeeKeeping');
  expect((await list(ben, 'FOLLOWED', 'BEEK')).entries).toEqual([
    {
      hashtag: { name: 'BeeKeeping', hashtag_group_type: 'WORK', followers_count: 1, stories_count: 0 },
      is_following: true,
    },
  ]);
  // Ben has already sorted the tag as WORK, and a category is written only while there is none.
  // This LIFE therefore changes nothing, and the list of group WORK below still holds the tag.
  await chitra.post('/hashtags/edit/group_type', { hashtags: [tag('beekeeping', 'life')] });
  expect((await list(ben, 'FOLLOWED')).names).toContain('BeeKeeping');
  // Adding it to the other category follows it and changes nothing for the others.
  await chitra.post('/user/hashtags/add', { group_type: 'LIFE', hashtags: [tag('BEEKEEPING')] });
  expect((await list(chitra, 'POPULAR', 'beek')).entries[0].hashtag).toMatchObject({ followers_count: 2 });
});

test('the lists hold what they say, page by page', async () => {
  await follow(ben, 'welding');
  await ben.post('/hashtags/edit/group_type', { hashtags: [tag('welding', 'both')] });
  expect((await list(ben, 'FOLLOWED')).names).toContain('welding');
  expect((await list(ben, 'RECOMMENDED')).names).not.toContain('welding');
  // NEW puts the latest made tag first. Ben sees it there already because he follows it, although
  // no card has it yet.
  expect((await list(ben, 'NEW')).names[0]).toBe('welding');

  // To others it is news once somebody uses it.
  expect((await list(chitra, 'NEW')).names).not.toContain('welding');
  // A single follower doesn't make a tag news for others: that takes at least two, or a card.
  // Ben's card is what brings it into Chitra's list.
  await publish(ben, 'My first seam', ['welding']);
  expect((await list(chitra, 'NEW')).names[0]).toBe('welding');

  // The page is large enough for the whole list, so its length must equal the total. Page 2 of
  // size 4 skips (2 - 1) * 4 = 4 entries and must match slice(4, 8) of it.
  const all = await list(asha, 'POPULAR', '', { page_size: 1000 });
  expect(all.total).toBe(all.names.length);
  const second = await list(asha, 'POPULAR', '', { page: 2, page_size: 4 });
  expect(second).toMatchObject({ names: all.names.slice(4, 8), total: all.total });
  const followers = all.entries.map(entry => entry.hashtag.followers_count);
  expect(followers).toEqual(followers.toSorted((a, b) => b - a));

  await ben.post('/user/hashtags/unfollow', { hashtags: [tag('Welding')] });
  expect((await list(ben, 'FOLLOWED')).names).not.toContain('welding');
  const { data } = await asha.post('/user/hashtags/grow/profile', { sort_by: 'most_followed' });
  expect(names(data.work_tags)).toEqual(expect.arrayContaining(['design', 'bengaluru']));
  expect(names(data.life_tags)).not.toContain('design');
});

test('to a card first the tags are suggested that its writer follows, then those of the own zones', async () => {
  const noa = await server.join('noa@example.org');
  const suggested = async (query = '') => (await noa.post<string[]>('/util/hashtags/similar/new', { query })).data;
  // Kept from before Noa follows anything, to know which tag leads without her own choices. Later
  // it has to stand fourth, behind the one that she follows and the two of her zone.
  const popular = await suggested();
  await follow(noa, 'origami');
  const { data } = await asha.post<ZonesOverview>('/zone/all/overview', { s: 'Corner Chess' });
  await noa.post(`/zone/${data.PUBLIC.list[0].zone.id}/join`);
  expect((await suggested()).slice(0, 4)).toEqual(['origami', 'chess', 'boardgames', popular[0]]);
  // With a query, names that begin with it come before those that only contain it, even before
  // followed ones: 'chess' matches 'ch' at position 1.
  expect((await suggested('ch'))[0]).toBe('chess');
});

test('cards of a tag reach those who may see them', async () => {
  const { data } = await asha.post('/user/zones/grouped', { s: 'Design Circle' });
  await publish(asha, 'In the open', ['c++20']);
  await publish(asha, 'Among friends', ['c++20'], data[0].id);
  const titles = async (as: Client) => {
    // Unescaped, the plus signs would be read as blanks in a query string. The capital C shows
    // that the lookup ignores case.
    const answer = await as.get<{ stories: FeedItem[] }>(`/util/hashtags/feed?hashtag=${encodeURIComponent('C++20')}`);
    return answer.data.stories.map(item => item.feed.title);
  };
  expect(await titles(ben)).toEqual(['Among friends', 'In the open']);
  expect(await titles(chitra)).toEqual(['In the open']);
  // Reads two numbers from the public card: how many cards its tag has for this member, and how
  // many related cards are offered. Ben, who sees the zone's card too, gets 2 and 1; for Chitra
  // that card must not even be counted, which leaves 1 and 0.
  const count = async (as: Client) => {
    const [item] = (await as.post<{ stories: FeedItem[] }>('/story/search', { search_string: 'in the open' })).data
      .stories;
    const [entry] = (await as.post<HashtagEntry[]>(`/story/${item.feed.id}/hashtags/list`)).data;
    const related = (await as.get<{ stories: FeedItem[] }>(`/story/${item.feed.id}/related`)).data.stories;
    return [entry.hashtag.stories_count, related.length];
  };
  expect(await count(ben)).toEqual([2, 1]);
  expect(await count(chitra)).toEqual([1, 0]);
});

test('cards that were taken down by mistake are found and counted as before once they are back', async () => {
  const { data } = await asha.post('/user/zones/grouped', { s: 'Design Circle' });
  // One public card and one in a zone, both by Ben: two cards found, two counted, but a single
  // writer, hence [2, 2, 1].
  for (const zone of ['', data[0].id]) await publish(ben, 'Nothing wrong here', ['kirigami'], zone);
  const state = async () => {
    const found = await asha.post<{ stories: FeedItem[] }>('/story/search', { search_string: 'nothing wrong here' });
    // With a search text, NEW also lists tags that have neither cards nor several followers.
    // Without it there might be no entry to read the count from once both cards are gone.
    const [entry] = (await list(asha, 'NEW', 'kirigami')).entries;
    const writers = await asha.get<MemberSummary[]>(`/util/hashtags/influencers?hashtag=${b64('kirigami')}`);
    return [found.data.stories.length, entry.hashtag.stories_count, writers.data.length];
  };
  // Writes to the database directly, past all routes, so the counts have to follow from the change
  // of deleted_at itself. Null brings the cards back.
  const takeDown = (time: number | null) =>
    server.rows("UPDATE cards SET deleted_at = ? WHERE title = 'Nothing wrong here'", [time]);
  expect(await state()).toEqual([2, 2, 1]);
  // Down, back and down again: a count that missed the return, or took it twice, would be off in
  // the second or third round.
  for (const time of [1, null, 1]) {
    takeDown(time);
    expect(await state()).toEqual(time ? [0, 0, 0] : [2, 2, 1]);
  }
});

test('a mask among the influencers shows nothing of its owner', async () => {
  await publish(ashaMasked, 'One', ['gardening>>>']);
  await publish(ashaMasked, 'Two', ['gardening>>>']);
  await publish(ben, 'Three', ['gardening>>>']);
  // Clients that don't encode the "+" of Base64 are understood too.
  expect(b64('gardening>>>')).toContain('+');
  const { data } = await chitra.get<MemberSummary[]>(`/util/hashtags/influencers?hashtag=${b64('gardening>>>')}`);
  expect(data.map(member => [member.name, member.user_mode])).toEqual([
    ['Night Owl', 'AVATAR'],
    ['Ben Thomas', 'NORMAL'],
  ]);
  // Building the expected object from just these five fields makes the comparison fail as soon as
  // the mask's entry carries any other.
  const { id, name, user_mode, profile_image, country } = data[0];
  expect(data[0]).toEqual({ id, name, user_mode, profile_image, country });
  expect(id).toMatch(/^_/);
});

test('search finds cards by text, tag and the author that they show', async () => {
  await publish(ashaMasked, 'Moonlight sonata', ['pianola']);
  const found = async (search_string: string) => {
    const { data } = await ben.post<{ stories: FeedItem[] }>('/story/search', { search_string, page_size: 50 });
    // Short or empty searches can return other cards as well, so only the one of this test is
    // counted.
    return data.stories.filter(item => item.feed.title === 'Moonlight sonata').length;
  };
  const searches = [
    'LIGHT SON',
    'ianol',
    '#pianola',
    'night owl',
    'Mo',
    '',
    'Asha Menon',
    'onata moo',
    '"sonata',
    '100%',
  ];
  // In the order of the searches: parts of the title, the tag with or without "#", the avatar's
  // name and very short or empty text find the card. The name behind the mask doesn't, nor does
  // the title's end joined to its beginning, and the quote and percent sign count as plain
  // characters.
  expect(await Promise.all(searches.map(found))).toEqual([1, 1, 1, 1, 1, 1, 0, 0, 0, 0]);
  // A new avatar name applies to cards published earlier too. It stays for the rest of the file,
  // so tests that expect 'Night Owl' have to come before this one.
  await asha.post('/user/membership/update', { avatar_name: b64('Early Bird') });
  expect(await Promise.all(['early bird', 'night owl'].map(found))).toEqual([1, 0]);
});

test('a tag that only a private zone uses stands in the lists of its members and followers alone', async () => {
  // One tag belongs to the zone itself, the other, further down, to a card inside it; both ways of
  // using a tag must keep it hidden.
  const { id } = (await asha.post('/zone/create', { name: b64('Hush'), work_hashtags: [tag('layoffs-in-may')] })).data
    .zone;
  const benId = (await ben.get('/me/profile')).data.id;
  await asha.post(`/zone/${id}/invite`, { invite_members: { users: [benId] } });
  await publish(asha, 'Who hears of it?', ['layoffs-in-june'], id);
  await asha.post('/hashtags/edit/group_type', { hashtags: [tag('layoffs-in-june', 'WORK')] });
  // Names on the page, total and suggestions are checked together, because a total that included
  // hidden tags would give away that they exist.
  const seen = async (as: Client) => {
    const { names, total } = await list(as, 'NEW', 'layoffs');
    const similar = (await as.post('/util/hashtags/similar/new', { query: 'layoffs' })).data;
    return [names.length, total, similar.length];
  };
  expect([await seen(ben), await seen(chitra)]).toEqual([
    [2, 2, 2],
    [0, 0, 0],
  ]);
  await follow(chitra, 'layoffs-in-june');
  expect(await seen(chitra)).toEqual([1, 1, 1]);
  // A card outside the zone makes this tag visible to everybody, so Chitra now sees it beside the
  // one that she follows.
  await publish(ben, 'Out it is', ['layoffs-in-may']);
  expect(await seen(chitra)).toEqual([2, 2, 2]);
});

test('one member’s #tags leave room for those of others', async () => {
  const noor = await server.signIn('noor');
  // The number in front keeps the hundred names distinct, while the padding brings each to 100
  // characters.
  const long = Array.from({ length: 100 }, (_, n) => tag(`${n} `.padEnd(100, 'long')));
  const invite_members = { users: [(await chitra.get('/me/profile')).data.id] };
  await noor.post('/zone/create', { name: b64('Long words'), work_hashtags: long, invite_members });
  const [zone] = (await chitra.post('/user/zones/grouped', { s: 'long words' })).data;
  expect(zone.hashtags).toHaveLength(10);

  // Each call brings 100 new names. With the 100 of the zone above, nine calls make exactly 1000
  // for Noor, and the tenth would exceed the limit.
  const add = (n: number) => follow(noor, ...Array.from({ length: 100 }, (_, part) => `made up ${n} ${part}`));
  for (let n = 1; n < 10; n++) expect((await add(n)).status).toBe(1);
  expect((await add(10)).error?.message).toBe('Sorry, you cannot create more than 1000 #tags');
  // Following again what exists makes no new tag, so it works even at the limit; and the limit is
  // counted per maker, so Chitra can still add hers.
  expect([(await add(1)).status, (await follow(chitra, 'one more')).status]).toEqual([1, 1]);
});
