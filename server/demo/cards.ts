import type { MediaKind } from '../../src/records/media.ts';
import { indexCard } from '../community/card-search.ts';
import { linkPreviewFor } from '../community/link-previews.ts';
import { mention } from '../community/mentions.ts';
import { randomName } from '../community/viewer.ts';
import type { CardRow } from '../community/visibility.ts';
import { hashtagNamed } from './hashtags.ts';
import { ago, memberNamed } from './seed.ts';
import type { Seed } from './seed.ts';
import { zoneNamed } from './zones.ts';

type Age = { days?: number; hours?: number; minutes?: number };

export interface DemoComment {
  /** "asha", or "asha's mask". */
  by: string;
  text: string;
  likes?: string[];
  replies?: DemoComment[];
}

export interface DemoCard {
  by: string;
  age: Age;
  title: string;
  description?: string;
  tags?: string[];
  zone?: string;
  pictures?: string[];
  attachments?: { type: MediaKind; url: string; name: string }[];
  likes?: string[];
  dislikes?: string[];
  comments?: DemoComment[];
  /** Options with the members who chose them. */
  options?: { text: string; by?: string; votes?: string[] }[];
  ratings?: Record<string, number | null>;
  results?: { title: string; link: string; excerpt: string; picture?: string }[];
  columns?: Partial<Omit<CardRow, 'id'>>;
}

const post = { type: 'Story.Post' } as const;
const poll = { type: 'Story.Poll', poll_type: 'poll' } as const;
const question = { type: 'Story.Poll', poll_type: 'recommend' } as const;
const asksRating = { type: 'Story.Review', review_type: 'get_feedback' } as const;
const givesRating = { type: 'Story.Review', review_type: 'give_feedback' } as const;

