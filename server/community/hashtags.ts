import type { Category } from '../../src/records/common.ts';
import type { HashtagEntry } from '../../src/records/hashtags.ts';
import { LONGEST, TOO_LONG } from '../../src/text/lengths.ts';
import { isAudienceMark } from '../../src/text/tags.ts';
import { folded } from '../../src/text/folded.ts';
import type { Database } from '../data/database.ts';
import { listValue } from '../data/database.ts';
import { refuse } from '../http/refusal.ts';
import type { Viewer } from './viewer.ts';

export interface HashtagRow {
  id: number;
  name: string;
  category: Category | '';
  followers_count: number;
  is_following: 0 | 1;
  /** Cards that the viewer may see. */
  stories_count: number;
}

/** Columns of a `HashtagRow` from `hashtags`, for the member `:member`. While `:masked`, lists hold no cards of private zones. */
export const hashtagColumns = `hashtags.id, hashtags.name, hashtags.category, hashtags.followers_count,
  EXISTS (SELECT 1 FROM hashtag_follows WHERE member_id = :member AND hashtag_id = hashtags.id) AS is_following,
  hashtags.public_cards + iif(:masked, 0, coalesce((SELECT sum(cards) FROM private_card_counts JOIN zone_members USING (zone_id)
    WHERE private_card_counts.hashtag_id = hashtags.id AND zone_members.member_id = :member), 0)) AS stories_count`;

/** The private zones that use a tag, for themselves or on their cards. */
const privateZones = `SELECT zone_id FROM private_card_counts WHERE hashtag_id = hashtags.id AND cards > 0
  UNION ALL SELECT zone_id FROM zone_hashtags JOIN zones ON zones.id = zone_id
    WHERE hashtag_id = hashtags.id AND zone_type = 'PRIVATE'`;

/**
 * Condition on `hashtags`: what stands in the lists of the member `:member`. A tag that only private zones use tells of
 * them, so it is for their members and for those who follow it.
 */
export const listed = `(hashtags.public_cards > 0
  OR EXISTS (SELECT 1 FROM hashtag_follows WHERE member_id = :member AND hashtag_id = hashtags.id)
  OR EXISTS (SELECT 1 FROM zone_hashtags JOIN zones ON zones.id = zone_id
    WHERE hashtag_id = hashtags.id AND zone_type = 'PUBLIC')
  OR NOT EXISTS (${privateZones})
  OR EXISTS (SELECT 1 FROM zone_members WHERE member_id = :member AND zone_id IN (${privateZones})))`;

export function hashtagEntry(row: HashtagRow): HashtagEntry {
  const { name, category, followers_count, stories_count, is_following } = row;
  return {
    hashtag: { name, hashtag_group_type: category, followers_count, stories_count },
    is_following: is_following === 1,
  };
}

/** Every search looks through all of them. */
const mostMade = 1000;

export function findHashtag(db: Database, name: string): number | undefined {
  return db.value<number>('SELECT id FROM hashtags WHERE folded = ?', [folded(name.trim())]);
}

/** The tags of these names, in their order, each once; new ones are made. Audience marks are no tags. */
export function hashtagIds(db: Database, viewer: Viewer, names: string[]): number[] {
  const ids = new Set<number>();
  for (const name of names.map(text => text.replace(/^[\s#]+/, '').trim())) {
    if (!name || isAudienceMark(name)) continue;
    if (name.length > LONGEST.tag) refuse(TOO_LONG);
    ids.add(findHashtag(db, name) ?? makeHashtag(db, viewer, name));
  }
  return [...ids];
}

function makeHashtag(db: Database, { memberId }: Viewer, name: string): number {
  if (db.value<number>('SELECT count(*) FROM hashtags WHERE created_by = ?', [memberId])! >= mostMade) {
    refuse({
      english: `Sorry, you cannot create more than ${mostMade} #tags`,
      hindi: `माफ़ कीजिए, आप ${mostMade} से ज़्यादा #टैग नहीं बना सकते`,
    });
  }
  return db.insert('hashtags', { name, folded: folded(name), created_by: memberId, created_at: Date.now() });
}

/** "#words" of a text count as tags. */
export function hashtagsIn(text: string): string[] {
  return Array.from(text.matchAll(/(?:^|\s)#([^\s#,.!?;:]{2,})/gu), ([, name]) => name);
}

export function followHashtags(db: Database, viewer: Viewer, ids: number[]): void {
  for (const id of ids) {
    db.run(
      `INSERT INTO hashtag_follows (member_id, hashtag_id, followed_at, masked) VALUES (?, ?, ?, ?)
        ON CONFLICT DO UPDATE SET masked = min(masked, excluded.masked)`,
      [viewer.memberId, id, Date.now(), viewer.masked],
    );
  }
}

export interface CardTag {
  card_id: number;
  name: string;
  is_following: 0 | 1;
}

export function tagsOfCards(db: Database, viewer: Viewer, cardIds: number[]): CardTag[] {
  return db.all<CardTag>(
    `
    SELECT card_id, name, EXISTS (SELECT 1 FROM hashtag_follows WHERE member_id = :member AND hashtag_id = hashtags.id) AS is_following
    FROM card_hashtags JOIN hashtags ON hashtags.id = hashtag_id
    WHERE card_id IN (SELECT value FROM json_each(:ids)) ORDER BY card_id, position`,
    { member: viewer.memberId, ids: listValue(cardIds) },
  );
}
