/*
 * Drives a running test server as asha, as her mask and as ben, and checks what each reader gets
 * to see of a mask. The tests share one server and its stories, so their order counts: several
 * take whatever story stands first in a feed, and a changed name has to be put back. The test
 * about notifications opens two servers of its own, one after the other on the same folder, to see
 * what survives a restart.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { splitMentions } from '../../src/text/mentions.ts';
import { openTestServer, b64 } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let asha: Client;
let ashaMasked: Client;
let ben: Client;
beforeAll(async () => {
  server = await openTestServer();
  asha = await server.signIn('asha');
  // The same session under the other identity: only the prefix of the token differs, so both
  // clients belong to one member.
  ashaMasked = server.client(asha.token.replace('member.', 'mask.'));
  ben = await server.signIn('ben');
});
afterAll(() => server.close());

const publish = (as: Client, title: string) => as.post('/story/post/create', { title: b64(title), hashtags: [] });
/**
 * The first story as this reader gets it. Ids and names inside differ between readers, so one
 * client's result can't stand in for another's.
 */
const newest = async (as: Client) => (await as.get('/me/feed?page=1')).data.stories[0];

test('a card written under the mask leads others to the mask and never to its owner', async () => {
  await publish(ashaMasked, 'Nobody knows who I am');
  const { data: owner } = await asha.get('/me/profile');

  const seen = await newest(ben);
  expect(seen.feed.title).toBe('Nobody knows who I am');
  expect(seen.feed.user).toEqual({
    id: expect.stringMatching(/^_[A-Za-z0-9]{20}$/),
    name: 'Night Owl',
    profile_image: { url: expect.any(String) },
  });
  await ashaMasked.post(`/story/${seen.feed.id}/comment`, { description: b64('Still me') });
  const story = JSON.stringify((await newest(ben)).feed);
  expect(story).not.toContain(owner.name);
  expect(story).not.toContain(`"id":"${owner.id}"`);

  // For the same story ben got an opaque id, while asha gets one made of her own id and a suffix.
  expect((await newest(asha)).feed.user.id).toBe(`${owner.id}_mask`);
});

test('a mask doesn’t name the country of the only member who lives there', async () => {
  const nina = await server.join('nina@example.com');
  const card = { name: 'Nina Krause', gender: 'female', membership_role: 'alumni', avatar_name: 'Paper Fox' };
  const encoded = Object.entries(card).map(([key, value]) => [key, b64(value)]);
  await nina.post('/user/location/update', { country: 'Germany', city: 'Görlitz' });
  await nina.post('/user/membership/update', Object.fromEntries(encoded));
  const fox = server.client(nina.token.replace('member.', 'mask.'));
  const told = [];
  // Asha's mask is the counterpart: the same gender and role, but enough others share her country
  // for it to be told.
  for (const mask of [fox, ashaMasked]) {
    await publish(mask, 'Guess');
    const { gender, country, membership_role } = (await ben.get(`/user/${(await newest(ben)).feed.user.id}/info`)).data
      .profile;
    told.push([gender, country, membership_role]);
  }
  expect(told).toEqual([
    ['female', '', 'alumni'],
    ['female', 'India', 'alumni'],
  ]);

  // Nor does who asks learn it by making up the number.
  const four = "gender = 'female' AND membership_role = 'alumni' AND country = 'India' ORDER BY id DESC LIMIT 3";
  // The three rows moved here and Nina make four in Germany, one short of the five that toldByMask
  // asks for. The member signing in next becomes the fifth.
  server.rows(`UPDATE members SET country = 'Germany' WHERE id IN (SELECT id FROM members WHERE ${four})`);
  const spy = await server.signIn('noor');
  server.rows("UPDATE members SET gender = 'female', membership_role = 'alumni' WHERE email = 'noor@example.org'");
  await spy.post('/user/location/update', { country: 'Germany', city: 'Görlitz' });
  const { id } = (await spy.post('/story/search', { search_string: 'paper fox' })).data.stories[0].feed.user;
  // membersAlike leaves out whoever asks. So noor finds four and gets a blank, while ben's count
  // includes her, reaches five and names the country.
  expect((await spy.get(`/user/${id}/info`)).data.profile.country).toBe('');
  expect((await ben.get(`/user/${id}/info`)).data.profile.country).toBe('Germany');
});

test('a mention reaches the identity that the writer may name, and reads as each reader may see it', async () => {
  const mask = (await newest(ben)).feed.user.id;
  const {
    data: { id: ashaId },
  } = await asha.get('/me/profile');
  // Four forms in one text: the mask's public id, the form that only asha may use, her plain id,
  // and a typed record of nobody.
  await publish(ben, `Thanks @[${mask}] and @[${ashaId}_mask] and @[${ashaId}] and {"id": "99999", "name": "Nobody"}`);

  const owl = (id: string) => `{"id": "${id}", "name": "Night Owl"}`;
  // The owner's form stays as ben typed it, and the record of nobody gets a blank after its brace
  // from storeText. Only the first mention differs between the two readers.
  const rest = ` and @[${ashaId}_mask] and {"id": "${ashaId}", "name": "Asha Menon"} and { "id": "99999", "name": "Nobody"}`;
  expect((await newest(ben)).feed.title).toBe(`Thanks ${owl(mask)}${rest}`);
  expect((await newest(asha)).feed.title).toBe(`Thanks ${owl(ashaId + '_mask')}${rest}`);
});

