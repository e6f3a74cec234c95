/*
 * Lets members change their profile, mask, interests, language and notification settings, and send
 * feedback. A profile save is split: the identity in use gets the name, picture and attributes,
 * the members row gets what holds for the person, and address and number go on to the sign-in
 * names. A field that was left out stays undefined throughout and is not changed, while an empty
 * string clears it. A mask has the negative of its member's id as its identityId.
 */
import type { InterestCategory } from '../../src/records/hashtags.ts';
import type { Language } from '../../src/records/common.ts';
import { chosenPicture, readAttachments, storeAttachments } from '../community/addresses.ts';
import { birthDate, saveIdentity, writtenNumber } from '../community/identity-card.ts';
import { People } from '../community/people.ts';
import { ownProfile } from '../community/profile.ts';
import { keepRequest } from '../community/requests.ts';
import { tokenFor } from '../community/sessions.ts';
import { changeNames } from '../community/sign-in-names.ts';
import { hasMask } from '../community/viewer.ts';
import {
  attachments,
  encodedLine,
  flag,
  line,
  list,
  nullable,
  object,
  oneOf,
  optional,
  text,
  withDefault,
} from '../http/fields.ts';
import type { Field } from '../http/fields.ts';
import { refuse } from '../http/refusal.ts';
import { get, post } from '../http/route.ts';

/**
 * Checked against Language by the compiler, and used below as the list of values that the server
 * accepts.
 */
const languages = [
  'english',
  'hindi',
  'kannada',
  'telugu',
  'tamil',
  'malayalam',
  'bengali',
  'marathi',
  'gujarati',
  'urdu',
  'odia',
  'punjabi',
] as const satisfies Language[];

/** The app writes "null" for what is empty. */
const written: Field<string | undefined> = optional((value, name) => {
  // Decoded first, as the word "null" arrives encoded like other text. Left out altogether, the
  // field does not get this far and stays undefined.
  const sent = encodedLine(value, name);
  return sent === 'null' ? '' : sent;
});
/**
 * For fields that the app sends without encoding.
 */
const plain = optional(withDefault(line, ''));

