/*
 * Runs toldByMask over 300 generated communities and over one laid out by hand. The first test
 * groups rows by the answer they get and counts the members behind each answer; the second pins
 * the order in which facts are withheld.
 */
import { expect, test } from 'vitest';
import { toldByMask } from './mask-facts.ts';

const facts = (gender: string, membership_role: string, country: string) => ({ gender, membership_role, country });

test('whatever a mask tells or leaves out, at least five members would tell the same', () => {
  // The same communities each time.
  let seed = 7;
  const below = (end: number) => (seed = (seed * 48271) % 2147483647) % end;
  // The smaller of two draws favours values near the front, so some groups grow large while others
  // stay tiny.
  const pick = (...values: string[]) => values[Math.min(below(values.length), below(values.length))];
  let told = 0;
  for (let round = 0; round < 300; round++) {
    const everybody = Array.from({ length: 1 + below(9) }, () => ({
      ...facts(pick('female', 'male', 'other', ''), pick('alumni', 'staff', ''), pick('India', 'Germany', 'Nepal', '')),
      members: 1 + below(below(2) ? 4 : 40),
    }));
    const alike = Map.groupBy(everybody, own => JSON.stringify(toldByMask(everybody, own)));
    const size = (rows: { members: number }[]) => rows.reduce((sum, { members }) => sum + members, 0);
    for (const rows of alike.values()) expect(size(rows)).toBeGreaterThanOrEqual(Math.min(5, size(everybody)));
    // Counts the answers beyond the first. A function that told nothing at all would pass the
    // check above but leave this at 0.
    told += alike.size - 1;
  }
  expect(told).toBeGreaterThan(100);
});

test('the country falls first, then the role', () => {
  // Professor 1 and staff 4 make a silent five, so the 66 alumni may speak; blank 5 and Germany 1
  // do the same for India's 60.
  const everybody = [
    { ...facts('female', 'alumni', 'India'), members: 60 },
    { ...facts('female', 'alumni', ''), members: 5 },
    { ...facts('female', 'alumni', 'Germany'), members: 1 },
    { ...facts('female', 'staff', 'India'), members: 4 },
    { ...facts('female', 'professor', 'India'), members: 1 },
    { ...facts('male', 'alumni', 'India'), members: 60 },
  ];
  const told = (...own: Parameters<typeof facts>) =>
    Object.values(toldByMask(everybody, facts(...own))).filter(Boolean);
  expect(told('female', 'alumni', 'India')).toEqual(['female', 'alumni', 'India']);
  expect(told('female', 'alumni', 'Germany')).toEqual(['female', 'alumni']);
  expect(told('female', 'professor', 'India')).toEqual(['female']);
  expect(told('other', 'alumni', 'India')).toEqual([]);
});
