/*
 * Lets a member like or dislike a card or take that back. The three routes differ only in the
 * change they hand to react, which finds the card for the viewer, applies the change, reports the
 * card to the outbox and answers with it. Only a like notifies.
 */
import { feedItem } from '../community/cards.ts';
import { notifyOfCard } from '../community/notifications.ts';
import { findCard } from '../community/visibility.ts';
import type { CardRow } from '../community/visibility.ts';
import { post } from '../http/route.ts';
import type { Call } from '../http/route.ts';

export const reactionRoutes = [
  react('/story/:id/like', (call, card) => {
    setReaction(call, card, 'LIKE');
    notifyOfCard(call, card, 'like');
  }),
  react('/story/:id/dislike', (call, card) => setReaction(call, card, 'DISLIKE')),
  react('/story/:id/like/undo', ({ db, viewer }, card) => {
    // No kind is compared, so this takes back a dislike too; without a reaction it deletes nothing
    // and still answers with the card.
    db.run('DELETE FROM card_reactions WHERE card_id = ? AND member_id = ?', [card.id, viewer.memberId]);
  }),
];

function react(path: string, change: (call: Call, card: CardRow) => void) {
  return post(path, {}, call => {
    const { db, viewer, outbox, params } = call;
    const card = findCard(db, viewer, params.id);
    // Has to run before feedItem, or the answer would show the card without the change.
    change(call, card);
    outbox.card(card.id);
    return feedItem(db, viewer, card.id);
  });
}

/** A member likes or dislikes a card; the later one counts. */
function setReaction({ db, viewer }: Call, card: CardRow, reaction: 'LIKE' | 'DISLIKE'): void {
  db.run('INSERT INTO card_reactions VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET reaction = excluded.reaction', [
    card.id,
    viewer.memberId,
    reaction,
  ]);
}
