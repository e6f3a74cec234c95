import { inject, Injectable } from '@angular/core';
import type { Flag } from '../../records/common';
import { Api } from './api';

interface CodeSent {
  /** Told of phone numbers only. */
  is_user_exists?: Flag;
  is_profile_complete?: Flag;
}

export interface SignedIn {
  token: string;
  is_first_time: Flag;
  is_profile_complete: Flag;
}

/** The requests of somebody who has no session yet. */
@Injectable({ providedIn: 'root' })
export class SignInApi {
  private readonly api = inject(Api);

  /** Has a sign-in code sent, to a new address too. */
  async requestCode(user_name: string | undefined): Promise<CodeSent> {
    const answer = await this.api.post<{ data?: CodeSent } | null>(
      '/user/invite/request',
      { user_name, data: 'app' },
      { headers: 'none', onlyOnce: true },
    );
    return answer?.data ?? {};
  }

  /** Returns what the server says about the fresh code. */
  async forgotCode(user_name: string): Promise<string> {
    const options = { headers: 'json', onlyOnce: true } as const;
    return (await this.api.post<{ message: string }>('/user/forgot/code', { user_name }, options)).message;
  }

  /** A code works once. When no answer comes, the same `request_id` may send it again. */
  signIn(user_name: string, code: string, device_id: string | undefined, request_id: string): Promise<SignedIn> {
    const body = { code: code.toLowerCase(), user_name, device_id, request_id };
    return this.api.post('/user/login', body, { headers: 'json' });
  }

  async analyticsToken(): Promise<string> {
    return (await this.api.get<{ mixpanel_token: string }>('/flash/init', { headers: 'none' })).mixpanel_token;
  }
}
