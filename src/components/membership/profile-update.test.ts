import { expect, it } from 'vitest';
import type { MemberProfile } from '../../records/members';
import { fromBase64 } from '../../text/encode';
import { entryOf, NOTHING_TYPED, type ProfileDraft, profileUpdate } from './profile-update';

const asha = {
  user_mode: 'NORMAL',
  name: 'आशा',
  email: 'asha@example.org',
  gender: 'Trans-Gender',
  dob: '1990-05-01T00:00:00',
  city: 'Pune',
  income: '3',
  zip_code: '411001',
  designation: 'Architect',
  mobile_number: '+44-7911123456',
  attribute_1: '2009',
  attribute_2: 'Studio',
  attribute_3: 'null',
  profile_image: { url: 'https://example.org/asha.jpg' },
} as MemberProfile;

const update = (draft: Partial<ProfileDraft> = {}, me = asha) => profileUpdate(me, { ...NOTHING_TYPED, ...draft });

it('sends everything back as it is stored when nothing was typed', () => {
  const { name, gender, designation, attribute_1, attribute_2, attribute_3, attribute_7, ...plain } = update();
  const encoded = [name, gender, designation, attribute_1, attribute_2, attribute_3, attribute_7];
  expect(encoded.map(text => fromBase64(text!))).toEqual([
    'आशा',
    'third_gender',
    'Architect',
    '2009',
    'Studio',
    '',
    '',
  ]);
  expect(plain).toMatchObject({
    city: 'Pune',
    dob: '1990-05-01T00:00:00',
    email: 'asha@example.org',
    income: '3',
    zip_code: '411001',
    mobile_number: '+44-7911123456',
    profile_image: 'https://example.org/asha.jpg',
    avatar_toggle: 'false',
  });
});

it('sends company and year as the attributes that the member has them under', () => {
  const { attribute_1, attribute_2, dob } = update({
    entries: { attribute_1: 'Courtyard', attribute_2: '2012', age: '1991-04-12' },
  });
  expect([attribute_1, attribute_2].map(text => fromBase64(text!))).toEqual(['2012', 'Courtyard']);
  expect(dob).toBe('1991-04-12T00:00:00');
});

it.each([
  { stored: '+44-7911123456', typed: undefined, shown: '7911123456', sent: '+44-7911123456' },
  { stored: '+44-7911123456', typed: '7911000000', shown: '7911000000', sent: '+44-7911000000' },
  { stored: '+44-7911123456', typed: '', shown: '', sent: null },
  { stored: 'None', typed: undefined, shown: '', sent: null },
  { stored: 'None', typed: '9876543210', shown: '9876543210', sent: '+91-9876543210' },
  { stored: 'None', typed: '98765 43210', shown: '98765 43210', sent: '+91-9876543210' },
  { stored: '+44-7911123456', typed: '+919876543210', shown: '+919876543210', sent: '+91-9876543210' },
  { stored: 'None', typed: '98765-4321', shown: '98765-4321', sent: '+91-987654321' },
  { stored: 'None', typed: '(', shown: '(', sent: null },
])('of $stored a member sees $shown and sends $sent', ({ stored, typed, shown, sent }) => {
  const me = { ...asha, mobile_number: stored };
  const draft = { entries: typed === undefined ? {} : { mobile: typed } };
  expect(entryOf(me, draft, 'mobile')).toBe(shown);
  expect(update(draft, me).mobile_number).toBe(sent);
});

it.each([
  [undefined, 'Pune'],
  [{ display_location: 'Adyar, Chennai ...', city: 'Chennai' }, 'Chennai'],
  [{ display_location: 'Goa, India', city: null }, undefined],
])('with the chosen place %j, city %s', (place, city) => expect(update({ place }).city).toBe(city));
