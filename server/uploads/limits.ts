import { statfsSync } from 'node:fs';
import type { Community } from '../community.ts';
import { Refusal } from '../http/refusal.ts';

const megabytes = 500;

/** Files end before the disk does: without room for the database nobody could write a word any more. */
export function refuseWithoutRoom({ uploadsFolder }: Community, least = 2 ** 30): void {
  const { bavail, bsize } = statfsSync(uploadsFolder);
  if (bavail * bsize < least) throw new Refusal('Sorry, there is no room for further files', 413);
}

export function refuseLarger(size: number): void {
  if (size > megabytes * 2 ** 20) throw new Refusal(`Sorry, this is larger than ${megabytes} MB`, 413);
}
