import { inject, Injectable } from '@angular/core';
import type { Id } from '../../records/common';
import type { Meeting, VideoAccount } from '../../records/meetings';
import { Api } from './api';

interface MeetingRequest {
  zone: Id;
  /** The zone's name. */
  topic: string;
  /** The member who calls the meeting. */
  host: Id;
  invited: readonly Id[];
}

/** Video meetings of a zone's members. */
@Injectable({ providedIn: 'root' })
export class MeetingApi {
  private readonly api = inject(Api);

  /** An account of the meeting service; only an idle one can open a meeting. */
  account(): Promise<VideoAccount> {
    return this.api.get('/video/account/available');
  }

  create({ account_id, auth }: VideoAccount, { zone, topic, host, invited }: MeetingRequest): Promise<Meeting> {
    const body = {
      user_ids: invited,
      host_user_id: host,
      video_type: 'VIDEO',
      zone_id: zone,
      user_id: account_id,
      auth,
      topic: topic || 'tessalo',
    };
    return this.api.post('/zone/create_meeting', body, { onlyOnce: true });
  }

  async mail({ join_url }: Meeting, participants: readonly { email: string; name: string }[]): Promise<void> {
    // Whatever the field is called: who is invited joins, and doesn't start.
    await this.api.post('/util/send-zoom-mail', { start_url: join_url, participants }, { onlyOnce: true });
  }
}
