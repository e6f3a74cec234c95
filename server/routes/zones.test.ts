/*
 * Tests the zone routes over HTTP, with signed-in clients against one test server. The server, its
 * members and the clients are shared by all tests, while beforeEach founds a new Tea room for
 * each, so changes to that zone don't reach the next test but changes to members do. The helpers
 * read the variable zone when they are called and so work on the current one. Where no route leads
 * to a state, such as an old invitation or a deleted card, a test writes it into the database with
 * server.rows.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { Zone, ZoneChoice, ZoneMember, ZoneMentor, ZoneStatus, ZonesOverview } from '../../src/records/zones.ts';
import { day } from '../community/times.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';
import { listen } from '../test-walk.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
/**
 * The empty list only gives the five their type. They are undefined until beforeAll has signed
 * them in, so nothing may use them while the module loads.
 */
let [asha, ben, meera, ravi, noor]: Client[] = [];
const ids: Record<string, string> = {};

beforeAll(async () => {
  server = await openTestServer();
  const names = ['asha', 'ben', 'meera', 'ravi', 'noor'];
  // Promise.all answers in the order of the names, whichever sign-in ends first, so each variable
  // gets its own member.
  [asha, ben, meera, ravi, noor] = await Promise.all(names.map(server.signIn));
  // n is the place in both lists, so ids.ben is the id of the client ben.
  for (const [n, client] of [asha, ben, meera, ravi, noor].entries())
    ids[names[n]] = (await client.get('/me/profile')).data.id;
});
afterAll(() => server.close());

/** Private, founded by Asha, led by Ben, with Meera as a member. Ravi is a stranger. */
let zone: string;
beforeEach(async () => {
  const { data } = await asha.post('/zone/create', {
    cover_image: null,
    description: b64('Tea at four'),
    invite_members: { emails: [], users: [] },
    name: b64('Tea room'),
    content_sharable: true,
    life_hashtags: [tag('tea')],
    work_hashtags: [tag('hosting')],
  });
  zone = data.zone.id;
  // Ben has to be in the zone before he can be given a role there. Afterwards the zone has three
  // members, a number that many tests below count from.
  await asha.post(`/zone/${zone}/invite`, { invite_members: { users: [ids.ben, ids.meera], emails: [] } });
  await asha.post(`/zone/${zone}/update/member/role`, { member: ids.ben, role: ['LEADER', 'MEMBER'] });
});

/**
 * beforeEach uses this although it stands further up, which works because it runs only after the
 * whole module has been loaded.
 */
const tag = (name: string) => ({ hashtag: b64(name), language: 'english' });
const record = async (who: Client) => (await who.get<Zone>(`/zone/${zone}`)).data;
/**
 * Gives undefined where the status has no message, so a test can compare it without failing on the
 * way.
 */
const roles = async (who: Client) =>
  (await who.get<{ message: ZoneStatus }>(`/zone/${zone}/status`)).data.message?.role;

test('who may do what in a private zone', async () => {
  // The update route doesn't know zone_type. It is sent to show that nobody makes a private zone
  // public with it, which the last line of this test checks.
  const form = {
    cover_image: null,
    description: b64('x'),
    name: b64('Tea'),
    expires_at: null,
    content_sharable: true,
    zone_type: 'PUBLIC',
    life_hashtags: [],
    work_hashtags: [],
  };
  const people = { search_string: '', page: 1 };
  // Each rule names the roles that succeed, the path below the zone and, for a POST, the body.
  // Without a body the path is fetched with GET, so the empty object at /all/members is needed.
  const rules: [allowed: string, path: string, body?: object][] = [
    ['founder leader member', ''],
    ['founder leader member', '/timeline'],
    ['founder leader member', '/hashtags'],
    ['founder leader member', '/mentors'],
    ['founder leader member', '/members', people],
    ['founder leader member', '/all/members', {}],
    ['founder leader member', '/mute'],
    ['founder leader', '/update', form],
    ['founder leader', '/search/people', people],
    ['founder leader', '/condition/search/people', people],
    ['founder leader', '/invite', { invite_members: { users: [], emails: ['guest@example.org'] } }],
    ['founder leader', '/update/member/role', { member: ids.meera, role: ['MEMBER'] }],
    ['founder leader', '/remove/members', { members: [] }],
  ];
  const who: Record<string, Client> = { founder: asha, leader: ben, member: meera, stranger: ravi };
  // All rules run against the same zone, one after the other, so their requests must leave the
  // roles as they are: Meera is made the member that she already is, and the list of members to
  // remove is empty.
  for (const [allowed, path, body] of rules) {
    // Filled in the order of who, founder first, which is why the rules have to name their roles
    // in that order, too.
    const may: string[] = [];
    for (const [role, client] of Object.entries(who)) {
      const answer = body ? await client.post(`/zone/${zone}${path}`, body) : await client.get(`/zone/${zone}${path}`);
      // status tells in the body whether the request worked, 1 for success and 0 for a refusal.
      // httpStatus is the code of the response itself.
      if (answer.status === 1) may.push(role);
      // A private zone doesn't exist for strangers.
      if (role === 'stranger') expect(answer.httpStatus, path).toBe(404);
    }
    expect(may.join(' '), path).toBe(allowed);
  }
  expect(await record(asha)).toMatchObject({ zone_type: 'PRIVATE', name: 'Tea' });
});

