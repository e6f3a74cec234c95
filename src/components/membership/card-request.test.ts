/*
 * Checks how a filled card becomes the declaration and the update for the server. Each test builds
 * a card over the same stored profile, then compares plain values or decodes the base64 ones
 * first. Together they cover swapped attributes, fields without a row, the professors' company and
 * the chosen place.
 */
import { describe, expect, it } from 'vitest';
import type { MemberProfile } from '../../records/members';
import type { MembershipField } from '../../records/settings';
import { fromBase64 } from '../../text/encode';
import { cardUpdate, declaration, type FilledCard } from './card-request';

/**
 * Here `attribute_1` is the year and `attribute_2` the company, the reverse of the card's keys.
 * The cast allows a record with only the fields that the tests need.
 */
const stored = {
  id: '5',
  name: 'Asha Menon',
  gender: 'female',
  dob: '1990-05-01T00:00:00',
  city: 'Pune',
  designation: 'Architect',
  mobile_number: '+91-9876543210',
  attribute_1: '2009',
  attribute_2: 'Studio',
  attribute_3: 'Chess',
  profile_image: { url: 'https://example.org/asha.jpg' },
} as MemberProfile;

/**
 * Makes a row for each key in `entries`, so a key left out is a field that the card doesn't ask
 * for. `changes` comes last and can replace any part.
 */
const card = (entries: FilledCard['entries'], changes: Partial<FilledCard> = {}): FilledCard => ({
  role: 'alumni',
  fields: Object.keys(entries).map(
    key => ({ key, label: key, input_type: 'input', mandatory: 1, visible: 1 }) as MembershipField,
  ),
  entries,
  profile: stored,
  ...changes,
});

describe('the card on its way to the server', () => {
  it('carries company and year as the attributes that the member has them under', () => {
    const filled = card({ attribute_1: 'Courtyard', attribute_2: '2012' });
    expect(declaration(filled)).toEqual({
      gender: 'female',
      dob: '1990-05-01T00:00:00',
      attribute_1: '2012',
      attribute_2: 'Courtyard',
    });
    const { attribute_1, attribute_2 } = cardUpdate(filled);
    expect([attribute_1, attribute_2].map(fromBase64)).toEqual(['2012', 'Courtyard']);
  });

  // An empty entry still has its row, so '' wins over the stored 'Architect', while `gender` has
  // no row and stays 'female'. The name in Devanagari shows that the encoding keeps letters beyond
  // Latin.
  it('sends back as stored what the card has no row for, and empties what was emptied', () => {
    const { name, gender, designation, mobile_number, attribute_3, profile_image, dob } = cardUpdate(
      card({ name: 'आशा', designation: '' }),
    );
    expect([name, gender, designation, mobile_number, attribute_3].map(fromBase64)).toEqual([
      'आशा',
      'female',
      '',
      '+91-9876543210',
      'Chess',
    ]);
    expect([profile_image, dob]).toEqual(['https://example.org/asha.jpg', '1990-05-01T00:00:00']);
  });

  it('gives every professor the same company', () => {
    const filled = card({ name: 'Ravi' }, { role: 'professor' });
    expect(declaration(filled).attribute_2).toBe('Voski');
    expect(fromBase64(cardUpdate(filled).attribute_2)).toBe('Voski');
  });

  // Without a place the stored city stays; a place with a null city gives undefined and doesn't
  // fall back to 'Pune'.
  it.each([
    [undefined, 'Pune'],
    [{ display_location: 'Adyar, Chennai ...', city: 'Chennai' }, 'Chennai'],
    [{ display_location: 'Goa, India', city: null }, undefined],
  ])('with the chosen place %j, city %s', (place, city) => expect(cardUpdate(card({}, { place })).city).toBe(city));
});
