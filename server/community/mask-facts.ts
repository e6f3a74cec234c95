import type { Database } from '../data/database.ts';
import type { Viewer } from './viewer.ts';

/** What a mask may tell of the member behind it, in the order in which it says more. */
const facts = ['gender', 'membership_role', 'country'] as const;

type Facts = Record<(typeof facts)[number], string>;
/** Members who have all of this in common. */
type Alike = Facts & { members: number };

/** Fewer would soon be known one by one. */
const fewest = 5;

/** Whoever asks isn't counted: by changing their own card they would see what masks tell then, and what no longer. */
export function membersAlike(db: Database, { memberId }: Viewer): Alike[] {
  return db.all<Alike>(
    `SELECT gender, membership_role, country, count(*) AS members FROM members
      WHERE status = 'active' AND is_profile_complete = 1 AND id <> ? GROUP BY gender, membership_role, country`,
    [memberId],
  );
}

/**
 * What a mask tells: so much that at least five members would tell the very same. Silence tells, too: if all but one named their
 * country, it would be that one's. So whoever is one of few keeps silent together with the next larger group.
 */
export function toldByMask(everybody: Alike[], own: Facts): Facts {
  const told: Facts = { gender: '', membership_role: '', country: '' };
  let alike = everybody;
  for (const fact of facts) {
    const groups = Array.from(
      Map.groupBy(alike, row => row[fact]),
      ([value, rows]) => ({
        value,
        members: rows.reduce((sum, { members }) => sum + members, 0),
      }),
    ).sort((a, b) => Number(!!a.value) - Number(!!b.value) || a.members - b.members || (a.value < b.value ? -1 : 1));
    // Nobody is asked for it here.
    if (groups.length === 1 && !groups[0].value) continue;
    let silent = 0;
    const speaking = groups.filter(({ value, members }) => {
      const speaks = value && members >= fewest && (!silent || silent >= fewest);
      if (!speaks) silent += members;
      return speaks;
    });
    if (!speaking.some(({ value }) => value === own[fact])) break;
    told[fact] = own[fact];
    alike = alike.filter(row => row[fact] === own[fact]);
  }
  return told;
}
