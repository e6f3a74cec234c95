/*
 * Takes votes on the options of a card and adds answers to cards that ask for recommendations.
 * Each path finds the card as the viewer sees it, checks the rules for its poll_type, writes the
 * rows, and only then notifies and puts the card in the outbox. Votes belong to the member, while
 * answers belong to the identity in use.
 */
import { folded } from '../../src/text/folded.ts';
import { LONGEST } from '../../src/text/lengths.ts';
import { feedItem } from '../community/cards.ts';
import { storeText } from '../community/mentions.ts';
import { notifyOfCard } from '../community/notifications.ts';
import { sentShape, storeOnce } from '../community/sending.ts';
import { findCard, isOwn, rowId } from '../community/visibility.ts';
import type { CardRow } from '../community/visibility.ts';
import { encodedDraft, line } from '../http/fields.ts';
import { missing, notFound, refuse } from '../http/refusal.ts';
import { post } from '../http/route.ts';
import type { Call } from '../http/route.ts';

interface Option {
  id: number;
  card_id: number;
  author_id: number;
}

interface Listed {
  name: string;
  author_id: number;
}

/**
 * Counted for each author on one card: with 19 answers the twentieth is taken, and the next is
 * refused.
 */
const mostAnswers = 20;

export const pollRoutes = [
  post('/story/poll/response/create', { body: { poll_option_id: line } }, call => {
    const { db, viewer, outbox, body } = call;
    const option =
      db.one<Option>('SELECT id, card_id, author_id FROM poll_options WHERE id = ?', [rowId(body.poll_option_id)]) ??
      notFound('option');
    // The option was found by its id alone, so the card is looked up for this viewer before a vote
    // is counted or written.
    const card = findCard(db, viewer, String(option.card_id));
    // Holds the options of this card that the member has chosen. It goes by memberId, so a member
    // and their mask share their votes.
    const votes = db.column<number>(
      'SELECT option_id FROM poll_votes JOIN poll_options ON id = option_id WHERE card_id = ? AND member_id = ?',
      [card.id, viewer.memberId],
    );
    // Everybody has one vote on a poll; recommendations are votes apart.
    if (card.poll_type === 'poll' && votes.length)
      refuse({ english: 'Sorry, your vote is already in.', hindi: 'माफ़ कीजिए, आप वोट दे चुके हैं।' });
    // Here a member may vote for several answers, but once for each and not for their own. Their
    // own got a vote when it was added.
    if (card.poll_type === 'recommend') {
      if (isOwn(viewer, option.author_id))
        refuse({
          english: 'Sorry, you cannot vote up your own answer!',
          hindi: 'माफ़ कीजिए, आप अपने ही जवाब को वोट नहीं दे सकते!',
        });
      if (votes.includes(option.id))
        refuse({ english: 'Sorry, you have already voted for this!', hindi: 'माफ़ कीजिए, आप इसे वोट दे चुके हैं!' });
    }
    db.insert('poll_votes', { option_id: option.id, member_id: viewer.memberId });
    notifyOfCard(call, card, 'vote');
    outbox.card(card.id);
    return { poll_response: { id: String(option.id) } };
  }),

  post('/story/poll/:id/add/recommendation', { body: { ...sentShape, recommendation: encodedDraft } }, call => {
    const { db, viewer, params, body } = call;
    const card = findCard(db, viewer, params.id);
    // The card is read again after storing, so the reply includes the new answer.
    storeOnce(call, 'answer', body, () => addAnswer(call, card, body.recommendation));
    return feedItem(db, viewer, card.id);
  }),
];

/** Adds an answer to a question, with one vote by its author. */
function addAnswer(call: Pick<Call, 'db' | 'viewer' | 'outbox'>, card: CardRow, recommendation: string): number {
  const { db, viewer, outbox } = call;
  // Only these cards grow by answers; the options of a plain poll are fixed when it is published.
  if (card.poll_type !== 'recommend')
    refuse({ english: 'Sorry, this card cannot be answered', hindi: 'माफ़ कीजिए, इस कार्ड पर जवाब नहीं दिए जा सकते' });
  // Trimmed after storeText, so that text of which nothing remains counts as missing and the
  // comparison below sees what would be stored.
  const name = storeText(db, viewer, recommendation, LONGEST.card).trim();
  if (!name) missing('text');
  const listed = db.all<Listed>('SELECT name, author_id FROM poll_options WHERE card_id = ?', [card.id]);
  // Both names are folded before comparing, so differences that folding removes do not make a new
  // answer.
  if (listed.some(other => folded(other.name) === folded(name))) {
    refuse({
      english: 'Sorry, the option you entered is already recommended.',
      hindi: 'माफ़ कीजिए, यह सुझाव पहले ही दिया जा चुका है।',
    });
  }
  // All answers come with the card, to everybody who reads it.
  if (listed.filter(other => isOwn(viewer, other.author_id)).length >= mostAnswers) {
    refuse({
      english: 'Sorry, you cannot add more answers to this card',
      hindi: 'माफ़ कीजिए, आप इस कार्ड पर और जवाब नहीं दे सकते',
    });
  }
  // The option must exist first, since the vote refers to its id. The author is the identity in
  // use, so an answer given behind a mask is signed by the mask, while the vote counts for the
  // member.
  const option = db.insert('poll_options', { card_id: card.id, author_id: viewer.identityId, name });
  db.insert('poll_votes', { option_id: option, member_id: viewer.memberId });
  notifyOfCard(call, card, 'recommendation', { texts: [name] });
  outbox.card(card.id);
  return option;
}
