/*
 * Checks how the address fields grow, shrink and are judged while somebody types, and which
 * addresses remain to be sent.
 */
import { expect, it } from 'vitest';
import { addressesIn, type AddressRow, checked, emptyRow, retype } from './address-rows';

// "1:c@d.in" is typed into the second field.
it.each([
  { typed: ['0:a'], fields: ['a!', ''] },
  { typed: ['0: a@b.in '], fields: ['a@b.in', ''] },
  { typed: ['0:a@b.in', '1:c', '1:c@d.in'], fields: ['a@b.in', 'c@d.in', ''] },
  { typed: ['0:a@b.in', '1:c', '1:'], fields: ['a@b.in', '!'] },
  { typed: ['0:a@b.in', '1:c@d.in', '0:'], fields: ['!', 'c@d.in', ''] },
])('$typed leaves $fields', ({ typed, fields }) => {
  let rows: readonly AddressRow[] = [emptyRow()];
  // Keys go on counting from case to case, so a position is turned into the key of the row
  // standing there. With '1:c' a third row appears, and '1:' removes it again, leaving the second
  // begun but empty, hence "!".
  for (const [field, text] of typed.map(one => one.split(':'))) rows = retype(rows, rows[Number(field)].key, text);
  expect(checked(rows).map(({ text, isWrong }) => text + (isWrong ? '!' : ''))).toEqual(fields);
});

it('an address behind an emptied field stays', () => {
  const [asha, ben] = ['a@b.in', 'c@d.in'].map(text => ({ ...emptyRow(), text }));
  expect(addressesIn(retype([asha, ben], asha.key, ''))).toEqual(['c@d.in']);
});

it('capitals don’t matter in addresses', () => {
  expect(addressesIn([{ ...emptyRow(), text: 'Asha@Example.org' }, emptyRow()])).toEqual(['asha@example.org']);
});
