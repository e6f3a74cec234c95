import type { Comment, Reply } from '../../src/records/comments.ts';
import { listValue } from '../data/database.ts';
import type { Database } from '../data/database.ts';
import { notFound } from '../http/refusal.ts';
import { firstAttachment, readAttachments } from './addresses.ts';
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

/** All comments under a card with their replies, oldest first. */
export function commentsUnder(people: People, cardId: number): Comment[] {
  const rows = people.db.all<CommentRow>(`SELECT ${columns} FROM comments WHERE card_id = ? ORDER BY id`, [cardId]);
  return threads(people, rows).get(cardId) ?? [];
}

/** What goes along with each comment, in bytes: its author, its time and its counts. */
export const frame = 250;

/** What the comments of one card may take of a list, in bytes; conversations of usual length come whole. */
const room = 5000;

/** Mentions and addresses of this server read longer than they are stored. In a long text that makes no difference. */
const read = `octet_length(iif(octet_length(description) > ${room}, description,
  replace(replace(description, char(3), printf('%100s', '')), char(4), printf('%30s', ''))))`;

/** All that a stored one weighs. */
export const weight = `${frame} + ${read} + octet_length(attachments) + coalesce(octet_length(link_preview), 0)`;

/** So much of a long comment the line under its card can show. */
const longestLine = 200;

export interface CardComments {
  comments: (Comment | { id: string })[];
  /** The last five. */
  latest: Comment[];
}

/**
 * For lists of cards: the last comments of each card whole, as far as there is room, and the others by id alone. Of the last five at
 * least the beginning comes.
 */
export function listedComments(people: People, cardIds: number[]): Map<number, CardComments> {
  const { db } = people;
  const ids = db.all<{ id: number; card_id: number }>(
    'SELECT id, card_id FROM comments WHERE card_id IN (SELECT value FROM json_each(?)) AND parent_id IS NULL ORDER BY id',
    [listValue(cardIds)],
  );
  const byCard = Map.groupBy(ids, row => row.card_id);
  const whole = withRoom(db, [...byCard.values()]);
  const last = [...byCard.values()].flatMap(rows => rows.slice(-5).map(({ id }) => id));
  const rows = db.all<CommentRow>(
    `SELECT ${columns} FROM comments
      WHERE id IN (SELECT value FROM json_each(:shown)) OR parent_id IN (SELECT value FROM json_each(:whole))
      ORDER BY id`,
    { shown: listValue([...whole, ...last]), whole: listValue(whole) },
  );
  const shown = rows.map(row => (row.parent_id === null && !whole.has(row.id) ? beginning(people, row) : row));
  const comments = new Map([...threads(people, shown).values()].flat().map(comment => [comment.id, comment]));
  return new Map(
    [...byCard].map(([card, rows]) => [
      card,
      {
        comments: rows.map(({ id }) => (whole.has(id) ? comments.get(String(id))! : { id: String(id) })),
        latest: rows.slice(-5).map(({ id }) => comments.get(String(id))!),
      },
    ]),
  );
}

/** The comments, from each card's last one backwards, that have room together with their replies. */
function withRoom(db: Database, cards: { id: number }[][]): Set<number> {
  // Further ones have none, however short they are.
  const last = cards.map(rows => rows.slice(-room / frame).map(({ id }) => id));
  const bytes = new Map(
    db
      .all<{ id: number; bytes: number }>(
        `SELECT coalesce(parent_id, id) AS id, sum(${weight}) AS bytes FROM comments
          WHERE id IN (SELECT value FROM json_each(:last)) OR parent_id IN (SELECT value FROM json_each(:last))
          GROUP BY 1`,
        { last: listValue(last.flat()) },
      )
      .map(row => [row.id, row.bytes]),
  );
  return new Set(
    last.flatMap(ids => {
      let left = room;
      return ids.toReversed().filter(id => (left -= bytes.get(id)!) >= 0);
    }),
  );
}

function beginning(people: People, row: CommentRow): CommentRow {
  return {
    ...row,
    description: people.beginningOf(row.description, longestLine),
    attachments: firstAttachment(row.attachments),
    link_preview: null,
  };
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
