import { isOn } from '../../records/common';
import type { MemberProfile } from '../../records/members';
import type { LabelsConfig, MembershipField } from '../../records/settings';
import { isBlank } from '../../text/blank';

export type FieldKey = MembershipField['key'];
/** What stands in the rows of a card, by the fields' keys. */
export type CardEntries = Partial<Record<FieldKey, string>>;

/** The attribute of the member that a field describes. */
const ATTRIBUTES = {
  name: 'name',
  gender: 'gender',
  age: 'dob',
  location: 'display_location',
  designation: 'designation',
  mobile: 'mobile_number',
  // Crossed on purpose: communities know the company as their first attribute, member records as the second.
  attribute_1: 'attribute_2',
  attribute_2: 'attribute_1',
  attribute_3: 'attribute_3',
  attribute_4: 'attribute_4',
  attribute_5: 'attribute_5',
  attribute_6: 'attribute_6',
  attribute_7: 'attribute_7',
} as const satisfies Record<FieldKey, keyof MemberProfile>;

const PROFESSOR = 'professor';
export const PROFESSORS_COMPANY = 'Voski';

export const isProfessor = (role: string | undefined): boolean => role === PROFESSOR;

/** The rows of a new member's card. Professors all have the same company, so nobody asks them. */
export function cardFields(role: string | undefined, fields: LabelsConfig['fields']): MembershipField[] {
  const all = (role && fields[role]) || [];
  return isProfessor(role) ? all.filter(({ key }) => key !== 'attribute_1') : all;
}

/** Whose card it is: the stored role counts, then the community's only one, then the one just chosen. */
export function cardRole(stored: string | undefined, { roles }: LabelsConfig, chosen?: string): string | undefined {
  return stored || (roles.length === 1 ? roles[0]?.value : chosen);
}

/** What a community with a single role tells of each member, with several what the member's own role tells. */
export function shownFields(role: string | undefined, { roles, fields }: LabelsConfig): MembershipField[] {
  const shown = roles.length === 1 ? roles[0].value : role;
  return (shown && fields[shown]) || [];
}

export function storedEntry(profile: Partial<MemberProfile>, key: FieldKey): string {
  const stored = profile[ATTRIBUTES[key]] ?? '';
  // Servers write what is missing as a word.
  if (key === 'mobile' && stored === 'None') return '';
  if (key.startsWith('attribute_') && stored === 'null') return '';
  return key === 'gender' ? stored.toLowerCase() : stored;
}

export function storedEntries(profile: Partial<MemberProfile>, fields: MembershipField[]): CardEntries {
  return Object.fromEntries(fields.map(({ key }) => [key, storedEntry(profile, key)]));
}

/** Blanks are no answer. */
export function isMissing(field: MembershipField, entries: CardEntries): boolean {
  return isOn(field.mandatory) && isBlank(entries[field.key] ?? '');
}

/** A card without rows is one whose fields haven't come, never a finished one. */
export function isComplete(fields: MembershipField[], entries: CardEntries): boolean {
  return fields.length > 0 && !fields.some(field => isMissing(field, entries));
}

/** What greets the member at a field that opens a chooser: who will see the answer. */
export function fieldMessage(field: MembershipField): string {
  return (isOn(field.visible) ? field.mandatory_message : field.optional_message) ?? '';
}

/** The same at a field to type in: only what stays private needs saying. */
export function privacyNote(field: MembershipField): string {
  return isOn(field.visible) ? '' : (field.optional_message ?? '');
}
