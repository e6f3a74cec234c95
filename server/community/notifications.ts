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
export type Cause = keyof typeof phrases;

const phrases = {
  comment: { english: '{name} commented on a card', hindi: '{name} ने एक कार्ड पर कमेंट किया' },
  reply: { english: '{name} replied to your comment', hindi: '{name} ने आपके कमेंट का जवाब दिया' },
  mention: { english: '{name} mentioned you', hindi: '{name} ने आपका ज़िक्र किया' },
  recommendation: { english: '{name} answered a question', hindi: '{name} ने एक सवाल का जवाब दिया' },
  share: { english: '{name} shared a card again', hindi: '{name} ने एक कार्ड फिर साझा किया' },
  like: { english: 'Somebody likes a card', hindi: 'किसी को एक कार्ड पसंद आया' },
  vote: { english: 'Somebody voted on a card', hindi: 'किसी ने एक कार्ड पर वोट दिया' },
  rating: { english: 'Somebody rated a card', hindi: 'किसी ने एक कार्ड को रेटिंग दी' },
  zone_invite: { english: 'You are invited to a zone', hindi: 'आपको एक ज़ोन में बुलाया गया है' },
} as const;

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
  for (const id of readers(call.db, card, [...causes.keys()])) notify(call, id, causes.get(id)!, { card_id: card.id });
}

/** Stores one notification, raises the member's count and sends it to the member's phones. */
export function notify(
  { db, viewer, outbox }: Call,
  memberId: number,
  cause: Cause,
  about: { card_id: number } | { zone_id: number },
): void {
  const nameless = unnamed.includes(cause);
  // Nobody's name tells these apart, so one is enough until it is read.
  if (
    nameless &&
    'card_id' in about &&
    db.value(
      `
    SELECT 1 FROM notifications WHERE member_id = ? AND cause = ? AND card_id = ? AND unread = 1`,
      [memberId, cause, about.card_id],
    )
  )
    return;
  db.insert('notifications', {
    member_id: memberId,
    cause,
    actor_id: nameless ? null : viewer.identityId,
    created_at: Date.now(),
    ...about,
  });
  db.run('UPDATE members SET new_notification_count = new_notification_count + 1 WHERE id = ?', [memberId]);
  const language = db.value<string>('SELECT language FROM members WHERE id = ?', [memberId]) as Language;
  const text = phrase(cause, language, nameless ? '' : new People(db, viewer).get(viewer.identityId).name);
  outbox.member(memberId, cause === 'zone_invite' ? text : '');
  if ('card_id' in about) outbox.push(memberId, text, { show_page: 'story', data_story_id: String(about.card_id) });
}

export function phrase(cause: Cause, language: Language, name: string): string {
  const texts: Partial<Record<Language, string>> & { english: string } = phrases[cause];
  return (texts[language] ?? texts.english).replace('{name}', () => name);
}

type Wish = keyof NonNullable<MemberProfile['notification_config']>;

/** Who hasn't switched this kind off. */
function wanting(db: Database, members: number[], wish: Wish): number[] {
  return db
    .all<{ id: number; notification_config: string | null }>(
      'SELECT id, notification_config FROM members WHERE id IN (SELECT value FROM json_each(?))',
      [listValue(members)],
    )
    .filter(member => member.notification_config === null || isOn(JSON.parse(member.notification_config)[wish]))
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
