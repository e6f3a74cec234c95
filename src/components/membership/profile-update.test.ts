/*
 * Checks how a member's draft becomes the changes sent to the server, and what the form shows
 * meanwhile. Untouched fields must stay out of the request, since only typed entries are meant to
 * overwrite the record. Phone numbers get a table of their own because they are shown without the
 * country code but sent with it.
 */
import { expect, it } from 'vitest';
import type { MemberProfile } from '../../records/members';
import { fromBase64 } from '../../text/encode';
import { entryOf, NOTHING_TYPED, type ProfileDraft, profileUpdate } from './profile-update';

const asha = {
  user_mode: 'NORMAL',
  name: 'आशा',
  email: 'asha@example.org',
  designation: 'Architect',
  mobile_number: '+44-7911123456',
  attribute_1: '2009',
  attribute_2: 'Studio',
} as MemberProfile;

const update = (draft: Partial<ProfileDraft> = {}, me = asha) => profileUpdate(me, { ...NOTHING_TYPED, ...draft });

it('sends nothing that the member has left alone', () => {
  // The round trip through JSON drops undefined properties, as happens when a body is serialized.
  // An emptied designation survives as an empty text, so clearing a field differs from leaving it
  // alone.
  expect(JSON.parse(JSON.stringify(update()))).toEqual({});
  expect(JSON.parse(JSON.stringify(update({ entries: { designation: '' } })))).toEqual({ designation: '' });
});

it('sends company and year as the attributes that the member has them under', () => {
  const { attribute_1, attribute_2, dob } = update({
    entries: { attribute_1: 'Courtyard', attribute_2: '2012', age: '1991-04-12' },
  });
  // Texts travel as Base64 and are decoded for comparison; the date of birth is sent as plain text
  // with midnight added.
  expect([attribute_1, attribute_2].map(text => fromBase64(text!))).toEqual(['2012', 'Courtyard']);
  expect(dob).toBe('1991-04-12T00:00:00');
});

// Undefined means untouched, null means no number. A typed number keeps the stored code, or gets
// +91 if none is stored, unless it brings its own: "+919876543210" replaces +44. Everything but
// digits is dropped, so "98765-4321" becomes "+91-987654321", and "(" leaves nothing and sends
// null.
it.each([
  { stored: '+44-7911123456', typed: undefined, shown: '7911123456', sent: undefined },
  { stored: '+44-7911123456', typed: '7911000000', shown: '7911000000', sent: '+44-7911000000' },
  { stored: '+44-7911123456', typed: '', shown: '', sent: null },
  { stored: 'None', typed: undefined, shown: '', sent: undefined },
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
