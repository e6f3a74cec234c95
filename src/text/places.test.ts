import { expect, it } from 'vitest';
import { placeParts, shortPlace } from './places.ts';

it.each([
  ['India', 'India', [null, null, null, 'India']],
  ['Goa,  India', 'Goa, India', [null, null, 'Goa', 'India']],
  ['Pune, Maharashtra, India', 'Pune, Maharashtra ...', [null, 'Pune', 'Maharashtra', 'India']],
  [
    'Indiranagar, Bengaluru, Karnataka, India',
    'Indiranagar, Bengaluru ...',
    ['Indiranagar', 'Bengaluru', 'Karnataka', 'India'],
  ],
  [
    '12, 5th Cross, Indiranagar, Bengaluru, Karnataka, India',
    'Indiranagar, Bengaluru ...',
    ['Indiranagar', 'Bengaluru', 'Karnataka', 'India'],
  ],
])('%s', (place, short, parts) => {
  expect(shortPlace(place)).toBe(short);
  const { sublocality, city, state, country } = placeParts(place);
  expect([sublocality, city, state, country]).toEqual(parts);
});
