import { computed, inject, Injectable } from '@angular/core';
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
  /** The number of the last request, and of the one whose answer is known. */
  private asked = 0;
  private known = 0;

  constructor() {
    inject(MemberState).onDrop(() => this.store.myProfileData.set(null));
  }

  readonly me = this.store.myProfileData.asReadonly();
  /** On this phone: the mask may be on at another one. */
  readonly isMasked = computed(() => this.me()?.user_mode === 'AVATAR');

  /** The fresh record, without showing it anywhere yet. */
  read(patience: Waiting = {}): Promise<MemberProfile> {
    return this.api.get<MemberProfile>('/me/profile', { headers: 'alt', ...patience });
  }

  async load(): Promise<MemberProfile> {
    const token = this.api.token;
    const request = ++this.asked;
    const profile = await this.read();
    // Neither the record of an identity that is no longer in use nor one that was overtaken on its way replaces what is known.
    if (token === this.api.token && request > this.known) await this.take(profile, request);
    return profile;
  }

  /** For what has just changed on the server: tells whether the record that is known by then was read afterwards. */
  readFromNow(): () => boolean {
    const { asked } = this;
    return () => this.known > asked;
  }

  /** What the member has just stored is newer than whatever was asked for until now. */
  async take(profile: MemberProfile, request = this.asked): Promise<void> {
    this.known = request;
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
