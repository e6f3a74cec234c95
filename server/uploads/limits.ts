import { statfsSync } from 'node:fs';
import { LARGEST_FILE } from '../../src/records/media.ts';
import type { Community } from '../community.ts';
import { Refusal, tooLarge } from '../http/refusal.ts';

/** In megabytes, like the request with pictures in it. */
export const largestPicture = 15;

export const wrongFormat = { english: 'Invalid file format', hindi: 'फ़ाइल का फ़ॉर्मैट सही नहीं है' };

/**
 * Files end before the disk does: without room for the database nobody could write a word any more. Those of nobody that the server knows
 * end earlier, so that strangers can't take the room of the members.
 */
export function refuseWithoutRoom(
  { uploadsFolder, print }: Community,
  byMember: boolean,
  free = freeIn(uploadsFolder),
): void {
  const gigabytes = byMember ? 1 : 3;
  if (free >= gigabytes * 2 ** 30) return;
  // Members are told in words, and only those who run the community can do something about it.
  print(`A file was refused: the disk has less than ${gigabytes} GB left, which is kept for the database`);
  const words = {
    english: 'Sorry, there is no room for further files',
    hindi: 'माफ़ कीजिए, और फ़ाइलों के लिए जगह नहीं बची है',
  };
  throw new Refusal(words, 413);
}

function freeIn(folder: string): number {
  const { bavail, bsize } = statfsSync(folder);
  return bavail * bsize;
}

export function refuseLarger(size: number, megabytes = LARGEST_FILE): void {
  if (size > megabytes * 2 ** 20) throw new Refusal(tooLarge(megabytes), 413);
}