test('who leads a public zone can change it, but not keep its cards from being shared', async () => {
  const ravi = await server.signIn('ravi');
  // The list holds the zones that Ravi can publish in, and the search narrows it down to the
  // public one.
  const { id } = (await ravi.post('/user/zones/grouped', { s: 'Bengaluru Makers' })).data[0];
  const before = (await ravi.get<Zone>(`/zone/${id}`)).data;
  expect(before).toMatchObject({ zone_type: 'PUBLIC', content_sharable: true });
  // The request sets two fields, of which a public zone takes only the description. It still
  // succeeds instead of being refused.
  expect(
    (await ravi.post(`/zone/${id}/update`, { description: b64('Bring it'), content_sharable: false })).status,
  ).toBe(1);
  // Comparing the whole record shows that content_sharable is still true, and that fields which
  // were not sent, such as the name, stay as they were.
  expect((await ravi.get<Zone>(`/zone/${id}`)).data).toEqual({ ...before, description: 'Bring it' });
});

test('a new zone has its founder, its pictures, a year, and tags under the categories of their lists', async () => {
  // An address on the test server itself, since the same address is expected back for the pictures
  // below.
  const cover_image = `${server.url}/demo/scene-food.svg`;
  const { data } = await ben.post('/zone/create', {
    cover_image,
    description: b64('d'),
    name: b64('Bakers'),
    content_sharable: false,
    life_hashtags: [tag('sourdough'), tag('ovens')],
    work_hashtags: [tag('ovens'), tag('design')],
  });
  const zone = (await ben.get<Zone>(`/zone/${data.zone.id}`)).data;
  // One cover was sent, and it shows up as thumbnail and as landscape picture, because creating a
  // zone fills all the picture columns with it. Ben is the only member and stands among the
  // admins, not among the leaders.
  expect(zone).toMatchObject({
    zone_type: 'PRIVATE',
    member_limit: 50,
    members_count: 1,
    content_sharable: false,
    last_message: null,
    thumbnail_image: { url: cover_image },
    landscape_image: { url: cover_image },
    admins: [{ role: ['FOUNDER'], user: { id: ids.ben } }],
    leaders_v2: [],
  });
  const daysLeft = Math.round((Date.parse(zone.expires_at!) - Date.now()) / day);
  // A year has 366 days when a 29 February lies in it, so the result depends on the day of the
  // test. Rounding takes care of the moments that have passed since the zone was made.
  expect(daysLeft).toBeOneOf([365, 366]);
  const { data: tags } = await ben.get(`/zone/${data.zone.id}/hashtags`);
  // 'ovens' was sent in both lists and comes back once, as BOTH. The tags are expected by name,
  // not in the order in which they were sent.
  expect(
    tags.map((entry: { hashtag: { name: string; hashtag_group_type: string } }) => [
      entry.hashtag.name,
      entry.hashtag.hashtag_group_type,
    ]),
  ).toEqual([
    ['design', 'WORK'],
    ['ovens', 'BOTH'],
    ['sourdough', 'LIFE'],
  ]);
});

