/*
 * Checks what a member can change about themselves: profile, sign-in number, mask, interests,
 * settings and language. The tests run in order on one server and what they save stays, so they
 * compare with a profile read beforehand or with values they have just set. Asha has a mask and
 * chitra has none, which the tests of the mask rely on.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { MemberProfile } from '../../src/records/members.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let asha: Client;
let ben: Client;
let chitra: Client;

beforeAll(async () => {
  server = await openTestServer();
  [asha, ben, chitra] = await Promise.all(['asha', 'ben', 'chitra'].map(server.signIn));
});
afterAll(() => server.close());

/**
 * Reads the profile of the identity whose token the client holds, so one member can give two
 * different answers.
 */
const profile = async (who: Client) => (await who.get<MemberProfile>('/me/profile')).data;

test('a save changes what it names, of the identity in use, and nothing else', async () => {
  // The later comparison spreads this in, so a field that changed without being named would fail
  // the test.
  const before = await profile(asha);
  await asha.post('/user/profile/update', {
    name: b64('Asha M. Menon'),
    attribute_3: b64('null'),
    mobile_number: '+91-9900022222',
    dob: '1991-04-13T00:00:00',
    avatar_toggle: 'true',
  });
  // An encoded "null" comes back as an empty string. The avatar_toggle that was sent is not a
  // field of this route, so it keeps its earlier value.
  expect(await profile(asha)).toEqual({
    ...before,
    name: 'Asha M. Menon',
    attribute_3: '',
    mobile_number: '+91-9900022222',
    dob: '1991-04-13T00:00:00',
  });

  // Asked with the member's token, this route hands out the one for the mask.
  const { data } = await asha.post('/user/avatar/exists');
  const mask = server.client(data.token);
  // The mask sends the member's own address unchanged, which must not be taken for the address of
  // somebody else.
  const saved = await mask.post('/user/profile/update', {
    name: b64('Late Owl'),
    designation: b64('Bird'),
    email: before.email,
  });
  expect(saved.data.user.avatar_name).toBe('Late Owl');
  // Name and designation are kept for each identity apart, so what the mask saved must not show on
  // the member.
  expect(await profile(asha)).toMatchObject({
    name: 'Asha M. Menon',
    designation: before.designation,
    avatar_name: 'Late Owl',
  });
  // The mask shows no number, although the member saved one above.
  expect(await profile(mask)).toMatchObject({ name: 'Late Owl', designation: 'Bird', mobile_number: 'None' });
});

test.each([
  ['the address of another member', { email: 'ASHA@example.org' }],
  ['the number of another member', { mobile_number: '+91-9876543210' }],
  ['a number that is none', { mobile_number: '+91-ask me :-)' }],
  ['a name of blanks', { name: b64(' \u200b\u2800 ') }],
  ['neither address nor number', { email: '', mobile_number: null }],
  ['an address that is none', { email: 'ben' }],
  ['a date that is none', { dob: 'yesterday' }],
  ['a day that no month has', { dob: '1991-02-31T00:00:00' }],
  ['a birth in years to come', { dob: '2999-01-01' }],
])('a save with %s is refused whole', async (_what, fields) => {
  const before = await profile(ben);
  // A valid new name goes along with the bad field. The route saves the identity before it deals
  // with sign-in names, so an unchanged profile afterwards shows that the earlier step was undone
  // as well. The case with a blank name replaces "Changed", as its fields come last.
  const answer = await ben.post('/user/profile/update', { name: b64('Changed'), ...fields });
  expect(answer).toMatchObject({ httpStatus: 400, status: 0 });
  expect(await profile(ben)).toEqual(before);
});

test('whoever signs in by number alone keeps one on the membership card', async () => {
  const user_name = '+91-9000000001';
  // This member has no address, so the number is the only name to sign in with and may not be
  // emptied.
  const member = await server.join(user_name);
  const save = (number: string) =>
    member.post('/user/membership/update', { name: b64('Pia'), mobile_number: b64(number) });
  for (const number of ['', '98 and so on']) expect((await save(number)).httpStatus).toBe(400);
  // A bare number of ten digits is accepted and comes back with the country code in front.
  expect((await save('9000000002')).status).toBe(1);
  expect(await profile(member)).toMatchObject({ mobile_number: '+91-9000000002', is_profile_complete: 1 });
});

test('the mask is switched on and off, each time with the token of the identity in use', async () => {
  // Each switch answers with the token for the other identity. The way back has to be asked with
  // the mask's token, and it returns the same member token that asha signed in with.
  const on = await asha.post('/user/toggle');
  expect(on.data).toMatchObject({ user_mode: 'AVATAR', user: { user_mode: 'AVATAR', avatar_toggle: 1 } });
  const mask = server.client(on.data.token);
  expect((await profile(mask)).user_mode).toBe('AVATAR');
  const off = await mask.post('/user/toggle');
  expect(off.data).toMatchObject({ user_mode: 'NORMAL', token: asha.token, user: { avatar_toggle: 0 } });

  // Without a mask there is nothing to switch to.
  expect((await chitra.post('/user/toggle')).status).toBe(0);
  expect((await chitra.post('/user/avatar/exists')).data).toEqual({ is_exists: 0, token: '' });
});

test('interests, notification settings and language are kept', async () => {
  const { data } = await chitra.get('/user/interests/default/get');
  expect(data.preferences.length).toBeGreaterThanOrEqual(4);
  expect(data.preferences[0].hashtags[0]).toEqual({ name: expect.any(String), pretty_name: expect.any(String) });
  // "tides" is sent twice and kept once, at its first place.
  await chitra.post('/user/interests/edit', { interest_hashtags: ['kayaking'], hashtags: ['tides', 'moon', 'tides'] });
  const notif_config = { all_cards_in_my_feed: false, my_cards_only: true, all_about_me: true };
  await chitra.post('/user/set/notification-config', { notif_config });
  await chitra.post('/user/set/language', { language: 'hindi' });
  expect(await profile(chitra)).toMatchObject({
    category_hashtags: ['kayaking'],
    hashtags: ['tides', 'moon'],
    notification_config: { all_cards_in_my_feed: false, my_cards_only: true },
  });
  // The pattern matches Devanagari letters, so this shows that the language set above is used for
  // messages at once.
  expect((await chitra.post('/user/member/invite', { emails: ['x@example.org'] })).data.message).toMatch(/[ऀ-ॿ]/);
  // Not one of the languages on offer, so it is refused.
  expect((await chitra.post('/user/set/language', { language: 'latin' })).status).toBe(0);
});

test('feedback needs words', async () => {
  const report = { feedback_type: 'BUG', feature: 'zones', attachments: [] };
  expect((await ben.post('/user/feedback', { ...report, feedback: 'It rains in' })).status).toBe(1);
  // A blank counts as no words, even though the field itself is filled.
  expect((await ben.post('/user/feedback', { ...report, feedback: ' ' })).status).toBe(0);
});
