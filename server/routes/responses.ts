/*
 * Adds a comment to a card and answers with the whole card, read again afterwards. Both requests
 * do the same work and differ in where the card's id comes from: the path or the body.
 */
import { feedItem } from '../community/cards.ts';
import { addComment, commentShape } from '../community/commenting.ts';
import { findCard } from '../community/visibility.ts';
import { line } from '../http/fields.ts';
import { post } from '../http/route.ts';

/** Comments sent from a card itself; the thread's own requests stand in `threads.ts`. */
export const responseRoutes = [
  post('/story/:id/comment', { body: commentShape }, call => {
    const card = findCard(call.db, call.viewer, call.params.id);
    addComment(call, card, call.body);
    return feedItem(call.db, call.viewer, card.id);
  }),

  post('/story/post/response/create', { body: { ...commentShape, post_id: line } }, call => {
    // The lookup goes through the viewer, so the id in the body is checked just as one in the path
    // is.
    const card = findCard(call.db, call.viewer, call.body.post_id);
    addComment(call, card, call.body);
    return feedItem(call.db, call.viewer, card.id);
  }),
];
