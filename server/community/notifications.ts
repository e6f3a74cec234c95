import { isOn } from '../../src/records/common.ts';
import type { Language } from '../../src/records/common.ts';
import type { MemberProfile } from '../../src/records/members.ts';
import type { Database } from '../data/database.ts';
import { listValue } from '../data/database.ts';
import type { Outbox } from '../realtime/outbox.ts';
import { mentionedIn } from './mentions.ts';
import { People } from './people.ts';
import type { Viewer } from './viewer.ts';
import type { CardRow } from './visibility.ts';

/** What members are told about. Reactions, votes and ratings name nobody. */
export type Cause = Exclude<keyof (typeof phrases)['english'], 'comment_too'>;

const phrases = {
  english: {
    comment: '{name} commented on {whose} card',
    comment_too: '{name} also commented on {whose} card',
    reply: '{name} replied to your comment',
    mention: '{name} mentioned you',
    recommendation: '{name} answered {whose} question',
    share: '{name} reposted {whose} card',
    like: 'Somebody likes {whose} card',
    vote: 'Somebody voted on {whose} card',
    rating: 'Somebody rated {whose} card',
    zone_invite: 'You are invited to a zone',
  },
  hindi: {
    comment: '{name} ने {whose} कार्ड पर कमेंट किया',
    comment_too: '{name} ने भी {whose} कार्ड पर कमेंट किया',
    reply: '{name} ने आपके कमेंट का जवाब दिया',
    mention: '{name} ने आपका ज़िक्र किया',
    recommendation: '{name} ने {whose} सवाल का जवाब दिया',
    share: '{name} ने {whose} कार्ड को रीपोस्ट किया',
    like: 'किसी ने {whose} कार्ड को पसंद किया',
    vote: 'किसी ने {whose} कार्ड पर वोट दिया',
    rating: 'किसी ने {whose} कार्ड को रेटिंग दी',
    zone_invite: 'आपको एक ज़ोन में बुलाया गया है',
  },
};

/** Whose card it is: the reader's own, that of who acted, somebody else's, or one that the reader can't see any more. */
const owners = {
  english: { reader: 'your', actor: 'their own', other: '{owner}’s', unknown: 'a' },
  hindi: { reader: 'आपके', actor: 'अपने', other: '{owner} के', unknown: 'एक' },
};

const unnamed: Cause[] = ['like', 'vote', 'rating', 'zone_invite'];

interface Call {
  db: Database;
  viewer: Viewer;
  outbox: Outbox;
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
  const { db } = call;
  const causes = new Map<number, Cause>();
  const commenters = db.column<number>('SELECT DISTINCT abs(author_id) FROM comments WHERE card_id = ?', [card.id]);
  for (const id of wanting(db, commenters, 'all_cards_in_my_feed')) causes.set(id, cause);
  for (const id of wanting(db, [Math.abs(card.author_id)], 'my_cards_only')) causes.set(id, cause);
  if (repliedTo !== undefined) causes.set(Math.abs(repliedTo), 'reply');
  for (const identity of mentionedIn(...texts)) causes.set(Math.abs(identity), 'mention');
  tell(call, card, causes);
}

/** After a change of a card's texts: tells those whom only the new ones mention. */
export function notifyMentioned(call: Call, card: CardRow, texts: string[], earlier: string[]): void {
  const known = mentionedIn(...earlier);
  const added = mentionedIn(...texts).filter(identity => !known.includes(identity));
  tell(call, card, new Map(added.map(identity => [Math.abs(identity), 'mention'])));
}

function tell(call: Call, card: CardRow, causes: Map<number, Cause>): void {
  causes.delete(call.viewer.memberId);
  const told = Map.groupBy(readers(call.db, card, [...causes.keys()]), id => causes.get(id)!);
  for (const [cause, members] of told) notify(call, members, cause, { card });
}

/**
 * Stores a notification for each of these members, raises their counts and sends it to their phones. Thousands may have
 * commented on a card, so all are written to together.
 */
