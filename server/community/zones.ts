import type { Zone, ZoneOverviewItem, ZoneRoleEntry, ZoneType } from '../../src/records/zones.ts';
import type { Database } from '../data/database.ts';
import { listValue } from '../data/database.ts';
import { imageOf, readAttachments } from './addresses.ts';
import { newestFirst, place } from './card-pages.ts';
import type { CardSlice } from './card-pages.ts';
import { People } from './people.ts';
import { utcTime } from './times.ts';
import type { Viewer } from './viewer.ts';
import { rolesOf } from './zone-rights.ts';

interface ZoneRow {
  id: number;
  name: string;
  description: string;
  zone_type: ZoneType;
  zone_meta_type: 'COLLECTIVE_PARENT' | null;
  thumbnail_image: string | null;
  image: string | null;
  landscape_image: string | null;
  master_invite_attachment: string | null;
  members_count: number;
  member_limit: number;
  expires_at: string | null;
  approval_status: string | null;
  content_sharable: 0 | 1;
  pinned_card_id: number | null;
  channel: string;
  video_room: string | null;
  is_member: 0 | 1;
}

interface RoleRow {
  zone_id: number;
  member_id: number;
  is_founder: 0 | 1;
  is_leader: 0 | 1;
}

interface LastMessageRow {
  zone_id: number;
  sender_id: number;
  message: string;
  attachments: string;
  sent_at: number;
}

/**
 * Zones as the viewer gets them, in the order of the ids. The caller has checked that the viewer may see them. Lists of many
 * take them `short`, without description and last message, which no tile shows.
 */
export function zoneRecords(db: Database, viewer: Viewer, zoneIds: number[], { short = false } = {}): Zone[] {
  const values = { ids: listValue(zoneIds), member: viewer.memberId };
  const chosen = '(SELECT value FROM json_each(:ids))';
  const zones = db.all<ZoneRow>(
    `SELECT zones.*, member_id IS NOT NULL AS is_member
      FROM zones LEFT JOIN zone_members ON zone_id = id AND member_id = :member WHERE id IN ${chosen}`,
    values,
  );
  const roles = Map.groupBy(
    db.all<RoleRow>(
      `SELECT zone_id, member_id, is_founder, is_leader FROM zone_members
        WHERE zone_id IN ${chosen} AND (is_founder = 1 OR is_leader = 1)`,
      { ids: values.ids },
    ),
    row => row.zone_id,
  );
  // What members write to each other is shown to nobody else.
  const lastMessages = short
    ? []
    : db.all<LastMessageRow>(
        `SELECT messages.* FROM zone_members
          JOIN messages ON messages.id =
            (SELECT max(id) FROM messages WHERE zone_id = zone_members.zone_id AND deleted_at IS NULL)
          WHERE member_id = :member AND zone_members.zone_id IN ${chosen}`,
        values,
      );
  const people = new People(db, viewer);
  people.load([
    ...[...roles.values()].flat().map(row => row.member_id),
    ...lastMessages.map(message => message.sender_id),
  ]);
  const records = new Map(
    zones.map(zone => {
      const last = lastMessages.find(message => message.zone_id === zone.id);
      const shown = short ? { ...zone, description: '' } : zone;
      return [zone.id, zoneRecord(people, shown, roles.get(zone.id) ?? [], last)];
    }),
  );
  return zoneIds.map(id => records.get(id)!);
}

