/*
 * These routes answer the directory of zones, the choice of where to publish a card, and the page
 * of a single zone. The overview and the public list both start from directory(), which applies
 * the search and visibility in one query, and pass the ids on to zoneTiles for display. The choice
 * for publishing has its own query over the viewer's memberships. Routes under /zone/:id first
 * pass the id from the address through findZone and then work with the id of the zone it returns.
 */
import type { ZoneChoice, ZonesOverview, ZoneStatus, ZoneType } from '../../src/records/zones.ts';
import { folded } from '../../src/text/folded.ts';
import { cardSlice } from '../community/card-pages.ts';
import { pageOfCards } from '../community/cards.ts';
import { findZone, rolesOf, zoneNumber } from '../community/zone-rights.ts';
import { zoneTags } from '../community/zone-tags.ts';
import { markSeen, zoneCards, zoneRecords, zoneTiles } from '../community/zones.ts';
import { listValue } from '../data/database.ts';
import { line, text, withDefault } from '../http/fields.ts';
import { get, post } from '../http/route.ts';
import type { Call } from '../http/route.ts';

/**
 * Not a row of the zones table: the route for publishing sets it before the viewer's own zones.
 */
const outsideZones: ZoneChoice = { id: '', name: 'All #Tag Followers', zone_type: 'PUBLIC', hashtags: [] };
const search = { s: withDefault(text, '') };
/** Of each zone's #tags so many are offered where a card is published; one member can put another into a hundred zones. */
const lettersOfTags = 1000;

/** The directory of zones, and what a zone's page shows. */
export const zoneRoutes = [
  post('/zone/all/overview', { body: search }, (call): ZonesOverview => {
    // One query serves both lists, and filter keeps its order within each of them.
    const zones = directory(call);
    // The order of the two type names must match the names on the left. Private zones get here
    // only if the viewer is a member, since directory() leaves out the others.
    const [open, own] = ['PUBLIC', 'PRIVATE'].map(type =>
      zones.filter(zone => zone.zone_type === type).map(zone => zone.id),
    );
    // Totals are counted from the ids, before the cut: with 12 open zones, tiles are built for 9
    // and the total says 12.
    const tiles = (ids: number[]) => zoneTiles(call.db, call.viewer, ids);
    return {
      PUBLIC: { list: tiles(open.slice(0, 9)), total: open.length },
      PRIVATE: { list: tiles(own), total: own.length },
    };
  }),

  post('/zone/all/public', { body: search }, call => {
    // Zones with a zone_meta_type are dropped here but counted in the overview, so this list can
    // be shorter than the PUBLIC total there.
    const zones = directory(call).filter(zone => zone.zone_type === 'PUBLIC' && !zone.zone_meta_type);
    return zoneTiles(
      call.db,
      call.viewer,
      zones.map(zone => zone.id),
    );
  }),

  // Where the viewer may publish a card.
  post(
    '/user/zones/grouped',
    { body: { ...search, zone_id: withDefault(line, '') } },
    ({ db, viewer, body }): ZoneChoice[] => {
      const search = folded(body.s.trim());
      // The comparison with :first gives 1 for the zone the app named and 0 for the others, so
      // DESC lifts that zone to the top, provided it passes the search too.
      const zones = db.all<{ id: number; name: string; zone_type: ZoneType }>(
        `
      SELECT id, name, zone_type FROM zone_members JOIN zones ON zones.id = zone_id
      WHERE member_id = :member AND deleted_at IS NULL AND zone_meta_type IS NULL AND instr(fold(name), :search)
      ORDER BY id = :first DESC, fold(name), id`,
        { member: viewer.memberId, search, first: zoneNumber(body.zone_id) },
      );
      // Who is in no zone has nothing to choose, and the app doesn't ask.
      if (!search && !zones.length) return [];
      // The window keeps a running total of letters per zone. With tags of 400, 500 and 200
      // letters the totals are 400, 900 and 1100, so the first two stay. A zone without tags gets
      // no entry in the map.
      const tags = Map.groupBy(
        db.all<{ zone_id: number; name: string }>(
          `
      SELECT zone_id, name FROM (
        SELECT zone_id, name, folded, sum(length(name)) OVER (PARTITION BY zone_id ORDER BY folded) AS letters
        FROM zone_hashtags JOIN hashtags ON hashtags.id = hashtag_id WHERE zone_id IN (SELECT value FROM json_each(?))
      ) WHERE letters <= ${lettersOfTags} ORDER BY folded`,
          [listValue(zones.map(zone => zone.id))],
        ),
        tag => tag.zone_id,
      );
      const choices = zones.map(({ id, name, zone_type }) => ({
        id: String(id),
        name,
        zone_type,
        hashtags: (tags.get(id) ?? []).map(tag => tag.name),
      }));
      // The extra entry has to match the search like any zone, and is left out once the app names
      // a zone.
      return !body.zone_id && folded(outsideZones.name).includes(search) ? [outsideZones, ...choices] : choices;
    },
  ),

  get('/zone/:id', {}, ({ db, viewer, params }) => zoneRecords(db, viewer, [findZone(db, viewer, params.id).id])[0]),

  get('/zone/:id/status', {}, ({ db, viewer, params }): { message: ZoneStatus } => {
    const zone = findZone(db, viewer, params.id);
    // The conditions on the zone stand in the join, not in WHERE, so a viewer who isn't a member
    // still gets a row: muted is then null, and mute comes out false.
    const own = db.one<{ email: string | null; muted: 0 | 1 | null }>(
      'SELECT email, muted FROM members LEFT JOIN zone_members ON zone_id = ? AND member_id = id WHERE id = ?',
      [zone.id, viewer.memberId],
    )!;
    return { message: { user: { email: own.email ?? '' }, role: rolesOf(zone), mute: own.muted === 1 } };
  }),

  // Reading the first page makes the zone's cards and messages no longer new.
  get('/zone/:id/timeline', { query: cardSlice(10), reads: true }, ({ db, viewer, params, query }) => {
    const zone = findZone(db, viewer, params.id);
    if (query.page === 1) markSeen(db, viewer, zone.id);
    return pageOfCards(db, viewer, zoneCards(db, viewer, zone.id, query));
  }),

  get('/zone/:id/hashtags', {}, ({ db, viewer, params }) => zoneTags(db, viewer, findZone(db, viewer, params.id).id)),

  post('/zone/:id/hashtags/new/clear', {}, ({ db, viewer, params }) => {
    const zone = findZone(db, viewer, params.id);
    // Only the time is stored; the tags stay as they are. For a viewer without a membership row
    // the update changes nothing.
    db.run('UPDATE zone_members SET tags_seen_at = ? WHERE zone_id = ? AND member_id = ?', [
      Date.now(),
      zone.id,
      viewer.memberId,
    ]);
  }),
];

interface Found {
  id: number;
  zone_type: ZoneType;
  zone_meta_type: string | null;
}

/** Zones whose name holds the search text, in the order that those who run the community have given them. */
function directory({ db, viewer, body }: Pick<Call<typeof search>, 'db' | 'viewer' | 'body'>): Found[] {
  // Public zones are found by everybody, others only by their members. Equal positions are settled
  // by folded name, then by id, which keeps the order stable.
  return db.all<Found>(
    `SELECT id, zone_type, zone_meta_type FROM zones
      WHERE deleted_at IS NULL AND instr(fold(name), :search)
        AND (zone_type = 'PUBLIC' OR id IN (SELECT zone_id FROM zone_members WHERE member_id = :member))
      ORDER BY position, fold(name), id`,
    { search: folded(body.s.trim()), member: viewer.memberId },
  );
}
