/*
 * Sends a member's feedback or bug report. It bears no `request_id` to tell a repeat by, so
 * `onlyOnce` keeps a lost answer from filing it twice.
 */
import { inject, Injectable } from '@angular/core';
import type { SentAttachment } from '../../records/media';
import { Api } from './api';

interface Feedback {
  feedback_type: 'FEEDBACK' | 'BUG';
  attachments: SentAttachment[];
  feature: string;
  feedback: string;
}

@Injectable({ providedIn: 'root' })
export class FeedbackApi {
  private readonly api = inject(Api);

  async send(feedback: Feedback): Promise<void> {
    await this.api.post('/user/feedback', feedback, { onlyOnce: true });
  }
}