export function notify(
  { db, viewer, outbox }: Call,
  members: number[],
  cause: Cause,
  about: { card: CardRow } | { zone_id: number },
): void {
  const card = 'card' in about ? about.card : undefined;
  const actor_id = unnamed.includes(cause) ? null : viewer.identityId;
  const subject = { cause, card_id: card?.id ?? null, zone_id: 'zone_id' in about ? about.zone_id : null };
  const told = listValue(actor_id === null ? members.filter(notWaiting(db, subject)) : members);
  db.run(
    `INSERT INTO notifications (public_id, member_id, cause, actor_id, created_at, card_id, zone_id)
      SELECT lower(hex(randomblob(10))), value, :cause, :actor_id, :now, :card_id, :zone_id FROM json_each(:told)`,
    { told, actor_id, now: Date.now(), ...subject },
  );
  db.run(
    `UPDATE members SET new_notification_count = new_notification_count + 1
      WHERE id IN (SELECT value FROM json_each(?))`,
    [told],
  );
  const rows = db.all<{ id: number; language: Language }>(
    'SELECT id, language FROM members WHERE id IN (SELECT value FROM json_each(?))',
    [told],
  );
  const event = { cause, actor_id, author_id: card?.author_id ?? null };
  const people = new People(db, viewer);
  for (const [text, same] of Map.groupBy(rows, ({ id, language }) => tellEvent(event, id, language, people))) {
    const ids = same.map(({ id }) => id);
    outbox.members(ids, cause === 'zone_invite' ? text : '');
    if (card) outbox.push(ids, text, { show_page: 'story', data_story_id: String(card.id) });
  }
}

/** Where nobody's name tells notifications apart, one is enough until it is read. */
function notWaiting(
  db: Database,
  subject: { cause: Cause; card_id: number | null; zone_id: number | null },
): (member: number) => boolean {
  const waiting = db.column<number>(
    `SELECT member_id FROM notifications WHERE card_id IS :card_id AND cause = :cause AND zone_id IS :zone_id
      AND unread = 1 AND actor_id IS NULL`,
    subject,
  );
  const known = new Set(waiting);
  return member => !known.has(member);
}

/** Who did what on whose card, in the reader's words. The identities are those that acted and wrote. */
export function tellEvent(
  { cause, actor_id, author_id }: { cause: Cause; actor_id: number | null; author_id: number | null },
  readerId: number,
  language: Language,
  people: People,
): string {
  const spoken = language === 'hindi' ? 'hindi' : 'english';
  const owner = ownerOf(author_id, actor_id, readerId);
  const nameOf = (id: number | null) => (id === null ? '' : people.nameOf(id, language));
  return phrases[spoken][cause === 'comment' && owner === 'other' ? 'comment_too' : cause]
    .replace('{whose}', owners[spoken][owner])
    .replace(/\{(name|owner)\}/g, (_part, who) => nameOf(who === 'name' ? actor_id : author_id));
}

function ownerOf(author: number | null, actor: number | null, reader: number): keyof (typeof owners)['english'] {
  if (author === null) return 'unknown';
  if (Math.abs(author) === reader) return 'reader';
  return author === actor ? 'actor' : 'other';
}

type Wishes = NonNullable<MemberProfile['notification_config']>;

/** What a member wants to hear of, as it is stored: everything, until something is switched off. */
export function wishesFrom(stored: string | null): Wishes {
  return stored === null ? { all_cards_in_my_feed: true, my_cards_only: true } : JSON.parse(stored);
}

/** Who hasn't switched this kind off. */
function wanting(db: Database, members: number[], wish: keyof Wishes): number[] {
  return db
    .all<{ id: number; notification_config: string | null }>(
      'SELECT id, notification_config FROM members WHERE id IN (SELECT value FROM json_each(?))',
      [listValue(members)],
    )
    .filter(member => isOn(wishesFrom(member.notification_config)[wish]))
    .map(member => member.id);
}

/** Those who may see the card. */
function readers(db: Database, card: CardRow, members: number[]): number[] {
  return db.column<number>(
    `
    SELECT id FROM members WHERE id IN (SELECT value FROM json_each(:ids)) AND status = 'active'
      AND (:zone IS NULL OR id IN (SELECT member_id FROM zone_members WHERE zone_id = :zone))`,
    { ids: listValue(members), zone: card.private_zone_id },
  );
}
