import type { Role, ZoneMember, ZoneMentor } from '../../src/records/zones.ts';
import { folded } from '../../src/text/folded.ts';
import type { Database } from '../data/database.ts';
import { notFound, refuse } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import { likelyFirst } from './member-search.ts';
import { People } from './people.ts';
import type { Detail } from './people.ts';
import { randomName } from './secrets.ts';
import { memberOf } from './viewer.ts';
import type { Viewer } from './viewer.ts';
import { rolesOf } from './zone-rights.ts';
import type { ZoneStanding } from './zone-rights.ts';

/** Makes a member of the zone. What was written before isn't news to who joins. */
export function joinZone(db: Database, zoneId: number, memberId: number, roles: { is_founder?: boolean } = {}): void {
  db.run(
    `INSERT OR IGNORE INTO zone_members
        (zone_id, member_id, is_founder, joined_at, tags_seen_at, seen_card_id, seen_message_id, read_message_id)
      SELECT :zone, :member, :founder, :now, :now, (SELECT coalesce(max(id), 0) FROM cards), last, last
      FROM (SELECT coalesce(max(id), 0) AS last FROM messages)`,
    { zone: zoneId, member: memberId, founder: roles.is_founder ?? false, now: Date.now() },
  );
}

/** Takes members out of the zone, and with the membership whom they followed there and who followed them. */
export function leaveZone({ db, outbox }: Pick<Call, 'db' | 'outbox'>, zone: number, members: number[]): void {
  const left = members.filter(member => {
    db.run('DELETE FROM leader_follows WHERE zone_id = :zone AND :member IN (member_id, leader_id)', { zone, member });
    return db.run('DELETE FROM zone_members WHERE zone_id = ? AND member_id = ?', [zone, member]).changes > 0;
  });
  // The same request may come twice.
  if (!left.length) return;
  outbox.zone(zone);
  // What they hadn't read there no longer counts.
  outbox.members(left);
  // Who has left still knows the channel. The others read the new one with the record.
  db.update('zones', zone, { channel: randomName() });
}

/** The members that a request names. A mask is nobody here. */
export function membersNamed(db: Database, viewer: Viewer, ids: readonly string[]): number[] {
  return [...new Set(ids)].map(id => memberOf(db, viewer, id) ?? notFound('member'));
}

/** The other member of the zone that a request names. */
export function findOther(db: Database, viewer: Viewer, zone: ZoneStanding, id: string): number {
  const member = memberOf(db, viewer, id);
  if (member === viewer.memberId)
    refuse({ english: 'Sorry, you cannot do this to yourself', hindi: 'माफ़ कीजिए, आप यह अपने लिए नहीं कर सकते' });
  const inZone = db.value('SELECT 1 FROM zone_members WHERE zone_id = ? AND member_id = ?', [zone.id, member ?? 0]);
  return member !== undefined && inZone ? member : notFound('member');
}

interface Listed {
  member_id: number;
  is_founder: number;
  is_leader: number;
}

interface Slice {
  search?: string;
  /** It is the beginning of a name, as far as it was typed. */
  isBegun?: boolean;
  page?: number;
  size?: number;
}

/** Members by name; those without a name come last. */
export function zoneMembers(
  db: Database,
  viewer: Viewer,
  zoneId: number,
  { search = '', isBegun = false, page = 1, size = -1 }: Slice,
  ...details: Detail[]
): ZoneMember[] {
  const order = isBegun ? `${likelyFirst('fold(name)', ':search')}, ` : '';
  const rows = db.all<Listed>(
    `SELECT zone_members.member_id, is_founder, is_leader
      FROM zone_members JOIN members ON members.id = zone_members.member_id JOIN identities ON identities.id = members.id
      WHERE zone_id = :zone AND status = 'active' AND instr(fold(name), :search)
      ORDER BY ${order}name = '', fold(name), members.id LIMIT :size OFFSET :skip`,
    { zone: zoneId, search: folded(search.trim()), size, skip: (page - 1) * size },
  );
  const people = new People(db, viewer);
  people.load(rows.map(row => row.member_id));
  return rows.map(row => ({ user: people.summary(row.member_id, ...details), role: rolesOf(row) }));
}

/** The leaders of a zone with their followers there. A mask that follows stands nowhere: the name would be its owner's. */
export function leadersOf(db: Database, viewer: Viewer, zoneId: number): ZoneMentor[] {
  const rows = db.all<Listed & { followers_count: number; is_following: 0 | 1 }>(
    `SELECT zone_members.member_id, is_founder, is_leader,
        (SELECT count(*) FROM leader_follows JOIN members AS followers ON followers.id = leader_follows.member_id
          WHERE zone_id = :zone AND leader_id = members.id AND masked = 0 AND followers.status = 'active') AS followers_count,
        EXISTS (SELECT 1 FROM leader_follows
          WHERE zone_id = :zone AND leader_id = members.id AND member_id = :viewer) AS is_following
      FROM zone_members JOIN members ON members.id = zone_members.member_id JOIN identities ON identities.id = members.id
      WHERE zone_id = :zone AND is_leader = 1 AND status = 'active' ORDER BY fold(name), members.id`,
    { zone: zoneId, viewer: viewer.memberId },
  );
  const people = new People(db, viewer);
  people.load(rows.map(row => row.member_id));
  return rows.map(row => ({
    mentor: {
      user: people.summary(row.member_id, 'designation'),
      role: rolesOf(row),
      followers_count: row.followers_count,
    },
    is_following: row.is_following === 1,
  }));
}

export function setRoles(db: Database, zoneId: number, memberId: number, roles: Role[]): void {
  db.run('UPDATE zone_members SET is_founder = ?, is_leader = ? WHERE zone_id = ? AND member_id = ?', [
    roles.includes('FOUNDER'),
    roles.includes('LEADER'),
    zoneId,
    memberId,
  ]);
}