const cards: DemoCard[] = [
  {
    by: 'meera', age: { minutes: 1 }, columns: post, tags: ['bengaluru', 'running'],
    title: 'The lake path is open again! Who joins me for a slow five kilometres tomorrow at six?',
    likes: ['ravi', 'gurpreet'], comments: [{ by: 'gurpreet', text: 'Slow is my middle name. Count me in.' }],
  },
  {
    by: 'ravi', age: { minutes: 25 }, columns: question, tags: ['food', 'bengaluru'],
    title: 'Where do you get filter coffee worth getting up for?',
    options: [
      { text: 'The counter behind the old market', by: 'noor', votes: ['noor', 'meera', 'lakshmi'] },
      { text: 'My grandmother. No, you are not invited.', by: 'ben', votes: ['ben', 'fatima'] },
      { text: 'Any place where they still use brass', by: 'asha', votes: ['asha'] },
    ],
    likes: ['asha', 'meera'],
  },
  {
    by: 'fatima', age: { hours: 2 }, columns: post, tags: ['architecture', 'photography', 'design'],
    title: 'Finished: a courtyard school for 200 children',
    description: 'Two years, one monsoon too many and a budget that shrank twice. The classrooms face north, the walls are local stone, and the rain runs into a tank under the playground.\n\nThe children have already found the best hiding place. We had not planned it.',
    pictures: ['scene-city', 'scene-hills', 'scene-plant', 'scene-books', 'scene-art'],
    likes: ['asha', 'ben', 'meera', 'noor', 'lakshmi'],
    comments: [
      { by: 'ben', text: 'How deep is the tank?', replies: [{ by: 'fatima', text: 'Three metres. It was full in August.' }, { by: 'ben', text: 'Impressive!' }] },
      { by: "meera's mask", text: 'I would have stayed at school for this.', likes: ['asha', 'fatima'] },
      { by: 'asha', text: 'Beautiful, @{fatima}. Can we visit with the Design Circle?' },
      { by: 'fatima', text: 'Any Saturday!' },
      { by: 'noor', text: 'The light in the third picture…' },
      { by: 'chitra', text: 'Write-up here: https://courtyard.example.org/rain-school', likes: ['fatima'] },
    ],
  },
  {
    by: 'asha', age: { hours: 5 }, columns: poll, tags: ['design', 'startups'],
    title: 'Our next meet-up: what should we talk about?',
    options: [
      { text: 'Designing for slow networks', votes: ['meera', 'ben', 'fatima'] },
      { text: 'Pricing your first product', votes: ['ravi'] },
      { text: 'Portfolio evening', votes: ['noor', 'chitra'] },
      { text: 'Any other' },
    ],
    comments: [{ by: 'ravi', text: 'I bring snacks, whatever wins.' }],
  },
  {
    by: 'chitra', age: { hours: 9 }, columns: asksRating, tags: ['data', 'writing'],
    title: 'How clear is this chart? 0 is fog, 10 is glass.',
    description: 'It shows the tide at the harbour over one year. I want my father to understand it without asking me.',
    pictures: ['scene-sea'], ratings: { meera: 8, ben: 7, lakshmi: 4, fatima: 9, noor: null },
  },
  {
    by: 'gurpreet', age: { hours: 20 }, columns: { ...post, audience: 'allmembers' }, zone: 'Sunday Riders',
    title: 'Sunday: meet at the water tower at six. Lights on, tyres full, excuses at home.', likes: ['ben'],
  },
  {
    by: 'noor', age: { days: 1, hours: 3 }, columns: givesRating, tags: ['books'],
    title: '“The Salt Road”: nine out of ten, and one for the ending',
    description: 'A quiet book about a loud family. Available in the main library, second floor, next to the broken lamp.',
    ratings: { noor: 9, lakshmi: 10, asha: 8, chitra: 6 }, comments: [{ by: 'lakshmi', text: 'The ending is the best part!' }],
  },
  {
    by: 'ravi', age: { days: 1, hours: 8 }, tags: ['food', 'gardening'],
    title: 'A kitchen garden on a balcony: what grew and what gave up',
    description: 'Curry leaves love neglect. Basil does not.',
    columns: {
      type: 'Story.Article', link: 'https://balcony.example.org/kitchen-garden', domain: 'balcony.example.org', cover_image: '/demo/scene-plant.svg',
    },
    likes: ['asha'], dislikes: ['ben'],
  },
  {
    by: 'lakshmi', age: { days: 2 }, columns: { type: 'Story.Discover' }, tags: ['books', 'bengaluru'],
    title: 'Walks through the old city',
    results: ['Markets before sunrise', 'The forgotten step wells', 'Three houses with a story', 'A river under the road'].map((title, n) => ({
      title, link: `https://walks.example.org/${title.toLowerCase().replaceAll(' ', '-')}`, picture: n % 2 ? undefined : 'scene-city',
      excerpt: 'Two hours on foot, with places to sit and something to eat on the way.',
    })),
  },
  {
    by: "meera's mask", age: { days: 2, hours: 6 }, columns: post, tags: ['hiring', 'mentoring'],
    title: 'I turned down a promotion today and feel lighter. Has anybody regretted that later?',
    likes: ['asha', 'noor', 'fatima'], comments: [{ by: 'lakshmi', text: 'Never. I got twenty good years of teaching for it.' }, { by: "asha's mask", text: 'Not once.' }],
  },
  {
    by: 'ben', age: { days: 3 }, columns: post,
    title: 'Found at the harbour: a grey umbrella and one very calm tortoise. Owners, please write to me.', pictures: ['scene-sea'],
  },
  {
    by: 'asha', age: { days: 4 }, columns: post, zone: 'Design Circle', tags: ['design'],
    title: 'Draft of the new logo. Be kind, then be honest.', pictures: ['scene-art'],
    comments: [{ by: 'fatima', text: 'The curve wants to be a circle. Let it.' }],
  },
  {
    by: 'noor', age: { days: 6 }, columns: post, tags: ['काम', 'books'],
    title: 'पुस्तकालय में हिंदी की नई किताबें आ गई हैं 📚 कौन पहले पढ़ना चाहता है?', likes: ['asha', 'lakshmi'],
  },
  {
    by: 'asha', age: { days: 9 }, columns: question, tags: ['mentoring', 'design'],
    title: 'Which exercise taught you most when you began to draw?',
  },
  {
    by: 'chitra', age: { days: 16 }, columns: post, tags: ['c++', 'nightsky'],
    title: 'My telescope tracks the moon now. <b>Bold</b> claim, {small} program: https://moon.example.org/tracker',
  },
  {
    by: 'gurpreet', age: { days: 40 }, columns: asksRating, tags: ['cycling'],
    title: 'Rate this route: 60 km, two climbs, one tea stall', ratings: { ben: 10, asha: 2, ravi: 1 },
  },
];

