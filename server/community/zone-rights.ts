import type { Role, ZoneType } from '../../src/records/zones.ts';
import type { Database } from '../data/database.ts';
import { notAllowed, notFound } from '../http/refusal.ts';
import type { Viewer } from './viewer.ts';
import { rowId } from './visibility.ts';

export interface ZoneStanding {
  id: number;
  name: string;
  zone_type: ZoneType;
  is_member: 0 | 1;
  is_founder: 0 | 1;
  is_leader: 0 | 1;
}

/** A zone's number; ids sometimes come with a suffix. */
export function zoneNumber(id = ''): number {
  return rowId(id.split('_')[0]);
}

/** The zone that a request names, with the viewer's standing. Strangers don't find private zones, nobody a deleted one. */
export function findZone(db: Database, viewer: Viewer, id: string | undefined): ZoneStanding {
  const zone = db.one<ZoneStanding>(
    `
    SELECT id, name, zone_type, member_id IS NOT NULL AS is_member, coalesce(is_founder, 0) AS is_founder, coalesce(is_leader, 0) AS is_leader
    FROM zones LEFT JOIN zone_members ON zone_id = id AND member_id = :member
    WHERE id = :id AND deleted_at IS NULL AND (zone_type = 'PUBLIC' OR member_id IS NOT NULL)`,
    { id: zoneNumber(id), member: viewer.memberId },
  );
  return zone ?? notFound('zone');
}

export function findOwnZone(db: Database, viewer: Viewer, id: string | undefined): ZoneStanding {
  const zone = findZone(db, viewer, id);
  return zone.is_member ? zone : notAllowed({ english: 'Please join this zone first', hindi: 'कृपया पहले इस ज़ोन से जुड़ें' });
}

/** A zone that the viewer may change: founders and leaders. */
export function findLedZone(db: Database, viewer: Viewer, id: string | undefined): ZoneStanding {
  const zone = findZone(db, viewer, id);
  return zone.is_founder || zone.is_leader ? zone : notAllowed();
}

/** Leaders help founders to lead a zone. They can't take it from them. */
export function refuseChangeOfFounders(db: Database, zone: ZoneStanding, members: number[], roles: Role[] = []): void {
  if (zone.is_founder) return;
  const founders = db.column<number>('SELECT member_id FROM zone_members WHERE zone_id = ? AND is_founder = 1', [
    zone.id,
  ]);
  if (!roles.includes('FOUNDER') && !members.some(member => founders.includes(member))) return;
  notAllowed({
    english: 'Sorry, only a founder can make, change or remove a founder',
    hindi: 'माफ़ कीजिए, सिर्फ़ फ़ाउंडर ही किसी फ़ाउंडर को बना, बदल या हटा सकते हैं',
  });
}

/** MEMBER is named only for who has no other role; a stranger has none. */
export function rolesOf({
  is_member = 1,
  is_founder,
  is_leader,
}: {
  is_member?: number;
  is_founder: number;
  is_leader: number;
}): Role[] {
  if (!is_member) return [];
  const roles: Role[] = [];
  if (is_founder) roles.push('FOUNDER');
  if (is_leader) roles.push('LEADER');
  return roles.length ? roles : ['MEMBER'];
}