/** `leading` are its founders and leaders, `last` is its last message. */
function zoneRecord(people: People, row: ZoneRow, leading: RoleRow[], last: LastMessageRow | undefined): Zone {
  const { viewer } = people;
  const entry = (one: RoleRow): ZoneRoleEntry => ({ role: rolesOf(one), user: { id: people.idOf(one.member_id) } });
  return {
    id: String(row.id),
    name: row.name,
    description: people.text(row.description),
    zone_type: row.zone_type,
    ...(row.zone_meta_type && { zone_meta_type: row.zone_meta_type }),
    thumbnail_image: imageOf(viewer, row.thumbnail_image),
    image: imageOf(viewer, row.image),
    landscape_image: imageOf(viewer, row.landscape_image),
    members_count: row.members_count,
    member_limit: row.member_limit,
    expires_at: row.expires_at,
    approval_status: row.approval_status,
    content_sharable: row.content_sharable === 1,
    pinstatus: row.pinned_card_id !== null,
    admins: leading.filter(one => one.is_founder).map(entry),
    leaders_v2: leading.filter(one => one.is_leader).map(entry),
    last_message: last
      ? {
          message: people.text(last.message),
          sent_at: utcTime(last.sent_at),
          from: people.summary(last.sender_id),
          attachments: readAttachments(viewer, last.attachments),
        }
      : null,
    ...(row.is_member && { zone_websocket_channel: row.channel }),
    master_invite_attachment: imageOf(viewer, row.master_invite_attachment),
    ...(row.video_room && { video_room: row.video_room }),
  };
}

/** Whoever comes back after months isn't kept waiting while thousands are counted: a tile shows "99+". */
const mostNews = 200;

/** The same as tiles of the directory, with what is new to the viewer. */
export function zoneTiles(db: Database, viewer: Viewer, zoneIds: number[]): ZoneOverviewItem[] {
  const news = new Map(
    db
      .all<{ zone_id: number; count: number }>(
        `SELECT zone_id, (
            SELECT count(*) FROM (SELECT 1 FROM cards WHERE cards.zone_id = zone_members.zone_id AND deleted_at IS NULL
              AND id > seen_card_id AND author_id NOT IN (:member, -:member) LIMIT :most)
          ) + (
            SELECT count(*) FROM (SELECT 1 FROM messages WHERE messages.zone_id = zone_members.zone_id AND deleted_at IS NULL
              AND id > max(seen_message_id, read_message_id) AND sender_id NOT IN (:member, -:member) LIMIT :most)
          ) AS count FROM zone_members WHERE member_id = :member AND zone_id IN (SELECT value FROM json_each(:ids))`,
        { member: viewer.memberId, ids: listValue(zoneIds), most: mostNews },
      )
      .map(row => [row.zone_id, row.count]),
  );
  return zoneRecords(db, viewer, zoneIds, { short: true }).map(zone => {
    const count = news.get(Number(zone.id));
    return { zone, is_member: count !== undefined, count: count ?? 0 };
  });
}

/** One page of a zone's cards: the pinned one, then the others, newest first. */
export function zoneCards(db: Database, viewer: Viewer, zoneId: number, slice: CardSlice): number[] {
  const pinned = db.value<number | null>('SELECT pinned_card_id FROM zones WHERE id = ?', [zoneId]) ?? 0;
  const begin = place(db, viewer, slice);
  const isFirst = pinned > 0 && slice.page === 1;
  // Counted pages hold one card less of the others; behind the pinned card begin all of them.
  if (pinned > 0 && begin.skip > 0) begin.skip--;
  if (isFirst) begin.size--;
  if (begin.place_id === pinned) begin.place_time = 2 ** 52;
  const others = db.column<number>(
    `SELECT id FROM cards INDEXED BY cards_zone
      WHERE zone_id = :zone AND deleted_at IS NULL AND id <> :pinned AND ${newestFirst}`,
    { zone: zoneId, pinned, ...begin },
  );
  return isFirst ? [pinned, ...others] : others;
}

/** What the zone holds now is no longer new to the viewer. Messages stay unread in its chat. */
export function markSeen(db: Database, viewer: Viewer, zoneId: number): void {
  db.run(
    `UPDATE zone_members SET seen_card_id = (SELECT coalesce(max(id), 0) FROM cards),
      seen_message_id = (SELECT coalesce(max(id), 0) FROM messages) WHERE zone_id = ? AND member_id = ?`,
    [zoneId, viewer.memberId],
  );
}
