/*
 * Plays rows of taps on a selection and checks who ends up invited, how that is recorded, and when
 * everybody has to be named. Each row starts from NOBODY, and each tap works on the selection that
 * the one before returned. The lists overlap on purpose: b is in both `name` and `company`.
 */
import { expect, it } from 'vitest';
import type { MemberSummary } from '../../records/members';
import {
  chosen,
  type ListName,
  type Lists,
  needsNames,
  NOBODY,
  type Selection,
  toggle,
  toggleList,
} from './invite-selection';

const members = (ids: string) => [...ids].map((id): MemberSummary => ({ id, name: id, profile_image: null }));
/** A search that found some of them in two respects. */
const lists: Lists = {
  all: members('abcd'),
  name: members('ab'),
  company: members('bc'),
  designation: [],
  location: [],
};

type Tap = string | { list: ListName; on: boolean };
/**
 * Builds a new member object for each tap, so a second tap on a undoes the first only if members
 * are matched by id.
 */
const tap = (selection: Selection, what: Tap) =>
  typeof what === 'string'
    ? toggle(selection, lists, members(what)[0])
    : toggleList(selection, lists, what.list, what.on);

const all = { list: 'all', on: true } as const;
const company = { list: 'company', on: true } as const;

// `shown` is who gets invited, `picked` who was tapped one by one, `whole` which lists were taken
// as such. After all, b, b the first b takes that member out and the second brings them back as
// picked. In the last row, switching company off drops b as well, though b had been tapped before;
// a is not in that list and stays.
it.each<{ taps: Tap[]; shown: string; picked: string; whole: string[] }>([
  { taps: ['a', 'c', 'a'], shown: 'c', picked: 'c', whole: [] },
  // However many are picked one by one, nobody else is invited with them.
  { taps: ['a', 'b', 'c', 'd'], shown: 'abcd', picked: 'abcd', whole: [] },
  { taps: [all], shown: 'abcd', picked: '', whole: ['all'] },
  { taps: [all, 'b'], shown: 'acd', picked: '', whole: ['all'] },
  { taps: [all, 'b', 'b'], shown: 'abcd', picked: 'b', whole: ['all'] },
  { taps: [all, 'b', all], shown: 'abcd', picked: '', whole: ['all'] },
  { taps: ['a', company], shown: 'abc', picked: 'a', whole: ['company'] },
  { taps: ['a', company, 'b'], shown: 'ac', picked: 'a', whole: ['company'] },
  { taps: [company, { list: 'name', on: true }, 'c'], shown: 'ab', picked: '', whole: ['company', 'name'] },
  { taps: ['a', 'b', company, { ...company, on: false }], shown: 'a', picked: 'a', whole: [] },
])('$taps choose $shown', ({ taps, shown, picked, whole }) => {
  const selection = taps.reduce(tap, NOBODY);
  expect([...chosen(selection, lists).keys()].sort().join('')).toBe(shown);
  expect([...selection.picked.keys()].sort().join('')).toBe(picked);
  // Not sorted, unlike the two above: lists have to keep the order in which they were switched on.
  expect([...selection.whole]).toEqual(whole);
});

// The third and fourth rows differ by one tap: company alone needs no names, but with b taken out
// of it everybody has to be named. In the last row, switching the list off also forgets that b was
// taken out.
it.each<{ taps: Tap[]; foundBy?: string; needed: boolean }>([
  { taps: [all], needed: false },
  { taps: [all], foundBy: 'pune', needed: true },
  { taps: [company], foundBy: 'pune', needed: false },
  { taps: [company, 'b'], foundBy: 'pune', needed: true },
  { taps: [all, 'b', { ...all, on: false }, 'b', 'b'], needed: false },
])('after $taps found by "$foundBy" everybody has to be named: $needed', ({ taps, foundBy = '', needed }) => {
  expect(needsNames(taps.reduce(tap, NOBODY), foundBy)).toBe(needed);
});
