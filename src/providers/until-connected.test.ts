/*
 * Plays scripted failures to the loader that `untilConnected` returns, and counts how often it
 * asks and how often it reports. The load under retry is started without waiting, `reconnect` then
 * drives it on, and the counts are read last.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { Refusal } from '../device/refusal';
import { Failure } from './api/failure';
import { untilConnected } from './until-connected';

const LOST = new Failure('');

/** Whatever waits for the connection goes on. */
async function reconnect(): Promise<void> {
  for (let round = 0; round < 5; round++) {
    await new Promise(resolve => setTimeout(resolve));
    window.dispatchEvent(new Event('online'));
  }
}

it.each([
  { failures: [], asked: 1, told: 0 },
  { failures: [LOST, LOST, LOST], asked: 4, told: 1 },
  { failures: [new Failure('No', 0)], asked: 1, told: 1 },
  { failures: [LOST, new Refusal('other_identity')], asked: 2, told: 2 },
])('after $failures it has asked $asked times and told of $told', async ({ failures, asked, told }) => {
  const load = TestBed.runInInjectionContext(untilConnected);
  const ask = vi.fn(async () => {
    // The running call is already counted, so the first one reads index 0; past the end of the
    // list it succeeds.
    const failure = failures[ask.mock.calls.length - 1];
    if (failure) throw failure;
  });
  const failed = vi.fn();
  void load(ask, failed);
  await reconnect();
  expect([ask.mock.calls.length, failed.mock.calls.length]).toEqual([asked, told]);
});

it('asks no longer for what something else has taken the place of', async () => {
  const load = TestBed.runInInjectionContext(untilConnected);
  const former = vi.fn(() => Promise.reject(LOST));
  const latter = vi.fn(async () => undefined);
  // Its failure comes back to a newer request number, so the loop ends without asking again.
  void load(former);
  await load(latter);
  await reconnect();
  expect([former.mock.calls.length, latter.mock.calls.length]).toEqual([1, 1]);
});
