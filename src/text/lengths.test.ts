import { expect, it } from 'vitest';
import { refusalOf, TOO_LONG, TOO_MANY_MENTIONS } from './lengths.ts';

const ann = { id: '1', name: 'Ann' };
const mentioning = (count: number, rest = '') => ({
  text: '@[Ann]'.repeat(count) + rest,
  picks: Array(count).fill(ann),
});

it.each([
  ['as long as it may be', { text: ` ${'a'.repeat(10)}\n`, picks: [] }, undefined],
  ['one letter more', { text: 'a'.repeat(11), picks: [] }, TOO_LONG],
  ['a mention reads as "@Ann"', mentioning(1, 'a'.repeat(6)), undefined],
  ['and one letter more', mentioning(1, 'a'.repeat(7)), TOO_LONG],
  ['a mention that is none', { text: '@[Anna]1234', picks: [ann] }, TOO_LONG],
  ['too many members', mentioning(21), TOO_MANY_MENTIONS],
])('%s', (_, draft, refusal) => expect(refusalOf(draft, 10)).toBe(refusal));
