/*
 * Asks the server for the chat with a member and then pushes the messages page with what that page
 * needs to begin. The loading text is shown around the request, and a failure becomes a toast in
 * place of a page, so callers get no rejection from a refused request.
 */
import { inject, Injectable } from '@angular/core';
import { ChatApi } from '../../providers/api/chat-api';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { personName } from '../../providers/persons';
import type { ChatHandle } from '../../records/chats';
import type { MemberSummary } from '../../records/members';

/** Opens the chat with a member or mask, wherever one of them is shown. */
@Injectable({ providedIn: 'root' })
export class ChatOpener {
  private readonly api = inject(ChatApi);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly nameOf = personName();

  /** `loading` is what the page says meanwhile. */
  async startChat(member: Pick<MemberSummary, 'id' | 'name' | 'profile_image'>, loading: string): Promise<void> {
    // Must be taken before the request: its check afterwards tells whether the chat is still
    // awaited, and if not, no page is pushed.
    const isAwaited = this.navigation.awaited();
    let chat: ChatHandle;
    try {
      chat = await this.overlays.during(loading, () => this.api.chatWith(member.id), null);
    } catch (error) {
      return void this.overlays.toastFailure(error);
    }
    if (!(await isAwaited())) return;
    void this.navigation.push('MessagesPage', {
      chatId: chat.id,
      userId: member.id,
      name: this.nameOf(member.name),
      webChatId: chat.chat_websocket_channel,
      profileImage: member.profile_image?.url ?? '',
    });
  }
}