test('a zone has a name that can be seen', async () => {
  // U+2800 is a blank that trimming doesn't remove, so this name is not empty in the plain sense.
  // Creating and updating have to refuse it with the same words.
  for (const path of ['/zone/create', `/zone/${zone}/update`])
    expect((await asha.post(path, { name: b64('\u2800 ') })).error?.message, path).toBe('Please give your zone a name');
  // The refused update has changed nothing.
  expect((await record(asha)).name).toBe('Tea room');
});

test('an update keeps the time of an unchanged day, and its new tags are news to the others', async () => {
  const before = await record(asha);
  // expires_at holds a day and a time with a space between them. The app sends the day alone, as
  // this test does. Within this test the name day hides the imported length of a day.
  const [day] = before.expires_at!.split(' ');
  // Compared with the Tea room, 'tea' stays, 'hosting' goes and 'cups' is new. The spaces around
  // the name have to disappear.
  const update = {
    description: b64('d'),
    name: b64(' Tea '),
    expires_at: day,
    life_hashtags: [tag('tea')],
    work_hashtags: [tag('cups')],
  };
  await ben.post(`/zone/${zone}/update`, update);
  expect(await record(asha)).toMatchObject({ name: 'Tea', expires_at: before.expires_at });
  const marks = async (who: Client) =>
    Object.fromEntries(
      (await who.get(`/zone/${zone}/hashtags`)).data.map((entry: { hashtag: { name: string }; new: number }) => [
        entry.hashtag.name,
        entry.new,
      ]),
    );
  // 'cups' is new to Meera but not to Ben, who added it, and 'tea' was there before. 'hosting' is
  // missing for both, so the lists replace the old tags and don't add to them.
  expect([await marks(meera), await marks(ben)]).toEqual([
    { cups: 1, tea: 0 },
    { cups: 0, tea: 0 },
  ]);
  await meera.post(`/zone/${zone}/hashtags/new/clear`);
  // Clearing takes away the marks but leaves the tags.
  expect(await marks(meera)).toEqual({ cups: 0, tea: 0 });

  await asha.post(`/zone/${zone}/update`, { expires_at: '2031-02-03' });
  // Another day than the stored one counts to its last second.
  expect((await record(asha)).expires_at).toBe('2031-02-03 23:59:59');
  await asha.post(`/zone/${zone}/update`, { expires_at: null });
  // null removes the end, while the name, which wasn't sent, keeps its value.
  expect(await record(asha)).toMatchObject({ expires_at: null, name: 'Tea' });
  // The first has a character too many, the second has the right form but names a day that doesn't
  // exist.
  for (const none of ['2031-02-03x', '2031-02-31']) {
    expect((await asha.post(`/zone/${zone}/update`, { expires_at: none })).status).toBe(0);
  }
});

const role = (who: Client, member: string, roles: string[]) =>
  who.post(`/zone/${zone}/update/member/role`, { member, role: roles });

test('leaders make, change and remove everybody but founders', async () => {
  await role(asha, ids.ben, ['LEADER', 'MEMBER']);
  expect((await role(ben, ids.meera, ['LEADER', 'MEMBER'])).status).toBe(1);
  expect((await role(ben, ids.meera, ['MEMBER'])).status).toBe(1);
  // All three requests are already under way when the first answer is awaited. That does no harm,
  // because each of them has to be refused and none may change anything.
  for (const refused of [
    role(ben, ids.meera, ['FOUNDER', 'MEMBER']),
    role(ben, ids.asha, ['FOUNDER', 'LEADER']),
    ben.post(`/zone/${zone}/remove/members`, { members: [ids.meera, ids.asha] }),
  ]) {
    expect((await refused).error?.message).toBe('Sorry, only a founder can make, change or remove a founder');
  }
  // Meera could have been removed by Ben if she had stood alone in the list. Together with Asha
  // she stays, so a refused removal is refused as a whole.
  expect([await roles(meera), (await roles(asha))[0]]).toEqual([['MEMBER'], 'FOUNDER']);
});

