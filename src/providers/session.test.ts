import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Api, Failure } from './api/api';
import { GlobalStore } from './global-store';
import { MemberState } from './member-state';
import { Navigation } from './navigation';
import { SessionService } from './session';

const MASK = { token: 'mask', user_mode: 'AVATAR', user: { name: 'Owl', profile_image: { url: '/owl.png' } } };
const MEMBER = { token: 'member again', user_mode: 'NORMAL', user: { name: 'Asha', profile_image: null } };

const post = vi.fn();
const api = { token: 'member', post };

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

const inUse = () => [api.token, JSON.parse(localStorage.getItem('qltkn')!), TestBed.inject(GlobalStore).identity()];

it('changes every copy of the identity in one step', async () => {
  post.mockResolvedValue(MASK);
  const seen: unknown[] = [];
  TestBed.inject(MemberState).onDrop(() => {
    seen.push(inUse());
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
  for (const answer of answers)
    post.mockImplementationOnce(async () => (answer instanceof Error ? Promise.reject(answer) : answer));
  const drop = vi.fn();
  TestBed.inject(MemberState).onDrop(drop);
  expect(await TestBed.inject(SessionService).toggleIdentity()).toBe(false);
  expect(post).toHaveBeenLastCalledWith('/user/toggle', {}, { headers: 'alt', token: 'mask' });
  expect(inUse()).toEqual([token, token, 0]);
  expect(drop).not.toHaveBeenCalled();
});

it('changes nothing when the server refuses', async () => {
  post.mockRejectedValue(new Failure('You have no mask', 0));
  await expect(TestBed.inject(SessionService).toggleIdentity()).rejects.toThrow('You have no mask');
  expect(inUse()).toEqual(['member', 'member', 0]);
});

it('opens the sign-in page once a request tells that the session is over, with nothing left above it', async () => {
  const done: string[] = [];
  const navigation = { uncover: async () => done.push('uncovered'), setRoot: async (page: string) => done.push(page) };
  TestBed.overrideProvider(Navigation, { useValue: navigation });
  const session = TestBed.inject(SessionService);
  const refused = new Failure('Invalid token provided. Please try again', 0);
  expect(await Promise.all([session.isOver(refused), session.isOver(refused)])).toEqual([true, true]);
  expect(await session.isOver(new Failure('Not today', 0))).toBe(false);
  expect(done).toEqual(['uncovered', 'Onboarding01Page']);
});
