import { inject } from '@angular/core';
import { MemberApi } from '../../providers/api/member-api';
import { ProfileService } from '../../providers/profile';
import type { Id } from '../../records/common';
import type { MemberSummary } from '../../records/members';
import { sameMember } from '../../text/ids';

/** Whom a text may mention, in a zone or in the whole community; never the member who writes. */
export function mentionable(): (name: string, zone?: Id) => Promise<MemberSummary[]> {
  const api = inject(MemberApi);
  const { me } = inject(ProfileService);
  return async (name, zone) => (await api.mentionable(name, zone)).filter(({ id }) => !sameMember(id, me()?.id));
}
