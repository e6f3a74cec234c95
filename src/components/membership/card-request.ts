import type { MemberProfile } from '../../records/members';
import type { ChosenPlace } from '../../providers/places';
import type { MembershipField } from '../../records/settings';
import { toBase64 } from '../../text/encode';
import { type CardEntries, type FieldKey, isProfessor, PROFESSORS_COMPANY, storedEntry } from './field-rules';

export interface FilledCard {
  role: string | undefined;
  fields: MembershipField[];
  entries: CardEntries;
  /** As it is stored. Whatever the card has no row for stays as it is there. */
  profile: MemberProfile;
  /** Chosen on this card, and stored by the server already. */
  place?: ChosenPlace;
}

/** What the server checks before a card is saved, plain and by the member's own attributes. */
export function declaration(card: FilledCard) {
  const value = valuesOf(card);
  return {
    gender: value('gender') || undefined,
    dob: value('age') || undefined,
    attribute_1: value('attribute_2') || undefined,
    attribute_2: companyOf(card) || undefined,
  };
}

/** The part that every membership card has. */
export function cardCore(card: FilledCard) {
  const value = valuesOf(card);
  return {
    // A card is the member's; the mask gets its name and picture elsewhere.
    avatar_image: '',
    avatar_name: '',
    // A place as large as a state has no city to send; the server knows that from the place itself.
    city: card.place ? (card.place.city ?? undefined) : card.profile.city,
    dob: value('age'),
    gender: toBase64(value('gender')),
    name: toBase64(value('name')),
    profile_image: card.profile.profile_image?.url ?? null,
    designation: toBase64(value('designation')),
    membership_role: toBase64(card.role ?? ''),
    attribute_1: toBase64(value('attribute_2')),
    attribute_2: toBase64(companyOf(card)),
  };
}

export function cardUpdate(card: FilledCard) {
  const value = valuesOf(card);
  return {
    ...cardCore(card),
    attribute_3: toBase64(value('attribute_3')),
    attribute_4: toBase64(value('attribute_4')),
    attribute_5: toBase64(value('attribute_5')),
    attribute_6: toBase64(value('attribute_6')),
    attribute_7: toBase64(value('attribute_7')),
    mobile_number: toBase64(value('mobile')),
  };
}

function valuesOf({ fields, entries, profile }: FilledCard) {
  const asked = new Set(fields.map(({ key }) => key));
  return (key: FieldKey): string => (asked.has(key) ? (entries[key] ?? '') : storedEntry(profile, key));
}

function companyOf(card: FilledCard): string {
  return isProfessor(card.role) ? PROFESSORS_COMPANY : valuesOf(card)('attribute_1');
}