export function seedCards(seed: Seed): void {
  // Oldest first, so that ids rise with time.
  for (const card of cards.toReversed()) addCard(seed, card);
}

export function addCard(seed: Seed, card: DemoCard): number {
  const { db } = seed;
  const zone_id = card.zone ? zoneNamed(seed, card.zone) : null;
  const isPrivate = zone_id !== null && db.value('SELECT zone_type FROM zones WHERE id = ?', [zone_id]) === 'PRIVATE';
  const published_at = ago(seed, card.age);
  const title = withMentions(seed, card.title);
  const description = withMentions(seed, card.description ?? '');
  const pictures = (card.pictures ?? []).map(name => ({ type: 'image', url: `/demo/${name}.svg`, name: 'name_image' }));
  const id = db.insert('cards', {
    type: 'Story.Post', author_id: identityNamed(seed, card.by), published_at, title, description,
    attachments: JSON.stringify([...pictures, ...card.attachments ?? []]),
    link_preview: linkPreviewFor(card.title, card.description ?? ''),
    zone_id, private_zone_id: isPrivate ? zone_id : null,
    channel: randomName(), demo: 1,
    ...card.columns,
  });
  (card.tags ?? []).forEach((tag, position) => db.insert('card_hashtags', { card_id: id, hashtag_id: hashtagNamed(seed, tag), position }));
  indexCard(db, id);
  for (const [reaction, members] of [['LIKE', card.likes], ['DISLIKE', card.dislikes]] as const) {
    for (const key of members ?? []) db.insert('card_reactions', { card_id: id, member_id: memberNamed(seed, key), reaction });
  }
  for (const option of card.options ?? []) {
    const option_id = db.insert('poll_options', { card_id: id, author_id: identityNamed(seed, option.by ?? card.by), name: option.text });
    for (const key of option.votes ?? []) db.insert('poll_votes', { option_id, member_id: memberNamed(seed, key) });
  }
  for (const [key, value] of Object.entries(card.ratings ?? {})) db.insert('ratings', { card_id: id, member_id: memberNamed(seed, key), value });
  (card.results ?? []).forEach(({ title, link, excerpt, picture }, position) => db.insert('discover_results', {
    card_id: id, position, title, link, excerpt, domain: new URL(link).hostname, cover_image: picture ? `/demo/${picture}.svg` : null,
  }));
  addComments(seed, id, published_at, card.comments ?? []);
  return id;
}

/** Spreads the conversation over the time since the card appeared. */
function addComments(seed: Seed, cardId: number, since: number, comments: DemoComment[], parentId: number | null = null): void {
  const step = (seed.now - since) / (comments.length + 1);
  comments.forEach((comment, order) => {
    const created_at = Math.floor(since + step * (order + 1));
    const id = seed.db.insert('comments', {
      card_id: cardId, parent_id: parentId, author_id: identityNamed(seed, comment.by), created_at,
      description: withMentions(seed, comment.text), link_preview: linkPreviewFor(comment.text),
    });
    for (const key of comment.likes ?? []) seed.db.insert('comment_reactions', { comment_id: id, member_id: memberNamed(seed, key), reaction: 'LIKE' });
    addComments(seed, cardId, created_at, comment.replies ?? [], id);
  });
}

/** "asha" is the member, "asha's mask" the mask. */
export function identityNamed(seed: Seed, by: string): number {
  return by.endsWith("'s mask") ? -memberNamed(seed, by.slice(0, -7)) : memberNamed(seed, by);
}

/** `@{fatima}` becomes a mention. */
export function withMentions(seed: Seed, text: string): string {
  return text.replace(/@\{([^}]+)\}/g, (_typed, by) => mention(identityNamed(seed, by)));
}
