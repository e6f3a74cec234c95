/*
 * Writes cards with their tags, answers, comments and reactions into the database, from stories
 * that name people, zones and tags by key. `seedCards` sorts the stories by time and hands them to
 * `addCard`, which inserts the card row first because the rest refers to its id. The shared `Seed`
 * carries the database and the present time through all of it.
 */
import { indexCard } from '../community/card-search.ts';
import { mention } from '../community/mentions.ts';
import { randomName } from '../community/secrets.ts';
import { day } from '../community/times.ts';
import { addressOf, articlePreview, pictureOf } from './articles.ts';
import { hashtagNamed } from './hashtags.ts';
import { ago, memberNamed } from './seed.ts';
import type { Seed } from './seed.ts';
import { articles } from './stories/articles.ts';
import type { Article } from './stories/articles.ts';
import { campus } from './stories/campus.ts';
import type { DemoCard, DemoComment } from './stories/card.ts';
import { inZones } from './stories/in-zones.ts';
import { thisWeek } from './stories/this-week.ts';
import { thisYear } from './stories/this-year.ts';
import { today } from './stories/today.ts';
import { zoneNamed } from './zones.ts';

export function seedCards(seed: Seed): void {
  // Oldest first, so that ids rise with time.
  const cards = [...today, campus, ...thisWeek, ...thisYear, ...inZones].toSorted(
    (a, b) => ago(seed, a.age) - ago(seed, b.age),
  );
  // A card with `again` finds the card that it shares in the database, so that one has to be older
  // and already inserted.
  for (const card of cards) addCard(seed, card);
}

export function addCard(seed: Seed, card: DemoCard): number {
  const { db } = seed;
  const zone_id = card.zone ? zoneNamed(seed, card.zone) : null;
  const isPrivate = zone_id !== null && db.value('SELECT zone_type FROM zones WHERE id = ?', [zone_id]) === 'PRIVATE';
  const published_at = ago(seed, card.age);
  // `card.columns` is spread last, so a story can overrule the columns set before it, also the
  // texts from `firstCard` or `written`.
  const id = db.insert('cards', {
    type: 'Story.Post',
    author_id: identityNamed(seed, card.by),
    published_at,
    link_preview: articlePreview([card.title, card.description].join(' ')),
    zone_id,
    private_zone_id: isPrivate ? zone_id : null,
    channel: randomName(),
    ...(card.again ? firstCard(seed, card.again) : written(seed, card)),
    ...card.columns,
  });
  (card.tags ?? []).forEach((tag, position) =>
    db.insert('card_hashtags', { card_id: id, hashtag_id: hashtagNamed(seed, tag), position }),
  );
  // Gets the id alone, so of this card it can read just what is stored by now: the row and its
  // tags.
  indexCard(db, id);
  // Cards come oldest first, so the newest pinned card of a zone stays. Without a zone the id is
  // null, which equals no row, and nothing is updated.
  if (card.pinned) db.run('UPDATE zones SET pinned_card_id = ? WHERE id = ?', [id, zone_id]);
  addAnswers(seed, id, card);
  addComments(seed, id, published_at, card.comments ?? []);
  return id;
}

function written(seed: Seed, { title = '', description = '', pictures, attachments = [] }: DemoCard) {
  return {
    title: withMentions(seed, title),
    description: withMentions(seed, description),
    attachments: JSON.stringify([...images(pictures), ...attachments]),
  };
}

/** A card shared again: its texts in one, as the app sends them. */
function firstCard({ db }: Seed, title: string) {
  const first = db.one<{ id: number; title: string; description: string; attachments: string }>(
    'SELECT id, title, description, attachments FROM cards WHERE title = ?',
    [title],
  );
  // A mistyped title or a card that is not older than its repetition ends the seeding here.
  if (!first) throw new Error(`The demo community has no card "${title}"`);
  return {
    title: first.description ? `${first.title}. ${first.description}` : first.title,
    attachments: first.attachments,
    original_card_id: first.id,
  };
}

function addAnswers(seed: Seed, card_id: number, card: DemoCard): void {
  const { db } = seed;
  react(seed, 'card_reactions', { card_id }, card);
  // An option without its own `by` belongs to the author of the card. Votes and ratings go through
  // `memberNamed`, so a mask cannot cast them.
  for (const option of card.options ?? []) {
    const author_id = identityNamed(seed, option.by ?? card.by);
    const option_id = db.insert('poll_options', { card_id, author_id, name: option.text });
    for (const key of option.votes ?? []) db.insert('poll_votes', { option_id, member_id: memberNamed(seed, key) });
  }
  for (const [key, value] of Object.entries(card.ratings ?? {})) {
    db.insert('ratings', { card_id, member_id: memberNamed(seed, key), value });
  }
  const { results } = card;
  if (!results) return;
  const { site, parts = [] }: Article = articles[results];
  parts.forEach(({ title, text, picture }, position) => {
    db.insert('discover_results', {
      card_id,
      position,
      title,
      link: addressOf(results, title),
      excerpt: text,
      domain: site,
      cover_image: pictureOf(picture),
    });
  });
}

/** Spreads a conversation over the days after the card appeared. */
function addComments(
  seed: Seed,
  card_id: number,
  since: number,
  comments: DemoComment[],
  parent_id: number | null = null,
): void {
  // Two comments on a card ten days old give a step of 3 days / 3, so they come one and two days
  // after it. On a card six hours old they come after two and four hours. The `+ 1` keeps the last
  // comment before the present.
  const step = Math.min(seed.now - since, 3 * day) / (comments.length + 1);
  comments.forEach((comment, order) => {
    const created_at = Math.floor(since + step * (order + 1));
    const comment_id = seed.db.insert('comments', {
      card_id,
      parent_id,
      author_id: identityNamed(seed, comment.by),
      created_at,
      description: withMentions(seed, comment.text),
      attachments: JSON.stringify(images(comment.pictures)),
      link_preview: articlePreview(comment.text),
    });
    react(seed, 'comment_reactions', { comment_id }, comment);
    // Replies are spread from the time of their own comment, so none is older than what it
    // answers.
    addComments(seed, card_id, created_at, comment.replies ?? [], comment_id);
  });
}

/**
 * `to` holds the column and id of the target, which lets cards and comments share this code.
 */
function react(
  seed: Seed,
  table: string,
  to: Record<string, number>,
  by: { likes?: string[]; dislikes?: string[] },
): void {
  const add = (key: string, reaction: string) =>
    seed.db.insert(table, { ...to, member_id: memberNamed(seed, key), reaction });
  by.likes?.forEach(key => add(key, 'LIKE'));
  by.dislikes?.forEach(key => add(key, 'DISLIKE'));
}

function images(names: string[] = []) {
  return names.map(name => ({ type: 'image', url: `/demo/${name}.svg`, name: 'name_image' }));
}

/** "asha" is the member, "asha's mask" the mask. */
export function identityNamed(seed: Seed, by: string): number {
  // A mask is the negative id of its member: `asha's mask` loses its last seven characters, and if
  // `asha` has id 5, the result is -5.
  return by.endsWith("'s mask") ? -memberNamed(seed, by.slice(0, -7)) : memberNamed(seed, by);
}

/** `@{fatima}` becomes a mention. */
export function withMentions(seed: Seed, text: string): string {
  return text.replace(/@\{([^}]+)\}/g, (_typed, by) => mention(identityNamed(seed, by)));
}
