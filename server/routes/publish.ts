/*
 * Publishes the four kinds of cards: posts, polls, reviews and shared showcases. Each route
 * extends cardShape with its own fields and hands the body to publishCard along with the card's
 * type. Where a kind needs more rows or columns, it passes a function that gets the id of the new
 * card and adds them. Checks that need only the body come before publishing; whether a card is a
 * showcase shows only afterwards.
 */
import { LONGEST } from '../../src/text/lengths.ts';
import { storeText } from '../community/mentions.ts';
import { cardShape, publishCard } from '../community/publishing.ts';
import { encodedDraft, line, list, oneOf, text, wholeNumber, withDefault } from '../http/fields.ts';
import type { Field } from '../http/fields.ts';
import { missing, refuse } from '../http/refusal.ts';
import { post } from '../http/route.ts';

/**
 * Stands after cardShape in the showcase body, so it takes the place of a hashtags field there.
 */
const plainNames: Field<string[]> = withDefault(list(line, 100), []);

export const publishRoutes = [
  post('/story/post/create', { body: cardShape }, call => {
    publishCard(call, call.body, { type: 'Story.Post' });
  }),

  post(
    '/story/poll/create',
    {
      body: {
        ...cardShape,
        options: withDefault(list(encodedDraft, 100), []),
        type: withDefault(oneOf('poll', 'recommend'), 'poll'),
      },
    },
    call => {
      const { db, viewer, body } = call;
      // Blank options are dropped before counting, so a poll of nothing but blanks is refused as
      // empty. A card that asks for recommendations may start without options, as readers add
      // theirs later.
      const options = body.options.map(option => option.trim()).filter(Boolean);
      if (body.type === 'poll' && !options.length)
        refuse({ english: 'Please add options to your poll', hindi: 'कृपया अपने पोल में विकल्प जोड़ें' });
      publishCard(call, body, { type: 'Story.Poll', poll_type: body.type }, card_id => {
        // Written one by one in the order sent. Unlike an answer added later, these get no vote
        // from their author.
        for (const option of options) {
          const name = storeText(db, viewer, option, LONGEST.line);
          db.insert('poll_options', { card_id, author_id: viewer.identityId, name });
        }
      });
    },
  ),

  post(
    '/story/review/create',
    {
      body: {
        ...cardShape,
        type: withDefault(oneOf('get_feedback', 'give_feedback'), 'get_feedback'),
        percentage: withDefault(wholeNumber(0, 10), null),
      },
    },
    call => {
      const { db, viewer, body } = call;
      // Both null and 0 are refused here, so a rating that is given runs from 1 to 10, although
      // the field itself accepts 0.
      if (body.type === 'give_feedback' && !body.percentage) missing('rating');
      publishCard(call, body, { type: 'Story.Review', review_type: body.type }, card_id => {
        // Somebody who asks for feedback gives no rating, so a percentage sent along with that is
        // not stored.
        if (body.type === 'give_feedback') {
          db.insert('ratings', { card_id, member_id: viewer.memberId, value: body.percentage });
        }
      });
    },
  ),

  // Showcases come from outside; members can only share them again.
  post(
    '/story/showcase/create',
    {
      body: {
        ...cardShape,
        hashtags: plainNames,
        original_story_id: line,
        cover_image: withDefault(text, ''),
        url: withDefault(text, ''),
      },
    },
    call => {
      const { db, body } = call;
      publishCard(call, body, { type: 'Story.Article' }, card => {
        // Runs once the new card exists, because it follows that card's original_card_id to the
        // showcase. Link and domain are copied in any case. For cover_image and url it matters
        // only whether they were filled: the values come from the first card, and a CASE that does
        // not apply gives NULL.
        const shared = db.run(
          `
      UPDATE cards SET link = first.link, domain = first.domain,
        cover_image = CASE WHEN :cover THEN first.cover_image END, link_preview = CASE WHEN :preview THEN first.link_preview END
      FROM cards AS first WHERE cards.id = :card AND first.id = cards.original_card_id AND first.type = 'Story.Article'`,
          { card, cover: !!body.cover_image, preview: !!body.url },
        );
        // No row was changed if the card shares nothing or if its original is not an article.
        if (!shared.changes)
          refuse({ english: 'Sorry, this card is not a showcase', hindi: 'माफ़ कीजिए, यह कार्ड शोकेस नहीं है' });
      });
    },
  ),
];
