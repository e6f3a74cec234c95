/*
 * Plays sign-in through from the outside: codes, guessing, changed addresses, invitations and
 * logout. One server with one database serves all tests, so most of them use addresses of their
 * own. Codes and links are read from server.printed, where the messages end up. Tests about time
 * move only the clock, and it is set right again after each test.
 */
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { demoCode } from '../demo/accounts.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
beforeAll(async () => {
  server = await openTestServer();
});
afterAll(() => server.close());
// Without this, a test that moves the clock would leave the shifted date to those after it.
afterEach(() => {
  vi.useRealTimers();
});

const ask = (user_name: string) => server.client().post('/user/invite/request', { user_name, data: 'app' });
const signIn = (user_name: string, code: string) => server.client().post('/user/login', { user_name, code });
/**
 * Takes the last line that names the address, so after several requests it gives the newest code.
 * Both the English and the Hindi message end with the code, which is why the last word is enough.
 */
const codeFor = (name: string) => server.printed.findLast(line => line.includes(name))!.match(/\w+$/)![0];

test('a code signs in once, and makes a new member with an empty card', async () => {
  const answer = await ask('new@example.org');
  const code = codeFor('new@example.org');
  // The code may reach the mailbox only. In the answer it would let anybody sign in who can type
  // the address.
  expect(JSON.stringify(answer)).not.toContain(code);

  // The login puts the code in lower case before it compares, so capitals must not matter.
  const first = await signIn('new@example.org', code.toUpperCase());
  expect(first.data).toMatchObject({ is_first_time: 1, is_profile_complete: 0 });
  const { data: profile } = await server.client(first.data.token).get('/me/profile');
  expect(profile).toMatchObject({ email: 'new@example.org', name: '', membership_role: '' });

  // The same code in its first spelling is refused now, as the login above has used it up.
  expect(await signIn('new@example.org', code)).toMatchObject({ httpStatus: 400, status: 0 });
});

test('a code works again for the very request whose answer got lost, and for nobody else', async () => {
  await ask('lossy@example.org');
  const code = codeFor('lossy@example.org');
  // The request_id is what tells a repeated request from a second use of the code.
  const request = (request_id?: string) =>
    server.client().post('/user/login', { user_name: 'lossy@example.org', code, request_id });
  const [first, again] = [await request('Xy12'), await request('Xy12')];
  // The account exists by the second call, and yet the app gets the answer it missed, with
  // is_first_time still 1.
  expect([first.data.is_first_time, again.data.is_first_time]).toEqual([1, 1]);
  // Another id, an empty one and none at all must each fail to match 'Xy12'.
  for (const other of ['Ab34', '', undefined]) expect((await request(other)).httpStatus).toBe(400);
});

test('a phone on which somebody else signs in gets no more messages of who used it before', async () => {
  for (const name of ['first@example.org', 'second@example.org']) {
    await ask(name);
    // Both members send the same device_id, so the second login has to take the device over from
    // the first.
    const body = { user_name: name, code: codeFor(name), device_id: 'shared phone' };
    expect((await server.client().post('/user/login', body)).status).toBe(1);
  }
  const owners = "SELECT email FROM devices JOIN members ON id = member_id WHERE device_id = 'shared phone'";
  // A single row shows that the device was moved, not added a second time.
  expect(server.rows(owners)).toEqual([{ email: 'second@example.org' }]);
});

test('a code ends after a quarter of an hour', async () => {
  await ask('slow@example.org');
  // Only Date is faked. Real timers go on, so requests to the server still complete. Sixteen
  // minutes are one more than a code lives.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 16 * 60_000 });
  expect((await signIn('slow@example.org', codeFor('slow@example.org'))).status).toBe(0);
});

const more = (user_name: string) => server.client().post('/user/forgot/code', { user_name });
const tooMany = 'Too many tries. Please ask for a new code';

test('an address that never came with its code is forgotten', async () => {
  await ask('nobody@example.org');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 16 * 60_000 });
  await ask('somebody@example.org');
  // The pattern fits both addresses. Only the later one is left, so the outdated row is gone once
  // somebody else has asked for a code.
  expect(server.rows("SELECT user_name FROM sign_in_codes WHERE user_name LIKE '%body@example.org'")).toEqual([
    { user_name: 'somebody@example.org' },
  ]);
});