/** The member's own record, settings and mask. */
export const profileRoutes = [
  post(
    '/user/profile/update',
    {
      body: {
        city: plain,
        dob: plain,
        email: plain,
        income: plain,
        zip_code: plain,
        name: written,
        gender: written,
        designation: written,
        attribute_1: written,
        attribute_2: written,
        attribute_3: written,
        attribute_4: written,
        attribute_5: written,
        attribute_6: written,
        attribute_7: written,
        mobile_number: plain,
        profile_image: optional(nullable(text)),
      },
    },
    call => {
      const { db, viewer } = call;
      // What remains in card is the name, the designation and the attributes, which each identity
      // has for itself. Gender is taken out because it is stored with the member.
      const { city, dob, email, income, zip_code, gender, mobile_number, profile_image, ...card } = call.body;
      saveIdentity(db, viewer.identityId, {
        ...card,
        mobile_number: mobile_number === undefined ? undefined : writtenNumber(mobile_number),
        image: chosenPicture(db, viewer, profile_image),
      });
      // These go by memberId, so a save from behind the mask changes them for the member too.
      db.update('members', viewer.memberId, {
        city,
        income,
        zip_code,
        gender,
        dob: dob === undefined ? undefined : birthDate(dob),
      });
      // A mask's number stays on its own card and is not passed on here, or it would replace the
      // number that the member signs in with.
      changeNames(call, { email, number: viewer.masked ? undefined : mobile_number });
      // Read after saving, so a new name is already in it. For member 7 the mask is person -7.
      const mask = hasMask(db, viewer.memberId) ? new People(db, viewer).get(-viewer.memberId).name : '';
      return { user: { avatar_name: mask } };
    },
  ),

  post('/user/avatar/exists', {}, ({ db, viewer, session }) => {
    const exists = hasMask(db, viewer.memberId);
    // The token is for the identity that is not in use: the mask's for a member, the member's for
    // a mask. Both are made from the secret of the same session.
    return {
      is_exists: exists ? 1 : 0,
      token: exists ? tokenFor(viewer.masked ? 'member' : 'mask', session!.secret) : '',
    };
  }),

  post('/user/toggle', {}, ({ db, viewer, session }) => {
    if (!hasMask(db, viewer.memberId))
      refuse({ english: 'Sorry, you have no mask yet', hindi: 'माफ़ कीजिए, आपने अभी मास्क नहीं बनाया है' });
    const masked = !viewer.masked;
    db.update('members', viewer.memberId, { avatar_toggle: masked });
    // The viewer still describes the identity that sent the request. The copy turns masked and
    // identityId together, so that the profile in the answer belongs to the identity whose token
    // comes with it.
    const user = ownProfile(db, { ...viewer, masked, identityId: masked ? -viewer.memberId : viewer.memberId });
    return { token: tokenFor(masked ? 'mask' : 'member', session!.secret), user_mode: user.user_mode, user };
  }),

  get('/user/interests/default/get', {}, ({ db }) => ({
    preferences: db
      .all<{ name: string; hashtags: string }>('SELECT name, hashtags FROM interest_categories ORDER BY position')
      .map(({ name, hashtags }): InterestCategory => ({ name, hashtags: JSON.parse(hashtags) })),
  })),

  post(
    '/user/interests/edit',
    { body: { interest_hashtags: optional(list(line, 100)), hashtags: optional(list(line, 100)) } },
    ({ db, viewer, body }) => {
      for (const [kind, names] of Object.entries({ interest: body.interest_hashtags, alert: body.hashtags })) {
        // A list that was left out keeps what is stored, while an empty one goes on and clears it.
        if (!names) continue;
        // The old names of this kind are removed first, since positions start again at 0.
        db.run('DELETE FROM interests WHERE member_id = ? AND kind = ?', [viewer.memberId, kind]);
        // Trimmed before the set is made, so "tides" and " tides" count as one. A set keeps the
        // order of first appearance: tides, moon, tides gives tides at 0 and moon at 1.
        const given = new Set(names.map(name => name.trim()).filter(Boolean));
        [...given].forEach((name, position) =>
          db.insert('interests', { member_id: viewer.memberId, kind, position, name }),
        );
      }
    },
  ),

  post('/user/set/language', { body: { language: oneOf(...languages) } }, ({ db, viewer, body }) => {
    db.update('members', viewer.memberId, { language: body.language });
  }),

  post(
    '/user/set/notification-config',
    { body: { notif_config: object({ all_cards_in_my_feed: flag, my_cards_only: flag }) } },
    ({ db, viewer, body }) => {
      // Replaces the stored settings as a whole, so both flags are written each time.
      db.update('members', viewer.memberId, { notification_config: JSON.stringify(body.notif_config) });
    },
  ),

  post(
    '/user/feedback',
    { body: { feedback_type: oneOf('FEEDBACK', 'BUG'), attachments, feature: line, feedback: text } },
    call => {
      const { db, viewer, community, body } = call;
      // Trimming is only for this test; the words are kept as they were sent.
      if (!body.feedback.trim()) refuse({ english: 'Please give your feedback!', hindi: 'कृपया अपना फ़ीडबैक लिखें!' });
      const attachments = storeAttachments(db, viewer, body.attachments);
      // Each address gets a space in front, so that they can be joined straight onto the sentence.
      const files = readAttachments({ origin: community.address }, attachments).map(({ url }) => ` ${url}`);
      // Reads, for example: found a fault in "zones": It rains in.
      const about = `${body.feedback_type === 'BUG' ? 'found a fault in' : 'writes about'} "${body.feature}": ${body.feedback}`;
      // The stored attachments are JSON text, and are parsed here so that they become part of the
      // request and not a string inside it.
      keepRequest(call, 'feedback', { ...body, attachments: JSON.parse(attachments) }, about + files.join(''));
    },
  ),
];
