/*
 * Checks the rows of a poll's form as plain data, without a component: how many there are, what
 * new text does to them, and which row objects survive.
 */
import { expect, it } from 'vitest';
import { retypeRow, rowsOf } from './option-rows';

const texts = (rows: readonly { text: string }[]) => rows.map(row => row.text);

it('begins with two fields and always offers one more than there are options', () => {
  expect(texts(rowsOf([]))).toEqual(['', '']);
  expect(texts(rowsOf(['A', 'B', 'C']))).toEqual(['A', 'B', 'C', '']);
});

// Here field is the index of the row that changes, and after holds the texts of all rows, empty
// ones included.
it.each([
  { name: 'typing into the last field adds one', options: ['A'], field: 1, text: 'B', after: ['A', 'B', ''] },
  { name: 'so it does below an empty one', options: [], field: 1, text: 'B', after: ['', 'B', ''] },
  { name: 'an emptied field goes, later ones move up', options: ['A', 'B'], field: 0, text: '', after: ['B', ''] },
  { name: 'the last option just empties', options: ['A', 'B'], field: 1, text: '', after: ['A', '', ''] },
  { name: 'two fields remain', options: ['A'], field: 0, text: '', after: ['', ''] },
])('$name', ({ options, field, text, after }) => {
  // Keys come from a running counter, so the test reads the key from the row.
  const rows = rowsOf(options);
  expect(texts(retypeRow(rows, rows[field].key, text))).toEqual(after);
});

it('keeps every field that still fits', () => {
  const rows = rowsOf(['A', 'B', 'C']);
  const after = retypeRow(rows, rows[0].key, '');
  expect(after).toEqual(rows.slice(1));
  // The very same array must come back, not an equal one: new keys would replace the fields on the
  // screen.
  expect(rowsOf(['B', 'C'], after)).toBe(after);
});