test('whoever asks for codes in the name of somebody else fills no mailbox and keeps nobody out', async () => {
  await ask('calm@example.org');
  for (let n = 0; n < 30; n++) await more('calm@example.org');
  // The first request and nine of the thirty others bring a message, which makes ten; the
  // remaining 21 send nothing.
  expect(server.printed.filter(line => line.includes('calm@example.org'))).toHaveLength(10);
  // Past the limit the answer is no error but points to the code that is already in the mailbox.
  expect((await more('calm@example.org')).data.message).toContain('the newest code');
  expect((await ask('calm@example.org')).status).toBe(1);
  // The flood must not have spoilt the code printed last, or a stranger could keep the owner out.
  expect((await signIn('calm@example.org', codeFor('calm@example.org'))).status).toBe(1);

  // Whatever is done to the last code, a newer one or an hour later helps.
  for (let n = 0; n < 30; n++) await more('calm@example.org');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 16 * 60_000 });
  // The codes from before have run out by now, so the sign-in below succeeds only if this request
  // brings a new one.
  await ask('calm@example.org');
  expect((await signIn('calm@example.org', codeFor('calm@example.org'))).status).toBe(1);
});

test('guessing ends after ten tries, over all short codes, and a new code opens the account all the same', async () => {
  await ask('guess@example.org');
  // So long a code is found by nobody, and counts for nothing.
  for (let n = 0; n < 10; n++) await signIn('guess@example.org', 'wrong1wrong1');
  // Ten guesses of six characters use up the tries, and each of them still gets the ordinary
  // refusal.
  for (let n = 0; n < 10; n++) {
    expect((await signIn('guess@example.org', 'wrong1')).error?.message).toBe('Sorry, this code is not valid');
    // Sent after the sixth guess. The new code does not start the count again: the four guesses
    // that follow still bring it to ten.
    if (n === 5) await more('guess@example.org');
  }
  const short = codeFor('guess@example.org');
  // Even the right code is refused now, because it is a short one and the tries for those are
  // spent.
  expect(await signIn('guess@example.org', short)).toMatchObject({ httpStatus: 429, error: { message: tooMany } });
  // The count belongs to one name, so another member signs in as before.
  expect((await signIn('ben@example.org', demoCode)).status).toBe(1);

  await more('guess@example.org');
  const long = codeFor('guess@example.org');
  // Twelve characters in place of six: with the tries spent, the owner gets a code too long to
  // guess.
  expect(long).toMatch(/^\w{12}$/);
  expect((await signIn('guess@example.org', long)).status).toBe(1);
  await ask('guess@example.org');
  // The successful sign-in has cleared the count, so codes are short again.
  expect(codeFor('guess@example.org')).toMatch(/^\w{6}$/);
});

test('a clock that is set back gives short codes again', async () => {
  for (let n = 0; n < 10; n++) await signIn('back@example.org', 'wrong1');
  // One day back. The ten wrong tries now lie in the future and must not count against the
  // address.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 86_400_000 });
  await ask('back@example.org');
  expect((await signIn('back@example.org', codeFor('back@example.org'))).status).toBe(1);
});

// Each row is refused for a different reason: a code that is not the address's own, two accounts
// that are closed, and a name that is neither address nor number.
test.each([
  ['somebody@example.org', 'Sorry, this code is not valid'],
  ['farid@example.org', 'This user is inactive'],
  ['gita@example.org', 'User no longer active'],
  ['no address', 'Please enter a valid e-mail address or phone number'],
])('the demo code does not sign in %s', async (name, message) => {
  expect((await signIn(name, demoCode)).error?.message).toBe(message);
});

test('an account that reads Hindi is refused in Hindi before it is open', async () => {
  const vikram = await server.signIn('vikram');
  // The language is kept with the account, so it also holds for a login that comes without a
  // session.
  await vikram.post('/user/set/language', { language: 'hindi' });
  expect((await signIn('vikram@example.org', 'wrong1')).error?.message).toBe('माफ़ कीजिए, यह कोड सही नहीं है');
  // Ben's refusal stays English, so the language is chosen for each account and not for the
  // server.
  expect((await signIn('ben@example.org', 'wrong1')).error?.message).toBe('Sorry, this code is not valid');
});

test('who joins from an app in Hindi is written to and answered in Hindi from the first moment', async () => {
  // No account exists yet, so this header is the only sign of the language.
  const headers = { 'content-type': 'application/json', 'accept-language': 'hi' };
  const send = async (path: string, body: object) => {
    const answer = await fetch(server.url + path, { method: 'POST', headers, body: JSON.stringify(body) });
    return answer.json();
  };
  const user_name = 'kamla@example.org';
  expect((await send('/user/invite/request', { user_name: '?' })).error.message).toContain('कृपया सही ईमेल पता');
  await send('/user/invite/request', { user_name });
  expect(server.printed.at(-1)).toContain('आपका इनवाइट कोड');
  const { data } = await send('/user/login', { user_name, code: codeFor(user_name) });
  const card = { name: b64('कमला'), mobile_number: b64('?') };
  // This client is not given the Hindi header. The refusal is in Hindi because the login stored
  // the language with the new member.
  const { error } = await server.client(data.token).post('/user/membership/update', card);
  expect(error?.message).toBe('कृपया सही फ़ोन नंबर लिखें');
});

