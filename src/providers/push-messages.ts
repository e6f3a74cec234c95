import { inject, Injectable } from '@angular/core';
import { appVersion } from '../device/app-version';
import { phoneInfo } from '../device/phone-info';
import { platformName } from '../device/platform';
import { onPushMessage, pushToken } from '../device/push';
import { wait } from '../device/waiting';
import type { PushMessage } from '../records/notifications';
import { sameMember } from '../text/ids';
import { Api } from './api/api';
import { isRefusal } from './api/failure';
import { ChatApi, type Room } from './api/chat-api';
import { Menu } from './menu';
import { Navigation } from './navigation';
import { Overlays } from './overlays';
import { ProfileService } from './profile';
import { SessionService } from './session';

/** On a slow line the page opens before its messages have come. */
const MESSAGES_TIMEOUT_MS = 2000;

/** Registers the phone of the signed-in member for push messages, and opens what a tapped one points to. */
@Injectable({ providedIn: 'root' })
export class PushMessages {
  private readonly api = inject(Api);
  private readonly chats = inject(ChatApi);
  private readonly menu = inject(Menu);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  private readonly session = inject(SessionService);
  private listening = false;
  /** The message tapped last. */
  private tapped: PushMessage | undefined;
  /** Closes the home page that shows the card of a message. */
  private leaveCard: (() => void) | undefined;

  async start(): Promise<void> {
    if (!this.listening) {
      this.listening = true;
      void onPushMessage(message => this.heard(message));
    }
    const device_id = await pushToken();
    if (!device_id) return;
    const [info, app_version] = await Promise.all([phoneInfo(), appVersion()]);
    const phone = { platform: platformName(), device_id, ...info, app_version };
    await this.api.post('/me/device/register', phone).catch(() => undefined);
  }

  /** A home page shows the card of a message, in place of the one before: that page is asked to close by `leave`. */
  showsCard(leave: () => void): void {
    this.leaveCard?.();
    this.leaveCard = leave;
  }

  private async heard(message: PushMessage): Promise<void> {
    // The phone's list keeps messages for longer than a session lasts.
    if (!this.session.signedIn) return;
    // The counts on the badges have changed.
    void this.profile.load().catch(() => undefined);
    if (!message.tap || !message.show_page || !this.isMine(message)) return;
    this.tapped = message;
    await Promise.all([this.navigation.uncovered(), this.menu.close()]);
    // The member may have had a question to answer first, and have tapped another message meanwhile.
    if (this.tapped === message && this.isMine(message)) await this.open(message);
  }

  /** Somebody else may have signed in since it came. */
  private isMine({ member_id }: PushMessage): boolean {
    if (!this.session.signedIn) return false;
    const me = this.profile.me();
    // Unknown only while the mask goes on or off.
    return !me || !member_id || sameMember(me.id, member_id);
  }

  /** The deep link of a tapped message. */
  private async open({ show_page, data_story_id = '', user_id = '' }: PushMessage): Promise<void> {
    switch (show_page) {
      case 'notification_stack':
        await this.navigation.push('NotificationListPage');
        break;
      case 'story':
        // Not in place of what is open: the member may have been writing there.
        await this.navigation.push('TabsPage', { storyId: data_story_id });
        break;
      // A chat that is open already has the message.
      case 'zone_chat':
        if (await this.navigation.isOnTop('ChatStreamAllPage', { zoneId: data_story_id })) return;
        if (!(await this.opens({ kind: 'zone', id: data_story_id }))) return;
        await this.navigation.push('ChatStreamAllPage', { zoneId: data_story_id });
        break;
      case 'chat':
        if (await this.navigation.isOnTop('MessagesPage', { chatId: data_story_id })) return;
        if (!(await this.opens({ kind: 'chat', id: data_story_id }))) return;
        await this.navigation.push('MessagesPage', { chatId: data_story_id, userId: user_id });
        break;
    }
  }

  /**
   * A chat may belong to the member's other identity, or to a zone that the member has left. Then the server says so. And on a slow
   * line the member may have given it up.
   */
  private async opens(room: Room): Promise<boolean> {
    const isAwaited = this.navigation.awaited();
    try {
      // The page that opens next asks for the same, and gets this answer.
      const messages = this.api.askAhead(() => this.chats.messages(room, 1));
      await this.overlays.unlessQuick('', Promise.race([messages, wait(MESSAGES_TIMEOUT_MS)]));
    } catch (error) {
      // Without an answer the page opens, and goes on asking.
      if (!isRefusal(error)) return isAwaited();
      await this.overlays.tellFailure(error);
      return false;
    }
    return isAwaited();
  }
}
