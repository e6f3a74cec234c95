import { folded } from '../../src/text/folded.ts';
import { listOfCards } from '../community/cards.ts';
import { taggedCards } from '../community/card-lists.ts';
import { findHashtag, hashtagColumns, hashtagEntry, listed } from '../community/hashtags.ts';
import type { HashtagRow } from '../community/hashtags.ts';
import { influencersOf } from '../community/influencers.ts';
import { zoneNumber } from '../community/zone-rights.ts';
import { encodedText, oneOf, page, pageSize, text, withDefault } from '../http/fields.ts';
import type { Field } from '../http/fields.ts';
import { get, post } from '../http/route.ts';

const followed = 'id IN (SELECT hashtag_id FROM hashtag_follows WHERE member_id = :member)';
/** A card has the tag, or several follow it. Thousands can be made in a second, and would leave no room for others. */
const used = `(followers_count > 1 OR public_cards > 0
  OR EXISTS (SELECT 1 FROM private_card_counts WHERE hashtag_id = hashtags.id AND cards > 0))`;

const lists = {
  FOLLOWED: { holds: followed, order: 'folded' },
  POPULAR: { holds: 'TRUE', order: 'followers_count DESC, name' },
  NEW: { holds: `(:search <> '' OR ${used} OR ${followed})`, order: 'created_at DESC, id DESC' },
  RECOMMENDED: { holds: `NOT ${followed}`, order: 'public_cards DESC, name' },
};

/** Base64 in an address: some clients leave its "+" as it is, which is read as a blank. */
const encodedInAddress: Field<string> = (value, name) => encodedText(text(value, name).replaceAll(' ', '+'), name);

/** All tags of the community, their cards and those who write about them. */
export const hashtagDirectoryRoutes = [
  post(
    '/util/search/hashtags',
    {
      body: {
        search_string: withDefault(encodedText, ''),
        page,
        page_size: pageSize(50),
        group_type: oneOf('WORK', 'LIFE'),
        filter_by: oneOf('FOLLOWED', 'POPULAR', 'NEW', 'RECOMMENDED'),
      },
    },
    ({ db, viewer, body }) => {
      const { holds, order } = lists[body.filter_by];
      const search = folded(body.search_string.trim().replace(/^#+/, ''));
      // What nobody has sorted yet belongs to both groups, or nobody but its maker would ever find it.
      const found = `FROM hashtags WHERE category IN (:category, 'BOTH', '') AND instr(folded, :search) AND ${listed} AND ${holds}`;
      const values = { category: body.group_type, search, member: viewer.memberId };
      const rows = db.all<HashtagRow>(
        `SELECT ${hashtagColumns} FROM hashtags WHERE id IN (SELECT id ${found} ORDER BY ${order} LIMIT :size OFFSET :skip)
          ORDER BY ${order}`,
        { ...values, masked: viewer.masked, size: body.page_size, skip: (body.page - 1) * body.page_size },
      );
      return { hashtags: rows.map(hashtagEntry), total_count: db.value<number>(`SELECT count(*) ${found}`, values) };
    },
  ),

  get('/util/hashtags/feed', { query: { hashtag: text, zone_id: withDefault(text, '') } }, ({ db, viewer, query }) => {
    const tag = findHashtag(db, query.hashtag);
    const cards = tag ? taggedCards(db, viewer, tag, zoneNumber(query.zone_id)) : [];
    return { stories: listOfCards(db, viewer, cards) };
  }),

  get('/util/hashtags/influencers', { query: { hashtag: encodedInAddress } }, ({ db, viewer, query }) => {
    const tag = findHashtag(db, query.hashtag);
    return tag ? influencersOf(db, viewer, tag) : [];
  }),
];
