/*
 * Lets members follow, unfollow and sort #tags, and lists the tags of a member or of a card.
 * Requests that add or sort turn names into ids with hashtagIds and pass these on to
 * followHashtags, categorise or both. The lists all go through entries, which completes a FROM
 * clause with the shared columns and shapes the rows. A category belongs to the tag and holds for
 * everybody, while follows belong to the member.
 */
import type { Category } from '../../src/records/common.ts';
import type { HashtagEntry } from '../../src/records/hashtags.ts';
import { findHashtag, followHashtags, hashtagColumns, hashtagEntry, hashtagIds } from '../community/hashtags.ts';
import type { HashtagRow } from '../community/hashtags.ts';
import { findCard } from '../community/visibility.ts';
import type { Database } from '../data/database.ts';
import { encodedLine, hashtagNames, list, object, oneOf, withDefault } from '../http/fields.ts';
import type { Field } from '../http/fields.ts';
import { get, post } from '../http/route.ts';
import type { Call } from '../http/route.ts';

/** Some pages write categories in small letters. */
const category: Field<Category> = (value, name) =>
  oneOf('WORK', 'LIFE', 'BOTH')(typeof value === 'string' ? value.toUpperCase() : value, name);

/**
 * A sort order can't be sent as a bound value, so the request only picks one of these fixed pieces
 * by its key. followed_at needs the join with hashtag_follows.
 */
const orders = {
  most_followed: 'followers_count DESC',
  most_used: 'stories_count DESC',
  most_recent: 'followed_at DESC',
};

/** The tags of a member: followed, made and sorted into work and life. */
export const hashtagRoutes = [
  post('/user/hashtags/follow', { body: { hashtags: hashtagNames } }, ({ db, viewer, body }) => {
    followHashtags(db, viewer, hashtagIds(db, viewer, body.hashtags));
  }),

  post('/user/hashtags/unfollow', { body: { hashtags: hashtagNames } }, ({ db, viewer, body }) => {
    for (const name of body.hashtags) {
      const id = findHashtag(db, name);
      // An unknown name is passed over, and the rest of the list is still handled.
      if (id) db.run('DELETE FROM hashtag_follows WHERE member_id = ? AND hashtag_id = ?', [viewer.memberId, id]);
    }
  }),

  post('/user/hashtags/add', { body: { group_type: category, hashtags: hashtagNames } }, ({ db, viewer, body }) => {
    const ids = hashtagIds(db, viewer, body.hashtags);
    categorise(db, ids, body.group_type);
    followHashtags(db, viewer, ids);
  }),

  post(
    '/hashtags/edit/group_type',
    { body: { hashtags: withDefault(list(object({ hashtag: encodedLine, hashtag_type: category })), []) } },
    ({ db, viewer, body }) => {
      for (const { hashtag, hashtag_type } of body.hashtags) {
        // Each name is resolved on its own because it brings its own category.
        categorise(db, hashtagIds(db, viewer, [hashtag]), hashtag_type);
      }
    },
  ),

  get('/user/hashtags/uncategorised', {}, call => ({
    uncategoriesed_tags: entries(
      call,
      `FROM hashtags WHERE category = '' AND (created_by = :member
        OR id IN (SELECT hashtag_id FROM hashtag_follows WHERE member_id = :member)) ORDER BY created_at DESC, id DESC`,
    ),
  })),

  post(
    '/user/hashtags/grow/profile',
    { body: { sort_by: withDefault(oneOf('most_followed', 'most_used', 'most_recent'), 'most_recent') } },
    call => {
      const tags = entries(
        call,
        `FROM hashtag_follows JOIN hashtags ON hashtags.id = hashtag_id WHERE member_id = :member
          ORDER BY ${orders[call.body.sort_by]}, folded`,
      );
      // A tag sorted as BOTH stands in the work list and in the life list.
      const of = (group: Category) =>
        tags.filter(({ hashtag }) => hashtag.hashtag_group_type === group || hashtag.hashtag_group_type === 'BOTH');
      return { work_tags: of('WORK'), life_tags: of('LIFE') };
    },
  ),

  post('/user/grow/network/popup', {}, ({ db, viewer }) => {
    db.run('UPDATE members SET is_grow_ur_network_popup_on = 0 WHERE id = ?', [viewer.memberId]);
  }),

  post('/story/:id/hashtags/list', {}, call =>
    entries(
      call,
      'FROM card_hashtags JOIN hashtags ON hashtags.id = hashtag_id WHERE card_id = :card ORDER BY folded',
      {
        card: findCard(call.db, call.viewer, call.params.id).id,
      },
    ),
  ),
];

/** Whoever sorts a tag first does it for everybody. */
function categorise(db: Database, ids: number[], category: Category): void {
  // The condition on the empty category makes the first choice last: once WORK is stored, a later
  // LIFE matches no row and passes without an error.
  for (const id of ids) db.run("UPDATE hashtags SET category = ? WHERE id = ? AND category = ''", [category, id]);
}

/**
 * `from` becomes part of the statement as it is, so callers write it as fixed text and pass values
 * by name. The viewer's own values are spread last and can't be replaced by a caller's.
 */
function entries(
  { db, viewer }: Pick<Call, 'db' | 'viewer'>,
  from: string,
  values: Record<string, number> = {},
): HashtagEntry[] {
  return db
    .all<HashtagRow>(`SELECT ${hashtagColumns} ${from}`, { ...values, member: viewer.memberId, masked: viewer.masked })
    .map(hashtagEntry);
}
