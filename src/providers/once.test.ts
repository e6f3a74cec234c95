/*
 * Checks that calls made during running work share its promise, and that the control is free again
 * however the work ends.
 */
import { expect, it, vi } from 'vitest';
import { once } from './once';

it('a second tap gets what the first one started, and the next begins anew', async () => {
  // Each run of the work leaves its resolver here, so the test decides when that run ends.
  const ends: ((answer: string) => void)[] = [];
  const work = vi.fn((_card: string) => new Promise<string>(resolve => ends.push(resolve)));
  const send = once(work);

  const first = send('a');
  expect(send('b')).toBe(first);
  expect([send.busy(), work.mock.calls]).toEqual([true, [['a']]]);
  ends[0]!('sent');
  expect([await first, send.busy()]).toEqual(['sent', false]);

  void send('c');
  expect(work).toHaveBeenLastCalledWith('c');
});

it.each([
  [
    'at once',
    () => {
      throw new Error('refused');
    },
  ],
  ['later', () => Promise.reject(new Error('refused'))],
])('work that fails %s leaves a control that works', async (_, fail) => {
  const work = vi.fn(fail);
  const send = once(work);
  await expect(send()).rejects.toThrow('refused');
  expect(send.busy()).toBe(false);
  await expect(send()).rejects.toThrow('refused');
  // The count proves the retry: a kept rejected promise would give the same error, but only one
  // call.
  expect(work).toHaveBeenCalledTimes(2);
});
