import type { QuizCard } from '../../src/records/prompts.ts';
import type { StoredFlashCard } from '../routes/flash-cards.ts';
import type { Seed } from './seed.ts';

const flashCards: Partial<StoredFlashCard>[] = [
  {
    interaction: 'NEXT-SLIDE',
    title: 'Two things worth knowing',
    description: 'Cards reach everybody who follows one of their #tags. Three good ones do more than ten.',
    action_button_content: 'Next',
  },
  {
    interaction: 'END-SLIDE',
    title: 'And the second',
    description: 'Zones are for the people you know. What you write there stays there.',
    action_button_content: 'Got it',
  },
  {
    interaction: 'URL',
    card_type: 'CARD',
    title: 'The annual gathering',
    description: 'Saturday fortnight, on the lawn behind the library.',
    flash_image: '/demo/scene-plant.svg',
    action_button_content: 'Programme',
    action_url: '/site/home',
    secondary_button_content: 'The way there',
    secondary_url: '/site/home',
  },
  {
    interaction: 'INVITE-POPUP',
    title: 'Who is missing here?',
    description: 'Invite the people you would like to talk to.',
    action_button_content: 'Invite',
  },
  {
    interaction: 'WISH',
    title: 'Happy birthday',
    description: 'The whole community wishes you a good year.',
    flash_image: '/demo/scene-food.svg',
  },
  {
    interaction: 'STORE',
    title: 'A new version is here',
    description: 'It opens long feeds faster.',
    action_button_content: 'Update now',
    version: '5.9.0',
  },
];

const quizCards: Omit<QuizCard, 'id'>[] = [
  { qcard_type: 'BLANK', title: 'What could you talk about for an hour?', options: [] },
  {
    qcard_type: 'MRQ',
    title: 'What would you like to read about?',
    options: [
      'architecture',
      'books',
      'chess',
      'cycling',
      'data',
      'design',
      'engineering',
      'food',
      'gardening',
      'hiring',
      'mentoring',
      'music',
      'nightsky',
      'photography',
      'rainwater',
      'running',
      'startups',
      'teaching',
      'travel',
      'writing',
    ],
  },
];

/** What greets members above their feed. */
export function seedPrompts({ db }: Seed): void {
  flashCards.forEach((card, position) => {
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
  for (const { options, ...card } of quizCards) db.insert('quiz_cards', { ...card, options: JSON.stringify(options) });
}
