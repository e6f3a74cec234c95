/*
 * Fills the demo community with six flash cards and one quiz card, then marks some of them as
 * already dealt with. The short card entries are completed with defaults and stored as JSON,
 * together with their position in the list. The two closing queries read members and cards back
 * from the database, so both have to be there by then: without members they match nothing and add
 * no rows.
 */
import type { QuizCard } from '../../src/records/prompts.ts';
import type { KeptText } from '../community/settings.ts';
import type { StoredFlashCard } from '../routes/flash-cards.ts';
import { addressOf } from './articles.ts';
import type { Seed } from './seed.ts';

const flashCards: Partial<StoredFlashCard>[] = [
  {
    interaction: 'NEXT-SLIDE',
    after_days: 1,
    title: 'Two things worth knowing',
    description: 'Cards find readers by their #tags.',
    action_button_content: 'Next',
  },
  {
    interaction: 'END-SLIDE',
    after_days: 1,
    title: 'And the second',
    description: 'Private zones keep what you write.',
    action_button_content: 'Got it',
  },
  {
    interaction: 'URL',
    card_type: 'CARD',
    title: 'The annual gathering',
    description: 'Saturday fortnight, on the library lawn.',
    flash_image: '/demo/scene-lamps.svg',
    action_button_content: 'Programme',
    action_url: addressOf('gathering'),
    secondary_button_content: 'How to get there',
    secondary_url: addressOf('gathering', 'How to get there'),
  },
  {
    interaction: 'INVITE-POPUP',
    after_days: 1,
    title: 'Who is missing here?',
    description: 'Invite the friends you miss.',
    action_button_content: 'Invite',
  },
  {
    interaction: 'WISH',
    title: 'Happy birthday',
    description: 'The whole community wishes you a good year.',
    flash_image: '/demo/cake.svg',
  },
  {
    interaction: 'STORE',
    title: 'A new version is here',
    description: 'Long feeds open faster.',
    action_button_content: 'Update now',
    version: '5.9.0',
  },
];

/** Each of these #tags has several cards of the last days. The long ones stand first, so that the card shows only a few. */
const quizCard: Omit<QuizCard, 'id' | 'title'> & { title: KeptText } = {
  qcard_type: 'MRQ',
  title: { english: 'What would you like to read about?', hindi: 'आप किस बारे में पढ़ना चाहेंगे?' },
  options: [
    'architecture',
    'storytelling',
    'photography',
    'engineering',
    'gardening',
    'mentoring',
    'startups',
    'teaching',
    'nightsky',
    'cycling',
    'history',
    'running',
    'writing',
    'design',
    'hiring',
    'travel',
    'books',
    'music',
    'data',
    'food',
  ],
};

/** What greets members above their feed. Those who have been here for a while have seen all but the news. */
export function seedPrompts({ db }: Seed): void {
  flashCards.forEach((card, position) => {
    // The defaults come first and the card's own fields last, so that whatever a card names wins:
    // the gathering replaces `PROMPT` by `CARD`, while the birthday keeps `PROMPT` and gets an
    // empty `action_url`. `after_days` and `version` have no default and are stored only where a
    // card sets them.
    const content: StoredFlashCard = {
      card_type: 'PROMPT',
      interaction: 'URL',
      title: '',
      description: '',
      flash_image: '',
      action_button_content: '',
      action_url: '',
      secondary_button_content: '',
      secondary_url: '',
      ...card,
    };
    db.insert('flash_cards', { position, content: JSON.stringify(content) });
  });
  const { qcard_type, title, options } = quizCard;
  db.insert('quiz_cards', { qcard_type, title: JSON.stringify(title), options: JSON.stringify(options) });
  // Pairs each member whose profile is complete with the cards of these three kinds, which leaves
  // them the URL, WISH and STORE cards. The values go in by position, the member's id before the
  // card's.
  db.run(`INSERT INTO removed_flash_cards SELECT members.id, flash_cards.id FROM members, flash_cards
    WHERE is_profile_complete = 1 AND content ->> '$.interaction' IN ('NEXT-SLIDE', 'END-SLIDE', 'INVITE-POPUP')`);
  // The same pairing for the quiz. A row holds the two ids and no chosen option.
  db.run(`INSERT INTO quiz_answers SELECT members.id, quiz_cards.id FROM members, quiz_cards
    WHERE is_profile_complete = 1`);
}
