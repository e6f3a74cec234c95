import { statfsSync } from 'node:fs';
import { LARGEST_FILE } from '../../src/records/media.ts';
import type { Community } from '../community.ts';
import { Refusal, tooLarge } from '../http/refusal.ts';

/** In megabytes, like the request with pictures in it. */
export const largestPicture = 15;

export const wrongFormat = { english: 'Invalid file format', hindi: 'फ़ाइल का फ़ॉर्मैट सही नहीं है' };

/** Files end before the disk does: without room for the database nobody could write a word any more. */
export function refuseWithoutRoom({ uploadsFolder, print }: Community, least = 2 ** 30): void {
  const { bavail, bsize } = statfsSync(uploadsFolder);
  if (bavail * bsize >= least) return;
  // Members are told in words, and only those who run the community can do something about it.
  print('A file was refused: the disk has less than 1 GB left, which is kept for the database');
  const words = {
    english: 'Sorry, there is no room for further files',
    hindi: 'माफ़ कीजिए, और फ़ाइलों के लिए जगह नहीं बची है',
  };
  throw new Refusal(words, 413);
}

export function refuseLarger(size: number, megabytes = LARGEST_FILE): void {
  if (size > megabytes * 2 ** 20) throw new Refusal(tooLarge(megabytes), 413);
}
