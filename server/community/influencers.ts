import type { MemberSummary } from '../../src/records/members.ts';
import type { Database } from '../data/database.ts';
import { People } from './people.ts';
import type { Viewer } from './viewer.ts';

/**
 * Who wrote most cards with a tag, members and masks alike. A mask stays when its owner has left: its
 * disappearance would tell whose it was.
 */
export function influencersOf(db: Database, viewer: Viewer, hashtagId: number): MemberSummary[] {
  const ids = db.column<number>(
    `SELECT author_id FROM hashtag_authors JOIN identities ON identities.id = author_id JOIN members ON members.id = member_id
      WHERE hashtag_id = ? AND cards > 0 AND (author_id < 0 OR status = 'active')
      ORDER BY cards DESC, name COLLATE NOCASE, public_id LIMIT 50`,
    [hashtagId],
  );
  const people = new People(db, viewer);
  people.load(ids);
  return ids.map(id => people.summary(id, 'user_mode', 'designation', 'age', 'city', 'country'));
}
