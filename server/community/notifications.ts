import { isOn } from '../../src/records/common.ts';
import type { Language } from '../../src/records/common.ts';
import type { MemberProfile } from '../../src/records/members.ts';
import type { PushMessage } from '../../src/records/notifications.ts';
import type { Database } from '../data/database.ts';
import { listValue } from '../data/database.ts';
import type { Outbox } from '../realtime/outbox.ts';
import { mentionedIn } from './mentions.ts';
import { phrase, tellEvent } from './notification-words.ts';
import type { Cause } from './notification-words.ts';
import { People } from './people.ts';
import { day } from './times.ts';
import type { Viewer } from './viewer.ts';
import type { CardRow } from './visibility.ts';

/** Reactions, votes and ratings name nobody, and an invitation names only the zone. */
const unnamed: Cause[] = ['like', 'vote', 'rating', 'zone_invite'];
/** Each of these is meant for the member alone, so what another member says doesn't take its place. */
const personal: Cause[] = ['mention', 'reply'];

/** Notifications that were read are kept for so long. */
const kept = 183 * day;

interface Call {
  db: Database;
  viewer: Viewer;
  outbox: Outbox;
}

/** Whom a change on a card concerns, as the identities that stand there. */
interface Concerned {
  /** Who is answered or mentioned hears of it in any case. */
  named: Map<number, Cause>;
  /** Its author and those who commented on it, as their settings say. */
  interested?: { cause: Cause; commenters: number[] };
}

/**
 * Tells members what the viewer did on a card: its author and those who commented on it, as their settings
 * say, and always whoever is mentioned in `texts` or answered.
 */
export function notifyOfCard(
  call: Call,
  card: CardRow,
  cause: Cause,
  { texts = [], repliedTo }: { texts?: string[]; repliedTo?: number } = {},
): void {
  const named = new Map<number, Cause>();
  if (repliedTo !== undefined) named.set(repliedTo, 'reply');
  for (const identity of mentioned(card, texts)) named.set(identity, 'mention');
  const commenters = call.db.column<number>('SELECT DISTINCT author_id FROM comments WHERE card_id = ?', [card.id]);
  tell(call, card, { named, interested: { cause, commenters } });
}

/** After a change of a card's texts: tells those whom only the new ones mention. */
export function notifyMentioned(call: Call, card: CardRow, texts: string[], earlier: string[]): void {
  const known = mentionedIn(...earlier);
  const added = mentioned(card, texts).filter(identity => !known.includes(identity));
  tell(call, card, { named: new Map(added.map(identity => [identity, 'mention'])) });
}

/** Zones know members alone: if a mask heard of it there, that would tell that its owner is in the zone. */
function mentioned(card: CardRow, texts: string[]): number[] {
  return mentionedIn(...texts).filter(identity => identity > 0 || card.private_zone_id === null);
}

/**
 * Members hear of it at once. What it takes to tell a member behind a mask depends on who that is, so it is done afterwards. Who
 * is concerned as both hears of it once.
 */
function tell(call: Call, card: CardRow, concerned: Concerned): void {
  const { named, interested } = concerned;
  const told = tellThose(call, card, concerned, { masked: false });
  const identities = [...named.keys(), ...(interested ? [card.author_id, ...interested.commenters] : [])];
  if (identities.every(identity => identity > 0)) return;
  const masks = [...named].filter(([identity]) => identity < 0);
  const name = JSON.stringify([call.viewer.identityId, card.id, interested?.cause, masks]);
  const at = Date.now();
  call.outbox.afterwards(name, outbox => {
    tellThose({ ...call, outbox }, card, concerned, { masked: true, told, at });
  });
}

/** Returns the members who were told. */
function tellThose(
  call: Call,
  card: CardRow,
  { named, interested }: Concerned,
  { masked, told = [], at }: { masked: boolean; told?: number[]; at?: number },
): number[] {
  const { db, viewer } = call;
  const isMeant = (identity: number) => identity < 0 === masked;
  const members = (identities: number[]) => new Set(identities.filter(isMeant).map(Math.abs));
  const commenters = members(interested?.commenters ?? []);
  const authors = members(interested ? [card.author_id] : []);
  const causes = new Map<number, Cause>();
  for (const [identity, cause] of named) if (isMeant(identity)) causes.set(Math.abs(identity), cause);
  const concerned = new Set([...commenters, ...authors, ...causes.keys()]);
  for (const id of [viewer.memberId, ...told]) concerned.delete(id);
  const reached = readers(db, card, concerned)
    .filter(({ id, notification_config }) => {
      if (causes.has(id)) return true;
      const wishes = wishesFrom(notification_config);
      return (
        (commenters.has(id) && isOn(wishes.all_cards_in_my_feed)) || (authors.has(id) && isOn(wishes.my_cards_only))
      );
    })
    .map(({ id }) => id);
  for (const isAuthor of [true, false]) {
    const ids = reached.filter(id => authors.has(id) === isAuthor);
    for (const [cause, same] of Map.groupBy(ids, id => causes.get(id) ?? interested!.cause)) {
      notify(call, same, cause, { card, isAuthor, masked, at });
    }
  }
  return reached;
}

interface Subject {
  card?: CardRow;
  /** These members wrote the card. */
  isAuthor?: boolean;
  /** They hear of it because of what their masks wrote, or are called there. */
  masked?: boolean;
  zone_id?: number | null;
  /** When it happened; now unless stated. */
  at?: number;
}

