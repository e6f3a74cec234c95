/*
 * Counts and clears unread messages with one number per reader and conversation: the id of the
 * last message read. Messages of others with a higher id that aren't deleted count as unread, and
 * reading moves the number up to the newest id. Chats go by the identity in use; zones go by the
 * member, so what was sent under the member's own mask isn't news there.
 */
import type { Database } from '../data/database.ts';
import type { Viewer } from './viewer.ts';

/**
 * Unread messages by chat, of the identity in use, and by zone, of the member. The app leaves out chats with members who have
 * left: nobody could read what counts there.
 */
export function unreadMessages(
  db: Database,
  { memberId, identityId }: Viewer,
): { chats: Map<number, number>; zones: Map<number, number> } {
  // A chat or zone without unread messages yields no row, so it is missing from the map rather
  // than 0.
  const counts = (sql: string, values: Record<string, number>) =>
    new Map(db.all<{ id: number; unread: number }>(sql, values).map(row => [row.id, row.unread]));
  return {
    chats: counts(
      `
      SELECT chats.id, count(*) AS unread FROM chats JOIN messages ON chat_id = chats.id
        AND messages.id > CASE first_id WHEN :identity THEN first_read_id ELSE second_read_id END
        AND sender_id <> :identity AND deleted_at IS NULL
        AND sender_id NOT IN (SELECT id FROM members WHERE status = 'deleted')
      WHERE first_id = :identity OR second_id = :identity GROUP BY chats.id`,
      { identity: identityId },
    ),
    zones: counts(
      `
      SELECT zones.id, count(*) AS unread FROM zone_members JOIN zones ON zones.id = zone_members.zone_id AND zones.deleted_at IS NULL
        JOIN messages ON messages.zone_id = zones.id AND messages.id > read_message_id
        AND abs(sender_id) <> :member AND messages.deleted_at IS NULL
      WHERE member_id = :member GROUP BY zone_members.zone_id`,
      { member: memberId },
    ),
  };
}

export function countUnread(db: Database, viewer: Viewer): number {
  const { chats, zones } = unreadMessages(db, viewer);
  return [...chats.values(), ...zones.values()].reduce((sum, count) => sum + count, 0);
}

/** Marks a chat as read; returns whether there was something unread. */
export function readChat(db: Database, { identityId }: Viewer, chatId: number): boolean {
  const read = { chat: chatId, identity: identityId };
  // Each side of a chat has its own mark; this picks the reader's.
  const own = 'CASE first_id WHEN :identity THEN first_read_id ELSE second_read_id END';
  // Has to be asked before the update: afterwards no message is newer than the mark.
  const news = db.value(
    `SELECT 1 FROM chats JOIN messages ON chat_id = chats.id AND messages.id > ${own}
      WHERE chats.id = :chat AND sender_id <> :identity AND deleted_at IS NULL LIMIT 1`,
    read,
  );
  // Moves the mark of the side that asks and keeps the other's. An empty chat gives 0.
  db.run(
    `UPDATE chats SET first_read_id = iif(first_id = :identity, last, first_read_id),
        second_read_id = iif(second_id = :identity, last, second_read_id)
      FROM (SELECT coalesce(max(id), 0) AS last FROM messages WHERE chat_id = :chat) WHERE id = :chat`,
    read,
  );
  return news === 1;
}

/**
 * Works like readChat, but with the mark in the membership: for who isn't in the zone nothing is
 * found or changed, and the result is false.
 */
export function readZoneChat(db: Database, { memberId }: Viewer, zoneId: number): boolean {
  const read = { zone: zoneId, member: memberId };
  const news = db.value(
    `SELECT 1 FROM zone_members JOIN messages ON messages.zone_id = :zone AND messages.id > read_message_id
      WHERE zone_members.zone_id = :zone AND member_id = :member
        AND sender_id NOT IN (:member, -:member) AND deleted_at IS NULL LIMIT 1`,
    read,
  );
  db.run(
    `UPDATE zone_members SET read_message_id = (SELECT coalesce(max(id), 0) FROM messages WHERE zone_id = :zone)
      WHERE zone_id = :zone AND member_id = :member`,
    read,
  );
  return news === 1;
}
