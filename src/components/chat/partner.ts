import type { ChatListItem } from '../../records/chats';
import type { Id } from '../../records/common';
import { sameMember } from '../../text/ids';

/** With whom a chat is: its zone, or the other one of two. */
export function partnerIn({ type, chat }: ChatListItem, me: Id | undefined): { id: Id; name: string; picture: string } {
  if (type === 'Group') return { id: chat.id, name: chat.name, picture: chat.image?.url ?? '' };
  const other = chat.users.find(({ id }) => !sameMember(id, me));
  return { id: other?.id ?? '', name: other?.name ?? '', picture: other?.profile_image?.url ?? '' };
}
