/*
 * Checks that two ways of reading a feed, feedFromNewest and feedFromSources, give equal pages to
 * everybody in the demo data who follows a hashtag. They read as themselves, not as masks.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { Database } from '../data/database.ts';
import { prepareDemo } from '../demo/demo.ts';
import { feedFromNewest, feedFromSources } from './feed.ts';

test('a feed has the same cards in the same order, whichever way it is read', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'merrow-'));
  const db = new Database(folder);
  prepareDemo(db);
  const followers = db.column<number>('SELECT DISTINCT member_id FROM hashtag_follows');
  for (const memberId of followers) {
    const viewer = {
      memberId,
      identityId: memberId,
      masked: false,
      sessionId: 0,
      language: 'english',
      origin: '',
    } as const;
    // With pages of 10 these are cards 1 to 10, 11 to 20 and 31 to 40.
    for (const skip of [0, 10, 30]) {
      const expected = feedFromNewest(db, viewer, skip, 10);
      expect(feedFromSources(db, viewer, skip, 10), `member ${memberId} from ${skip}`).toEqual(expected);
    }
  }
  db.close();
  await rm(folder, { recursive: true });
});
