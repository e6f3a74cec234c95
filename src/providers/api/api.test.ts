import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { Api, Failure, insistOnce, SessionOver } from './api';

afterEach(() => vi.unstubAllGlobals());

const refuse = (message: string) =>
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 0, error: { message } }), { status: 401 }));

it('tells of an ended session, unless it was another one than that in use', async () => {
  refuse('Invalid token provided. Please try again');
  const api = TestBed.inject(Api);
  const heard = (api.sessionOver = vi.fn());
  api.token = 'in use';
  await expect(api.get('/feed')).rejects.toBeInstanceOf(SessionOver);
  expect(heard).toHaveBeenCalledOnce();
  await expect(api.get('/user/token/validate', { token: 'in use' })).rejects.toBeInstanceOf(SessionOver);
  const late = api.get('/feed');
  api.token = 'of the next member';
  await expect(late).rejects.toBeInstanceOf(SessionOver);
  refuse('Not today');
  await expect(api.get('/feed')).rejects.not.toBeInstanceOf(SessionOver);
  expect(heard).toHaveBeenCalledOnce();
});

const lost = new Failure('');
const refused = new Failure('Voted already', 0);

it.each([
  { what: 'an answer', answers: ['in'], isDone: false, sent: 1, comes: 'in' },
  { what: 'a refusal', answers: [refused], isDone: true, sent: 1, comes: refused },
  { what: 'a lost answer', answers: [lost, refused], isDone: true, sent: 1, comes: undefined },
  { what: 'a lost request', answers: [lost, 'in'], isDone: false, sent: 2, comes: 'in' },
])('after $what, what counts only once is sent $sent times', async ({ answers, isDone, sent, comes }) => {
  const send = vi.fn(async () => {
    const answer = answers[send.mock.calls.length - 1];
    if (answer instanceof Failure) throw answer;
    return answer;
  });
  expect(await insistOnce(send, async () => isDone).catch(error => error)).toBe(comes);
  expect(send).toHaveBeenCalledTimes(sent);
});
