/*
 * Runs the routes for members against one test server, signed in as Asha, Ben and Meera. It covers
 * what a profile shows to others, how masks stay apart from their owners, how people are searched
 * for, and how invitations go out by e-mail. The tests share one database and run in order, so
 * what one changes the next ones find. A test that alters settings for everybody has to put them
 * back.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import type { MemberInfo, MemberProfile, MemberSummary } from '../../src/records/members.ts';
import { allCards, b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let asha: Client;
let ben: Client;
let meera: Client;

beforeAll(async () => {
  server = await openTestServer();
  [asha, ben, meera] = await Promise.all(['asha', 'ben', 'meera'].map(server.signIn));
});
afterAll(() => server.close());

const profile = async (who: Client) => (await who.get<MemberProfile>('/me/profile')).data;
/**
 * The same sign-in seen as the member's mask: the token differs in its prefix alone, so no second
 * sign-in is needed.
 */
const masked = (who: Client) => server.client(who.token.replace('member.', 'mask.'));
const info = async (who: Client, id: string) => (await who.get<MemberInfo>(`/user/${id}/info`)).data;
/**
 * This route takes its text in base64, unlike the other searches here, which are sent plain text.
 */
const search = async (who: Client, text: string) =>
  (await who.post('/util/search/people', { search_string: b64(text), page: 1, page_size: 50 })).data;

/** The id of Asha's mask as Ben gets it. */
async function ashasMask(): Promise<string> {
  // Asha's mask writes a card so that Ben has something to find. Its author's id is then read from
  // Ben's answer, because an id for a mask holds for the one who was given it.
  await masked(asha).post('/story/post/create', { title: b64('Written at night'), hashtags: [] });
  const { data } = await ben.post('/story/search', { search_string: 'Written at night' });
  return data.stories[0].feed.user.id;
}

test('a member shows what the fields of the role allow, and the tags that both follow', async () => {
  // The count is taken before anybody looks. Ben's look adds one and Asha's look at herself adds
  // none, so the end of the test expects exactly one more.
  const { id, profile_views } = await profile(asha);
  const seen = await info(ben, id);
  expect(seen.profile).toMatchObject({
    name: 'Asha Menon',
    attribute_2: 'Lumen Studio',
    attribute_1: '2012',
    display_location: expect.any(String),
  });
  // Hidden for alumni.
  for (const field of ['age', 'mobile_number', 'email', 'dob']) expect(seen.profile).not.toHaveProperty(field);
  const own = await profile(ben);
  // Tags that Ben does not have must not reach him, so each tag he sees has to be among his own.
  for (const { name } of [...seen.work_tags, ...seen.life_tags]) {
    expect([...own.work_tags, ...own.life_tags].map(tag => tag.name)).toContain(name);
  }
  // Without this, a profile that showed no tags would pass the loop above unnoticed.
  expect(seen.work_tags.length).toBeGreaterThan(0);
  await info(asha, id);
  expect((await profile(asha)).profile_views).toBe(profile_views + 1);
});

test('rows that the role keeps private stand in no list and on no card, and nobody is found by them', async () => {
  const { data: zones } = await asha.post('/user/zones/grouped', { s: 'Design Circle' });
  await asha.post('/story/post/create', { title: b64('Who lives near?'), hashtags: [] });
  // Gathers what one viewer learns of Asha from three places: the member list of a zone, the
  // author on a card, and the search for her neighbourhood. The card written just before has to
  // stand first in the feed.
  const seenBy = async (who: Client) => {
    const members = await who.post(`/zone/${zones[0].id}/members`, { search_string: 'Asha' });
    const { stories } = (await who.get('/me/feed?page=1')).data;
    const { users, location } = await search(who, 'Indiranagar');
    // Counts Asha in the general list and in the list by place, so being found by her place gives
    // 2.
    const found = [...users, ...location].filter(({ name }: MemberSummary) => name === 'Asha Menon').length;
    const { age, city, country } = members.data[0].user;
    return { age, city, country, place: stories[0].feed.user.display_location, found };
  };
  const place = { city: 'Bengaluru', country: 'India', place: expect.stringContaining('Indiranagar') };
  // Asha sees her own age. She finds herself 0 times because the search leaves out whoever asks.
  expect(await seenBy(asha)).toEqual({ age: expect.any(Number), ...place, found: 0 });
  expect(await seenBy(ben)).toEqual({ ...place, found: 2 });
  // Switches the visibility of one field for alumni directly in the stored settings. `json_set`
  // changes that one value and leaves the rest of the labels as they are.
  const change = (visible: 0 | 1) =>
    server.rows("UPDATE settings SET value = json_set(value, '$.fields.alumni[1].visible', ?) WHERE name = 'labels'", [
      visible,
    ]);
  change(0);
  // `toEqual` passes over undefined properties, so this says that city, country and place are all
  // gone, and that the search no longer gives the hidden place away.
  expect(await seenBy(ben)).toEqual({ found: 0 });
  expect(await seenBy(asha)).toEqual({ age: expect.any(Number), ...place, found: 0 });
  // Put back, since the later tests search by place on the same server.
  change(1);
});