test('a zone keeps a founder, since nobody changes or removes themselves', async () => {
  // These three are the ways in which Asha could leave the zone without a founder: giving up the
  // role, removing herself and leaving.
  expect((await role(asha, ids.asha, ['FOUNDER', 'LEADER'])).status).toBe(0);
  expect((await asha.post(`/zone/${zone}/remove/members`, { members: [ids.asha] })).status).toBe(0);
  expect((await asha.post(`/zone/${zone}/leave`)).status).toBe(0);

  // With a second founder the way is open, but it is Ben who has to change Asha's role. Only then
  // can she leave.
  await role(asha, ids.ben, ['FOUNDER', 'MEMBER']);
  expect((await role(ben, ids.asha, ['LEADER'])).status).toBe(1);
  // Ben was given FOUNDER and MEMBER, and only FOUNDER comes back: MEMBER is shown for those who
  // have no other role.
  expect([await roles(asha), await roles(ben)]).toEqual([['LEADER'], ['FOUNDER']]);
  expect((await asha.post(`/zone/${zone}/leave`)).status).toBe(1);
  expect((await asha.get(`/zone/${zone}`)).httpStatus).toBe(404);
  // Three members less Asha.
  expect((await record(ben)).members_count).toBe(2);
});

test('a mask is nobody where roles and membership are given', async () => {
  // With this prefix the token stands for the mask of the same member, so Ravi is here twice, once
  // as himself and once masked.
  const masked = server.client(ravi.token.replace('member.', 'mask.'));
  await masked.post('/story/post/create', { title: b64('Who am I?'), hashtags: [] });
  // The id of a mask is taken from a card that it has published, which is where other members come
  // across it.
  const mask = (await asha.post('/story/search', { search_string: 'Who am I?' })).data.stories[0].feed.user.id;
  expect(mask).toMatch(/^_/);
  // The first id is the one that others see, the second is put together from Ravi's own id.
  // Neither may lead to him, so both have to be as unknown as an id that nobody has.
  for (const id of [mask, `${ids.ravi}_mask`]) {
    expect((await asha.post(`/zone/${zone}/invite`, { invite_members: { users: [id], emails: [] } })).httpStatus).toBe(
      404,
    );
    expect((await asha.post(`/zone/${zone}/remove/members`, { members: [id] })).httpStatus).toBe(404);
  }
  expect((await record(asha)).members_count).toBe(3);
});

test('nobody is put into a zone by somebody whom they have blocked', async () => {
  const invite = (who: Client, ...users: string[]) =>
    who.post(`/zone/${zone}/invite`, { invite_members: { users, emails: [] } });
  // These clients belong to this test and hide the shared noor.
  const [noor, chitra] = await Promise.all(['noor', 'chitra'].map(server.signIn));
  const [noorId, chitraId] = await Promise.all([noor, chitra].map(async who => (await who.get('/me/profile')).data.id));
  await noor.get(`/user/${ids.ben}/block`);
  // Noor has blocked Ben, and that has to hold for his mask as well, or he could get around it by
  // putting the mask on.
  for (const who of [ben, server.client(ben.token.replace('member.', 'mask.'))]) {
    // Alone, a member who can't be invited makes the request fail. Next to Chitra, Noor is passed
    // over and the invitation succeeds, which the two checks after the loop confirm from both
    // sides.
    expect((await invite(who, noorId)).error?.message).toContain('cannot invite this member');
    expect((await invite(who, noorId, chitraId)).status).toBe(1);
  }
  expect((await noor.get(`/zone/${zone}`)).httpStatus).toBe(404);
  expect(await roles(chitra)).toEqual(['MEMBER']);

  // What the mask blocks says nothing about its owner.
  await server.client(noor.token.replace('member.', 'mask.')).get(`/user/${ids.ben}/block`);
  await noor.get(`/user/${ids.ben}/unblock`);
  // At this point only Noor's mask blocks Ben. If that counted, the refusal would tell him who is
  // behind the mask.
  expect((await invite(ben, noorId)).status).toBe(1);
  expect(await roles(noor)).toEqual(['MEMBER']);
  await ben.post(`/zone/${zone}/remove/members`, { members: [noorId, chitraId] });
});

