import type { Id, ImageRef, UtcTime } from './common.ts';
import type { Attachment, LinkPreview, SentAttachment } from './media.ts';
import type { MemberSummary } from './members.ts';

export interface ChatHandle {
  id: Id;
  chat_websocket_channel: string;
}

export interface ChatListItem {
  type: 'Personal' | 'Group';
  chat: Chat;
  user: { unread: boolean; unread_count: number };
}

/** A group chat belongs to a zone and carries the zone's id, name, channel and picture. */
export interface Chat extends ChatHandle {
  /** Of a personal chat: the other member's name. */
  name: string;
  /** Both members of a personal chat. */
  users: MemberSummary[];
  image?: ImageRef;
  last_message: ChatMessage | null;
}

export interface ChatMessage {
  id: Id;
  /** A single blank when there are only attachments; empty once deleted. */
  message: string;
  sent_at: UtcTime;
  from: MemberSummary;
  attachments: Attachment[];
  link_preview: LinkPreview | null;
  /** The message quoted, without the one that it quotes itself. */
  in_reply_to: ChatMessage | null;
  deleted_at: UtcTime | null;
  /** In a zone chat: the sender leads the zone. */
  is_leader?: 0 | 1;
}

export interface SentChatMessage {
  /** A single blank when there are only attachments. */
  message: string;
  attachments?: SentAttachment[];
  /** The message quoted. */
  in_reply_to?: Id;
  /** Made when the text is first sent: the server stores a repeated one once. */
  request_id: string;
}
