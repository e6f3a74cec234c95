import { inject, Injectable } from '@angular/core';
import { readStored, removeStored, writeStored } from '../device/storage';
import type { MemberProfile } from '../records/members';
import { LOGIN_EXPIRED } from '../records/refusals';
import { Analytics } from './analytics';
import { Api, type Waiting } from './api/api';
import { isRefusal, SessionOver } from './api/failure';
import { GlobalStore } from './global-store';
import { MemberState } from './member-state';
import { Navigation } from './navigation';
import { Overlays } from './overlays';

/** The sign-in token outlives a change of identity: it checks and ends the session. */
interface UserData {
  token: string;
  profileStatus: unknown;
}

interface Toggled {
  token: string;
  user_mode: MemberProfile['user_mode'];
  user: MemberProfile;
}

/**
 * The session and its two tokens: the one of the sign-in, and the one of the identity in use (member or mask), which every
 * other request carries.
 */
@Injectable({ providedIn: 'root' })
export class SessionService {
  private readonly analytics = inject(Analytics);
  private readonly api = inject(Api);
  private readonly store = inject(GlobalStore);
  private readonly memberState = inject(MemberState);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private signIn: UserData | null = null;

  constructor() {
    this.api.sessionOver = message => void this.leave(message);
  }

  get signedIn(): boolean {
    return !!this.api.token;
  }

  /** Reads what the phone kept, so that the token is there before the first page is made. */
  async restore(): Promise<boolean> {
    this.signIn = await readStored<UserData>('userData');
    if (!this.signIn?.token) return false;
    this.api.token = await readStored<string>('qltkn');
    if (!this.api.token) await this.use(this.signIn.token);
    return true;
  }

  async begin(token: string, profileStatus: unknown): Promise<void> {
    this.forget();
    this.signIn = { token, profileStatus };
    await this.use(token);
    await writeStored('profileStatus', profileStatus);
    await writeStored('userData', this.signIn);
  }

  /** Whether the session that the phone kept still holds. Otherwise nobody is signed in. */
  async check(patience: Waiting): Promise<boolean> {
    const token = this.signIn?.token ?? '';
    try {
      const { user } = await this.api.get<{ user: number }>('/user/token/validate', {
        headers: 'alt',
        token,
        ...patience,
      });
      if (user === 1) return true;
      // A member who is suspended, for now: the phone keeps the session, and the next start asks again.
      this.api.token = null;
      this.forget();
    } catch (error) {
      if (!isRefusal(error)) throw error;
      await this.expire();
    }
    return false;
  }

  /** The session has ended elsewhere. Before the first page stands, its check finds that out by itself. */
  private async leave(message: string): Promise<void> {
    if (!this.store.started() || !this.signedIn) return;
    await this.expire();
    if (message === LOGIN_EXPIRED) await this.overlays.tell(message);
    await this.navigation.closeDialogs();
    await this.navigation.setRoot('Onboarding01Page');
  }

  /** The sign-in record stays, so the next start asks the server about it once more. */
  private async expire(): Promise<void> {
    this.api.token = null;
    this.forget();
    await removeStored('qltkn', 'profileStatus', 'userProfile');
  }

  /** Puts the mask on or off. False: it lacks a name or a picture, and the member stays who they were. */
  async toggleIdentity(): Promise<boolean> {
    const { token, user_mode, user } = await this.toggle();
    if (user_mode === 'AVATAR' && !(user.name && user.profile_image?.url)) {
      // The token in use was never replaced, so a lost answer does no harm.
      const back = await this.toggle(token).catch(() => null);
      if (back) await this.use(back.token);
      return false;
    }
    await writeStored('qltkn', token);
    // Without a pause in between: nothing may go out, or be shown, as half of one identity and half of the other.
    this.api.token = token;
    this.memberState.drop(true);
    this.store.identity.update(n => n + 1);
    return true;
  }

  /** The other identity than that of the token, which is active on the server from then on. */
  private toggle(token?: string): Promise<Toggled> {
    return this.api.post<Toggled>('/user/toggle', {}, { headers: 'alt', token });
  }

  /** Ends the session on the server first; a refusal leaves everything as it is and is thrown on. */
  async logOut(): Promise<void> {
    const token = this.signIn?.token ?? '';
    await this.api.post('/user/logout', {}, { token }).catch(error => {
      // Ended already, by an answer that got lost or elsewhere.
      if (!(error instanceof SessionOver)) throw error;
    });
    this.signIn = null;
    this.api.token = null;
    this.forget();
    await removeStored('qltkn', 'userData', 'userProfile', 'profileStatus', 'firstRequests');
    this.store.logout.set(true);
  }

  /** Somebody else may sign in next. */
  private forget(): void {
    this.memberState.drop();
    this.store.forgetMember();
    this.analytics.forget();
  }

  private async use(token: string): Promise<void> {
    this.api.token = token;
    await writeStored('qltkn', token);
  }
}