test('invited members join at once and hear of it; others with their membership card, and the zone hears of them', async () => {
  const unread = async () => (await ravi.get('/me/profile')).data.new_notification_count;
  // Ravi is shared with the other tests and may have unread notifications from them, so only the
  // difference counts.
  const before = await unread();
  // The first address belongs to a member, the second to nobody yet, so one request covers both
  // kinds of invitation.
  const emails = ['ravi@example.org', 'newcomer@example.org'];
  expect((await ben.post(`/zone/${zone}/invite`, { invite_members: { users: [], emails } })).status).toBe(1);
  // Ravi was invited by his address and is in the zone without doing anything, with exactly one
  // notification about it.
  expect([(await unread()) - before, await roles(ravi)]).toEqual([1, ['MEMBER']]);

  // Has to listen before the newcomer gets a membership, or the message to the zone would be
  // missed.
  const phone = await listen(server.url, ben, [], zone);
  const newcomer = await server.join('newcomer@example.org');
  const listed = async () => (await record(ben)).members_count;
  // Taken after the newcomer has signed in and before the membership is filled in, so the next
  // check shows that it is the membership that brings them into the zone.
  const count = await listed();
  await newcomer.post('/user/membership/update', { name: b64('Nell Comer') });
  expect(await listed()).toBe(count + 1);
  expect((await phone.end()).join()).toContain('chat_update');
  // The newcomer is led straight to the zone that the invitation came from.
  expect((await newcomer.get('/user/pending_actions/next')).data).toEqual({ action: 'LOAD_ZONE', data: { id: zone } });
  expect(await roles(newcomer)).toEqual(['MEMBER']);
});

test('an invitation past the limit of a private zone invites nobody, in the words that the app knows', async () => {
  // The zone has room for 50 and holds three, so 47 places are free and 48 guests are one too
  // many.
  const emails = Array.from({ length: 48 }, (_, n) => `guest${n}@example.org`);
  const invite = (who: Client, emails: string[]) =>
    who.post(`/zone/${zone}/invite`, { invite_members: { users: [], emails } });
  // Noor is a member already and would join at once, so this also shows that nobody is let in
  // before the whole list has been counted.
  expect((await invite(asha, ['noor@example.org', ...emails])).error?.message).toBe(
    'Sorry! You have exceeded to limit of 50 members. Invited people count, too',
  );
  // The words follow the language of whoever invites. Ben is shared with the other tests, so his
  // language is set back afterwards.
  await ben.post('/user/set/language', { language: 'hindi' });
  expect((await invite(ben, emails)).error?.message).toContain('माफ़ करना! आप');
  await ben.post('/user/set/language', { language: 'english' });
  expect((await record(asha)).members_count).toBe(3);
  expect((await noor.get(`/zone/${zone}`)).httpStatus).toBe(404);
  // Who is invited has a place, though nobody has signed in yet.
  const last = emails.slice(0, 47);
  // Three members and 47 guests make 50. The same list works a second time, because those who
  // already have a place don't take another one.
  expect([(await invite(asha, last)).status, (await invite(asha, last)).status]).toEqual([1, 1]);
  // One more address is too many now, although only three members have joined.
  expect((await invite(asha, ['late@example.org'])).error?.message).toContain('exceeded');
  expect((await asha.post(`/zone/${zone}/selectall/members`, { all: true })).error?.message).toContain('exceeded');

  // After four weeks the places are free again. Who comes that late still finds one while there is room.
  server.rows('UPDATE invitations SET invited_at = ?', [Date.now() - 29 * day]);
  // The invitations are 29 days old now, one day past the four weeks, and their places can be
  // given to new addresses.
  const others = emails.map(email => email.replace('guest', 'other'));
  // These are 46 addresses, and with the three members they take 49 places, which leaves one.
  expect((await invite(asha, others.slice(1, 47))).status).toBe(1);
  // guest0 comes first and takes the last place. guest1 finds the zone full and doesn't get to see
  // it, so the order of the two matters.
  for (const [email, httpStatus] of [
    ['guest0@example.org', 200],
    ['guest1@example.org', 404],
  ] as const) {
    const guest = await server.join(email);
    await guest.post('/user/membership/update', { name: b64('Late') });
    expect((await guest.get(`/zone/${zone}`)).httpStatus).toBe(httpStatus);
  }

  const until = '2031-01-01T00:00:00';
  const request = { until, business_justification: 'We grow', zone_id: zone, users: [], emails: [], action: 'NEW' };
  // A plain member may not ask for more room. Only after this refusal does the founder send the
  // same request, so the status below comes from Asha.
  expect((await meera.post('/zone/approval/request', request)).httpStatus).toBe(403);
  await asha.post('/zone/approval/request', request);
  expect((await record(asha)).approval_status).toBe('Pending');
});

