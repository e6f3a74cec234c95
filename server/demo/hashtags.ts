import type { Category } from '../../src/records/common.ts';
import { ago, memberNamed } from './seed.ts';
import type { Seed } from './seed.ts';

const tags: Record<Category | 'NONE', string[]> = {
  WORK: ['design', 'startups', 'architecture', 'data', 'engineering', 'hiring', 'mentoring', 'writing', 'r&d', 'c++', 'accounts', 'teaching'],
  LIFE: ['food', 'cycling', 'music', 'chess', 'books', 'gardening', 'running', 'travel', 'काम'],
  BOTH: ['bengaluru', 'photography'],
  NONE: ['rainwater', 'secondhand', 'nightsky'],
};

const followed: Record<string, string[]> = {
  asha: ['design', 'startups', 'writing', 'r&d', 'mentoring', 'food', 'books', 'cycling', 'bengaluru', 'nightsky'],
  ben: ['engineering', 'architecture', 'cycling', 'bengaluru'],
  chitra: ['data', 'c++', 'books', 'nightsky'],
  lakshmi: ['teaching', 'books', 'music', 'writing'],
  meera: ['engineering', 'c++', 'hiring', 'running', 'bengaluru', 'design'],
  ravi: ['food', 'gardening', 'bengaluru', 'startups'],
  fatima: ['architecture', 'design', 'photography', 'travel'],
  gurpreet: ['cycling', 'running', 'food'],
  noor: ['books', 'writing', 'काम', 'music'],
};

export function seedHashtags(seed: Seed): void {
  const { db } = seed;
  let age = 200;
  for (const [category, names] of Object.entries(tags)) {
    for (const name of names) {
      db.insert('hashtags', {
        name,
        folded: name.toLowerCase(),
        category: category === 'NONE' ? '' : category,
        created_by: memberNamed(seed, 'asha'),
        created_at: ago(seed, { days: age -= 5 }),
      });
    }
  }
  for (const [key, names] of Object.entries(followed)) {
    names.forEach((name, order) => db.insert('hashtag_follows', {
      member_id: memberNamed(seed, key), hashtag_id: hashtagNamed(seed, name), followed_at: ago(seed, { days: 40 - order }),
    }));
  }
}

export function hashtagNamed({ db }: Seed, name: string): number {
  const id = db.value<number>('SELECT id FROM hashtags WHERE name = ?', [name]);
  if (!id) throw new Error(`The demo community has no #${name}`);
  return id;
}
