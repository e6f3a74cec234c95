import { inject, Injectable } from '@angular/core';
import { Analytics } from '../../providers/analytics';
import { Navigation } from '../../providers/navigation';
import { ProfileService } from '../../providers/profile';

/** Lets a member invite somebody into the community, wherever the wish comes up. */
@Injectable({ providedIn: 'root' })
export class Invitations {
  private readonly analytics = inject(Analytics);
  private readonly navigation = inject(Navigation);
  private readonly me = inject(ProfileService).me;

  /** `place` is where the member asked for it, as the analytics know it. Resolves when the ways to invite have closed. */
  async open(place: string, fromMenu = false): Promise<void> {
    this.analytics.track(`Member to Member invite ${place} ${this.me()?.id ?? ''}`);
    const choice = await this.navigation.popover('InvitePopupPage', { homeInvite: true });
    if (choice === 'emailInvite') void this.navigation.push('EmailInvitationsPage', { homeInvite: true }, { fromMenu });
  }
}
