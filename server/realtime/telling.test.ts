/*
 * Plays a crowd of a thousand phones on a fake clock, counting what is told in steps of 50
 * milliseconds, the beat of the class.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { Telling } from './telling.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a crowd hears one after the other, each of the last change and of many only once', () => {
  // They serve just as keys, since the callback sends nothing.
  const phones = Array.from({ length: 1000 }, (_, number) => ({ number }) as unknown as WebSocket);
  const heard = new Map<WebSocket, number>();
  let told = 0;
  let version = 0;
  const telling = new Telling(phone => {
    told++;
    heard.set(phone, version);
  });
  let most = 0;
  const pass = (time: number) => {
    for (let step = 0; step < time; step += 50) {
      const before = told;
      vi.advanceTimersByTime(50);
      most = Math.max(most, told - before);
    }
  };
  // Ten times within a second somebody likes the card.
  while (version < 10) {
    version++;
    for (const phone of phones) telling.tell(phone, 'card');
    pass(100);
  }
  pass(5000);
  expect([...heard.values()].filter(seen => seen < version)).toEqual([]);
  expect(heard.size).toBe(phones.length);
  // There are 10,000 calls, but a waiting phone keeps one copy of a frame. About 300 are told
  // during the first second and must hear again, which makes some 1,300.
  expect(told).toBeLessThan(2 * phones.length);
  expect(most).toBeLessThan(50);

  // Alone again, a phone hears at once.
  version++;
  telling.tell(phones[0], 'card');
  expect(heard.get(phones[0])).toBe(version);
  telling.close();
  expect(vi.getTimerCount()).toBe(0);
});
