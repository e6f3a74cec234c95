import type { ChatHandle, ChatListItem } from '../../src/records/chats.ts';
import type { MemberSummary } from '../../src/records/members.ts';
import type { Database } from '../data/database.ts';
import { hasLeft, isSuspended, notFound, Refusal, refuse } from '../http/refusal.ts';
import { imageOf } from './addresses.ts';
import { messageRecords } from './messages.ts';
import { People } from './people.ts';
import { unreadMessages } from './unread.ts';
import { randomName } from './secrets.ts';
import type { Viewer } from './viewer.ts';
import { rowId } from './visibility.ts';

interface Chat {
  id: number;
  first_id: number;
  second_id: number;
  channel: string;
}

/** Why the viewer can't read a chat of one's own: a push message may come for either identity. */
const otherIdentity = {
  masked: {
    english: 'You had this chat without your mask. Take the mask off in your profile to read it',
    hindi: 'यह चैट आपने बिना मास्क के की थी। इसे पढ़ने के लिए अपनी प्रोफ़ाइल में मास्क बंद करें',
  },
  unmasked: {
    english: 'You had this chat behind your mask. Put the mask on in your profile to read it',
    hindi: 'यह चैट आपने मास्क के साथ की थी। इसे पढ़ने के लिए अपनी प्रोफ़ाइल में मास्क चालू करें',
  },
};

/** A chat belongs to the two identities in it, not to the members behind them. */
export function findChat(db: Database, viewer: Viewer, id: string): Chat {
  const find = (identity: number) =>
    db.one<Chat>('SELECT * FROM chats WHERE id = :id AND :identity IN (first_id, second_id)', {
      id: rowId(id),
      identity,
    });
  const chat = find(viewer.identityId);
  if (chat) return chat;
  if (find(-viewer.identityId)) throw new Refusal(otherIdentity[viewer.masked ? 'masked' : 'unmasked'], 404);
  return notFound('chat');
}

export function otherIn(chat: Chat, viewer: Viewer): number {
  return chat.first_id === viewer.identityId ? chat.second_id : chat.first_id;
}

/** The one chat between two identities; it begins when somebody first asks for it. */
export function chatWith(db: Database, viewer: Viewer, other: number): ChatHandle {
  const pair = [viewer.identityId, other].sort((a, b) => a - b);
  const found = () => db.one<Chat>('SELECT * FROM chats WHERE first_id = ? AND second_id = ?', pair);
  if (!found()) db.insert('chats', { first_id: pair[0], second_id: pair[1], channel: randomName() });
  const { id, channel } = found()!;
  return { id: String(id), chat_websocket_channel: channel };
}

/** Nobody answers from a closed account. The owner of a mask isn't looked at: it would tell of the mask. */
export function refuseInactive(db: Database, identityId: number): void {
  const status = identityId > 0 ? db.value<string>('SELECT status FROM members WHERE id = ?', [identityId]) : 'active';
  if (status === 'deleted') refuse(hasLeft);
  if (status === 'suspended') refuse(isSuspended);
}

interface Listed {
  id: number;
  channel: string;
  /** The last message that isn't deleted. */
  last_id: number | null;
}

/** The chats of the identity in use and the zone chats of the member, the one written to last first. */
export function chatList(db: Database, viewer: Viewer): ChatListItem[] {
  const { chats, zones } = listedFor(db, viewer);
  const latestFirst = [...chats, ...zones].sort((a, b) => (b.last_id ?? 0) - (a.last_id ?? 0));
  const lastMessages = messageRecords(
    db,
    viewer,
    latestFirst.flatMap(({ last_id }) => last_id ?? []),
    { short: true },
  );
  const messages = new Map(lastMessages.map(message => [message.id, message]));
  const people = new People(db, viewer);
  people.load(chats.flatMap(chat => [chat.first_id, chat.second_id]));
  const unread = unreadMessages(db, viewer);
  const state = (count = 0) => ({ unread: count > 0, unread_count: count });

  return latestFirst.map((row): ChatListItem => {
    const shared = {
      id: String(row.id),
      chat_websocket_channel: row.channel,
      last_message: messages.get(String(row.last_id)) ?? null,
    };
    if ('name' in row) {
      const chat = { ...shared, name: row.name, users: [], image: imageOf(viewer, row.image) };
      return { type: 'Group', chat, user: state(unread.zones.get(row.id)) };
    }
    const other = otherIn(row, viewer);
    // The order of their numbers would tell which of two masks belongs to who joined first.
    const users = [viewer.identityId, other].map(id => personIn(people, id));
    return {
      type: 'Personal',
      chat: { ...shared, name: people.get(other).name, users },
      user: state(unread.chats.get(row.id)),
    };
  });
}

function listedFor(db: Database, viewer: Viewer) {
  const last = (column: string, id: string) =>
    `(SELECT max(id) FROM messages WHERE ${column} = ${id} AND deleted_at IS NULL) AS last_id`;
  const chats = db.all<Listed & Chat>(
    `SELECT chats.*, ${last('chat_id', 'chats.id')} FROM chats
      WHERE (first_id = :viewer OR second_id = :viewer) AND EXISTS (SELECT 1 FROM messages WHERE chat_id = chats.id)`,
    { viewer: viewer.identityId },
  );
  const zones = db.all<Listed & { name: string; image: string | null }>(
    `SELECT id, name, image, channel, ${last('zone_id', 'zones.id')} FROM zone_members JOIN zones ON id = zone_id
      WHERE member_id = :member AND deleted_at IS NULL AND zone_meta_type IS NULL ORDER BY fold(name), id`,
    { member: viewer.memberId },
  );
  return { chats, zones };
}

/** The app leaves out chats with members who have left. A mask never leaves. */
function personIn(people: People, id: number): MemberSummary {
  const gone = id > 0 && people.get(id).status === 'deleted';
  return { ...people.summary(id), deleted_at: gone ? 'Gone' : 'None' };
}
