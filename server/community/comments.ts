import type { Comment, Reply } from '../../src/records/comments.ts';
import { listValue } from '../data/database.ts';
import { notFound } from '../http/refusal.ts';
import { readAttachments } from './addresses.ts';
import { readLinkPreview } from './link-previews.ts';
import type { People } from './people.ts';
import { utcTime } from './times.ts';

export interface CommentRow {
  id: number;
  card_id: number;
  /** Null on a comment; a reply names the comment that it answers. */
  parent_id: number | null;
  author_id: number;
  description: string;
  attachments: string;
  link_preview: string | null;
  created_at: number;
  likes: number;
  dislikes: number;
}

const columns = `comments.*,
  (SELECT count(*) FROM comment_reactions WHERE comment_id = comments.id AND reaction = 'LIKE') AS likes,
  (SELECT count(*) FROM comment_reactions WHERE comment_id = comments.id AND reaction = 'DISLIKE') AS dislikes`;

/** The comments of several cards with their replies, oldest first. */
export function commentsOfCards(people: People, cardIds: number[]): Map<number, Comment[]> {
  return threads(
    people,
    people.db.all<CommentRow>(
      `SELECT ${columns} FROM comments WHERE card_id IN (SELECT value FROM json_each(?)) ORDER BY id`,
      [listValue(cardIds)],
    ),
  );
}

/** What goes along with each comment, in bytes: its author, its time and its counts. */
export const frame = 250;

/**
 * For lists of cards: whole, or in `short` the last five of each card and the others by id alone. The latter also where
 * so much was written that it would keep all readers waiting, and then without replies.
 */
export function listedComments(
  people: People,
  cardIds: number[],
  short: boolean,
): Map<number, (Comment | { id: string })[]> {
  const flooded = people.db.column<number>(
    `SELECT card_id FROM comments WHERE card_id IN (SELECT value FROM json_each(:ids))
      GROUP BY card_id HAVING sum(:frame + octet_length(description) + octet_length(attachments)) > 150_000`,
    { ids: listValue(cardIds), frame },
  );
  const others = cardIds.filter(id => !flooded.includes(id));
  return new Map([
    ...(short ? lastComments(people, others, true) : commentsOfCards(people, others)),
    ...lastComments(people, flooded, false),
  ]);
}

function lastComments(
  people: People,
  cardIds: number[],
  withReplies: boolean,
): Map<number, (Comment | { id: string })[]> {
  const ids = people.db.all<{ id: number; card_id: number }>(
    'SELECT id, card_id FROM comments WHERE card_id IN (SELECT value FROM json_each(?)) AND parent_id IS NULL ORDER BY id',
    [listValue(cardIds)],
  );
  const byCard = Map.groupBy(ids, row => row.card_id);
  const last = [...byCard.values()].flatMap(rows => rows.slice(-5).map(row => row.id));
  const rows = people.db.all<CommentRow>(
    `
    SELECT ${columns} FROM comments
    WHERE id IN (SELECT value FROM json_each(:last)) OR parent_id IN (SELECT value FROM json_each(:answered))
    ORDER BY id`,
    { last: listValue(last), answered: listValue(withReplies ? last : []) },
  );
  const full = new Map([...threads(people, rows).values()].flat().map(comment => [comment.id, comment]));
  return new Map(
    [...byCard].map(([card, rows]) => [card, rows.map(({ id }) => full.get(String(id)) ?? { id: String(id) })]),
  );
}

/** One comment, or one reply. */
export function readComment(people: People, id: number): Comment | Reply {
  const rows = people.db.all<CommentRow>(
    `SELECT ${columns} FROM comments WHERE id = :id OR parent_id = :id ORDER BY id`,
    { id },
  );
  const first = rows[0] ?? notFound('comment');
  return first.parent_id === null ? threads(people, rows).get(first.card_id)![0] : reply(people, first);
}

function threads(people: People, rows: CommentRow[]): Map<number, Comment[]> {
  people.load(rows.map(row => row.author_id));
  const cards = new Map<number, Comment[]>();
  const comments = new Map<number, Comment>();
  for (const row of rows) {
    if (row.parent_id !== null) {
      comments.get(row.parent_id)?.replies.push(reply(people, row));
      continue;
    }
    const comment = { ...reply(people, row), replies: [] };
    comments.set(row.id, comment);
    const others = cards.get(row.card_id);
    if (others) others.push(comment);
    else cards.set(row.card_id, [comment]);
  }
  return cards;
}

function reply(people: People, row: CommentRow): Reply {
  return {
    id: String(row.id),
    user: people.author(row.author_id),
    description: people.text(row.description),
    created_at: utcTime(row.created_at),
    likes: row.likes,
    dislikes: row.dislikes,
    link_preview: readLinkPreview(people.viewer, row.link_preview),
    attachments: readAttachments(people.viewer, row.attachments),
  };
}