test('whom a member has spoken with last comes first among those to mention, a mask never', async () => {
  const { id } = await profile(meera);
  // Ben writes to Meera first and to the mask last. If masks counted, the mask would come out on
  // top; so Meera in first place shows that it was passed over.
  for (const other of [id, await ashasMask()]) {
    const { data: chat } = await ben.post('/get/chat/user', { to_user: other });
    await ben.post(`/chat/${chat.id}/send/message`, { message: b64('Are you there?') });
  }
  const { users } = (await ben.post('/user/search', { page: 1, page_size: 7, search_string: '' })).data;
  expect(users).toHaveLength(7);
  expect(users[0].id).toBe(id);
  // Seven different ids: the person moved to the front must not turn up a second time further
  // down.
  expect(new Set(users.map((user: MemberSummary) => user.id)).size).toBe(7);
  expect(users.every((user: MemberSummary) => !user.id.startsWith('_'))).toBe(true);
});

test("a mask's record, cards and blocks lead nobody to its owner", async () => {
  const mask = await ashasMask();
  const { id } = await profile(asha);
  const seen = await info(ben, mask);
  // The keys are compared as a whole, so a field newly added to a mask's record fails here until
  // somebody decides that it may be shown.
  expect(Object.keys(seen.profile).sort()).toEqual([
    'country',
    'gender',
    'id',
    'membership_role',
    'name',
    'profile_image',
    'user_mode',
  ]);
  expect(seen).toMatchObject({
    profile: { id: mask, name: 'Night Owl', user_mode: 'AVATAR' },
    work_tags: [],
    life_tags: [],
  });

  const written = async (who: string) => (await ben.get(`/user/${who}/collection?page=1&page_size=50`)).data.stories;
  const authors = async (who: string) =>
    new Set((await written(who)).map((card: { feed: { user: { id: string } } }) => card.feed.user.id));
  // Neither collection may contain a card of the other identity, since a mixed list would tie the
  // mask to Asha.
  expect(await authors(mask)).toEqual(new Set([mask]));
  expect(await authors(id)).toEqual(new Set([id]));

  await ben.get(`/user/${mask}/block`);
  // Blocking the mask must not show on Asha's own record, or Ben could tell from it who wears the
  // mask.
  expect([(await info(ben, mask)).context.blocked, (await info(ben, id)).context.blocked]).toEqual([true, false]);
  // Blocks belong to the identity that set them: Ben's mask has not blocked anybody, though Ben
  // has.
  expect((await info(masked(ben), mask)).context.blocked).toBe(false);
  await ben.get(`/user/${mask}/unblock`);
  expect((await info(ben, mask)).context.blocked).toBe(false);
  // What stands for Asha's own mask in her app is nobody in another one.
  expect((await ben.get(`/user/${id}_mask/info`)).httpStatus).toBe(404);
  // Nobody can block themselves; the refusal shows as status 0 in the answer.
  expect((await asha.get(`/user/${id}/block`)).status).toBe(0);
});

test('who has left or was suspended is told of in the words that close the page', async () => {
  // Digs the id out of the cards as JSON text, which works as long as `id` stands directly before
  // `name` there. A name on no card makes the test fail at the `!`.
  const id = async (name: string) => {
    // Neither can be searched for; their cards and comments still name them.
    const found = JSON.stringify(await allCards(asha)).match(new RegExp(`"id":"(\\d+)","name":"${name}"`));
    return found![1];
  };
  expect((await asha.get(`/user/${await id('Farid Khan')}/info`)).error?.message).toBe('This user is inactive');
  expect((await asha.get(`/user/${await id('Gita Pillai')}/info`)).error?.message).toBe('User no longer active');
});

