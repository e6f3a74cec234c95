import { inject, Injectable } from '@angular/core';
import type { MemberProfile } from '../records/members';
import { writeStored } from '../device/storage';
import { Api, type Waiting } from './api/api';
import { GlobalStore } from './global-store';
import { MemberState } from './member-state';

/** The own profile: read from the server, kept in the store and on the phone together. */
@Injectable({ providedIn: 'root' })
export class ProfileService {
  private readonly api = inject(Api);
  private readonly store = inject(GlobalStore);

  constructor() {
    inject(MemberState).onDrop(() => this.store.myProfileData.set(null));
  }

  readonly me = this.store.myProfileData.asReadonly();

  /** The fresh record, without showing it anywhere yet. */
  read(patience: Waiting = {}): Promise<MemberProfile> {
    return this.api.get<MemberProfile>('/me/profile', { headers: 'alt', ...patience });
  }

  async load(): Promise<MemberProfile> {
    const token = this.api.token;
    const profile = await this.read();
    // An answer for an identity that is no longer in use must not replace the other one's profile.
    if (token === this.api.token) await this.take(profile);
    return profile;
  }

  async take(profile: MemberProfile): Promise<void> {
    this.store.myProfileData.set(profile);
    await writeStored('userProfile', profile);
  }

  /** The member has seen the bell's news. A failure leaves the count as it was. */
  async clearNotificationCount(): Promise<void> {
    try {
      const { new_notification_count } = await this.api.request<Pick<MemberProfile, 'new_notification_count'>>(
        'GET',
        '/me/notification/new/clear',
      );
      this.store.myProfileData.update(me => me && { ...me, new_notification_count });
    } catch {
      // The badge stays and goes with the next tap.
    }
  }
}
