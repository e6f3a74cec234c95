/*
 * Serves what one member can do with regard to others: open a record, block, read their cards,
 * search and invite. Routes that name a person in their path turn it into an identity number
 * through `findIdentity`; a negative number is a mask, and its absolute value is the member behind
 * it. The searches differ mainly in the description of what is asked, which they hand to the
 * shared search functions.
 */
import { cardSlice, newestFirst, place } from '../community/card-pages.ts';
import { pageOfCards } from '../community/cards.ts';
import { emailAddresses } from '../community/email-addresses.ts';
import { mailInvitations, memberWithAddress } from '../community/invitation-mails.ts';
import { memberInfo } from '../community/member-info.ts';
import {
  countFound,
  directoryByField,
  directoryPage,
  likelyMentioned,
  peopleFound,
} from '../community/member-search.ts';
import { People } from '../community/people.ts';
import { sentShape, storeOnce } from '../community/sending.ts';
import { identityOf } from '../community/viewer.ts';
import { gathered, isOwn } from '../community/visibility.ts';
import { encodedText, page, pageSize, text, withDefault } from '../http/fields.ts';
import { notFound, refuse, wordsIn } from '../http/refusal.ts';
import { get, post } from '../http/route.ts';
import type { Call } from '../http/route.ts';

const search = withDefault(text, '');

/** Other members: who they are, what they write, and how to find and invite them. */
export const memberRoutes = [
  get('/user/:id/info', { reads: true }, call => {
    const { db, viewer } = call;
    const identity = findIdentity(call);
    const info = memberInfo(db, viewer, identity);
    // Looking at oneself does not count. The record is put together before the count goes up, so
    // this visit is not yet in it.
    if (!isOwn(viewer, identity)) {
      // Masks have no row in `members`, so a look at a mask counts for the member behind it: -7
      // raises the count of 7.
      db.run('UPDATE members SET profile_views = profile_views + 1 WHERE id = ?', [Math.abs(identity)]);
    }
    return info;
  }),

  get('/user/:id/block', {}, call => {
    const identity = findIdentity(call);
    if (isOwn(call.viewer, identity))
      refuse({ english: 'Sorry, you cannot block yourself', hindi: 'माफ़ कीजिए, आप खुद को ब्लॉक नहीं कर सकते' });
    // Stored for the identity in use, so a member and their mask keep separate blocks. Blocking
    // somebody twice is no error.
    call.db.run('INSERT OR IGNORE INTO blocks VALUES (?, ?)', [call.viewer.identityId, identity]);
  }),

  get('/user/:id/unblock', {}, call => {
    // Removing a block that does not exist deletes no row and is answered like any other.
    call.db.run('DELETE FROM blocks WHERE identity_id = ? AND blocked_id = ?', [
      call.viewer.identityId,
      findIdentity(call),
    ]);
  }),

  get('/user/:id/collection', { query: cardSlice(5) }, call => {
    const { db, viewer, query } = call;
    // `INDEXED BY` makes SQLite reject the query if `cards_author` is missing or cannot serve it,
    // so renaming the index means changing this line too. The names bound below also feed the
    // conditions pasted into the text.
    const cards = db.column<number>(
      `SELECT id FROM cards INDEXED BY cards_author WHERE author_id = :author AND ${gathered} AND ${newestFirst}`,
      { author: findIdentity(call), member: viewer.memberId, masked: viewer.masked, ...place(db, viewer, query) },
    );
    return { stories: pageOfCards(db, viewer, cards) };
  }),

  post('/user/search', { body: { search_string: search, page, page_size: pageSize(7) } }, ({ db, viewer, body }) => ({
    users:
      body.search_string || body.page > 1
        ? peopleFound(new People(db, viewer), { texts: [body.search_string], field: 'name' }, body)
        : likelyMentioned(db, viewer, body),
  })),

  post(
    '/util/search/people/autocomplete',
    { body: { search_string: search, page_size: pageSize(20) } },
    ({ db, viewer, body }) => {
      // `as const` keeps `field` the literal `'name'` instead of any string. The request has no
      // page of its own, so page 1 is filled in.
      const asked = { texts: [body.search_string], field: 'name', isBegun: true } as const;
      return { users: peopleFound(new People(db, viewer), asked, { ...body, page: 1 }) };
    },
  ),

  post(
    '/util/search/people',
    { body: { search_string: withDefault(encodedText, ''), page, page_size: pageSize(50) } },
    ({ db, viewer, body }) => {
      // Whoever asks is left out of both the list and the count. The two must use the same
      // `asked`, or the number would not fit the pages.
      const asked = { texts: [body.search_string], except: viewer.memberId };
      const counted = countFound(db, asked);
      return { ...directoryByField(new People(db, viewer), asked, body, counted), user_count: counted.users };
    },
  ),

  post(
    '/util/conditional/search/people',
    { body: { search_string_1: search, search_string_2: search, page, page_size: pageSize(30) } },
    ({ db, viewer, body }) => {
      const asked = { texts: [body.search_string_1, body.search_string_2], except: viewer.memberId };
      return { users: directoryPage(new People(db, viewer), asked, body), user_count: countFound(db, asked).users };
    },
  ),

  post('/user/member/invite', { body: { ...sentShape, emails: emailAddresses } }, call => {
    const { db, viewer, body } = call;
    if (!body.emails.length) refuse({ english: 'Please enter an e-mail address', hindi: 'कृपया ईमेल पता लिखें' });
    // Members are sorted out first. If nobody remains, the answer can say so, rather than blaming
    // an earlier invitation.
    const strangers = body.emails.filter(email => !memberWithAddress(db, email));
    const reached = storeOnce(call, 'invitation', body, () => mailInvitations(call, strangers));
    // A single address reached is enough for the first answer. With none reached, strangers left
    // over mean that they were invited before; no strangers mean that all are members.
    const words = reached
      ? { english: 'Your invitation is on its way', hindi: 'आपका न्योता भेज दिया गया है' }
      : strangers.length
        ? { english: 'They have already been invited today', hindi: 'उन्हें आज न्योता भेजा जा चुका है' }
        : { english: 'They are members already', hindi: 'वे पहले से सदस्य हैं' };
    return { message: wordsIn(words, viewer.language) };
  }),
];

/** The member or mask that a request names. */
function findIdentity({ db, viewer, params }: Pick<Call, 'db' | 'viewer' | 'params'>): number {
  // An id that stands for nobody to this viewer ends the request here, so the routes can rely on
  // having a number.
  return identityOf(db, viewer, params.id) ?? notFound('member');
}