/**
 * Stores a notification for each of these members and sends it to their phones. Thousands may have commented on a card,
 * so all are written to together.
 */
export function notify(
  call: Call,
  members: number[],
  cause: Cause,
  { card, zone_id = null, isAuthor = false, masked = false, at = Date.now() }: Subject,
): void {
  const { db, viewer, outbox } = call;
  const isNamed = !unnamed.includes(cause);
  const actor_id = isNamed ? viewer.identityId : null;
  const subject = { cause, card_id: card?.id ?? null, zone_id, masked };
  const told = isNamed ? listening(call, members, masked) : members;
  const waiting = db.all<{ id: number; member_id: number }>(
    `SELECT max(id) AS id, member_id FROM notifications
      WHERE card_id IS :card_id AND cause = :cause AND zone_id IS :zone_id AND masked = :masked AND unread = 1
        AND (:personal = 0 OR actor_id = :actor_id) AND member_id IN (SELECT value FROM json_each(:told))
      GROUP BY member_id`,
    { ...subject, actor_id, personal: personal.includes(cause), told: listValue(told) },
  );
  const known = new Set(waiting.map(({ member_id }) => member_id));
  const others = told.filter(member => !known.has(member));
  const now = Date.now();
  // Those from a time when the clock was ahead would stay above this one until then.
  db.run(
    `UPDATE notifications SET created_at = :at - 1
      WHERE member_id IN (SELECT value FROM json_each(:told)) AND created_at > :now`,
    { told: listValue(told), at, now },
  );
  if (isNamed) {
    db.run(
      `UPDATE notifications SET actor_id = ?, created_at = ?, is_new = 1 WHERE id IN (SELECT value FROM json_each(?))`,
      [actor_id, at, listValue(waiting.map(({ id }) => id))],
    );
  }
  db.run(
    `INSERT INTO notifications (public_id, member_id, cause, actor_id, created_at, card_id, zone_id, masked)
      SELECT lower(hex(randomblob(10))), value, :cause, :actor_id, :at, :card_id, :zone_id, :masked FROM json_each(:others)`,
    { others: listValue(others), actor_id, at, ...subject },
  );
  db.run('DELETE FROM notifications WHERE unread = 0 AND created_at < ?', [now - kept]);
  const event = { cause, actor_id, author_id: card?.author_id ?? null };
  const people = new People(db, viewer);
  // Where nobody's name tells notifications apart, one is enough until it is read.
  const heard = isNamed ? told : others;
  const reader = card && isAuthor ? Math.abs(card.author_id) : 0;
  for (const [language, ids] of byLanguage(db, heard)) {
    const text = tellEvent(event, reader, language, people);
    outbox.members(ids, cause === 'zone_invite' ? text : '');
    if (card) outbox.push(ids, text, { show_page: 'story', data_story_id: String(card.id) });
  }
}

/** A message in a chat rings on the phones of these members. */
export function ring(
  call: Call,
  members: number[],
  message: Omit<PushMessage, 'tap' | 'member_id'>,
  zone?: string,
): void {
  const { db, viewer, outbox } = call;
  const people = new People(db, viewer);
  for (const [language, ids] of byLanguage(db, listening(call, members))) {
    const name = people.nameOf(viewer.identityId, language);
    const text = zone ? phrase('zone_message', language, { name, zone }) : phrase('message', language, { name });
    outbox.push(ids, text, message);
  }
}

/**
 * Those who haven't blocked who acts. What was blocked under the mask counts there alone, or the time of an answer would tell whose
 * it is. What names nobody comes all the same: if it stayed away, it would tell who has liked or voted, also behind which mask.
 */
export function listening({ db, viewer }: Pick<Call, 'db' | 'viewer'>, members: number[], masked = false): number[] {
  const deaf = new Set(
    db.column<number>('SELECT abs(identity_id) FROM blocks WHERE blocked_id = ? AND (identity_id > 0 OR ?)', [
      viewer.identityId,
      masked,
    ]),
  );
  return members.filter(member => !deaf.has(member));
}

/** These members by what they read. */
function byLanguage(db: Database, members: number[]): [Language, number[]][] {
  return db
    .all<{ language: Language; ids: string }>(
      `SELECT language, json_group_array(id) AS ids FROM members
        WHERE id IN (SELECT value FROM json_each(?)) GROUP BY language`,
      [listValue(members)],
    )
    .map(({ language, ids }) => [language, JSON.parse(ids)]);
}

type Wishes = NonNullable<MemberProfile['notification_config']>;

/** What a member wants to hear of, as it is stored: everything, until something is switched off. */
export function wishesFrom(stored: string | null): Wishes {
  return stored === null ? { all_cards_in_my_feed: true, my_cards_only: true } : JSON.parse(stored);
}

/** Those who may see the card, with their wishes. */
function readers(db: Database, card: CardRow, members: Iterable<number>) {
  return db.all<{ id: number; notification_config: string | null }>(
    `
    SELECT id, notification_config FROM members WHERE id IN (SELECT value FROM json_each(:ids)) AND status = 'active'
      AND (:zone IS NULL OR id IN (SELECT member_id FROM zone_members WHERE zone_id = :zone))`,
    { ids: listValue(members), zone: card.private_zone_id },
  );
}
