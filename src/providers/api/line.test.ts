/*
 * Checks on a faked clock how long `Line` waits for an answer, when it sends a request again and
 * when it settles for null. The `fetch` stubbed in `beforeEach` enters each request in `requests`
 * and leaves it open until the test answers it or breaks it off, or `Line` aborts it. The tests
 * move the clock by hand and then look at what came back and at the seconds at which requests left
 * and ended.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Line } from './line';

/** For each request in its turn: when it left, when it was given up, and the way to answer it. */
interface Sent {
  left: number;
  /**
   * Set by an abort alone, so it stays undefined for a request that was answered.
   */
  ended?: number;
  answer: (content: unknown) => void;
  breakOff: () => void;
}

let requests: Sent[];
let begin: number;
const now = () => Math.round((Date.now() - begin) / 1000);
const times = () => requests.map(({ left, ended }) => [left, ended]);

beforeEach(() => {
  // Must come before `begin` is read, since `now` measures from it on the faked clock.
  vi.useFakeTimers();
  requests = [];
  begin = Date.now();
  vi.stubGlobal('fetch', (_: string, { signal }: RequestInit) => {
    const sent: Sent = { left: now(), answer: () => undefined, breakOff: () => undefined };
    requests.push(sent);
    return new Promise((resolve, reject) => {
      sent.answer = content => resolve(new Response(JSON.stringify(content)));
      sent.breakOff = () => reject(new TypeError('Failed to fetch'));
      signal!.addEventListener('abort', () => {
        sent.ended = now();
        reject(signal!.reason as Error);
      });
    });
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('sends what gets no answer once more, and fails within some twenty seconds', async () => {
  const line = TestBed.inject(Line);
  const answer = line.send('/feed', {});
  await vi.advanceTimersByTimeAsync(16_000);
  requests[1].answer('cards');
  expect(await answer).toEqual({ isOk: true, content: 'cards' });

  // The first try gets 15 seconds, from 16 to 31, and the second only 5, so the null is there at
  // 36, before the clock stops at 37.
  const lost = line.send('/feed', {});
  await vi.advanceTimersByTimeAsync(21_000);
  expect(await lost).toBeNull();
  // Whoever looks then whether it arrived needn't wait as long again.
  const look = line.send('/look', {});
  await vi.advanceTimersByTimeAsync(6000);
  expect(await look).toBeNull();
  expect(times()).toEqual([
    [0, 15],
    [15, undefined],
    [16, 31],
    [31, 36],
    [37, 42],
  ]);
});

it('sends once more what breaks off, before or within its answer, unless it counts twice', async () => {
  const line = TestBed.inject(Line);
  const report = line.send('/report', {});
  requests[0].breakOff();
  // Lets the rejection reach `Line`, which only then makes `requests[1]`.
  await vi.advanceTimersByTimeAsync(0);
  requests[1].answer('thanks');
  expect(await report).toEqual({ isOk: true, content: 'thanks' });

  // The response itself arrives, but reading its body fails.
  const half = new ReadableStream({ pull: body => body.error(new TypeError('network error')) });
  vi.stubGlobal('fetch', vi.fn().mockResolvedValueOnce(new Response(half)).mockResolvedValue(Response.json('all')));
  expect(await line.send('/feed', {})).toEqual({ isOk: true, content: 'all' });

  vi.stubGlobal('fetch', vi.fn().mockRejectedValue(new TypeError('Failed to fetch')));
  expect(await line.send('/meeting', {}, { onlyOnce: true })).toBeNull();
  expect(fetch).toHaveBeenCalledOnce();
});

it('is as patient as ever with a slow line that answers at last', async () => {
  const line = TestBed.inject(Line);
  void line.send('/lost', {});
  await vi.advanceTimersByTimeAsync(21_000);
  // The loss at 20 seconds shortens the waiting only for a while: at 26 a request has its full
  // time again, and an answer after 14 seconds still counts.
  await vi.advanceTimersByTimeAsync(5000);
  const slow = line.send('/slow', {});
  await vi.advanceTimersByTimeAsync(14_000);
  requests.at(-1)!.answer('late');
  expect(await slow).toEqual({ isOk: true, content: 'late' });
});

it('gives a large body the time that a slow line needs, and repeats nothing that counts twice', async () => {
  const line = TestBed.inject(Line);
  const large = line.send('/photos', { body: 'x'.repeat(300_000) }, { onlyOnce: true });
  // A body of 300,000 characters gets 45 seconds in place of 15; the single entry shows that
  // nothing was sent again.
  await vi.advanceTimersByTimeAsync(44_000);
  expect(times()).toEqual([[0, undefined]]);
  await vi.advanceTimersByTimeAsync(2000);
  expect(await large).toBeNull();
  expect(times()).toEqual([[0, 45]]);
});

it.each([
  ['another network', () => window.dispatchEvent(new Event('online'))],
  ['waking', () => document.dispatchEvent(new Event('visibilitychange'))],
])('gives up at once what has waited since before %s', async (_, change) => {
  const line = TestBed.inject(Line);
  const old = line.send('/old', {});
  await vi.advanceTimersByTimeAsync(4000);
  void line.send('/young', {});
  await vi.advanceTimersByTimeAsync(2000);
  // By now the old request has waited six seconds and the young one two. Only the old one is given
  // up, and its repeat becomes `requests[2]`.
  change();
  await vi.advanceTimersByTimeAsync(1000);
  requests[2].answer('new');
  expect(await old).toEqual({ isOk: true, content: 'new' });
  expect(requests[0].ended).toBeLessThan(8);
  expect(requests[1].ended).toBeUndefined();
});
