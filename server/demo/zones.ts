/*
 * Fills the demo database with zones from a list in story form. Each zone is inserted first,
 * because its memberships, hashtags and follows refer to the id that the insert returns. Members
 * and hashtags are looked up by name through the other seeding modules, and times count back from
 * the seed's clock.
 */
import { randomName } from '../community/secrets.ts';
import { day, localTime } from '../community/times.ts';
import { pictureOf } from './articles.ts';
import { hashtagNamed } from './hashtags.ts';
import { ago, memberNamed } from './seed.ts';
import type { Seed } from './seed.ts';
import { zones } from './stories/zones.ts';
import type { DemoZone } from './stories/zones.ts';

/**
 * The invitation comes after the zones, since zoneNamed throws for a name that isn't stored yet.
 */
export function seedZones(seed: Seed): void {
  zones.forEach((zone, position) => addZone(seed, zone, position));
  seed.db.insert('invitations', {
    user_name: 'esha@example.org',
    zone_id: zoneNamed(seed, 'Reading Room'),
    invited_at: ago(seed, { days: 2 }),
  });
}

function addZone(seed: Seed, zone: DemoZone, position: number): void {
  const { db } = seed;
  const { name, description, zone_type, columns, expiresInDays, closedDaysAgo } = zone;
  const cover = pictureOf(zone.cover ?? zone.picture);
  // Position 0 is 150 days old and position 10 is 140, so later zones in the list are younger.
  const created_at = ago(seed, { days: 150 - position });
  // The columns of the story come last and win over the values above. An expiresInDays of 0 still
  // gives a date, whereas a closedDaysAgo of 0 leaves the zone open.
  const id = db.insert('zones', {
    name,
    description,
    zone_type,
    position,
    created_at,
    thumbnail_image: pictureOf(zone.picture),
    image: cover,
    landscape_image: cover,
    channel: randomName(),
    invite_code: randomName(8),
    expires_at: expiresInDays === undefined ? null : localTime(seed.now + expiresInDays * day),
    deleted_at: closedDaysAgo ? ago(seed, { days: closedDaysAgo }) : null,
    ...columns,
  });
  // A key named in zone.members replaces the plain MEMBER role that the range gave it.
  for (const [key, roles] of Object.entries({ ...neighboursOf(zone), ...zone.members })) {
    db.insert('zone_members', {
      zone_id: id,
      member_id: memberNamed(seed, key),
      joined_at: created_at,
      tags_seen_at: ago(seed, { days: 3 }),
      is_founder: roles.includes('FOUNDER'),
      is_leader: roles.includes('LEADER'),
      muted: zone.muted?.includes(key) ?? false,
    });
  }
  for (const tag of [...(zone.tags ?? []), ...(zone.newTags ?? [])]) {
    const hashtag_id = hashtagNamed(seed, tag);
    const category = db.value<string>('SELECT category FROM hashtags WHERE id = ?', [hashtag_id]) || 'LIFE';
    // New tags are one day old, members last saw tags three days ago: so these count as unseen.
    const added_at = zone.newTags?.includes(tag) ? ago(seed, { days: 1 }) : created_at;
    db.insert('zone_hashtags', { zone_id: id, hashtag_id, category, added_at });
  }
  for (const [leader, followers] of Object.entries(zone.followers ?? {})) {
    for (const key of followers) {
      db.insert('leader_follows', {
        zone_id: id,
        leader_id: memberNamed(seed, leader),
        member_id: memberNamed(seed, key),
      });
    }
  }
}

/**
 * Both ends are included: [3, 5] gives member3, member4 and member5. The default [1, 0] has length
 * 0 and gives nobody.
 */
function neighboursOf({ neighbours: [first, last] = [1, 0] }: DemoZone): DemoZone['members'] {
  return Object.fromEntries(Array.from({ length: last - first + 1 }, (_, n) => [`member${first + n}`, ['MEMBER']]));
}

export function zoneNamed({ db }: Seed, name: string): number {
  const id = db.value<number>('SELECT id FROM zones WHERE name = ?', [name]);
  if (!id) throw new Error(`The demo community has no zone ${name}`);
  return id;
}
