/*
 * Creates zones and changes them. Both routes check the name with readable and write a cover into
 * three picture columns through picturesOf. Creating does its writing inside the callback of
 * storeOnce: the row, the founder's membership, the tags and then the invitations, each step
 * building on the one before. Updating first reads what is stored, since an unchanged cover or day
 * must not overwrite it.
 */
import { isBlank } from '../../src/text/blank.ts';
import { chosenPicture } from '../community/addresses.ts';
import { emailAddresses } from '../community/email-addresses.ts';
import { randomName } from '../community/secrets.ts';
import { sentShape, storeOnce } from '../community/sending.ts';
import { isDay, localTime } from '../community/times.ts';
import { invite } from '../community/zone-invitations.ts';
import type { Viewer } from '../community/viewer.ts';
import { joinZone, membersNamed } from '../community/zone-members.ts';
import { findLedZone, findZone } from '../community/zone-rights.ts';
import { setZoneTags } from '../community/zone-tags.ts';
import {
  encodedLine,
  encodedText,
  flag,
  hashtagNames,
  line,
  list,
  nullable,
  object,
  optional,
  text,
  withDefault,
} from '../http/fields.ts';
import type { Database } from '../data/database.ts';
import { refuse, wordsIn } from '../http/refusal.ts';
import { post } from '../http/route.ts';

const mostFounded = 100;

/** A zone's name, of which its members have to see something. */
function readable(name: string): string {
  // Trimming alone would let through a character such as U+2800, which shows nothing but is no
  // white space.
  if (isBlank(name)) refuse({ english: 'Please give your zone a name', hindi: 'कृपया अपने ज़ोन को नाम दें' });
  return name.trim();
}

const invited = object({ emails: withDefault(emailAddresses, []), users: withDefault(list(line), []) });

/** Members make private zones; founders and leaders change them. */
export const zoneFormRoutes = [
  post(
    '/zone/create',
    {
      body: {
        ...sentShape,
        cover_image: withDefault(text, ''),
        description: withDefault(encodedText, ''),
        invite_members: withDefault(invited, null),
        name: encodedLine,
        content_sharable: withDefault(flag, true),
        life_hashtags: hashtagNames,
        work_hashtags: hashtagNames,
      },
    },
    call => {
      const { db, viewer, body } = call;
      const name = readable(body.name);
      // All steps stand in one callback, so a repeated request that storeOnce recognises skips
      // them together. The id that the callback returns is the one answered below.
      const id = storeOnce(call, 'zone', body, () => {
        refuseTooMany(db, viewer);
        const validUntil = new Date();
        // A day that the next year lacks rolls over: 29 February 2028 becomes 1 March 2029.
        validUntil.setFullYear(validUntil.getFullYear() + 1);
        const id = db.insert('zones', {
          name,
          description: body.description,
          zone_type: 'PRIVATE',
          ...picturesOf(chosenPicture(db, viewer, body.cover_image) ?? null),
          member_limit: 50,
          created_at: Date.now(),
          founded_by: viewer.memberId,
          expires_at: localTime(validUntil.getTime()),
          content_sharable: body.content_sharable,
          channel: randomName(),
          invite_code: randomName(8),
        });
        // This has to come before the invitations, because findZone gives a private zone only to
        // those who are in it.
        joinZone(db, id, viewer.memberId, { is_founder: true });
        setZoneTags(db, viewer, id, body.work_hashtags, body.life_hashtags);
        // invite_members is null when the request has none, and then both lists fall back to empty
        // ones and nobody is invited.
        const { users = [], emails = [] } = body.invite_members ?? {};
        if (users.length || emails.length) {
          invite(call, findZone(db, viewer, String(id)), { members: membersNamed(db, viewer, users), emails });
        }
        return id;
      });
      const message = { english: `Your zone "${name}" is ready`, hindi: `आपका ज़ोन "${name}" तैयार है` };
      return { zone: { id: String(id) }, message: wordsIn(message, viewer.language) };
    },
  ),

  post(
    '/zone/:id/update',
    {
      body: {
        cover_image: optional(nullable(text)),
        description: optional(encodedText),
        name: optional(encodedLine),
        expires_at: optional(nullable(line)),
        content_sharable: optional(flag),
        life_hashtags: optional(hashtagNames),
        work_hashtags: optional(hashtagNames),
      },
    },
    ({ db, viewer, outbox, params, body }) => {
      const zone = findLedZone(db, viewer, params.id);
      // Read before the update, as the old values decide below what counts as changed. The row
      // exists, since findLedZone has just found the zone.
      const stored = db.one<{ image: string | null; expires_at: string | null }>(
        'SELECT image, expires_at FROM zones WHERE id = ?',
        [zone.id],
      )!;
      const name = body.name === undefined ? undefined : readable(body.name);
      // Undefined means that no cover was sent, null that the zone shall have none. Both pass
      // through unchanged, and only a real choice is looked up.
      const cover = body.cover_image ? chosenPicture(db, viewer, body.cover_image) : body.cover_image;
      // A field left undefined keeps its column, while a null expires_at passes through the && as
      // null and removes the end. A public zone ignores content_sharable, without refusing the
      // rest of the update.
      db.update('zones', zone.id, {
        name,
        description: body.description,
        // The same cover comes back with every change; tile and header may have pictures of their own.
        ...(cover !== undefined && cover !== stored.image && picturesOf(cover)),
        expires_at: body.expires_at && endOf(body.expires_at, stored.expires_at),
        content_sharable: zone.zone_type === 'PRIVATE' ? body.content_sharable : undefined,
      });
      // setZoneTags takes both lists in one call, so a request with only one of them changes no
      // tags.
      if (body.work_hashtags && body.life_hashtags) {
        setZoneTags(db, viewer, zone.id, body.work_hashtags, body.life_hashtags);
      }
      outbox.zone(zone.id);
    },
  ),
];

/** Every zone stands in the lists of all who are in it, whether they wanted it or not. */
function refuseTooMany(db: Database, { memberId }: Viewer): void {
  // Counts by founded_by and not by membership, so a zone handed on to somebody else still counts
  // for the member who created it. Deleted zones don't.
  const founded = db.value<number>('SELECT count(*) FROM zones WHERE founded_by = ? AND deleted_at IS NULL', [
    memberId,
  ])!;
  // With 99 zones the hundredth can still be made, with 100 the next one is refused.
  if (founded < mostFounded) return;
  refuse({
    english: `Sorry, you cannot create more than ${mostFounded} zones`,
    hindi: `माफ़ कीजिए, आप ${mostFounded} से ज़्यादा ज़ोन नहीं बना सकते`,
  });
}

function picturesOf(cover: string | null) {
  return { thumbnail_image: cover, image: cover, landscape_image: cover };
}

/** The app sends a day alone. An unchanged one keeps its time, another one counts to its end. */
function endOf(day: string, stored: string | null): string {
  // Has to come first, as the comparison and the added time below both rely on a plain day.
  if (!isDay(day)) refuse({ english: 'Please choose a valid date', hindi: 'कृपया सही तारीख चुनें' });
  // With '2031-02-03 10:15:00' stored, the day '2031-02-03' gives back the stored value, and
  // '2031-02-04' becomes '2031-02-04 23:59:59'. A zone without an end takes the second way, too.
  return stored?.startsWith(day) ? stored : `${day} 23:59:59`;
}
