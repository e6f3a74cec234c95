/*
 * Checks how SessionService changes identity and how it ends a session that the server no longer
 * knows. The service, the stores and the phone's storage are real, while Api and Navigation are
 * replaced. All tests share one `api` object, into which the service's constructor puts its
 * `sessionOver` handler, so the token and the storage are set anew before each test.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Api } from './api/api';
import { Failure } from './api/failure';
import { GlobalStore } from './global-store';
import { MemberState } from './member-state';
import { Navigation } from './navigation';
import { SessionService } from './session';

const MASK = { token: 'mask', user_mode: 'AVATAR', user: { name: 'Owl', profile_image: { url: '/owl.png' } } };
/**
 * Its token differs from the 'member' of the start, which shows whether the way back took over a
 * new token or kept the old one.
 */
const MEMBER = { token: 'member again', user_mode: 'NORMAL', user: { name: 'Asha', profile_image: null } };

const post = vi.fn();
const api = { token: 'member', post, sessionOver: (_: string) => undefined as void };

beforeEach(() => {
  post.mockReset();
  api.token = 'member';
  localStorage.setItem('qltkn', '"member"');
  TestBed.configureTestingModule({
    providers: [
      { provide: Api, useValue: api },
      { provide: Navigation, useValue: {} },
    ],
  });
});

afterEach(() => localStorage.clear());

/**
 * The token in memory, the stored one, and the counter that goes up by one with each completed
 * change.
 */
const inUse = () => [api.token, JSON.parse(localStorage.getItem('qltkn')!), TestBed.inject(GlobalStore).identity()];

it('changes every copy of the identity in one step', async () => {
  post.mockResolvedValue(MASK);
  const seen: unknown[] = [];
  TestBed.inject(MemberState).onDrop(() => {
    seen.push(inUse());
    // The handler itself runs inside `drop`, before the counter goes up. The microtask runs at the
    // first pause after that, so an `await` between the two steps would show here as a second 0.
    queueMicrotask(() => seen.push(inUse()));
  });
  expect(await TestBed.inject(SessionService).toggleIdentity()).toBe(true);
  expect(seen).toEqual([
    ['mask', 'mask', 0],
    ['mask', 'mask', 1],
  ]);
});

it.each([
  ['a mask without a picture', [{ ...MASK, user: { name: 'Owl', profile_image: null } }, MEMBER], 'member again'],
  [
    'a lost answer on the way back',
    [{ ...MASK, user: { name: '', profile_image: null } }, new Error('lost')],
    'member',
  ],
])('stays who the member was after %s', async (_, answers, token) => {
  // The rejection is made only when its call comes, so it never stands unhandled before.
  for (const answer of answers)
    post.mockImplementationOnce(async () => (answer instanceof Error ? Promise.reject(answer) : answer));
  const drop = vi.fn();
  TestBed.inject(MemberState).onDrop(drop);
  expect(await TestBed.inject(SessionService).toggleIdentity()).toBe(false);
  // The way back bears the mask's token, though that one was never put in use.
  expect(post).toHaveBeenLastCalledWith('/user/toggle', {}, { headers: 'alt', token: 'mask' });
  expect(inUse()).toEqual([token, token, 0]);
  expect(drop).not.toHaveBeenCalled();
});

it('changes nothing when the server refuses', async () => {
  post.mockRejectedValue(new Failure('You have no mask', 0));
  await expect(TestBed.inject(SessionService).toggleIdentity()).rejects.toThrow('You have no mask');
  expect(inUse()).toEqual(['member', 'member', 0]);
});

it('opens the sign-in page once, with nothing left above it, when the server no longer knows the session', async () => {
  const done: string[] = [];
  const navigation = {
    closeDialogs: async () => done.push('dialogs closed'),
    setRoot: async (page: string) => done.push(page),
  };
  // Has to come before the first `inject`, after which TestBed takes no more overrides.
  TestBed.overrideProvider(Navigation, { useValue: navigation });
  TestBed.inject(SessionService);
  // The start finds out by itself.
  api.sessionOver('Invalid token provided. Please try again');
  expect(api.token).toBe('member');
  TestBed.inject(GlobalStore).started.set(true);
  api.sessionOver('Invalid token provided. Please try again');
  // The call before has already set the token to null, ahead of its first `await`, so this one
  // finds nobody signed in and opens no second page.
  api.sessionOver('Invalid token provided. Please try again');
  await vi.waitFor(() => expect(done).toEqual(['dialogs closed', 'Onboarding01Page']));
});
