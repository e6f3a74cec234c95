/*
 * Takes in what members enter about themselves: checks it, saves it for the member and the mask,
 * and changes a picture. The check only asks back and stores nothing; saving does not depend on
 * its result. Once a profile is saved it counts as complete, which also ends the question that the
 * check puts to newcomers.
 */
import type { ServerConfig } from '../../src/records/settings.ts';
import { chosenPicture } from '../community/addresses.ts';
import { birthDate, saveIdentity, writtenNumber } from '../community/identity-card.ts';
import { readSetting } from '../community/settings.ts';
import { changeNames } from '../community/sign-in-names.ts';
import { acceptInvitations } from '../community/zone-invitations.ts';
import { encodedLine, line, nullable, optional, text, withDefault } from '../http/fields.ts';
import { missing, wordsIn } from '../http/refusal.ts';
import { post, WholeAnswer } from '../http/route.ts';
import { isOn } from '../../src/records/common.ts';
import type { Words } from '../../src/records/common.ts';

/**
 * A field that is left out arrives as `undefined`, which the code below keeps apart from one sent
 * empty.
 */
const encoded = optional(encodedLine);

export const membershipRoutes = [
  post(
    '/user/profile/validate',
    {
      body: {
        gender: withDefault(line, ''),
        dob: withDefault(line, ''),
        attribute_1: withDefault(line, ''),
        attribute_2: withDefault(line, ''),
      },
    },
    ({ db, viewer, body }) => {
      // Validation 0 comes with a question for the member to confirm; it is not an error.
      const asked = (words: Words) => ({ validation: 0, message: wordsIn(words, viewer.language) });
      // Without exactly four digits this is `NaN`, and `NaN < 1960` is false, so nothing is asked.
      // "1959" is questioned, "2012" and "12" are not.
      const year = Number(/^\d{4}$/.exec(body.attribute_1.trim())?.[0]);
      if (year < 1960) {
        return asked({
          english: `Is ${year} right? Please confirm that this is your year`,
          hindi: `क्या ${year} सही है? कृपया पुष्टि करें कि यही आपका साल है`,
        });
      }
      // The comparison is with 0 itself, so a missing value does not count as a first time.
      const isFirst = db.value('SELECT is_profile_complete FROM members WHERE id = ?', [viewer.memberId]) === 0;
      if (isFirst && isOn(readSetting<ServerConfig>(db, 'config')?.welcome_note)) {
        return asked({
          english: 'Please confirm that what you have entered is true',
          hindi: 'कृपया पुष्टि करें कि आपकी दी हुई जानकारी सही है',
        });
      }
      return { validation: 1, message: '' };
    },
  ),

  post(
    '/user/membership/update',
    {
      body: {
        avatar_image: withDefault(text, ''),
        avatar_name: withDefault(encodedLine, ''),
        city: optional(nullable(line)),
        dob: optional(nullable(line)),
        profile_image: optional(nullable(text)),
        gender: encoded,
        name: encoded,
        designation: encoded,
        membership_role: encoded,
        mobile_number: encoded,
        attribute_1: encoded,
        attribute_2: encoded,
        attribute_3: encoded,
        attribute_4: encoded,
        attribute_5: encoded,
        attribute_6: encoded,
        attribute_7: encoded,
      },
    },
    call => {
      const { db, viewer } = call;
      // What remains in `card` is the name, the designation and the seven attributes. A field
      // added to the body lands there too, unless it is taken out here.
      const { avatar_image, avatar_name, city, dob, profile_image, gender, membership_role, mobile_number, ...card } =
        call.body;
      saveIdentity(db, viewer.memberId, {
        ...card,
        mobile_number: mobile_number === undefined ? undefined : writtenNumber(mobile_number),
        image: chosenPicture(db, viewer, profile_image),
      });
      // A `dob` of null is treated as an empty text and goes through `birthDate`, while one left
      // out stays undefined. For the city, null and left out come to the same.
      db.update('members', viewer.memberId, {
        gender,
        membership_role,
        city: city ?? undefined,
        dob: dob === undefined ? undefined : birthDate(dob ?? ''),
        is_profile_complete: 1,
        is_first_time: 0,
      });
      // Last, since the mask tells what is true of its member when it is saved.
      saveIdentity(db, -viewer.memberId, {
        name: avatar_name || undefined,
        image: chosenPicture(db, viewer, avatar_image),
      });
      // Passes the number as it was sent, not in the form that `writtenNumber` gave it for the
      // card.
      changeNames(call, { number: mobile_number });
      acceptInvitations(call, viewer.memberId);
    },
  ),

  post('/user/profile/image/update', { body: { profile_image: text } }, ({ db, viewer, body }) => {
    const image = chosenPicture(db, viewer, body.profile_image) ?? missing('picture');
    // Goes to the identity in use: under a mask, the mask's picture changes and the member's own
    // stays.
    saveIdentity(db, viewer.identityId, { image });
  }),

  post('/me/system/card/clear', {}, () => new WholeAnswer({ status: 1 })),
];
