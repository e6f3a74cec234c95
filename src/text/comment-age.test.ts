/*
 * Checks the wording of a comment's age around each rounding limit, against a fixed `now`.
 */
import { expect, it } from 'vitest';
import { getDateFormat } from './comment-age.ts';

const now = new Date('2024-05-10T12:00:00Z');
const ago = (seconds: number) => new Date(now.getTime() - 1000 * seconds).toISOString().slice(0, 19);
const [minute, hour] = [60, 3600];

// The fraction must be dropped: with .123 s counted, 89.877 s would round to 1 minute instead of
// 2.
it.each([
  ['now', 'now'],
  [ago(29), 'now'],
  [ago(-30), 'now'],
  [ago(30), '1 min'],
  [ago(89), '1 min'],
  [ago(90) + '.123', '2 mins'],
  [ago(-2 * minute), '-2 mins'],
  [ago(59 * minute + 29), '59 mins'],
  [ago(59 * minute + 30), '1 h'],
  [ago(23 * hour + 29 * minute), '23 h'],
  [ago(23 * hour + 30 * minute), '1 d'],
  [ago(49 * hour), '2 d'],
])('a comment of %s is "%s" old', (created_at, age) => {
  expect(getDateFormat(created_at, now)).toBe(age);
});
