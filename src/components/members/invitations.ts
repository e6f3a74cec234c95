import { inject, Injectable } from '@angular/core';
import { Analytics } from '../../providers/analytics';
import { Navigation } from '../../providers/navigation';
import { ProfileService } from '../../providers/profile';
import type { Zone } from '../../records/zones';

/** Lets a member invite somebody, wherever the wish comes up. */
@Injectable({ providedIn: 'root' })
export class Invitations {
  private readonly analytics = inject(Analytics);
  private readonly navigation = inject(Navigation);
  private readonly me = inject(ProfileService).me;

  /**
   * Into the community. `place` is where the member asked for it, as the analytics know it. Resolves when the ways to invite
   * have closed.
   */
  async open(place: string, fromMenu = false): Promise<void> {
    this.analytics.track(`Member to Member invite ${place} ${this.me()?.id ?? ''}`);
    const choice = await this.navigation.popover('InvitePopupPage');
    if (choice === 'emailInvite') void this.navigation.push('EmailInvitationsPage', {}, { fromMenu });
  }

  async openForZone(zone: Zone): Promise<void> {
    this.analytics.track(`Inviting to zone - ${this.me()?.id ?? ''}`);
    switch (await this.navigation.popover('InvitePopupPage', { zone })) {
      case 'emailInvite':
        void this.navigation.push('EmailInvitationsPage', { zone });
        break;
      case 'extngUserInvite':
        void this.navigation.push('InviteMembersPage', { zone });
        break;
      case 'largeGroup':
        void this.navigation.push('LargeGroupContactPage', { zone });
        break;
    }
  }
}