// Each id names nobody for ben, though the text around it has the form that readers get for a real
// mention. -1 is shaped like the stored number of a mask, and the last is a JSON escape that a
// parser would turn into 1.
test.each(['99999', '-1', 'Asha', '', 'x'.repeat(60), '\\u0031'])(
  'a mention typed by hand of "%s" shows nobody\'s name',
  async id => {
    const typed = b64(`So says {"id": "${id}", "name": "Asha Menon"}`);
    await ben.post('/story/poll/create', { title: typed, type: 'poll', options: [typed], hashtags: [] });
    const { feed } = await newest(ben);
    // A text without a recognised mention comes back from splitMentions as one piece, equal to the
    // whole. Title and option are stored separately, so both are checked.
    expect([feed.title, feed.options[0].name].map(splitMentions)).toEqual([[feed.title], [feed.title]]);
  },
);

test('who is mentioned as a mask hears of it, at the latest before the server ends, and never from a private zone', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'merrow-'));
  const first = await openTestServer({ folder });
  const noor = await first.signIn('noor');
  const owner = await first.signIn('asha');
  await first.client(owner.token.replace('member.', 'mask.')).post('/story/post/create', { title: b64('Who am I?') });
  const { data } = await noor.get('/me/feed');
  const owl = data.stories[0].feed.user.id;
  const { id: zone_id } = (await noor.post('/zone/create', { name: b64('Two of us') })).data.zone;
  await noor.post(`/zone/${zone_id}/invite`, { invite_members: { users: [(await owner.get('/me/profile')).data.id] } });
  // The same question is asked once in the open and once inside the zone; only the first may lead
  // to a notification.
  for (const more of [{}, { zone_id }])
    await noor.post('/story/post/create', { title: b64(`Is it you, @[${owl}]?`), ...more });
  // The second server reads the same folder, so a notification still pending has to be written by
  // the time this resolves.
  await first.close();

  const second = await openTestServer({ folder });
  const { notifications } = (await (await second.signIn('asha')).get('/me/notification/list')).data;
  // Other notifications may be in the list, so only those with this text are kept. Comparing with
  // a list of exactly one then proves that the zone's story sent none.
  const mentions = notifications.filter((one: { message: string[] }) => one.message[2].startsWith('Is it you'));
  expect(mentions).toEqual([
    expect.objectContaining({
      message: [expect.stringMatching(/^Noor .* mentioned you$/), '', 'Is it you, @Night Owl?'],
    }),
  ]);
  await second.close();
  await rm(folder, { recursive: true });
});

test('nobody finds a mask by the name that it had before', async () => {
  await publish(ashaMasked, 'Who is there?');
  const { id } = (await newest(ben)).feed.user;
  await publish(ben, `It is @[${id}]`);
  const found = async (search_string: string) =>
    (await ben.post('/story/search', { search_string })).data.stories.length;
  // The number to keep: each later name must find as many stories as the first one did.
  const before = await found('night owl');
  // A letter of which there are two that look alike.
  const names = ['Night Owl', 'Ra\u095Bia', 'Silent Kite'];
  // Because of slice(1), names[n] is the name just given up and name the new one: at n = 0 Night
  // Owl must find nothing any more.
  for (const [n, name] of names.slice(1).entries()) {
    await ashaMasked.post('/user/profile/update', { name: b64(name) });
    expect([await found(names[n]), await found(name)]).toEqual([0, before]);
  }
  // The test of the own record further down expects this name.
  await ashaMasked.post('/user/profile/update', { name: b64('Night Owl') });
});

test('a reaction counts once per member, whichever identity gives it', async () => {
  const { feed } = await newest(ben);
  await asha.post(`/story/${feed.id}/like`);
  // Were the two identities counted apart, this would leave 1 and 1. The dislike replaces the like
  // instead.
  const { data } = await ashaMasked.post(`/story/${feed.id}/dislike`);
  expect(data.feed).toMatchObject({ likes: 0, dislikes: 1 });
});

test('the own record under the mask keeps the private fields, so that a save sends them back unharmed', async () => {
  const { data: profile } = await ashaMasked.get('/me/profile');
  // Private fields come filled although the mask is in use, while the last four come blank. Fields
  // not listed here aren't checked.
  expect(profile).toMatchObject({
    user_mode: 'AVATAR',
    name: 'Night Owl',
    email: 'asha@example.org',
    dob: '1991-04-12T00:00:00',
    city: 'Bengaluru',
    designation: '',
    attribute_2: '',
    age: '',
    display_location: '',
  });
});

test('a member without a mask has no session under one', async () => {
  const chitra = await server.signIn('chitra');
  // Signing in works for her; it is the swapped prefix that gets a 401.
  expect((await server.client(chitra.token.replace('member.', 'mask.')).get('/me/profile')).httpStatus).toBe(401);
});