test('whole lists of people can be invited, and those in the zone are in no such list', async () => {
  const search = (text: string) =>
    asha.post(`/zone/${zone}/search/people`, { search_string: text, page: 1, page_size: 50 });
  const found = (await search('harbour')).data;
  // Shows that the word finds people by more than the one field that is invited below, which would
  // otherwise prove little.
  expect(found.company_name.length).toBeGreaterThan(1);
  // Addresses are part of the answer, since Asha may invite.
  expect(found.users[0]).toMatchObject({ email: expect.stringContaining('@') });
  await asha.post(`/zone/${zone}/selectall/members`, { designation: true, search_string: 'harbour' });
  const later = (await search('harbour')).data;
  // The same search finds nobody by designation any more, because those people are in the zone now
  // and the search covers only those outside.
  expect(later.designation).toEqual([]);
  // The count works as long as the page of 50 holds all who were found, since the invitation
  // itself knows no pages.
  expect((await record(asha)).members_count).toBe(3 + found.designation.length);
  const everybody = (await search('')).data.users.map((user: { id: string }) => user.id);
  expect(everybody).not.toContain(ids.ben);
});

test('a zone and its leaders count only who is still in the community', async () => {
  const lea = await server.join('lea@example.org');
  await lea.post('/user/membership/update', { name: b64('Lea') });
  // The list of users is left out on purpose or not, the route takes a missing one as empty.
  await asha.post(`/zone/${zone}/invite`, { invite_members: { emails: ['lea@example.org'] } });
  await lea.post(`/zone/${zone}/${ids.ben}/follow`);
  // Three numbers from three routes: the count on the zone, the length of the list of members, and
  // the followers of Ben, its only leader. They have to agree on who is still there.
  const counts = async () => {
    const members = (await asha.post<ZoneMember[]>(`/zone/${zone}/all/members`)).data;
    const [{ mentor }] = (await asha.get<{ mentors: ZoneMentor[] }>(`/zone/${zone}/mentors`)).data.mentors;
    return [(await record(asha)).members_count, members.length, mentor.followers_count];
  };
  expect(await counts()).toEqual([4, 4, 1]);
  // 'active' comes last and has to bring back the old numbers: a suspended or deleted member is
  // left out of the counts but keeps membership and follow.
  for (const status of ['suspended', 'deleted', 'active']) {
    server.rows("UPDATE members SET status = ? WHERE email = 'lea@example.org'", [status]);
    expect(await counts(), status).toEqual(status === 'active' ? [4, 4, 1] : [3, 3, 0]);
  }
  server.rows("DELETE FROM members WHERE email = 'lea@example.org'");
  // With the row of the member gone for good, the counts must not trip over what referred to it.
  expect(await counts()).toEqual([3, 3, 0]);
});

