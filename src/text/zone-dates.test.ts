/*
 * Checks the written end of a zone and the 48-hour limit, one minute before it and exactly on it.
 */
import { expect, it } from 'vitest';
import { expiresSoon, expiryDate } from './zone-dates.ts';

it.each([
  { end: '2026-03-05 00:30:00', date: '5 Mar 2026', soon: true },
  { end: '2026-03-07 11:59:00', date: '7 Mar 2026', soon: true },
  { end: '2026-03-07 12:00:00', date: '7 Mar 2026', soon: false },
  { end: 'never', date: '', soon: false },
])('a zone valid till "$end" ends on "$date"', ({ end, date, soon }) => {
  expect(expiryDate(end)).toBe(date);
  // Month 2 is March.
  expect(expiresSoon(end, new Date(2026, 2, 5, 12))).toBe(soon);
});
