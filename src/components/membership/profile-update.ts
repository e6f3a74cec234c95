import { type FieldKey, storedEntry } from './field-rules';
import type { ProfileChanges } from '../../providers/api/membership-api';
import type { ChosenPlace } from '../../providers/places';
import type { MemberProfile } from '../../records/members';
import { toBase64 } from '../../text/encode';
import { phoneNumber } from '../../text/phone-numbers';

export type EntryKey = FieldKey | 'email';

/** What the member has typed, and nothing else: the record behind it may be read again meanwhile. */
export interface ProfileDraft {
  entries: Partial<Record<EntryKey, string>>;
  /** The server has stored it already. */
  place?: ChosenPlace;
}

export const NOTHING_TYPED: ProfileDraft = { entries: {} };

/** A phone number is written without its country code. */
export function entryOf(me: MemberProfile, { entries }: ProfileDraft, key: EntryKey): string {
  const typed = entries[key];
  if (typed !== undefined) return typed;
  if (key === 'email') return me.email;
  const stored = storedEntry(me, key);
  return key === 'mobile' ? stored.slice(countryCode(me).length) : stored;
}

/** "+91-", or nothing without a number. */
export function countryCode(me: MemberProfile): string {
  return /^[^-]*-/.exec(storedEntry(me, 'mobile'))?.[0] ?? '';
}

/** What the member has typed. The rest stays as it is stored: another phone may have changed it meanwhile. */
export function profileUpdate(me: MemberProfile, { entries }: ProfileDraft): ProfileChanges {
  const text = (key: FieldKey) => (entries[key] === undefined ? undefined : toBase64(entries[key]));
  return {
    name: text('name'),
    gender: text('gender'),
    designation: text('designation'),
    // Forms and records name these two the other way round.
    attribute_1: text('attribute_2'),
    attribute_2: text('attribute_1'),
    attribute_3: text('attribute_3'),
    attribute_4: text('attribute_4'),
    attribute_5: text('attribute_5'),
    attribute_6: text('attribute_6'),
    attribute_7: text('attribute_7'),
    dob: entries.age && `${entries.age.slice(0, 10)}T00:00:00`,
    email: entries.email,
    mobile_number: entries.mobile === undefined ? undefined : numberOf(me, entries.mobile),
  };
}

/** With its country code; null for none. */
export function numberOf(me: MemberProfile, typed?: string): string | null {
  if (typed === undefined) return storedEntry(me, 'mobile') || null;
  // A pasted one may bring the code along.
  const whole = typed.includes('+') && phoneNumber(typed);
  if (whole) return whole;
  const digits = typed.replace(/\D/g, '');
  return digits ? (countryCode(me) || '+91-') + digits : null;
}
