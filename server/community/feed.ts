import type { Database } from '../data/database.ts';
import { ageOf } from './times.ts';
import { visible } from './visibility.ts';
import type { Viewer } from './viewer.ts';

/**
 * What belongs in the feed of `:member`, beside the member's own cards: what the followed tags bring (everything
 * public while none is followed), what is meant for everybody, what a zone or a followed leader addresses to
 * the member, and discoveries. `:untagged` is 1 for who follows no tag.
 */
const chosen = `(
  cards.author_id IN (:member, -:member)
  OR cards.type = 'Story.Discover'
  OR (cards.audience = 'allmembers' AND cards.zone_id IN (SELECT zone_id FROM zone_members WHERE member_id = :member))
  OR (cards.audience = 'allfollowers' AND EXISTS (
    SELECT 1 FROM leader_follows WHERE member_id = :member AND zone_id = cards.zone_id AND leader_id = abs(cards.author_id)))
  OR EXISTS (SELECT 1 FROM card_hashtags JOIN hashtag_follows ON hashtag_follows.hashtag_id = card_hashtags.hashtag_id
    WHERE card_id = cards.id AND member_id = :member)
  OR (cards.private_zone_id IS NULL AND (:untagged = 1 OR (cards.audience IS NULL AND cards.target_method = 'everyone'
    AND cards.tagged = 0)))
)`;

/** Cards aimed at an age band, a place or a gender reach only those who fit; their authors always. */
const fitting = `(cards.target_method = 'everyone' OR cards.author_id IN (:member, -:member) OR CASE cards.target_method
  WHEN 'age_range' THEN :age BETWEEN cards.target_values ->> '$.min' AND cards.target_values ->> '$.max'
  WHEN 'location' THEN :city <> '' AND lower(cards.target_values ->> '$.city') = lower(:city)
  WHEN 'gender' THEN cards.target_values ->> '$' = :gender
  ELSE 1 END)`;

const inFeed = `${visible} AND ${chosen} AND ${fitting}
  AND NOT EXISTS (SELECT 1 FROM hidden_cards WHERE member_id = :member AND card_id = cards.id)`;

/** Every card that `chosen` can let in, unless the member follows no tag. */
const candidates = `cards.id IN (
  SELECT id FROM cards WHERE author_id IN (:member, -:member)
  UNION ALL SELECT id FROM cards WHERE type = 'Story.Discover'
  UNION ALL SELECT id FROM cards WHERE audience IS NOT NULL AND zone_id IN (SELECT zone_id FROM zone_members WHERE member_id = :member)
  UNION ALL SELECT card_id FROM hashtag_follows JOIN card_hashtags USING (hashtag_id) WHERE member_id = :member
  UNION ALL SELECT id FROM cards WHERE tagged = 0 AND audience IS NULL AND private_zone_id IS NULL AND deleted_at IS NULL
)`;

/** One page of the feed, newest first. */
export function feedPage(db: Database, viewer: Viewer, page: number, size: number): number[] {
  const values = { ...reader(db, viewer), size, skip: (page - 1) * size };
  // A full feed is quickest read from the newest card on; a thin one would go through all cards for a page.
  const from = isThin(db, viewer) ? `cards NOT INDEXED WHERE ${candidates} AND` : 'cards INDEXED BY cards_newest WHERE';
  return db.column<number>(`SELECT id FROM ${from} ${inFeed} ORDER BY published_at DESC, id DESC LIMIT :size OFFSET :skip`, values);
}

/** The member's tags, and the cards for everybody, bring few cards in all. */
function isThin(db: Database, { memberId }: Viewer): boolean {
  const few = 10_000;
  const tagged = db.value<number | null>(`
    SELECT sum(public_cards) FROM hashtag_follows JOIN hashtags ON hashtags.id = hashtag_id WHERE member_id = ?`, [memberId]);
  return typeof tagged === 'number' && tagged < few && db.value<number>(`
    SELECT count(*) FROM (SELECT 1 FROM cards WHERE tagged = 0 AND audience IS NULL AND private_zone_id IS NULL AND deleted_at IS NULL
      LIMIT ?)`, [few])! < few;
}

/** Cards by others since page 1 was last read. Page 1 counts anew, further pages repeat its number. */
export function countNewCards(db: Database, viewer: Viewer, page: number): number {
  const seen = db.one<{ feed_seen_at: number | null; feed_new_count: number }>(
    'SELECT feed_seen_at, feed_new_count FROM members WHERE id = ?', [viewer.memberId])!;
  if (page > 1) return seen.feed_new_count;
  const now = Date.now();
  const count = seen.feed_seen_at === null ? 0 : db.value<number>(`
    SELECT count(*) FROM cards INDEXED BY cards_newest WHERE published_at > :since AND author_id NOT IN (:member, -:member) AND ${inFeed}`,
  { ...reader(db, viewer), since: seen.feed_seen_at })!;
  db.run('UPDATE members SET feed_seen_at = ?, feed_new_count = ? WHERE id = ?', [now, count, viewer.memberId]);
  return count;
}

function reader(db: Database, { memberId }: Viewer) {
  const { dob, ...fits } = db.one<{ dob: string; city: string; gender: string; untagged: number }>(`
    SELECT dob, city, gender, NOT EXISTS (SELECT 1 FROM hashtag_follows WHERE member_id = members.id) AS untagged
    FROM members WHERE id = ?`, [memberId])!;
  return { member: memberId, age: ageOf(dob) ?? -1, ...fits };
}
