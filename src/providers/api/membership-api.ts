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

/** The membership card, and the member's picture on it. */
@Injectable({ providedIn: 'root' })
export class MembershipApi {
  private readonly api = inject(Api);

  /** Answers what the member must confirm, or nothing when the server takes the declared data as they are. */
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

  /** Saves into the identity that the token belongs to; what is left out stays. */
  async updateProfile(profile: object, token?: string): Promise<void> {
    await this.api.post('/user/profile/update', profile, { headers: 'alt', token });
  }

  /** Whether the member has a mask, and the token of the identity that isn't in use. */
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
