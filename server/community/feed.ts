import { ENOUGH_TAGS } from '../../src/records/hashtags.ts';
import { getYears } from '../../src/text/times.ts';
import type { Database } from '../data/database.ts';
import { newestFirst, place } from './card-pages.ts';
import type { CardSlice } from './card-pages.ts';
import { People } from './people.ts';
import { gathered } from './visibility.ts';
import type { Viewer } from './viewer.ts';

/**
 * What only a few follow or belong to would bring a card to them alone, and a mask that answers it would be one of theirs. So under
 * the mask at least five must have it in common, beside the card's author, who knows to be none of them.
 */
const amongMany = (table: string, isSame: string) => `(:masked = 0 OR 5 <= (SELECT count(*) FROM (
    SELECT 1 FROM ${table} AS others JOIN members ON members.id = others.member_id
    WHERE ${isSame} AND members.id <> abs(cards.author_id) AND status = 'active' LIMIT 5)))`;

/**
 * What belongs in the feed of `:member`, beside the member's own cards: what the followed tags bring (everything
 * public while they are few), what is meant for everybody, what a zone or a followed leader addresses to
 * the member, and discoveries. `:whole` is 1 for who gets everything public.
 */
const chosen = `(
  cards.author_id IN (:member, -:member)
  OR cards.type = 'Story.Discover'
  OR (cards.audience = 'allmembers' AND cards.zone_id IN (SELECT zone_id FROM zone_members WHERE member_id = :member)
    AND ${amongMany('zone_members', 'others.zone_id = cards.zone_id')})
  OR (cards.audience = 'allfollowers' AND EXISTS (
    SELECT 1 FROM leader_follows WHERE member_id = :member AND zone_id = cards.zone_id AND leader_id = abs(cards.author_id))
    AND ${amongMany('leader_follows', 'others.zone_id = cards.zone_id AND others.leader_id = abs(cards.author_id)')})
  OR EXISTS (SELECT 1 FROM card_hashtags JOIN hashtag_follows ON hashtag_follows.hashtag_id = card_hashtags.hashtag_id
    WHERE card_id = cards.id AND member_id = :member
    AND ${amongMany('hashtag_follows', 'others.hashtag_id = hashtag_follows.hashtag_id')})
  OR (cards.private_zone_id IS NULL AND (:whole = 1 OR (cards.audience IS NULL AND cards.target_method = 'everyone'
    AND cards.tagged = 0)))
)`;

/** Cards aimed at an age band, a place or a gender reach only those who fit; their authors always. */
const fitting = `(cards.target_method = 'everyone' OR cards.author_id IN (:member, -:member) OR CASE cards.target_method
  WHEN 'age_range' THEN :age BETWEEN cards.target_values ->> '$.min' AND cards.target_values ->> '$.max'
  WHEN 'location' THEN :city <> '' AND lower(cards.target_values ->> '$.city') = lower(:city)
  WHEN 'gender' THEN cards.target_values ->> '$' = :gender
  ELSE 1 END)`;

const inFeed = `${gathered} AND ${fitting} AND ${chosen}
  AND NOT EXISTS (SELECT 1 FROM hidden_cards WHERE member_id = :member AND card_id = cards.id)`;

export function feedPage(db: Database, viewer: Viewer, slice: CardSlice): number[] {
  return db.column<number>(`SELECT id FROM cards INDEXED BY cards_newest WHERE ${inFeed} AND ${newestFirst}`, {
    ...reader(db, viewer),
    ...place(db, viewer, slice),
  });
}

/** Cards by others since page 1 was last read. Page 1 counts anew, further pages repeat its number. */
export function countNewCards(db: Database, viewer: Viewer, page: number): number {
  const seen = db.one<{ feed_seen_card_id: number | null; feed_new_count: number }>(
    'SELECT feed_seen_card_id, feed_new_count FROM members WHERE id = ?',
    [viewer.memberId],
  )!;
  if (page > 1) return seen.feed_new_count;
  const count =
    seen.feed_seen_card_id === null
      ? 0
      : db.value<number>(
          `
    SELECT count(*) FROM cards WHERE id > :seen AND author_id NOT IN (:member, -:member) AND ${inFeed}`,
          { ...reader(db, viewer), seen: seen.feed_seen_card_id },
        )!;
  db.run(
    'UPDATE members SET feed_seen_card_id = (SELECT coalesce(max(id), 0) FROM cards), feed_new_count = ? WHERE id = ?',
    [count, viewer.memberId],
  );
  return count;
}

/** A mask has neither age nor town, and no gender that it doesn't tell: a card for few would ask whether it is one of them. */
function reader(db: Database, viewer: Viewer) {
  const { memberId, identityId, masked } = viewer;
  const { dob, city, whole } = db.one<{ dob: string; city: string; whole: number }>(
    `SELECT dob, city, (SELECT count(*) FROM hashtag_follows WHERE member_id = id) < ${ENOUGH_TAGS} AS whole
      FROM members WHERE id = ?`,
    [memberId],
  )!;
  const known = masked ? { age: -1, city: '' } : { age: getYears(dob) ?? -1, city };
  const { gender } = new People(db, viewer).factsOf(identityId);
  return { member: memberId, masked, whole, gender, ...known };
}
