/*
 * Fills personal chats and zones with messages and then sets how far their members have read.
 * `seedChats` creates the meetings and rooms first, because messages need their links and ids, and
 * the read marks last, because they point to stored messages. The marks for seen cards take the
 * highest ids in `cards`, so the cards have to be seeded before.
 */
import { meetingPreview } from '../community/meetings.ts';
import { ownHost } from '../community/mentions.ts';
import { randomName } from '../community/secrets.ts';
import { day } from '../community/times.ts';
import { articlePreview } from './articles.ts';
import { identityNamed, withMentions } from './cards.ts';
import { ago, memberNamed } from './seed.ts';
import type { Seed } from './seed.ts';
import { chats } from './stories/chats.ts';
import type { DemoChat, Line } from './stories/chats.ts';
import { zoneNamed } from './zones.ts';

interface Message {
  chat: DemoChat;
  sent_at: number;
  line: Exclude<Line, string>;
}

export function seedChats(seed: Seed): void {
  const { db } = seed;
  const links = {
    '{running meeting}': addMeeting(seed, { minutes: 22 }),
    '{ended meeting}': addMeeting(seed, { days: 2, hours: 4 }),
    '{stream}': `${ownHost}/media/stream.m3u8`,
  };
  // Both maps use the chat object itself as key, which works because `messagesOf` passes the same
  // object on.
  const rooms = new Map(chats.map(chat => [chat, openRoom(seed, chat)]));
  const ids = new Map<DemoChat, { id: number; line: Message['line'] }[]>(chats.map(chat => [chat, []]));
  // Oldest first over all chats, so that ids rise with time.
  const messages = chats.flatMap(chat => messagesOf(seed, chat)).sort((a, b) => a.sent_at - b.sent_at);
  for (const { chat, sent_at, line } of messages) {
    const earlier = ids.get(chat)!;
    // An answer names the beginning of an earlier message in the same chat, as the story has it,
    // before mentions and links are put in. The earliest match counts.
    const answered = line.answers ? earlier.find(({ line: { text } }) => text?.startsWith(line.answers!)) : undefined;
    if (line.answers && !answered) throw new Error(`The demo community has no message "${line.answers}"`);
    // Mentions go first, as the link pattern would also match the `{asha}` in `@{asha}`. Only the
    // first placeholder in a text is replaced, and it has to be a key of `links`.
    const text = withMentions(seed, line.text ?? ' ').replace(/\{[a-z ]+\}/, link => links[link as keyof typeof links]);
    const id = db.insert('messages', {
      ...rooms.get(chat)!,
      sender_id: identityNamed(seed, line.by),
      message: line.deleted ? '' : text,
      attachments: line.deleted ? '[]' : JSON.stringify((line.files ?? []).map(attachment)),
      link_preview: line.deleted ? null : (meetingPreview(db, text) ?? articlePreview(text)),
      in_reply_to: answered?.id ?? null,
      sent_at,
      deleted_at: line.deleted ? sent_at + 90_000 : null,
    });
    // Keeps the line from the story, so even a message stored as deleted, with its text emptied,
    // can still be answered.
    earlier.push({ id, line });
  }
  // With ten messages and `unread` 2, `at(-3)` is the eighth, which leaves two unread. If `unread`
  // reaches the number of messages, the mark is 0 and nothing counts as read.
  for (const [chat, sent] of ids) markRead(seed, rooms.get(chat)!, sent.at(-1 - (chat.unread ?? 0))?.id ?? 0);
  markZonesSeen(seed);
  // Has to follow the two marks above, since it overrules them for one member.
  catchUp(seed, 'asha', 'Design Circle');
}

function openRoom(seed: Seed, { room }: DemoChat): { chat_id: number } | { zone_id: number } {
  if (typeof room === 'string') return { zone_id: zoneNamed(seed, room) };
  // The lower id goes first, whatever the order in the story; a mask, being negative, comes before
  // a member.
  const [first_id, second_id] = room.map(by => identityNamed(seed, by)).sort((a, b) => a - b);
  return { chat_id: seed.db.insert('chats', { first_id, second_id, channel: randomName() }) };
}

/** The messages of a sitting follow each other after half a minute to two. */
function messagesOf(seed: Seed, chat: DemoChat): Message[] {
  return chat.sittings.flatMap(sitting => {
    let sent_at = ago(seed, sitting);
    return sitting.lines.map((line, n): Message => {
      // The pauses grow from 30 to 120 seconds over seven lines and start again, so the first
      // three lines come 30, 75 and 135 seconds after the start of the sitting.
      sent_at += 30_000 + 15_000 * (n % 7);
      if (typeof line !== 'string') return { chat, sent_at, line };
      // Splits at the first colon, so `asha: Lunch: one` keeps `Lunch: one` as text, line breaks
      // included. A line without a name and colon throws.
      const [, by, text] = /^([^:]+): ([^]*)$/.exec(line)!;
      return { chat, sent_at, line: { by, text } };
    });
  });
}

function attachment(file: string) {
  if (file.endsWith('.mp4')) return { type: 'video', url: `/demo/${file}`, name: 'name_video' };
  if (file.endsWith('.mp3')) return { type: 'audio', url: `/demo/${file}`, name: 'name_audio' };
  if (file.endsWith('.pdf')) return { type: 'file', url: `/demo/${file}`, name: file };
  return { type: 'image', url: `/demo/${file}.svg`, name: 'name_image' };
}

function markRead({ db }: Seed, room: { chat_id: number } | { zone_id: number }, last: number): void {
  if ('chat_id' in room) {
    db.run('UPDATE chats SET first_read_id = :last, second_read_id = :last WHERE id = :chat_id', { ...room, last });
  } else {
    db.run('UPDATE zone_members SET read_message_id = :last, seen_message_id = :last WHERE zone_id = :zone_id', {
      ...room,
      last,
    });
  }
}

/** Everybody has looked in two days ago. */
function markZonesSeen(seed: Seed): void {
  seed.db.run('UPDATE zone_members SET seen_card_id = (SELECT max(id) FROM cards WHERE published_at < ?)', [
    seed.now - 2 * day,
  ]);
}

/** Who looks around here first has little to catch up on: in one zone alone there is something unread. */
function catchUp(seed: Seed, key: string, zone: string): void {
  seed.db.run(
    `UPDATE zone_members SET seen_card_id = (SELECT max(id) FROM cards), seen_message_id = last, read_message_id = last
      FROM (SELECT max(id) AS last FROM messages) WHERE member_id = ? AND zone_id <> ?`,
    [memberNamed(seed, key), zoneNamed(seed, zone)],
  );
}

function addMeeting(seed: Seed, time: Parameters<typeof ago>[1]): string {
  const code = randomName();
  const id = seed.db.insert('meetings', {
    zone_id: zoneNamed(seed, 'Bengaluru Makers'),
    host_id: memberNamed(seed, 'meera'),
    code,
    topic: 'Bengaluru Makers',
    started_at: ago(seed, time),
  });
  return `${ownHost}/meet/${id}?pwd=${code}`;
}