describe('a name that a member writes on the card', () => {
  async function join(user_name: string) {
    await ask(user_name);
    // Reads the last six characters of the newest line and does not search by name, because a
    // number typed as '(98111) 00001' may be printed in another form. Nothing else may be printed
    // between the two requests.
    const { data } = await signIn(user_name, server.printed.at(-1)!.slice(-6));
    // The login's answer is laid over the client, so a test reads is_first_time from the same
    // object it sends requests with.
    return { ...server.client(data.token), ...data };
  }
  const idOf = async (member: Client) => (await member.get('/me/profile')).data.id;
  // Finds the newest link sent to a name; a later message to the same name hides the earlier one.
  const linkTo = (name: string) => /http\S+/.exec(server.printed.findLast(line => line.includes(name))!)![0];
  // GET only opens the page behind the link, POST stands for pressing its button.
  const page = async (link: string, method = 'GET') => (await fetch(link, { method })).text();

  test('opens no account and keeps nobody out, until its owner has pressed the button behind the link', async () => {
    const mia = await join('mia@example.org');
    // The markup in the name is there to show below that the page escapes it.
    const card = { name: b64('Mia <b>Lund</b>'), mobile_number: b64('97777 00000') };
    expect((await mia.post('/user/membership/update', card)).status).toBe(1);
    await mia.post('/user/profile/update', { email: 'mia.lund@example.org' });
    // Mia's own card shows both at once, though neither is confirmed yet.
    expect((await mia.get('/me/profile')).data).toMatchObject({
      email: 'mia.lund@example.org',
      mobile_number: '+91-9777700000',
    });

    // The number was mistyped: whoever has it joins as somebody else, and the link in that hand does no harm.
    const toStranger = linkTo('+91-9777700000');
    const stranger = await join('+91-9777700000');
    expect(stranger.is_first_time).toBe(1);
    // The number stands on Mia's card, but unconfirmed it must not lead into her account.
    expect(await idOf(stranger)).not.toBe(await idOf(mia));
    // The number belongs to the stranger's account by now, so pressing the button must not hand it
    // to Mia.
    expect(await page(toStranger, 'POST')).toContain('belongs to another member');
    // The flag still reads 1 at this second sign-in, with the stranger's card not filled in.
    expect((await join('+91-9777700000')).is_first_time).toBe(1);

    const link = linkTo('mia.lund@example.org');
    expect(await page(link)).toContain('Mia &#60;b&#62;Lund&#60;/b&#62;');
    // Opening the page has changed nothing: the old address still leads to Mia.
    expect(await idOf(await join('mia@example.org'))).toBe(await idOf(mia));
    expect(await page(link, 'POST')).toContain('Confirmed');
    // After the button the new address opens Mia's account, and the old one is free for a new
    // member.
    expect(await idOf(await join('mia.lund@example.org'))).toBe(await idOf(mia));
    expect((await join('mia@example.org')).is_first_time).toBe(1);
    // The link has done its work once and is spent.
    expect(await page(link)).toContain('no longer valid');
  });

  test('may no longer be written when its owner opens the link, or a day later', async () => {
    const tom = await join('tom@example.org');
    const write = (email: string) => tom.post('/user/profile/update', { email });
    await write('tim@example.org');
    const link = linkTo('tim@example.org');
    // Going back to the own address withdraws the other one, so the link already sent loses its
    // force.
    await write('tom@example.org');
    expect(await page(link, 'POST')).toContain('no longer valid');
    // Counted here to show that writing the same address twice more sends no further message that
    // day.
    const printed = server.printed.length;
    await write('tim@example.org');
    await write('tim@example.org');
    expect(server.printed.length).toBe(printed);
    // An hour more than a day, so the link has run out and a new message may go to the same
    // address.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 25 * 3_600_000 });
    expect(await page(link, 'POST')).toContain('no longer valid');
    await write('tim@example.org');
    expect(await page(linkTo('tim@example.org'), 'POST')).toContain('Confirmed');
  });

  test('brings a message to a few strangers a day, and none to the others', async () => {
    const pia = await join('pia@example.org');
    const write = (n: number) => pia.post('/user/profile/update', { email: `stranger${n}@example.org` });
    // The ten are sent at the same time, so the limit has to count right even when requests
    // overlap.
    const first = await Promise.all(Array.from({ length: 10 }, (_, n) => write(n)));
    expect(first.map(({ status }) => status)).toEqual(first.map(() => 1));
    // This is the eleventh address of the day.
    expect((await write(10)).error?.message).toContain('try again tomorrow');
    // This address has had its message already, so it may be written again and uses up nothing.
    expect((await write(3)).status).toBe(1);
    expect(server.printed.filter(line => line.includes('stranger'))).toHaveLength(10);
  });

  test.each(['98111 00001', '098111-00001', '(98111) 00001', '981.110.0001', '+91-9811100001', '+91 98111 00001'])(
    'is the own number in every form: %s',
    async number => {
      const nia = await join('+91-9811100001');
      // Counted after join, which prints a code itself; from here on the own number must cause no
      // message.
      const printed = server.printed.length;
      expect((await nia.post('/user/membership/update', { mobile_number: b64(number) })).status).toBe(1);
      expect((await nia.get('/me/profile')).data.mobile_number).toBe('+91-9811100001');
      expect(server.printed.length).toBe(printed);
      // The prefix is taken off where the form has one, then put in front: '98111 00001' is sent
      // as '+91-98111 00001'. A complete profile shows that the old account was found, since a new
      // one starts at 0.
      expect((await join(`+91-${number.replace('+91', '')}`)).is_profile_complete).toBe(1);
    },
  );

  test("is compared with nobody's when it is no number", async () => {
    for (const name of ['one@example.org', 'two@example.org']) {
      const member = await join(name);
      // Both members may write '0'. If it were compared like a number, the second would seem to
      // take it from the first.
      expect((await member.post('/user/membership/update', { mobile_number: b64('0') })).status).toBe(1);
      expect((await member.get('/me/profile')).data.mobile_number).toBe('0');
    }
  });
});

