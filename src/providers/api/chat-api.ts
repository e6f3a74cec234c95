import { inject, Injectable } from '@angular/core';
import type { ChatHandle, ChatListItem, ChatMessage, SentChatMessage } from '../../records/chats';
import type { Id } from '../../records/common';
import { toBase64 } from '../../text/encode';
import { Api, path } from './api';

/** Where messages are written: the chat with one member, or that of a whole zone. */
export interface Room {
  kind: 'chat' | 'zone';
  id: Id;
}

/** Everything that is asked of the server about chats. Texts are plain here, mentions already in their sent form. */
@Injectable({ providedIn: 'root' })
export class ChatApi {
  private readonly api = inject(Api);

  /** The one chat with this member or mask, begun if there is none yet. */
  chatWith(member: Id): Promise<ChatHandle> {
    return this.api.post('/get/chat/user', { to_user: member });
  }

  /** All chats in which something was said, the latest first. */
  list(): Promise<ChatListItem[]> {
    return this.api.get('/chat/new/list', { headers: 'alt' });
  }

  async markRead(chat: Id): Promise<void> {
    await this.api.post(path`/chat/${chat}/unread/set`, {}, { headers: 'alt' });
  }

  /** Twenty messages, the latest first; the first page marks the chat read. */
  messages({ kind, id }: Room, page: number): Promise<ChatMessage[]> {
    return this.api.post(path`/${kind}/${id}/messages`, { page, page_size: 20 });
  }

  send({ kind, id }: Room, sent: SentChatMessage): Promise<ChatMessage> {
    return this.api.post(path`/${kind}/${id}/send/message`, { ...sent, message: toBase64(sent.message) });
  }

  /** Deletes own messages and returns what the server says about it. One of somebody else refuses them all. */
  async remove({ kind, id }: Room, messages: readonly Id[]): Promise<string> {
    const deletion = kind === 'chat' ? path`/chat/${id}/messages/delete` : path`/zone/${id}/chat/delete`;
    return (await this.api.post<{ message: string }>(deletion, { chat_messages: messages })).message;
  }

  /** "Active", or why nobody can join the meeting any more. */
  async meeting(id: string): Promise<string> {
    const answer = await this.api.get<{ message: string }>(path`/zone/meeting/available/${id}`, { headers: 'none' });
    return answer.message;
  }
}
