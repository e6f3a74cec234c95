/*
 * Sets TZ for each case and checks that localTime follows it: 19:00 UTC is 00:30 the next day in
 * Kolkata.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { localTime } from './times.ts';

afterEach(() => vi.unstubAllEnvs());

test.each([
  ['Asia/Kolkata', '2027-01-31 00:30:00'],
  ['Europe/Berlin', '2027-01-30 20:00:00'],
  ['America/Lima', '2027-01-30 14:00:00'],
])('tells the time as in %s', (place, time) => {
  vi.stubEnv('TZ', place);
  expect(localTime(Date.parse('2027-01-30T19:00:00Z'))).toBe(time);
});
