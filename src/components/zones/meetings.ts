import { inject, Injectable } from '@angular/core';
import { wait } from '../../device/waiting';
import { ChatApi } from '../../providers/api/chat-api';
import { MeetingApi } from '../../providers/api/meeting-api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { openAddress } from '../../providers/open-address';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import type { Id } from '../../records/common';
import type { Meeting } from '../../records/meetings';
import type { Zone, ZoneMember } from '../../records/zones';
import { randomName } from '../../text/random-name';

/** On a phone the browser puts the app to sleep with whatever it has not sent yet; but it opens only shortly after a tap. */
const INVITING_TIMEOUT_MS = 2000;

/** Video meetings of a zone's members, from the choice of who takes part to the open meeting. */
@Injectable({ providedIn: 'root' })
export class Meetings {
  private readonly api = inject(MeetingApi);
  private readonly chats = inject(ChatApi);
  private readonly labels = inject(LanguagesProvider).section('ZONETIMELINE');
  private readonly me = inject(ProfileService).me;
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);

  readonly start = once(async (zone: Zone) => {
    const options = { cssClass: 'custom-popover' };
    const invited = await this.navigation.popover('PopupZoneMembersPage', { zone: zone.id }, options);
    if (!invited?.length) return;
    try {
      const meeting = await this.create(zone, invited);
      if (!meeting) return;
      await Promise.race([this.invite(meeting, invited), wait(INVITING_TIMEOUT_MS)]);
      await openAddress(meeting.start_url, 'system');
    } catch (error) {
      void this.tellFailure(error);
    }
  });

  /** Nothing while others use the community's only account. */
  private async create({ id, name }: Zone, invited: readonly ZoneMember[]): Promise<Meeting | null> {
    const account = await this.api.account();
    if (account.status !== 'IDLE') return null;
    const request = { zone: id, topic: name, host: this.me()?.id ?? '', invited: invited.map(({ user }) => user.id) };
    return this.overlays.during(this.labels()['initating_video_call'], () => this.api.create(account, request));
  }

  /** By e-mail and in each one's chat. Who can't be reached by one of them keeps nobody waiting. */
  private async invite(meeting: Meeting, invited: readonly ZoneMember[]): Promise<void> {
    const { you_invited_to_join, s, video_session } = this.labels();
    // Chats know a meeting by the address at the end.
    const message = `${you_invited_to_join} ${this.me()?.name}${s} ${video_session} ${meeting.join_url}`;
    const participants = invited.map(({ user }) => ({ email: user.email ?? '', name: user.name }));
    await Promise.all([
      this.api.mail(meeting, participants).catch(error => void this.tellFailure(error)),
      ...invited.map(({ user }) => this.write(user.id, message).catch(() => undefined)),
    ]);
  }

  private async write(member: Id, message: string): Promise<void> {
    const { id } = await this.chats.chatWith(member);
    await this.chats.send({ kind: 'chat', id }, { message, request_id: randomName() });
  }

  private tellFailure(error: unknown): Promise<void> {
    const { alert: title, OK: ok } = this.labels();
    return this.overlays.tellFailure(error, { title, ok });
  }
}
