import type { CardEntries } from '../../components/membership/field-rules';
import type { FormerCard } from '../../editions/edition-config';
import { isOn } from '../../records/common';
import type { MemberProfile } from '../../records/members';

/** Whether everything is filled in that the edition wants. Without `canFinish` the member can't finish the card here. */
export function completeness(
  wanted: FormerCard | undefined,
  profile: MemberProfile | null,
  entries: CardEntries,
): { complete: boolean; canFinish?: boolean } {
  if (!wanted) return { complete: false };
  const placed = !!entries.age && !!entries.location && (!wanted.picture || !!profile?.profile_image?.url);
  const complete = placed && wanted.fields.every(field => entries[field]);
  if (!isOn(profile?.avatar_toggle)) return { complete, canFinish: complete };
  return { complete, canFinish: wanted.behindMask ? placed && !!profile?.avatar_name : undefined };
}