test('leaders are followed within the zone', async () => {
  const follow = (who: Client, leader: string, how = 'follow') => who.post(`/zone/${zone}/${leader}/${how}`);
  // Asha founded the zone but doesn't lead it, so she is no leader to follow.
  expect((await follow(meera, ids.asha)).httpStatus).toBe(404);
  expect((await follow(ben, ids.ben)).status).toBe(0);
  // Sent twice, to show below that Ben still has one follower.
  await follow(meera, ids.ben);
  await follow(meera, ids.ben);
  const mentors = async (who: Client) =>
    (await who.get<{ mentors: ZoneMentor[] }>(`/zone/${zone}/mentors`)).data.mentors;
  expect(await mentors(meera)).toMatchObject([
    { mentor: { user: { id: ids.ben }, role: ['LEADER'], followers_count: 1 }, is_following: true },
  ]);
  // is_following speaks of whoever asks, so the same leader looks different to Asha.
  expect((await mentors(asha))[0].is_following).toBe(false);
  expect((await asha.get(`/zone/${zone}/${ids.ben}/followers`)).data).toMatchObject([
    { id: ids.meera, name: 'Meera Nair', city: 'Bengaluru' },
  ]);
  await follow(meera, ids.ben, 'unfollow');
  const unfollowed = { mentor: { followers_count: 0 }, is_following: false };
  expect((await mentors(meera))[0]).toMatchObject(unfollowed);

  // Whoever leaves the zone leaves them, too, also for a later return.
  await follow(meera, ids.ben);
  await meera.post(`/zone/${zone}/leave`);
  expect((await mentors(asha))[0].mentor.followers_count).toBe(0);
  // Meera is back in the zone, but has to follow Ben anew.
  await asha.post(`/zone/${zone}/invite`, { invite_members: { users: [ids.meera], emails: [] } });
  expect((await mentors(meera))[0]).toMatchObject(unfollowed);
});

test('the pinned card stands first, once, and reading the zone makes nothing new', async () => {
  const publish = (n: number) =>
    ben.post('/story/post/create', { title: b64(`Cup ${n}`), hashtags: [], zone_id: zone });
  // One after the other, so that the cards have a certain order, with Cup 5 as the newest.
  for (let n = 1; n <= 5; n++) await publish(n);
  const page = async (who: Client, number: number): Promise<string[]> =>
    (await who.get(`/zone/${zone}/timeline?page=${number}&page_size=2`)).data.map(
      (card: { feed: { title: string } }) => card.feed.title,
    );
  // Reads the count of news from the overview. Doing so must not reset it, as the tile is asked
  // for several times.
  const tile = async (who: Client) => {
    const { data } = await who.post<ZonesOverview>('/zone/all/overview', { s: 'tea', sort_by: 'position' });
    return data.PRIVATE.list.find(item => item.zone.id === zone)!;
  };
  // Five cards are new to Asha and none to Ben, who wrote them.
  expect([(await tile(asha)).count, (await tile(ben)).count]).toEqual([5, 0]);

  // The timeline starts with the newest card, so data[3] is Cup 2 and data[4] is Cup 1. Fetching
  // it is also what makes Asha's count go back to 0 below.
  const { data } = await asha.get(`/zone/${zone}/timeline`);
  await asha.post(`/story/${data[3].feed.id}/pincard/toggle`, { zone_id: zone });
  // The pinned Cup 2 takes a place on the first page and is missing from its old one. So the pages
  // hold two, two and one card, with none lost or repeated where they meet.
  expect([await page(asha, 1), await page(asha, 2), await page(asha, 3), await page(asha, 4)]).toEqual([
    ['Cup 2', 'Cup 5'],
    ['Cup 4', 'Cup 3'],
    ['Cup 1'],
    [],
  ]);
  expect(await tile(asha)).toMatchObject({ count: 0, is_member: true, zone: { pinstatus: true } });
  await publish(6);
  // Only the card published since Asha last read the zone is new.
  expect((await tile(asha)).count).toBe(1);

  // As those who run the community take a card down.
  server.rows('UPDATE cards SET deleted_at = 1 WHERE id = ?', [data[3].feed.id]);
  // Cup 2 is still the pinned card of the zone but is deleted, so the page starts with the newest
  // cards and is still full.
  expect(await page(asha, 1)).toEqual(['Cup 6', 'Cup 5']);
  // Or erase it.
  await asha.post(`/story/${data[4].feed.id}/pincard/toggle`, { zone_id: zone });
  // Pinning another card works although the pin still pointed to a deleted one.
  expect(await page(asha, 1)).toEqual(['Cup 1', 'Cup 6']);
  server.rows('DELETE FROM cards WHERE id = ?', [data[4].feed.id]);
  expect(await page(asha, 1)).toEqual(['Cup 6', 'Cup 5']);
});

