/*
 * Opens video calls for a zone, mails the people called, and answers whether a call still runs.
 * Creating a call stores a row in `meetings` with a random code, and the address handed back is
 * built from that row's id and code. The mail route takes the same address apart to find the row
 * again, so the two must agree on its form.
 */
import type { Language } from '../../src/records/common.ts';
import { MOST_CALLED, TOO_MANY_CALLED } from '../../src/records/meetings.ts';
import type { Meeting, VideoAccount } from '../../src/records/meetings.ts';
import { toAddress, toStored } from '../community/addresses.ts';
import { meetingWithCode, runningMeeting } from '../community/meetings.ts';
import { phrase } from '../community/notification-words.ts';
import { listening } from '../community/notifications.ts';
import { People } from '../community/people.ts';
import { randomName } from '../community/secrets.ts';
import { membersNamed } from '../community/zone-members.ts';
import { findOwnZone } from '../community/zone-rights.ts';
import { line, list, object, text, withDefault } from '../http/fields.ts';
import { notAllowed, notFound, refuse, wordsIn } from '../http/refusal.ts';
import { get, openGet, post } from '../http/route.ts';

const membersOnly = {
  english: 'Sorry, only members of the zone can be invited',
  hindi: 'माफ़ कीजिए, सिर्फ़ ज़ोन के सदस्यों को बुलाया जा सकता है',
};

/** Video meetings of a zone. The pages of the meeting service itself stand in `site/`. */
export const meetingRoutes = [
  get('/video/account/available', {}, (): VideoAccount => ({ status: 'IDLE', account_id: '1', auth: randomName() })),

  post(
    '/zone/create_meeting',
    { body: { user_ids: list(line, 10_000), host_user_id: line, zone_id: line, topic: withDefault(line, '') } },
    ({ db, viewer, body }): Meeting => {
      // The field list admits up to 10,000 ids, so a call with too many people is refused here in
      // its own words, before anything is looked up.
      if (body.user_ids.length > MOST_CALLED) refuse(TOO_MANY_CALLED);
      const zone = findOwnZone(db, viewer, body.zone_id);
      // The host goes in first and comes out first: `membersNamed` has to keep the order, or a
      // guest would be taken for the host.
      const [host, ...invited] = membersNamed(db, viewer, [body.host_user_id, ...body.user_ids]);
      if (host !== viewer.memberId)
        notAllowed({
          english: 'Sorry, you can only host your own video calls',
          hindi: 'माफ़ कीजिए, आप सिर्फ़ अपनी वीडियो कॉल होस्ट कर सकते हैं',
        });
      const inZone = new Set(db.column<number>('SELECT member_id FROM zone_members WHERE zone_id = ?', [zone.id]));
      // One person from outside the zone refuses the whole call, and no row is written.
      if (!invited.every(member => inZone.has(member))) notAllowed(membersOnly);
      const code = randomName();
      // A topic of nothing but spaces counts as none and gives way to the name of the zone.
      const topic = body.topic.trim() || zone.name;
      const id = db.insert('meetings', { zone_id: zone.id, host_id: host, code, topic, started_at: Date.now() });
      const address = toAddress(viewer, `/meet/${id}?pwd=${code}`);
      return { join_url: address, start_url: address };
    },
  ),

  post(
    '/util/send-zoom-mail',
    {
      body: {
        // The address at which everybody joins, whatever its name says.
        start_url: text,
        participants: list(object({ email: withDefault(line, ''), name: withDefault(line, '') })),
      },
    },
    ({ db, viewer, outbox, community, body }) => {
      // For `/meet/12?pwd=ab3` this gives that path, `12` and `ab3`. Whatever does not match
      // leaves all three undefined.
      const [path, id, code] = /^\/meet\/(\d+)\?pwd=(\w+)$/.exec(toStored(viewer, body.start_url) ?? '') ?? [];
      const meeting = meetingWithCode(db, id, code) ?? notFound('meeting');
      findOwnZone(db, viewer, String(meeting.zone_id));
      const members = db.all<{ id: number; address: string; language: Language }>(
        `SELECT id, lower(email) AS address, language FROM zone_members JOIN members ON id = member_id
          WHERE zone_id = ? AND email IS NOT NULL`,
        [meeting.zone_id],
      );
      const byAddress = new Map(members.map(member => [member.address, member]));
      const people = new People(db, viewer);
      // Addresses are compared trimmed and in lower case, as the query lowers them too. Blank ones
      // drop out, and an unknown one refuses the request before the first mail goes out.
      const invited = body.participants
        .map(({ email }) => email.trim().toLowerCase())
        .filter(Boolean)
        .map(address => byAddress.get(address) ?? notAllowed(membersOnly));
      const ids = invited.map(({ id }) => id);
      const reached = new Set(listening({ db, viewer }, ids));
      for (const { id, address, language } of invited) {
        const name = people.nameOf(viewer.identityId, language);
        // The link is put together from the matched path and the community's own address, so no
        // other text from the request gets into the mail.
        const gaps = { name, topic: meeting.topic, address: `${community.address}${path}` };
        if (reached.has(id)) outbox.mail(address, phrase('meeting', language, gaps));
      }
    },
  ),

  // Asked without a session, by whoever holds the link.
  openGet('/zone/meeting/available/:id', {}, ({ db, params, language }) => {
    // A call that is over is an ordinary answer too; the two differ in their message alone.
    if (runningMeeting(db, params.id)) return { message: 'Active' };
    const over = { english: 'Sorry, this video call is over', hindi: 'माफ़ कीजिए, यह वीडियो कॉल खत्म हो चुकी है' };
    return { message: wordsIn(over, language) };
  }),
];
