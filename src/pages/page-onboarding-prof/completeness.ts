import type { EditionName } from '../../editions/edition-config';
import type { CardEntries } from '../../components/membership/field-rules';
import { isOn } from '../../records/common';
import type { MemberProfile } from '../../records/members';

/** What an edition wants filled in. Without `canFinish` its members don't finish their card here. */
export function completeness(
  edition: EditionName,
  profile: MemberProfile | null,
  entries: CardEntries,
): { complete: boolean; canFinish?: boolean } {
  const masked = isOn(profile?.avatar_toggle);
  const placed = !!entries.age && !!entries.location;
  switch (edition) {
    case 'tessaloCorp':
    case 'Rovanta': {
      const pictured = placed && !!profile?.profile_image?.url;
      const complete = pictured && !!entries.name;
      return { complete, canFinish: masked ? pictured && !!profile.avatar_name : complete };
    }
    case 'Vosk': {
      const { name, designation, attribute_1, attribute_2 } = entries;
      const complete = placed && !!(name && designation && attribute_1 && attribute_2);
      return { complete, canFinish: masked ? undefined : complete };
    }
    default:
      return { complete: false };
  }
}