test('an invited address joins its zone once the membership card is filled in, and the app is told to open it', async () => {
  const [asha, esha] = await Promise.all(['asha', 'esha'].map(server.signIn));
  // Nothing is waiting at the start, so what comes later stems from the steps below.
  expect((await esha.get('/user/pending_actions/next')).data.action).toBe('');
  const invite_members = { emails: ['esha@example.org'] };
  for (const name of ['Reading aloud', 'Reading late'])
    await asha.post('/zone/create', { name: b64(name), invite_members });
  // The invitations take effect only when the card has a name.
  await esha.post('/user/membership/update', { name: b64('Esha Sen') });
  // Another zone's page stood open before.
  await esha.get('/user/pending_actions/first/clear');
  const { data: next } = await esha.get('/user/pending_actions/next');
  expect(next.action).toBe('LOAD_ZONE');
  const { data: zones } = await esha.post('/user/zones/grouped', { s: 'reading' });
  // Esha is in all three zones, but the one to open is the Reading Room, which this test did not
  // make.
  expect(zones).toMatchObject([
    { name: 'Reading aloud' },
    { name: 'Reading late' },
    { id: next.data.id, name: 'Reading Room' },
  ]);
  // Clearing tells the server that the zone was opened; the next question then finds nothing.
  await esha.get('/user/pending_actions/first/clear');
  // One opens by itself; the others are in the list.
  expect((await esha.get('/user/pending_actions/next')).data).toEqual({ action: '', data: null });
});

test('a zone that the newcomer was taken out of again is not opened', async () => {
  const asha = await server.signIn('asha');
  const { data } = await asha.post('/zone/create', { name: b64('By mistake') });
  // The address has no account yet, so the invitation has to wait until it joins.
  await asha.post(`/zone/${data.zone.id}/invite`, { invite_members: { emails: ['gita@example.com'] } });
  const gita = await server.join('gita@example.com');
  const members = [(await gita.get('/me/profile')).data.id];
  // The removal comes before the app asks what to open, so the waiting action has to give way.
  await asha.post(`/zone/${data.zone.id}/remove/members`, { members });
  expect((await gita.get('/user/pending_actions/next')).data.action).toBe('');
});

test('the code of an invitation opens nothing, and the newcomer reads which one does', async () => {
  const asha = await server.signIn('asha');
  // This code belongs to asha's invitations and not to the address that signs in.
  const code = (await asha.get('/me/profile')).data.master_invite_code;
  await ask('guest@example.org');
  expect((await signIn('guest@example.org', code)).error?.message).toMatch(
    /the invitation's.* just sent to guest@example\.org/,
  );
});

test('logout ends the session for both identities', async () => {
  const asha = await server.signIn('asha');
  // Both tokens carry the same secret and differ in the prefix, so they stand for two identities
  // of one session.
  const masked = server.client(asha.token.replace('member.', 'mask.'));
  expect((await masked.get('/user/token/validate')).data).toEqual({ user: 1 });
  await asha.post('/user/logout');
  for (const ended of [asha, masked]) {
    // Only asha has logged out, yet the masked token must fail too.
    expect(await ended.get('/user/token/validate')).toMatchObject({ httpStatus: 401, status: 0 });
  }
  expect((await asha.get('/me/feed')).error?.message).toBe('Invalid token provided. Please try again');
  // The token is the same ended one; only the refresh parameter changes the wording.
  expect((await asha.get('/me/feed?refresh=true')).error?.message).toBe('Oops, your login is expired. Please login');
});
