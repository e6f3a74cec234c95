import { inject, Injectable } from '@angular/core';
import { Refusal } from '../../device/refusal';
import { MembershipApi, type ProfileChanges } from '../../providers/api/membership-api';
import { ProfileService } from '../../providers/profile';
import type { Id } from '../../records/common';

/**
 * The one door through which everything is saved into the identity in use. What was begun as the member must never be
 * written on the mask, where everybody would read it. So each save names the record on which it was begun, by its whole
 * id, and is refused when the member has put the mask on or off meanwhile.
 */
@Injectable({ providedIn: 'root' })
export class OwnCard {
  private readonly api = inject(MembershipApi);
  private readonly profile = inject(ProfileService);

  /** The membership card of a new member. */
  async saveCard(begunAs: Id, card: object): Promise<void> {
    this.refuseOtherThan(begunAs);
    await this.api.update(card);
  }

  /** Answers the name of the mask. */
  async saveProfile(begunAs: Id, changes: ProfileChanges): Promise<string> {
    this.refuseOtherThan(begunAs);
    return this.api.updateProfile(changes);
  }

  /** The picture has its address already; others see it from now on. */
  async savePicture(begunAs: Id, address: string): Promise<void> {
    this.refuseOtherThan(begunAs);
    await this.api.updateProfleImg(address);
  }

  /** Into the member's mask while the member is in use: the two never share a name or a picture. */
  async saveMask(begunAs: Id, mask: Pick<ProfileChanges, 'name' | 'profile_image'>): Promise<void> {
    this.refuseOtherThan(begunAs);
    const { token } = await this.api.avatarExists();
    await this.api.updateProfile(mask, token);
  }

  /** The request takes the token in use, so nothing may be awaited in between. */
  private refuseOtherThan(begunAs: Id): void {
    if (this.profile.me()?.id !== begunAs) throw new Refusal('other_identity');
  }
}
