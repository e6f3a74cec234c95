/*
 * Runs the real `Api` against a stubbed `fetch` that refuses everything, and checks which failures
 * are a `SessionOver` and which of those reach `sessionOver`.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { Api } from './api';
import { SessionOver } from './failure';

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
  // Naming a token, even the one in use, leaves the refusal to the caller, so `heard` stays at one
  // call.
  await expect(api.get('/user/token/validate', { token: 'in use' })).rejects.toBeInstanceOf(SessionOver);
  // It leaves with the old token; the new one is set before the refusal comes, so the two no
  // longer match.
  const late = api.get('/feed');
  api.token = 'of the next member';
  await expect(late).rejects.toBeInstanceOf(SessionOver);
  refuse('Not today');
  await expect(api.get('/feed')).rejects.not.toBeInstanceOf(SessionOver);
  expect(heard).toHaveBeenCalledOnce();
});