test('a search finds members by name, company, position and place, never by a mask', async () => {
  const found = await search(ben, 'Mar');
  // The field's name is passed as the message, so that a failure tells which of the four lists
  // fell short.
  for (const list of ['name', 'company_name', 'designation', 'location'])
    expect(found[list].length, list).toBeGreaterThan(5);
  expect(found.users).toHaveLength(50);
  // The count covers all matches, not just the 50 that fit on the page.
  expect(found.user_count).toBeGreaterThan(50);
  expect(JSON.stringify(found)).not.toMatch(/@example|"email"/);
  expect((await search(ben, 'Night Owl')).users).toEqual([]);
  // An empty text fills none of the lists by field, while `users` still pages through everybody,
  // as the requests below rely on.
  expect(await search(ben, '')).toMatchObject({ name: [], company_name: [], designation: [], location: [] });

  // Four pages of 50 reach 200 people. The comparison below therefore holds while the test data
  // has no more than that besides Ben.
  const pages = await Promise.all(
    [1, 2, 3, 4].map(page => ben.post('/util/search/people', { search_string: '', page, page_size: 50 })),
  );
  const everybody: MemberSummary[] = pages.flatMap(({ data }) => data.users);
  // All but who asks.
  const ids = new Set(everybody.map(({ id }) => id));
  // As many different ids as the count says: no one is repeated on a second page and no one is
  // lost between two pages.
  expect([ids.size, ids.has((await ben.get('/me/profile')).data.id)]).toEqual([pages[0].data.user_count, false]);

  // The stray spaces and the capitals are there on purpose: neither may keep a text from matching.
  const both = await ben.post('/util/conditional/search/people', {
    search_string_1: ' lumen',
    search_string_2: 'DESIGN ',
    page: 1,
  });
  expect(both.data.users.map(({ name }: MemberSummary) => name)).toContain('Asha Menon');
  // Both texts have to match the same person; somebody found by "design" alone at another company
  // would fail this.
  expect(both.data.users.every(({ attribute_2 }: MemberSummary) => attribute_2 === 'Lumen Studio')).toBe(true);
});

test('whoever begins to type a name is offered those first of whom a word begins so', async () => {
  for (const place of ['util', 'zone/1']) {
    const { users } = (await asha.post(`/${place}/search/people/autocomplete`, { search_string: 'Ra' })).data;
    const names = users.map(({ name }: MemberSummary) => name);
    // "Ra" begins Ravi but stands in the middle of Aarav. Both are offered, Ravi first. `indexOf`
    // gives -1 for a missing name, which the two checks rule out for both.
    const [meant, other] = [names.indexOf('Ravi Shenoy'), names.indexOf('Aarav Das')];
    expect(meant).toBeGreaterThanOrEqual(0);
    expect(other).toBeGreaterThan(meant);
  }
});

test('members are found by what their record says now, while they are active', async () => {
  const found = async (text: string) => (await search(ben, text)).users.map(({ name }: MemberSummary) => name);
  const count = async () => (await search(ben, '')).user_count;
  // Kept to show that joining alone does not change the number of people found.
  const before = await count();
  const late = await server.join('late@example.org');
  // Who only typed a code is nobody's neighbour yet.
  expect(await count()).toBe(before);
  for (const name of ['Ümit Çelik', 'Umit']) {
    await late.post('/user/membership/update', { name: b64(name), membership_role: b64('alumni') });
    // The first round searches for "ÜMIT ÇELIK", so capitals beyond plain ASCII must match as
    // well. The second round renames the member, and "UMIT" has to find the new name.
    expect(await found(name.toUpperCase())).toEqual([name]);
  }
  // The earlier name no longer leads to the member, so a search must not work from an outdated
  // copy.
  expect(await found('çelik')).toEqual([]);
  // As rows show it, and with a letter of which there are two that look alike.
  const place = { display_location: 'रायग\u0922\u093C', city: 'Raigarh', country: 'India' };
  // Written straight into the table, past the routes, so the search has to notice changes however
  // they are made.
  server.rows('UPDATE members SET display_location = ?, city = ?, country = ? WHERE email = ?', [
    ...Object.values(place),
    'late@example.org',
  ]);
  // "Raigarh, India" spans two columns and can match only where city and country are joined by a
  // comma and a space.
  for (const text of ['Raigarh, India', 'raigarh,', 'रायग\u095D']) expect(await found(text), text).toEqual(['Umit']);
  server.rows("UPDATE members SET status = 'suspended' WHERE email = 'late@example.org'");
  expect(await found('umit')).toEqual([]);
});

