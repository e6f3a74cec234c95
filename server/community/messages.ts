import { createHash } from 'node:crypto';
import type { ChatMessage } from '../../src/records/chats.ts';
import type { SentAttachment } from '../../src/records/media.ts';
import { LONGEST } from '../../src/text/lengths.ts';
import type { Database } from '../data/database.ts';
import { listValue } from '../data/database.ts';
import { attachments, encodedDraft, line, optional, withDefault } from '../http/fields.ts';
import { missing, notAllowed, notFound } from '../http/refusal.ts';
import { firstAttachment, readAttachments, storeAttachments } from './addresses.ts';
import { linkPreviewFor, readLinkPreview } from './link-previews.ts';
import { meetingPreview } from './meetings.ts';
import { storeText } from './mentions.ts';
import { People } from './people.ts';
import { sentShape } from './sending.ts';
import { utcTime } from './times.ts';
import type { Viewer } from './viewer.ts';
import { isOwn, rowId } from './visibility.ts';

/** Where a message stands: in a chat between two, or in a zone's chat. */
export type Room = { chat_id: number } | { zone_id: number };

export const messageShape = {
  ...sentShape,
  message: withDefault(encodedDraft, ''),
  attachments,
  in_reply_to: withDefault(optional(line), undefined),
};

interface Written {
  message: string;
  attachments: SentAttachment[];
  in_reply_to?: string;
}

interface MessageRow {
  id: number;
  zone_id: number | null;
  sender_id: number;
  message: string;
  attachments: string;
  link_preview: string | null;
  in_reply_to: number | null;
  sent_at: number;
  deleted_at: number | null;
}

/** One page of a room, newest first. */
export function messagesIn(db: Database, viewer: Viewer, room: Room, page: number, size: number): ChatMessage[] {
  const [column, id] = Object.entries(room)[0] as ['chat_id' | 'zone_id', number];
  const ids = db.column<number>(`SELECT id FROM messages WHERE ${column} = ? ORDER BY id DESC LIMIT ? OFFSET ?`, [
    id,
    size,
    (page - 1) * size,
  ]);
  return messageRecords(db, viewer, ids);
}

/**
 * The list of chats looks for words in the last messages, so they come whole. Once others have written so many letters in them, of
 * further long ones only the beginning comes, and of their pictures and files the first.
 */
const mostInList = 100_000;
const beginning = 500;

/**
 * Messages as the viewer gets them, in the order of the ids. The list of chats takes them `short`, without what they quote.
 * The viewer's own stay whole there: the app looks for one whose answer got lost by its text.
 */
export function messageRecords(db: Database, viewer: Viewer, ids: number[], { short = false } = {}): ChatMessage[] {
  const read = (ids: number[]) =>
    db.all<MessageRow>('SELECT * FROM messages WHERE id IN (SELECT value FROM json_each(?))', [listValue(ids)]);
  const rows = new Map(read(ids).map(row => [row.id, row]));
  const quoted = short ? [] : read([...rows.values()].flatMap(row => row.in_reply_to ?? []));
  const quotes = new Map(quoted.map(row => [row.id, row]));
  const people = new People(db, viewer);
  people.load([...rows.values(), ...quoted].map(row => row.sender_id));
  const leaders = leadersAmong(db, [...rows.values()]);
  let room = mostInList;
  const isWhole = ({ sender_id, message, attachments }: MessageRow) =>
    !short || isOwn(viewer, sender_id) || (room -= message.length + attachments.length) >= 0;
  const begun = (row: MessageRow): MessageRow => ({
    ...row,
    message: people.beginningOf(row.message, beginning),
    attachments: firstAttachment(row.attachments),
    link_preview: null,
  });

  const record = (row: MessageRow, quote: ChatMessage | null): ChatMessage => ({
    id: String(row.id),
    message: people.text(row.message),
    sent_at: utcTime(row.sent_at),
    from:
      row.zone_id === null
        ? people.summary(row.sender_id)
        : { ...people.summary(row.sender_id, 'gender'), color: colourOf(people.get(row.sender_id).public_id) },
    attachments: readAttachments(viewer, row.attachments),
    link_preview: readLinkPreview(viewer, row.link_preview),
    in_reply_to: quote,
    deleted_at: row.deleted_at === null ? null : utcTime(row.deleted_at),
    // A mask has no roles: they would narrow down whose it is.
    ...(row.zone_id !== null && { is_leader: leaders.has(`${row.zone_id} ${row.sender_id}`) ? 1 : 0 }),
  });
  return ids.map(id => {
    const row = rows.get(id)!;
    const quote = quotes.get(row.in_reply_to ?? 0);
    return record(isWhole(row) ? row : begun(row), quote ? record(quote, null) : null);
  });
}

function leadersAmong(db: Database, rows: MessageRow[]): Set<string> {
  const zones = new Set(rows.flatMap(row => row.zone_id ?? []));
  return new Set(
    db.column<string>(
      `SELECT zone_id || ' ' || member_id FROM zone_members
        WHERE zone_id IN (SELECT value FROM json_each(?)) AND is_leader = 1`,
      [listValue(zones)],
    ),
  );
}

// Legible on light bubbles and dark ones.
const colours = [
  '#b4472f',
  '#8a6100',
  '#4f7a1f',
  '#0f7f5f',
  '#00758a',
  '#3569b8',
  '#6257c4',
  '#8f4bb0',
  '#b03d84',
  '#7a6a55',
];

/** Tells the senders of a zone apart. It follows from the public id, so a mask and its owner have nothing in common. */
function colourOf(publicId: string): string {
  return colours[createHash('sha256').update(publicId).digest()[0] % colours.length];
}

/** Stores a message by the identity in use; returns its id. */
export function addMessage(db: Database, viewer: Viewer, room: Room, written: Written): number {
  const sent = storeAttachments(db, viewer, written.attachments);
  if (!written.message.trim() && sent === '[]') missing('text');
  const message = storeText(db, viewer, written.message, LONGEST.comment);
  return db.insert('messages', {
    ...room,
    sender_id: viewer.identityId,
    message,
    attachments: sent,
    link_preview: meetingPreview(db, message) ?? linkPreviewFor(written.message),
    in_reply_to: written.in_reply_to ? findMessage(db, room, written.in_reply_to).id : null,
    sent_at: Date.now(),
  });
}

/** Empties own messages of a room; that they were there stays to be seen. */
export function deleteMessages(db: Database, viewer: Viewer, room: Room, ids: string[]): void {
  for (const id of ids) {
    const message = findMessage(db, room, id);
    if (!isOwn(viewer, message.sender_id))
      notAllowed({
        english: 'Sorry, you can delete your own messages only',
        hindi: 'माफ़ कीजिए, आप सिर्फ़ अपने मैसेज मिटा सकते हैं',
      });
    db.run(
      `UPDATE messages SET message = '', attachments = '[]', link_preview = NULL, deleted_at = ?
        WHERE id = ? AND deleted_at IS NULL`,
      [Date.now(), message.id],
    );
  }
}

function findMessage(db: Database, room: Room, id: string): MessageRow {
  const message = db.one<MessageRow & { chat_id: number | null }>('SELECT * FROM messages WHERE id = ?', [rowId(id)]);
  const inRoom = message && ('chat_id' in room ? message.chat_id === room.chat_id : message.zone_id === room.zone_id);
  return inRoom ? message : notFound('message');
}
