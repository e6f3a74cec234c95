import type { ZoneChoice, ZoneType } from '../../src/records/zones.ts';
import { listValue } from '../data/database.ts';
import { zoneNumber } from '../community/zone-rights.ts';
import { text, withDefault } from '../http/fields.ts';
import { post } from '../http/route.ts';

const outsideZones: ZoneChoice = { id: '', name: 'All #Tag Followers', zone_type: 'PUBLIC', hashtags: [] };

export const zoneRoutes = [
  // Where the viewer may publish a card.
  post('/user/zones/grouped', { body: { s: withDefault(text, ''), zone_id: withDefault(text, '') } }, ({ db, viewer, body }): ZoneChoice[] => {
    const search = body.s.trim().toLowerCase();
    const zones = db.all<{ id: number; name: string; zone_type: ZoneType }>(`
      SELECT id, name, zone_type FROM zone_members JOIN zones ON zones.id = zone_id
      WHERE member_id = :member AND deleted_at IS NULL AND zone_meta_type IS NULL AND instr(fold(name), :search)
      ORDER BY id = :first DESC, fold(name), id`, { member: viewer.memberId, search, first: zoneNumber(body.zone_id) });
    const tags = Map.groupBy(db.all<{ zone_id: number; name: string }>(`
      SELECT zone_id, name FROM zone_hashtags JOIN hashtags ON hashtags.id = hashtag_id
      WHERE zone_id IN (SELECT value FROM json_each(?)) ORDER BY folded`, [listValue(zones.map(zone => zone.id))]), tag => tag.zone_id);
    const choices = zones.map(({ id, name, zone_type }) =>
      ({ id: String(id), name, zone_type, hashtags: (tags.get(id) ?? []).map(tag => tag.name) }));
    return !body.zone_id && outsideZones.name.toLowerCase().includes(search) ? [outsideZones, ...choices] : choices;
  }),
];