test('a public zone is open to all, and what its members say to each other is not', async () => {
  // Noor is in no zone that matches, and the capitals show that the search doesn't depend on case.
  const { data } = await noor.post<ZonesOverview>('/zone/all/overview', { s: 'MAKERS' });
  expect(data).toMatchObject({ PUBLIC: { total: 1 }, PRIVATE: { total: 0 } });
  const makers = data.PUBLIC.list[0];
  // Noor isn't a member yet: the tile shows that the zone exists, but neither its last message nor
  // its channel.
  expect(makers).toMatchObject({ is_member: false, count: 0, zone: { last_message: null } });
  expect(makers.zone).not.toHaveProperty('zone_websocket_channel');
  const { id, members_count } = makers.zone;
  const members = async () => (await noor.post<ZoneMember[]>(`/zone/${id}/all/members`)).data;
  expect((await members())[0].user).not.toHaveProperty('email');
  // Muting needs a membership. The refusal is 403 and not 404, because the zone itself is no
  // secret.
  expect((await noor.get(`/zone/${id}/mute`)).httpStatus).toBe(403);

  expect((await noor.post(`/zone/${id}/join`)).data.message).toContain('Bengaluru Makers');
  // Joining again has to succeed without counting Noor twice, as members_count below grows by one.
  await noor.post(`/zone/${id}/join`);
  const joined = (await noor.get<Zone>(`/zone/${id}`)).data;
  expect(joined).toMatchObject({
    members_count: members_count + 1,
    zone_websocket_channel: expect.stringMatching(/^\w{20}$/),
  });
  // As a member, Noor now gets the addresses that were missing above, her own among them.
  expect((await members()).map(member => member.user.email)).toContain('noor@example.org');
  expect((await noor.post<ZoneChoice[]>('/user/zones/grouped', { s: 'makers' })).data[0].id).toBe(id);
  // Who is in no zone isn't asked where to publish.
  const newcomer = await server.join('alone@example.org');
  expect((await newcomer.post('/user/zones/grouped', { s: '' })).data).toEqual([]);
  // A plain member invites into a public zone only with full access, as Asha has it.
  const guests = { invite_members: { users: [], emails: ['guest@example.org'] } };
  // Noor and Asha send the same request, so the different answers come from who they are.
  expect([
    (await noor.post(`/zone/${id}/invite`, guests)).status,
    (await asha.post(`/zone/${id}/invite`, guests)).status,
  ]).toEqual([0, 1]);
});

test('a member founds a hundred zones at most, also by handing them on', async () => {
  const chitra = await server.signIn('chitra');
  const members = [(await chitra.get('/me/profile')).data.id];
  // Sends only a name and a description, so this also covers a zone without a cover, tags or
  // invitations.
  const found = async () => chitra.post('/zone/create', { name: b64('Mine'), description: b64('All mine') });
  const { id } = (await found()).data.zone;
  await chitra.post(`/zone/${id}/invite`, { invite_members: { users: [ids.ben] } });
  await chitra.post(`/zone/${id}/update/member/role`, { member: ids.ben, role: ['FOUNDER'] });
  // Ben, now a founder, removes Chitra. She is no longer in this zone, but it still counts as one
  // that she founded.
  await ben.post(`/zone/${id}/remove/members`, { members });
  // 99 more zones make 100 together with the one handed on, and the next is refused.
  for (let n = 1; n < 100; n++) expect((await found()).status).toBe(1);
  expect((await found()).error?.message).toBe('Sorry, you cannot create more than 100 zones');

  const { PRIVATE } = (await chitra.post<ZonesOverview>('/zone/all/overview', { s: 'mine' })).data;
  // The overview lists the zones that Chitra is in, so the one handed on is missing, and 99 are
  // left.
  expect(PRIVATE.total).toBe(99);
  // No tile shows it.
  expect(JSON.stringify(PRIVATE.list)).not.toContain('All mine');
});

test('a code opens any zone', async () => {
  // The space before the code is ignored. Ravi has no invitation and still gets into a private
  // zone, since the code is enough.
  const joined = await ravi.post('/zone/join', { invite_code: ' Merrow' });
  expect((await ravi.get<Zone>(`/zone/${joined.data.zone.id}`)).data.zone_type).toBe('PRIVATE');
  expect((await ravi.post('/zone/join', { invite_code: 'nonsense' })).status).toBe(0);
});
