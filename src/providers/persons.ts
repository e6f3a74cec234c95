import { inject } from '@angular/core';
import type { ImageRef } from '../records/common';
import type { MemberSummary } from '../records/members';
import { isBlank } from '../text/blank';
import { LanguagesProvider } from './languages';
import { ProfileService } from './profile';

/** What to call somebody by the name on the record: whoever has none yet is there all the same, and can be tapped. */
export function personName(): (name: string | undefined) => string {
  const labels = inject(LanguagesProvider).section('COMMENTS');
  return name => (name && !isBlank(name) ? name : labels()['user']);
}

/** Somebody's picture. The member's own is the latest one, also beside what was read with the former. */
export function personPicture(): (person: Pick<MemberSummary, 'id' | 'profile_image'>) => ImageRef | undefined {
  const { me } = inject(ProfileService);
  return ({ id, profile_image }) => (id === me()?.id ? me()?.profile_image : profile_image);
}
