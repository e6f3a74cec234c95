import type { Category } from '../../src/records/common.ts';
import type { ZoneHashtag } from '../../src/records/hashtags.ts';
import type { Database } from '../data/database.ts';
import { listValue } from '../data/database.ts';
import { hashtagColumns, hashtagEntry, hashtagIds } from './hashtags.ts';
import type { HashtagRow } from './hashtags.ts';
import type { Viewer } from './viewer.ts';

/** Gives the zone these tags in place of its former ones. A tag of both lists belongs to both. */
export function setZoneTags(db: Database, viewer: Viewer, zoneId: number, work: string[], life: string[]): void {
  const [workIds, lifeIds] = [work, life].map(names => hashtagIds(db, viewer, names));
  const all = [...new Set([...workIds, ...lifeIds])];
  db.run('DELETE FROM zone_hashtags WHERE zone_id = ? AND hashtag_id NOT IN (SELECT value FROM json_each(?))', [
    zoneId,
    listValue(all),
  ]);
  for (const hashtag_id of all) {
    const category: Category = !lifeIds.includes(hashtag_id) ? 'WORK' : workIds.includes(hashtag_id) ? 'BOTH' : 'LIFE';
    db.run(
      `INSERT INTO zone_hashtags (zone_id, hashtag_id, category, added_by, added_at) VALUES (?, ?, ?, ?, ?)
        ON CONFLICT DO UPDATE SET category = excluded.category`,
      [zoneId, hashtag_id, category, viewer.memberId, Date.now()],
    );
    // The zone is the first to say what the tag is about.
    db.run("UPDATE hashtags SET category = ? WHERE id = ? AND category = ''", [category, hashtag_id]);
  }
}

/** The tags of a zone under the categories that the zone has given them. */
export function zoneTags(db: Database, viewer: Viewer, zoneId: number): ZoneHashtag[] {
  const rows = db.all<HashtagRow & { zone_category: Category; new: 0 | 1 }>(
    `SELECT ${hashtagColumns}, zone_hashtags.category AS zone_category,
        coalesce(added_at > (SELECT tags_seen_at FROM zone_members WHERE zone_id = :zone AND member_id = :member), 0)
          AND added_by IS NOT :member AS new
      FROM zone_hashtags JOIN hashtags ON hashtags.id = hashtag_id WHERE zone_id = :zone ORDER BY folded`,
    // On a zone's own page its cards stand under the mask as well.
    { zone: zoneId, member: viewer.memberId, masked: false },
  );
  return rows.map(row => ({ ...hashtagEntry({ ...row, category: row.zone_category }), new: row.new }));
}
