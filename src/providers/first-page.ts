import { inject, Injectable } from '@angular/core';
import { wait } from '../device/waiting';
import { isOn } from '../records/common';
import type { MemberProfile } from '../records/members';
import { CommunitySettings } from './community-settings';
import { GlobalStore } from './global-store';
import { RoleLabels } from './role-labels';

// Long enough for a slow network, short enough for a member who waits for the first page.
const SETTINGS_TIMEOUT_MS = 3000;

/** The page on which a signed-in member arrives: after the start, and after signing in. */
@Injectable({ providedIn: 'root' })
export class FirstPage {
  private readonly roleLabels = inject(RoleLabels);
  private readonly settings = inject(CommunitySettings);
  private readonly store = inject(GlobalStore);

  async of(
    member: Partial<Pick<MemberProfile, 'is_profile_complete' | 'is_first_time'>>,
  ): Promise<'TabsPage' | 'Onboarding02Page' | 'Onboarding03Page'> {
    const { is_profile_complete, is_first_time } = member;
    if (isOn(is_profile_complete) && (is_first_time === 0 || is_first_time === false)) return 'TabsPage';

    // What hasn't come by then counts as a community with a single role.
    const known = Promise.all([this.settings.load(), this.roleLabels.labels().roles.length || this.roleLabels.load()]);
    await Promise.race([known, wait(SETTINGS_TIMEOUT_MS)]);
    const choice = this.store.multiple_memberships_enabled() && this.roleLabels.labels().roles.length > 1;
    return choice ? 'Onboarding02Page' : 'Onboarding03Page';
  }
}
