/*
 * Lets members join, leave, mute and list zones, changes their roles, and keeps who follows which
 * leader. Each route first finds the zone with the lookup that fits the right it needs: findZone
 * for those who may see it, findOwnZone for those in it, findLedZone for those who lead it. The
 * exception is joining by code, where the code itself opens the zone. Both ways of joining end in
 * join, and the routes about following share findLeader.
 */
import type { Role } from '../../src/records/zones.ts';
import { People } from '../community/people.ts';
import { memberOf } from '../community/viewer.ts';
import { refuseAboveLimit } from '../community/zone-invitations.ts';
import {
  findOther,
  joinZone,
  leadersOf,
  leaveZone,
  membersNamed,
  setRoles,
  zoneMembers,
} from '../community/zone-members.ts';
import { findLedZone, findOwnZone, findZone, refuseChangeOfFounders, rolesOf } from '../community/zone-rights.ts';
import { line, list, oneOf, page, pageSize, text, withDefault } from '../http/fields.ts';
import { invalidCode, notFound, refuse, wordsIn } from '../http/refusal.ts';
import { get, post } from '../http/route.ts';
import type { Call } from '../http/route.ts';

const search_string = withDefault(text, '');

/** Who belongs to a zone, who leads it, and who follows whom there. */
export const zoneMemberRoutes = [
  post('/zone/:id/join', {}, call => {
    const zone = findZone(call.db, call.viewer, call.params.id);
    return join(call, zone);
  }),

  post('/zone/join', { body: { invite_code: line } }, call => {
    // The zone is looked up without findZone, which would not give a private zone to somebody
    // outside it. Spaces around the code are ignored, and deleted zones can't be joined.
    const zone =
      call.db.one<Joinable>('SELECT id, name FROM zones WHERE invite_code = ? AND deleted_at IS NULL', [
        call.body.invite_code.trim(),
      ]) ?? refuse(invalidCode);
    return { ...join(call, zone), zone: { id: String(zone.id) } };
  }),

  post('/zone/:id/leave', {}, call => {
    const { db, viewer, params } = call;
    const zone = findOwnZone(db, viewer, params.id);
    // A founder gets out only after another founder has changed their role, so leaving can't take
    // the last founder from a zone.
    if (zone.is_founder)
      refuse({ english: 'Sorry, a founder cannot leave the zone', hindi: 'माफ़ कीजिए, फ़ाउंडर ज़ोन नहीं छोड़ सकते' });
    leaveZone(call, zone.id, [viewer.memberId]);
    const message = { english: `You have left ${zone.name}`, hindi: `आपने ${zone.name} छोड़ दिया है` };
    return { message: wordsIn(message, viewer.language) };
  }),

  mute('/zone/:id/mute', true),
  mute('/zone/:id/unmute', false),

  post('/zone/:id/members', { body: { search_string, page } }, ({ db, viewer, params, body }) =>
    zoneMembers(
      db,
      viewer,
      findZone(db, viewer, params.id).id,
      { search: body.search_string, page: body.page, size: 20 },
      'gender',
      'age',
      'city',
      'country',
    ),
  ),

  // For meetings. Addresses stay among the members.
  post('/zone/:id/all/members', {}, ({ db, viewer, params }) => {
    const zone = findZone(db, viewer, params.id);
    const details = ['gender', 'age', 'city', 'country'] as const;
    return zone.is_member
      ? zoneMembers(db, viewer, zone.id, {}, ...details, 'email')
      : zoneMembers(db, viewer, zone.id, {}, ...details);
  }),

  post(
    '/zone/:id/search/people/autocomplete',
    { body: { search_string, page_size: pageSize(20) } },
    ({ db, viewer, params, body }) => {
      const zone = findZone(db, viewer, params.id);
      const asked = { search: body.search_string, isBegun: true, size: body.page_size };
      const found = zoneMembers(db, viewer, zone.id, asked);
      // Members without a name are dropped after the search, so fewer than page_size may come
      // back.
      return { users: found.map(({ user }) => user).filter(user => user.name) };
    },
  ),

  post(
    '/zone/:id/update/member/role',
    { body: { member: line, role: list(oneOf('FOUNDER', 'LEADER', 'MEMBER')) } },
    ({ db, viewer, outbox, params, body }) => {
      const zone = findLedZone(db, viewer, params.id);
      const member = findOther(db, viewer, zone, body.member);
      // Gets the new roles as well as the member, because making somebody a founder is restricted
      // just like changing one. It has to run before setRoles.
      refuseChangeOfFounders(db, zone, [member], body.role);
      setRoles(db, zone.id, member, body.role);
      outbox.zone(zone.id);
    },
  ),

  post('/zone/:id/remove/members', { body: { members: list(line) } }, call => {
    const { db, viewer, params, body } = call;
    const zone = findLedZone(db, viewer, params.id);
    const members = membersNamed(db, viewer, body.members);
    // This check and the next look at the whole list before anybody leaves, so one member who
    // can't be removed keeps all the others in the zone, too.
    if (members.includes(viewer.memberId))
      refuse({ english: 'Sorry, you cannot remove yourself', hindi: 'माफ़ कीजिए, आप खुद को नहीं हटा सकते' });
    refuseChangeOfFounders(db, zone, members);
    leaveZone(call, zone.id, members);
  }),

  get('/zone/:id/mentors', {}, ({ db, viewer, params }) => ({
    mentors: leadersOf(db, viewer, findZone(db, viewer, params.id).id),
  })),

  get('/zone/:id/founders_and_leaders', {}, ({ db, viewer, params }) => {
    const zone = findZone(db, viewer, params.id);
    const rows = db.all<{ member_id: number; is_founder: number; is_leader: number }>(
      'SELECT * FROM zone_members WHERE zone_id = ? AND (is_founder = 1 OR is_leader = 1)',
      [zone.id],
    );
    const people = new People(db, viewer);
    // Gives no more than roles and ids. The ids come from People instead of the rows, as
    // everywhere that members are shown to a viewer here.
    return {
      users: rows.map((row): { role: Role[]; user: { id: string } } => ({
        role: rolesOf(row),
        user: { id: people.idOf(row.member_id) },
      })),
    };
  }),

  post('/zone/:id/:leader/follow', {}, call => {
    const { db, viewer } = call;
    const { zone, leader } = findLeader(call);
    if (leader === viewer.memberId)
      refuse({ english: 'Sorry, you cannot follow yourself', hindi: 'माफ़ कीजिए, आप खुद को फ़ॉलो नहीं कर सकते' });
    // Following twice keeps one row. The smaller value of masked wins: 1 and then 0 gives 0, and 0
    // and then 1 stays 0, so whoever has followed openly once is not hidden by following again
    // with a mask.
    db.run(
      `INSERT INTO leader_follows (zone_id, leader_id, member_id, masked) VALUES (?, ?, ?, ?)
        ON CONFLICT DO UPDATE SET masked = min(masked, excluded.masked)`,
      [zone.id, leader, viewer.memberId, viewer.masked],
    );
    const { name } = new People(db, viewer).get(leader);
    return {
      message: wordsIn({ english: `You follow ${name}`, hindi: `अब आप ${name} को फ़ॉलो करते हैं` }, viewer.language),
    };
  }),

  post('/zone/:id/:leader/unfollow', {}, call => {
    const { db, viewer } = call;
    const { zone, leader } = findLeader(call);
    db.run('DELETE FROM leader_follows WHERE zone_id = ? AND leader_id = ? AND member_id = ?', [
      zone.id,
      leader,
      viewer.memberId,
    ]);
    const { name } = new People(db, viewer).get(leader);
    return {
      message: wordsIn(
        { english: `You no longer follow ${name}`, hindi: `अब आप ${name} को फ़ॉलो नहीं करते` },
        viewer.language,
      ),
    };
  }),

  get('/zone/:id/:leader/followers', {}, call => {
    const { db, viewer } = call;
    const { zone, leader } = findLeader(call);
    // Followers with a mask and members who are not active are left out. name = '' is 0 for those
    // with a name and 1 for those without, which puts the nameless last. The id settles the order
    // of equal names.
    const ids = db.column<number>(
      `SELECT leader_follows.member_id FROM leader_follows JOIN members ON members.id = leader_follows.member_id
        JOIN identities ON identities.id = members.id
        WHERE zone_id = ? AND leader_id = ? AND status = 'active' AND masked = 0 ORDER BY name = '', fold(name), members.id`,
      [zone.id, leader],
    );
    const people = new People(db, viewer);
    people.load(ids);
    // Going through ids, not through what was loaded, keeps the order of the query.
    return ids.map(id => people.summary(id, 'gender', 'age', 'city', 'country'));
  }),
];

