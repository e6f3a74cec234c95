import type { Database } from '../data/database.ts';
import type { Viewer } from './viewer.ts';

/** Unread messages by chat, of the identity in use, and by zone, of the member. */
export function unreadMessages(db: Database, { memberId, identityId }: Viewer): { chats: Map<number, number>; zones: Map<number, number> } {
  const counts = (sql: string, values: Record<string, number>) =>
    new Map(db.all<{ id: number; unread: number }>(sql, values).map(row => [row.id, row.unread]));
  return {
    chats: counts(`
      SELECT chats.id, count(*) AS unread FROM chats JOIN messages ON chat_id = chats.id
        AND messages.id > CASE first_id WHEN :identity THEN first_read_id ELSE second_read_id END
        AND sender_id <> :identity AND deleted_at IS NULL
      WHERE :identity IN (first_id, second_id) GROUP BY chats.id`, { identity: identityId }),
    zones: counts(`
      SELECT zones.id, count(*) AS unread FROM zone_members JOIN zones ON zones.id = zone_members.zone_id AND zones.deleted_at IS NULL
        JOIN messages ON messages.zone_id = zones.id AND messages.id > read_message_id
        AND abs(sender_id) <> :member AND messages.deleted_at IS NULL
      WHERE member_id = :member GROUP BY zones.id`, { member: memberId }),
  };
}

export function countUnread(db: Database, viewer: Viewer): number {
  const { chats, zones } = unreadMessages(db, viewer);
  return [...chats.values(), ...zones.values()].reduce((sum, count) => sum + count, 0);
}
