import { day, hour } from '../community/times.ts';
import type { Database } from '../data/database.ts';

/** What the themes of the demo community share while it is filled. */
export interface Seed {
  db: Database;
  now: number;
}

const minute = 60_000;

/** A moment before the start: `ago(seed, { days: 2, hours: 3 })`. */
export function ago(seed: Seed, time: { days?: number; hours?: number; minutes?: number }): number {
  return seed.now - (time.days ?? 0) * day - (time.hours ?? 0) * hour - (time.minutes ?? 0) * minute;
}

/** A member by the first part of the address: "asha". */
export function memberNamed({ db }: Seed, key: string): number {
  const id = db.value<number>('SELECT id FROM members WHERE email = ?', [`${key}@example.org`]);
  if (!id) throw new Error(`The demo community has no ${key}`);
  return id;
}
