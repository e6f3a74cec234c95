import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { demoCode } from '../demo/accounts.ts';
import { openTestServer } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
beforeAll(async () => {
  server = await openTestServer();
});
afterAll(() => server.close());
afterEach(() => {
  vi.useRealTimers();
});

const ask = (user_name: string) => server.client().post('/user/invite/request', { user_name, data: 'app' });
const signIn = (user_name: string, code: string) => server.client().post('/user/login', { user_name, code });
const codeFor = (name: string) => server.printed.findLast(line => line.includes(name))!.slice(-6);

test('a code signs in once, and makes a new member with an empty card', async () => {
  const answer = await ask('new@example.org');
  const code = codeFor('new@example.org');
  expect(JSON.stringify(answer)).not.toContain(code);

  const first = await signIn('new@example.org', code.toUpperCase());
  expect(first.data).toMatchObject({ is_first_time: 1, is_profile_complete: 0 });
  const { data: profile } = await server.client(first.data.token).get('/me/profile');
  expect(profile).toMatchObject({ email: 'new@example.org', name: '', membership_role: '' });

  expect(await signIn('new@example.org', code)).toMatchObject({ httpStatus: 400, status: 0 });
});

test('a code ends after a quarter of an hour', async () => {
  await ask('slow@example.org');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 16 * 60_000 });
  expect((await signIn('slow@example.org', codeFor('slow@example.org'))).status).toBe(0);
});

test('guessing ends after ten tries, over all codes, and the right code waits too', async () => {
  await ask('guess@example.org');
  for (let n = 0; n < 8; n++) await signIn('guess@example.org', 'wrong1');
  await server.client().post('/user/forgot/code', { user_name: 'guess@example.org' });
  const code = codeFor('guess@example.org');
  const refused = await signIn('guess@example.org', code);
  expect(refused.error?.message).toBe('Too many tries. Please try again in 60 minutes');
  expect((await ask('guess@example.org')).httpStatus).toBe(429);
  expect((await signIn('ben@example.org', demoCode)).status).toBe(1);

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61 * 60_000 });
  await ask('guess@example.org');
  expect((await signIn('guess@example.org', codeFor('guess@example.org'))).status).toBe(1);
});

test('a clock that is set back locks nobody out', async () => {
  for (let n = 0; n < 10; n++) await signIn('back@example.org', 'wrong1');
  expect((await ask('back@example.org')).httpStatus).toBe(429);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 86_400_000 });
  expect((await ask('back@example.org')).status).toBe(1);
});

test.each([
  ['somebody@example.org', 'Sorry, this code is not valid'],
  ['farid@example.org', 'This user is inactive'],
  ['gita@example.org', 'User no longer active'],
  ['no address', 'Please enter a valid e-mail address or phone number'],
])('the demo code does not sign in %s', async (name, message) => {
  expect((await signIn(name, demoCode)).error?.message).toBe(message);
});

test('an invited address joins its zone at the first sign-in, and the app is told to open it', async () => {
  const esha = await server.signIn('esha');
  const { data: next } = await esha.get('/user/pending_actions/next');
  expect(next.action).toBe('LOAD_ZONE');
  const { data: zones } = await esha.post('/user/zones/grouped', { s: 'reading' });
  expect(zones).toMatchObject([{ id: next.data.id, name: 'Reading Room' }]);
  await esha.get('/user/pending_actions/first/clear');
  expect((await esha.get('/user/pending_actions/next')).data).toEqual({ action: '', data: null });
});

test('logout ends the session for both identities', async () => {
  const asha = await server.signIn('asha');
  const masked = server.client(asha.token.replace('member.', 'mask.'));
  expect((await masked.get('/user/token/validate')).data).toEqual({ user: 1 });
  await asha.post('/user/logout');
  for (const ended of [asha, masked]) {
    expect(await ended.get('/user/token/validate')).toMatchObject({ httpStatus: 401, status: 0 });
  }
  expect((await asha.get('/me/feed')).error?.message).toBe('Invalid token provided. Please try again');
  expect((await asha.get('/me/feed?refresh=true')).error?.message).toBe('Oops, your login is expired. Please login');
});
