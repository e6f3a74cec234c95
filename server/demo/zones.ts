import type { Role, ZoneType } from '../../src/records/zones.ts';
import { randomName } from '../community/viewer.ts';
import { hashtagNamed } from './hashtags.ts';
import { ago, memberNamed } from './seed.ts';
import type { Seed } from './seed.ts';

interface DemoZone {
  name: string;
  description: string;
  zone_type: ZoneType;
  picture?: string;
  tags?: string[];
  members: Record<string, Role[]>;
  columns?: Record<string, string | number>;
  /** Deleted since; its cards are still there. */
  closedDaysAgo?: number;
}

const zones: DemoZone[] = [
  {
    name: 'Bengaluru Makers', zone_type: 'PUBLIC', picture: 'scene-desk', tags: ['design', 'engineering', 'bengaluru'],
    description: 'People who build things in and around Bengaluru.\nShow what you are working on: https://makers.example.org',
    members: { meera: ['FOUNDER'], asha: ['MEMBER'], ravi: ['LEADER'], ben: ['MEMBER'] },
  },
  {
    name: 'Sunday Riders', zone_type: 'PUBLIC', picture: 'scene-hills', tags: ['cycling', 'running'],
    description: 'An easy ride every Sunday at six.', members: { gurpreet: ['FOUNDER', 'LEADER'], asha: ['LEADER'], ben: ['MEMBER'] },
  },
  {
    name: 'Design Circle', zone_type: 'PRIVATE', picture: 'scene-art', tags: ['design', 'writing', 'architecture'],
    description: 'Honest critique among friends. What is shown here stays here.',
    members: { asha: ['FOUNDER', 'LEADER'], fatima: ['LEADER'], meera: ['MEMBER'], ben: ['MEMBER'] },
    columns: { content_sharable: 0, invite_code: 'merrow' },
  },
  {
    name: 'Reading Room', zone_type: 'PRIVATE', picture: 'scene-books', tags: ['books', 'writing'],
    description: 'One book a month.', members: { noor: ['FOUNDER'], lakshmi: ['LEADER'], asha: ['MEMBER'], chitra: ['MEMBER'] },
  },
  {
    name: 'Silver Jubilee', zone_type: 'PUBLIC', picture: 'scene-lamps', tags: ['reunion'],
    description: 'Twenty-five years, one evening.', members: { vikram: ['FOUNDER'], lakshmi: ['MEMBER'] }, closedDaysAgo: 2,
  },
];

export function seedZones(seed: Seed): void {
  zones.forEach((zone, position) => addZone(seed, zone, position));
  seed.db.insert('invitations', { user_name: 'esha@example.org', zone_id: zoneNamed(seed, 'Reading Room'), invited_at: ago(seed, { days: 2 }) });
}

function addZone(seed: Seed, zone: DemoZone, position: number): void {
  const { db } = seed;
  const { name, description, zone_type, columns } = zone;
  const picture = zone.picture ? `/demo/${zone.picture}.svg` : null;
  const created_at = ago(seed, { days: 150 - position });
  const id = db.insert('zones', {
    name, description, zone_type, position, created_at,
    thumbnail_image: picture, image: picture, landscape_image: picture,
    channel: randomName(), invite_code: randomName(8), demo: 1,
    deleted_at: zone.closedDaysAgo ? ago(seed, { days: zone.closedDaysAgo }) : null,
    ...columns,
  });
  for (const [key, roles] of Object.entries(zone.members)) {
    db.insert('zone_members', {
      zone_id: id, member_id: memberNamed(seed, key), joined_at: created_at,
      is_founder: roles.includes('FOUNDER'), is_leader: roles.includes('LEADER'),
    });
  }
  for (const tag of zone.tags ?? []) {
    const hashtag_id = hashtagNamed(seed, tag);
    const category = db.value<string>('SELECT category FROM hashtags WHERE id = ?', [hashtag_id]) || 'LIFE';
    db.insert('zone_hashtags', { zone_id: id, hashtag_id, category, added_at: created_at });
  }
}

export function zoneNamed({ db }: Seed, name: string): number {
  const id = db.value<number>('SELECT id FROM zones WHERE name = ?', [name]);
  if (!id) throw new Error(`The demo community has no zone ${name}`);
  return id;
}
