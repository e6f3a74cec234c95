import { existsSync } from 'node:fs';
import type { FastifyInstance } from 'fastify';
import type { Community } from '../community.ts';
import { readSetting, writeSetting } from '../community/settings.ts';
import { Database, databaseIn } from '../data/database.ts';
import { keepDoorOpen } from './accounts.ts';
import { seedCards } from './cards.ts';
import { seedChats } from './chats.ts';
import { serveDemoFiles } from './files.ts';
import { seedHashtags } from './hashtags.ts';
import { seedMembers } from './members.ts';
import { seedNotifications } from './notifications.ts';
import { seedPrompts } from './prompts.ts';
import type { Seed } from './seed.ts';
import { seedSettings } from './settings.ts';
import { keepDates, moveDates, watchTouches } from './untouched.ts';
import { seedZones } from './zones.ts';

/** One function per theme. Later ones find what earlier ones have made. */
const themes: ((seed: Seed) => void)[] = [
  seedSettings,
  seedMembers,
  seedHashtags,
  seedZones,
  seedCards,
  seedPrompts,
  seedChats,
  seedNotifications,
  keepDates,
];

const clock = 'demo_clock';

/**
 * A community to look around in. It fills a new one and stays beside it: with pictures of its own, a code that opens its
 * members' accounts, and dates that stay fresh. A community that began without it is left alone.
 */
export function demo(app: FastifyInstance, community: Community): void {
  prepareDemo(community.db);
  if (!isDemo(community.db)) return;
  serveDemoFiles(app);
  keepDoorOpen(app, community.db);
  watchTouches(community);
}

/** Fills a new database; later starts let the untouched records keep their ages. */
export function prepareDemo(db: Database): void {
  db.transaction(() => {
    const now = Date.now();
    const begun = readSetting(db, 'config') !== undefined;
    if (begun && !isDemo(db)) return;
    if (begun) moveDates(db, now - readSetting<number>(db, clock)!);
    else for (const theme of themes) theme({ db, now });
    writeSetting(db, clock, now);
  });
}

function isDemo(db: Database): boolean {
  return readSetting(db, clock) !== undefined;
}

/** What a folder holds: nothing yet, the demo, or a community of its own, with or without members. */
export function communityIn(dataDir: string): 'none' | 'demo' | 'own' | 'own, without members' {
  if (!existsSync(databaseIn(dataDir))) return 'none';
  const db = new Database(dataDir);
  try {
    if (isDemo(db)) return 'demo';
    return db.value('SELECT 1 FROM members') ? 'own' : 'own, without members';
  } finally {
    db.close();
  }
}
