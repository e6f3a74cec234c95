import { inject, Injectable } from '@angular/core';
import type { Flag } from '../../records/common';
import type { InterestCategory } from '../../records/hashtags';
import { Api } from './api';

export interface Declaration {
  gender?: string | null;
  dob?: string;
  attribute_1?: string;
  attribute_2?: string;
}

/** What is left out stays as it is stored. Texts that members write go as Base64. */
export interface ProfileChanges extends Partial<Record<EncodedField, string>> {
  dob?: string;
  email?: string;
  /** With its country code; null for none. */
  mobile_number?: string | null;
  /** The address of a picture that is stored already. */
  profile_image?: string;
}

type EncodedField = 'name' | 'gender' | 'designation' | `attribute_${1 | 2 | 3 | 4 | 5 | 6 | 7}`;

/** What a member says about oneself: the membership card, the profile, the interests. */
@Injectable({ providedIn: 'root' })
export class MembershipApi {
  private readonly api = inject(Api);

  /** Returns what the member must confirm, or nothing when the server takes the declared data as they are. */
  async validate(declaration: Declaration): Promise<{ question: string } | null> {
    const { validation, message } = await this.api.post<{ validation: unknown; message?: string }>(
      '/user/profile/validate',
      declaration,
      { headers: 'alt' },
    );
    return ['0', 'false'].includes(String(validation)) ? { question: message ?? '' } : null;
  }

  async update(card: object): Promise<void> {
    await this.api.post('/user/membership/update', card, { headers: 'alt' });
  }

  /** The card that asked for this one disappears from the feed. */
  async clearSystemCard(): Promise<void> {
    await this.api.request('POST', '/me/system/card/clear', {}, { headers: 'alt' });
  }

  async updateProfleImg(address: string): Promise<void> {
    await this.api.post('/user/profile/image/update', { profile_image: address }, { headers: 'alt' });
  }

  /** Into the identity in use, or into the other one with its token. Returns the name of the mask. */
  async updateProfile(changes: ProfileChanges, token?: string): Promise<string> {
    const { user } = await this.api.post<{ user: { avatar_name: string } }>('/user/profile/update', changes, {
      headers: 'alt',
      token,
    });
    return user.avatar_name;
  }

  /** Whether the member has a mask identity, and the token of the one not in use. */
  avatarExists(): Promise<{ is_exists: Flag; token: string }> {
    return this.api.post('/user/avatar/exists', {}, { headers: 'alt' });
  }

  /** What the community offers as interests, by category. */
  async interests(): Promise<InterestCategory[]> {
    const answer = await this.api.get<{ preferences: InterestCategory[] }>('/user/interests/default/get', {
      headers: 'alt',
    });
    return answer.preferences;
  }

  /** Replaces both lists; names are sent as they are. */
  async saveInterests(interests: readonly string[], alerts: readonly string[]): Promise<void> {
    const body = { interest_hashtags: interests, hashtags: alerts };
    await this.api.post('/user/interests/edit', body, { headers: 'alt' });
  }
}
