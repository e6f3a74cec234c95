import { isOn } from '../../records/common';
import type { MemberProfile, OthersProfile } from '../../records/members';
import type { MembershipField } from '../../records/settings';
import { type FieldKey, storedEntry } from '../membership/field-rules';

interface MemberLine {
  /** Missing where the text speaks for itself. */
  caption?: string;
  text: string;
}

/** What a mask may show besides its gender and country, once it was saved for the mask. */
const ON_MASKS: readonly FieldKey[] = ['attribute_1', 'attribute_2'];
const ATTRIBUTES = [1, 2, 3, 4, 5, 6, 7].map(number => `attribute_${number}` as FieldKey);

/** What stands below the name on a member's card. Members see all of their own, others what the member's role shows. */
export function memberLines(
  record: MemberProfile | OthersProfile,
  fields: readonly MembershipField[],
  { isOwn, showsExtraFields, gender }: { isOwn: boolean; showsExtraFields: boolean; gender: string },
): MemberLine[] {
  const isMask = record.user_mode !== 'NORMAL';
  const field = (key: FieldKey) => fields.findLast(field => field.key === key);
  const shows = (key: FieldKey) => isOwn || isOn(field(key)?.visible);
  const captioned = ['designation', ...(showsExtraFields ? ATTRIBUTES : [])] as FieldKey[];

  const person = [shows('gender') && gender, !isMask && shows('age') && String(record.age ?? '').toLowerCase()];
  const place = isMask ? record.country : record.display_location;
  const lines: MemberLine[] = [
    { text: person.filter(Boolean).join(',\u00a0') },
    { text: (shows('location') && place) || '' },
    // Members know their own number.
    { text: !isOwn && !isMask && shows('mobile') ? storedEntry(record, 'mobile') : '' },
    ...captioned
      .filter(key => field(key) && shows(key) && (!isMask || ON_MASKS.includes(key)))
      .map(key => ({ caption: field(key)?.label, text: storedEntry(record, key) })),
  ];
  return lines.filter(({ text }) => text);
}
