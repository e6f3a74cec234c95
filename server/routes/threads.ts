/*
 * Serves the comments under a card and the replies to them. A request names a card or a comment,
 * and findCard or findComment turns that into rows and settles that the viewer may see the card
 * before anything is written or answered. New entries are read back from the database for the
 * answer, and reactions and deletions are also reported to the outbox by card.
 */
import type { Comment, Reply } from '../../src/records/comments.ts';
import { feedItem } from '../community/cards.ts';
import { addComment, commentShape } from '../community/commenting.ts';
import { commentsUnder, readComment } from '../community/comments.ts';
import type { CommentRow } from '../community/comments.ts';
import { People } from '../community/people.ts';
import { findCard, isOwn, rowId } from '../community/visibility.ts';
import type { CardRow } from '../community/visibility.ts';
import { oneOf } from '../http/fields.ts';
import { notAllowed, notFound } from '../http/refusal.ts';
import { get, post } from '../http/route.ts';
import type { Call } from '../http/route.ts';

type Asked = Pick<Call, 'db' | 'viewer' | 'params'>;

/** What is said under a card, and the replies to it. */
export const threadRoutes = [
  get('/story/:id/get-comment', {}, call => ({
    comments: commentsOf(call, findCard(call.db, call.viewer, call.params.id)),
  })),

  post('/story/:id/update-comment', { body: commentShape }, call => {
    const card = findCard(call.db, call.viewer, call.params.id);
    // addComment gives the id of the new row, and written reads it back. No parent is passed here,
    // so the result is a Comment, which the type of written can't tell.
    const comment = written(call, addComment(call, card, call.body)) as Comment;
    return { comment, user: feedItem(call.db, call.viewer, card.id).user };
  }),

  get('/story/comment/:id/get-reply', {}, call => {
    const { comment } = findComment(call, 'comment');
    return { replies: (written(call, comment.id) as Comment).replies };
  }),

  post('/story/comment/:id/reply', { body: commentShape }, call => {
    // Asking for 'comment' keeps threads one level deep: the id of a reply is not found here, so
    // nobody can answer a reply.
    const { comment, card } = findComment(call, 'comment');
    const reply: Reply = written(call, addComment(call, card, call.body, comment));
    return { reply, user: feedItem(call.db, call.viewer, card.id).user };
  }),

  react('/comment/:id/react', 'comment'),
  react('/comment/reply/:id/react', 'reply'),
  remove('/comment/:id/delete', 'comment'),
  remove('/comment/reply/:id/delete', 'reply'),
];

function react(path: string, kind: 'comment' | 'reply') {
  return post(path, { body: { reaction: oneOf('LIKE', 'DISLIKE') } }, call => {
    const { db, viewer, outbox } = call;
    const { comment, card } = findComment(call, kind);
    // Where the member has already reacted, the conflict clause overwrites the reaction: LIKE and
    // then DISLIKE leaves one row with DISLIKE.
    db.run('INSERT INTO comment_reactions VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET reaction = excluded.reaction', [
      comment.id,
      viewer.memberId,
      call.body.reaction,
    ]);
    outbox.card(card.id);
    return { feed: { comments: commentsOf(call, card) }, user: feedItem(db, viewer, card.id).user };
  });
}

function remove(path: string, kind: 'comment' | 'reply') {
  return post(path, {}, call => {
    const { comment, card } = findComment(call, kind);
    // Seeing a comment is enough to react to it, but not to delete it, so this has to stand before
    // the DELETE.
    if (!isOwn(call.viewer, comment.author_id)) notAllowed();
    call.db.run('DELETE FROM comments WHERE id = ?', [comment.id]);
    call.outbox.card(card.id);
  });
}

/** The comment or reply that a request names, under a card that the viewer may see. */
function findComment({ db, viewer, params }: Asked, kind: 'comment' | 'reply'): { comment: CommentRow; card: CardRow } {
  const comment = db.one<CommentRow>('SELECT * FROM comments WHERE id = ?', [rowId(params.id)]);
  // Comments have no parent_id, replies have one. A reply with parent_id 7 asked for as 'comment'
  // compares false with true and is not found, just like an unknown id.
  if (!comment || (comment.parent_id === null) !== (kind === 'comment')) notFound(kind);
  return { comment, card: findCard(db, viewer, String(comment.card_id)) };
}

function commentsOf({ db, viewer }: Asked, card: CardRow): Comment[] {
  return commentsUnder(new People(db, viewer), card.id);
}

function written({ db, viewer }: Asked, id: number): Comment | Reply {
  return readComment(new People(db, viewer), id);
}