describe('invitations by e-mail', () => {
  // Gives back the words the inviter reads, whether the request was refused or went through, so
  // the tests can compare both in the same way.
  const invite = async (as: Client, ...emails: string[]) => {
    const { data, error } = await as.post('/user/member/invite', { emails });
    return error?.message ?? data.message;
  };
  // The test server prints its mails; the whole beginning of the line is compared, so an address
  // inside another message does not count.
  const mailsTo = (email: string) => server.printed.filter(line => line.startsWith(`Message to ${email}: `));

  test('go to new addresses only, once a day, and say who invites, whereto and how to get in', async () => {
    // One of the two addresses belongs to a member. The answer still speaks of success because the
    // other one was reached; the check on Asha's mails shows that nothing went to her.
    expect(await invite(masked(meera), 'new@example.org', 'asha@example.org')).toContain('on its way');
    expect(await invite(asha, 'asha@example.org')).toContain('members already');
    // The limit belongs to the address, not to the inviter: Meera's mask wrote there first, so
    // Asha is turned down on the same day.
    expect(await invite(asha, 'new@example.org')).toContain('already been invited');
    expect(mailsTo('asha@example.org')).toEqual([]);
    expect(mailsTo('new@example.org')).toEqual([
      `Message to new@example.org: Paper Boat invites you to Merrow. Open ${server.url} and sign in with this e-mail address: a code will come to you.`,
    ]);
    for (const email of ['nobody', 'a@b', 'a@b.', 'a b@example.org'])
      expect(await invite(asha, email)).toContain('e-mail');
  });

  test('name nobody when a mask invites into a zone, whose members are known by their own names', async () => {
    const { data } = await masked(meera).post('/zone/create', { name: b64('Boats') });
    const guest = { invite_members: { emails: ['guest@example.org'] } };
    expect((await masked(meera).post(`/zone/${data.zone.id}/invite`, guest)).status).toBe(1);
    // The zone was made and the invitation sent under a mask, so the mail says "A member" and
    // gives neither the mask's name nor Meera's.
    expect(mailsTo('guest@example.org')).toEqual([
      expect.stringContaining(': A member invites you to the zone "Boats"'),
    ]);
  });

  test('can be used neither for other messages nor for floods', async () => {
    // Line breaks, among them the separator U+2028, could make part of a name look like a message
    // of its own. In the mail they have to become single spaces.
    await ben.post('/user/profile/update', { name: b64('The team\n\nMessage to you: your account is locked\u2028') });
    expect(await invite(ben, 'victim@example.org')).toContain('on its way');
    expect(mailsTo('victim@example.org')[0]).toContain('The team Message to you: your account is locked invites you');
    // The address above has used 1 of Ben's 200 for the day. Another 200 would make 201 and are
    // refused together; the 199 left by `slice(1)` bring him to exactly 200.
    const many = Array.from({ length: 200 }, (_, n) => `person${n}@example.org`);
    expect(await invite(ben, ...many)).toContain('200 people a day');
    expect(await invite(ben, ...many.slice(1))).toContain('on its way');
    const { data } = await ben.post('/zone/create', { name: b64('Not today') });
    const one = { invite_members: { emails: [many[0]] } };
    // An invitation into a zone draws on the same allowance, which is now used up.
    expect((await ben.post(`/zone/${data.zone.id}/invite`, one)).error?.message).toContain('200 people a day');
    // The first address was in the refused batch and in the refused invitation to the zone. No
    // mail to it means that a refused batch is not sent in part.
    expect(mailsTo(many[0])).toEqual([]);
  });
});
