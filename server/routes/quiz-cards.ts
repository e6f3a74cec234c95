/*
 * Shows a member the questions still open, stores an answer and turns the names in it into
 * followed hashtags. A row in quiz_answers links the first two requests: the list leaves out
 * questions that have one for the viewer, and the response writes it after the tags are followed.
 * The third request only reads, and picks from the names sent those tags that have no category
 * yet.
 */
import type { QuizCard } from '../../src/records/prompts.ts';
import {
  findHashtag,
  followHashtags,
  hashtagColumns,
  hashtagEntry,
  hashtagIds,
  listed,
} from '../community/hashtags.ts';
import type { HashtagRow } from '../community/hashtags.ts';
import { readKept } from '../community/settings.ts';
import { rowId } from '../community/visibility.ts';
import { listValue } from '../data/database.ts';
import { encodedLine, line, list } from '../http/fields.ts';
import { notFound } from '../http/refusal.ts';
import { post } from '../http/route.ts';

const names = list(encodedLine, 100);

/** Questions about what a member likes; the answers are tags to follow. */
export const quizCardRoutes = [
  post('/qcard/list', {}, ({ db, viewer }) => {
    // The table keeps options as JSON text, so the row type says string until the map below has
    // parsed it.
    const rows = db.all<Omit<QuizCard, 'options'> & { options: string }>(
      `SELECT id, title, qcard_type, options FROM quiz_cards
        WHERE id NOT IN (SELECT quiz_card_id FROM quiz_answers WHERE member_id = ?) ORDER BY id`,
      [viewer.memberId],
    );
    return {
      qcards: rows.map((row): QuizCard => ({
        ...row,
        id: String(row.id),
        title: readKept(row.title, viewer.language),
        options: JSON.parse(row.options),
      })),
    };
  }),

  post('/qcard/response', { body: { id: line, hashtags: names } }, ({ db, viewer, body }) => {
    // An id without a question is refused here, before a tag is followed or an answer stored.
    const quiz = db.value<number>('SELECT id FROM quiz_cards WHERE id = ?', [rowId(body.id)]) ?? notFound('question');
    followHashtags(db, viewer, hashtagIds(db, viewer, body.hashtags));
    // A row that breaks a uniqueness rule is skipped without an error, so a repeated answer still
    // follows its tags.
    db.run('INSERT OR IGNORE INTO quiz_answers VALUES (?, ?)', [viewer.memberId, quiz]);
  }),

  post('/qcard/unclassified/topics', { body: { topics: names } }, ({ db, viewer, body }) => {
    // '##tea' is looked up as 'tea', and a name without a tag adds nothing to the ids.
    const ids = body.topics.flatMap(name => findHashtag(db, name.replace(/^#+/, '')) ?? []);
    const rows = db.all<HashtagRow>(
      `SELECT ${hashtagColumns} FROM hashtags
        WHERE id IN (SELECT value FROM json_each(:ids)) AND category = '' AND ${listed} ORDER BY folded`,
      { ids: listValue(ids), member: viewer.memberId, masked: viewer.masked },
    );
    return { uncategoriesed_tags: rows.map(hashtagEntry) };
  }),
];
