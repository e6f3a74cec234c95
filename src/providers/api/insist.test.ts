/*
 * Plays `insistOnce` through a list of outcomes, one for each sending, with a fixed reply to
 * whether the thing was done.
 */
import { expect, it, vi } from 'vitest';
import { Failure } from './failure';
import { insistOnce } from './insist';

/**
 * Without a status it is no refusal, so `isDone` decides; a status of 0 makes one, which is thrown
 * on at once.
 */
const lost = new Failure('');
const refused = new Failure('Voted already', 0);

it.each([
  { what: 'an answer', answers: ['in'], isDone: false, sent: 1, comes: 'in' },
  { what: 'a refusal', answers: [refused], isDone: true, sent: 1, comes: refused },
  { what: 'a lost answer', answers: [lost, refused], isDone: true, sent: 1, comes: undefined },
  { what: 'a lost request', answers: [lost, 'in'], isDone: false, sent: 2, comes: 'in' },
])('after $what, what counts only once is sent $sent times', async ({ answers, isDone, sent, comes }) => {
  const send = vi.fn(async () => {
    // The call under way is already counted, so the first one reads `answers[0]`.
    const answer = answers[send.mock.calls.length - 1];
    if (answer instanceof Failure) throw answer;
    return answer;
  });
  expect(await insistOnce(send, async () => isDone).catch(error => error)).toBe(comes);
  expect(send).toHaveBeenCalledTimes(sent);
});