/**
 * As much of a zone as join needs, so that it takes both a zone found by its id and the short row
 * found by a code.
 */
interface Joinable {
  id: number;
  name: string;
}

function join({ db, viewer, outbox }: Pick<Call, 'db' | 'viewer' | 'outbox'>, zone: Joinable): { message: string } {
  // Whoever is already in the zone skips the limit, the new row and the report to the outbox, but
  // is welcomed all the same. So joining again works even when the zone is full.
  const inZone = db.value('SELECT 1 FROM zone_members WHERE zone_id = ? AND member_id = ?', [zone.id, viewer.memberId]);
  if (!inZone) {
    // Has to come before joinZone, as it asks whether one more member fits.
    refuseAboveLimit(db, zone.id, 1);
    joinZone(db, zone.id, viewer.memberId);
    outbox.zone(zone.id);
  }
  return {
    message: wordsIn({ english: `Welcome to ${zone.name}`, hindi: `${zone.name} में आपका स्वागत है` }, viewer.language),
  };
}

function mute(path: string, muted: boolean) {
  return get(path, {}, ({ db, viewer, params }) => {
    const zone = findOwnZone(db, viewer, params.id);
    // The mark stands on the viewer's own membership, so it silences this one zone for this one
    // member.
    db.run('UPDATE zone_members SET muted = ? WHERE zone_id = ? AND member_id = ?', [muted, zone.id, viewer.memberId]);
  });
}

function findLeader({ db, viewer, params }: Pick<Call, 'db' | 'viewer' | 'params'>) {
  const zone = findZone(db, viewer, params.id);
  // An unknown leader becomes 0, which stands for nobody. The query below then finds no row, and
  // the answer is the same as for a member who doesn't lead.
  const leader = memberOf(db, viewer, params.leader) ?? 0;
  // Only is_leader counts: a founder who isn't a leader as well can't be followed.
  const leads = db.value('SELECT is_leader FROM zone_members WHERE zone_id = ? AND member_id = ?', [zone.id, leader]);
  return leads ? { zone, leader } : notFound('leader');
}
