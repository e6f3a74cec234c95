import { inject, Injectable } from '@angular/core';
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
}
