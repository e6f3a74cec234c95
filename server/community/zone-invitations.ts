import { ZONE_IS_FULL } from '../../src/records/refusals.ts';
import type { Database } from '../data/database.ts';
import { notAllowed, refuse } from '../http/refusal.ts';
import type { Call } from '../http/route.ts';
import { mailInvitations, memberWithAddress } from './invitation-mails.ts';
import { notify } from './notifications.ts';
import { day } from './times.ts';
import type { Viewer } from './viewer.ts';
import { joinZone } from './zone-members.ts';
import type { ZoneStanding } from './zone-rights.ts';

/** An invited address has its place in a private zone for four weeks. Later it was mistyped, or nobody there wants to come. */
const keptSince = () => Date.now() - 28 * day;

export const mayNotInvite = {
  english: 'Sorry, you are not allowed to invite members into this zone',
  hindi: 'माफ़ कीजिए, आपको इस ज़ोन में सदस्य बुलाने की अनुमति नहीं है',
};

export function mayInvite(db: Database, viewer: Viewer, zone: ZoneStanding): boolean {
  if (zone.is_founder) return true;
  if (zone.zone_type === 'PRIVATE') return zone.is_leader === 1;
  const access = db.value<string>('SELECT access_control FROM members WHERE id = ?', [viewer.memberId]);
  return zone.is_member === 1 && access === 'FULL';
}

/** Members join at once and are told; addresses of nobody get an e-mail and join with their membership card. */
export function invite(
  call: Pick<Call, 'db' | 'viewer' | 'outbox' | 'community'>,
  zone: ZoneStanding,
  invited: { members?: number[]; emails?: readonly string[] },
): void {
  const { db, viewer, outbox } = call;
  if (!mayInvite(db, viewer, zone)) notAllowed(mayNotInvite);
  const members = new Set(invited.members);
  const strangers: string[] = [];
  for (const email of invited.emails ?? []) {
    const member = memberWithAddress(db, email);
    if (member) members.add(member);
    else strangers.push(email);
  }
  if (!members.size && !strangers.length) refuse({ english: 'Please choose members first', hindi: 'कृपया पहले सदस्य चुनें' });
  // Zones and roles know members alone, so a mask of either one changes nothing here.
  const unwilling = db.column<number>('SELECT identity_id FROM blocks WHERE blocked_id = ?', [viewer.memberId]);
  const willing = [...members].filter(member => !unwilling.includes(member));
  if (!willing.length && !strangers.length) {
    notAllowed({
      english: 'Sorry, you cannot invite this member',
      hindi: 'माफ़ कीजिए, आप इस सदस्य को नहीं बुला सकते',
    });
  }
  const joining = willing.filter(member => canJoin(db, zone, member));
  const expected = db.column<string>('SELECT user_name FROM invitations WHERE zone_id = ? AND invited_at > ?', [
    zone.id,
    keptSince(),
  ]);
  const newcomers = strangers.filter(email => !expected.includes(email));
  refuseAboveLimit(db, zone.id, joining.length + newcomers.length);
  for (const member of joining) joinZone(db, zone.id, member);
  notify(call, joining, 'zone_invite', { zone_id: zone.id });
  for (const email of strangers) {
    db.run('INSERT INTO invitations VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET invited_at = excluded.invited_at', [
      email,
      zone.id,
      Date.now(),
    ]);
  }
  mailInvitations(call, strangers, zone.name);
  outbox.zone(zone.id);
}

/** Whoever has proven to own an invited address joins the zones. The app is told to open the first; the others are in its list. */
export function acceptInvitations({ db, outbox }: Pick<Call, 'db' | 'outbox'>, memberId: number): void {
  const isInvited =
    'user_name IN (SELECT email FROM members WHERE id = :id UNION SELECT phone FROM members WHERE id = :id)';
  const invitations = db.all<{ zone_id: number; is_kept: 0 | 1 }>(
    `SELECT zone_id, max(invited_at) > :since AS is_kept FROM invitations JOIN zones ON zones.id = zone_id
    WHERE ${isInvited} AND deleted_at IS NULL GROUP BY zone_id ORDER BY min(invited_at)`,
    { id: memberId, since: keptSince() },
  );
  const zones = invitations.filter(({ zone_id, is_kept }) => is_kept || freePlaces(db, zone_id) > 0);
  for (const { zone_id } of zones) {
    joinZone(db, zone_id, memberId);
    outbox.zone(zone_id);
  }
  if (zones.length)
    db.insert('pending_actions', { member_id: memberId, action: 'LOAD_ZONE', zone_id: zones[0].zone_id });
  db.run(`DELETE FROM invitations WHERE ${isInvited}`, { id: memberId });
}

/** False for who is in the zone already. */
function canJoin(db: Database, zone: ZoneStanding, member: number): boolean {
  if (db.value<string>('SELECT status FROM members WHERE id = ?', [member]) !== 'active') {
    refuse({
      english: 'Sorry, one of these members is no longer active',
      hindi: 'माफ़ कीजिए, इनमें से एक सदस्य अब यहाँ नहीं हैं',
    });
  }
  return !db.value('SELECT 1 FROM zone_members WHERE zone_id = ? AND member_id = ?', [zone.id, member]);
}

/** Invited addresses have their place already, though they join later. Public zones have room for everybody. */
function freePlaces(db: Database, zoneId: number): number {
  const free = db.value<number>(
    `SELECT iif(zone_type = 'PRIVATE', member_limit, 1e9) - members_count
        - (SELECT count(*) FROM invitations WHERE zone_id = zones.id AND invited_at > ?)
      FROM zones WHERE id = ?`,
    [keptSince(), zoneId],
  );
  return free!;
}

/** The app knows the beginning of these sentences and offers to ask for a larger zone. */
export function refuseAboveLimit(db: Database, zoneId: number, joining: number): void {
  if (!joining || joining <= freePlaces(db, zoneId)) return;
  const limit = db.value<number>('SELECT member_limit FROM zones WHERE id = ?', [zoneId]);
  refuse({
    english: `${ZONE_IS_FULL.english} ${limit} members. Invited people count, too`,
    hindi: `${ZONE_IS_FULL.hindi} ${limit} सदस्यों की सीमा पार कर चुके हैं। बुलाए गए लोग भी गिने जाते हैं`,
    kannada: `${ZONE_IS_FULL.kannada} ${limit} ಸದಸ್ಯರ ಮಿತಿಯನ್ನು ಮೀರಿದ್ದೀರಿ. ಆಹ್ವಾನಿತರೂ ಲೆಕ್ಕಕ್ಕೆ ಸೇರುತ್ತಾರೆ`,
  });
}
