import { expect, it } from 'vitest';
import { baseId, sameMember } from './ids.ts';

it.each([
  ['17', '17'],
  ['17_a', '17'],
  ['17_a_b', '17'],
  ['_x', '_x'],
  ['_x_y', '_x_y'],
  [undefined, ''],
])('%s belongs to "%s"', (id, member) => {
  expect(baseId(id)).toBe(member);
});

it.each([
  ['5', '5_a', true],
  ['5', '50', false],
  ['_x', '_y', false],
  ['', '', false],
  [undefined, undefined, false],
])('%s and %s: %s', (a, b, same) => {
  expect(sameMember(a, b)).toBe(same);
});
