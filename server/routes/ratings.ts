/*
 * Takes a rating from 0 to 10, or a "not sure", for a review card and answers with the card as it
 * then stands. The card's type, its author and the presence of a rating are checked first; the
 * look for an earlier rating and the insert run together inside storeOnce. A description with text
 * goes on as a comment, otherwise notifyOfCard is called directly.
 */
import { feedItem } from '../community/cards.ts';
import { addComment } from '../community/commenting.ts';
import { notifyOfCard } from '../community/notifications.ts';
import { sentShape, storeOnce } from '../community/sending.ts';
import { findCard, isOwn } from '../community/visibility.ts';
import { encodedDraft, flag, line, wholeNumber, withDefault } from '../http/fields.ts';
import { missing, refuse } from '../http/refusal.ts';
import { post } from '../http/route.ts';

export const ratingRoutes = [
  post(
    '/story/review/response/create',
    {
      body: {
        ...sentShape,
        review_id: line,
        description: withDefault(encodedDraft, ''),
        percentage: withDefault(wholeNumber(0, 10), null),
        not_sure: withDefault(flag, false),
      },
    },
    call => {
      const { db, viewer, outbox, body } = call;
      const card = findCard(db, viewer, body.review_id);
      if (card.type !== 'Story.Review')
        refuse({ english: 'Sorry, this card cannot be rated', hindi: 'माफ़ कीजिए, इस कार्ड को रेटिंग नहीं दी जा सकती' });
      if (isOwn(viewer, card.author_id))
        refuse({
          english: 'Sorry, you cannot rate your own card',
          hindi: 'माफ़ कीजिए, आप अपने ही कार्ड को रेटिंग नहीं दे सकते',
        });
      // Zero is a real rating, so the test is against null: a percentage of 0 passes, an absent
      // one needs not_sure.
      if (body.percentage === null && !body.not_sure) missing('rating');
      storeOnce(call, 'rating', body, () => {
        if (db.value('SELECT 1 FROM ratings WHERE card_id = ? AND member_id = ?', [card.id, viewer.memberId])) {
          refuse({ english: 'Sorry, your rating is already in.', hindi: 'माफ़ कीजिए, आप रेटिंग दे चुके हैं।' });
        }
        // The flag wins over a number sent along: percentage 7 with not_sure is stored as null.
        const value = body.not_sure ? null : body.percentage;
        db.insert('ratings', { card_id: card.id, member_id: viewer.memberId, value });
        // A description of blanks counts as none.
        if (body.description.trim()) addComment(call, card, { description: body.description, attachments: [] });
        else notifyOfCard(call, card, 'rating');
        outbox.card(card.id);
        return card.id;
      });
      return feedItem(db, viewer, card.id);
    },
  ),
];
