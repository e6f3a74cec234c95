import { readSetting, writeSetting } from '../community/settings.ts';
import type { Database } from '../data/database.ts';
import { seedCards } from './cards.ts';
import { seedChats } from './chats.ts';
import { seedHashtags } from './hashtags.ts';
import { seedMembers } from './members.ts';
import { seedNotifications } from './notifications.ts';
import { seedPrompts } from './prompts.ts';
import type { Seed } from './seed.ts';
import { seedSettings } from './settings.ts';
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
];

/** Fills an empty database; later starts let the untouched records keep their ages. */
export function prepareDemo(db: Database): void {
  db.transaction(() => {
    const now = Date.now();
    const filledAt = readSetting<number>(db, 'demo_clock');
    if (filledAt !== undefined) {
      moveDates(db, now - filledAt);
    } else if (db.value('SELECT 1 FROM members') === undefined) {
      for (const theme of themes) theme({ db, now });
    }
    writeSetting(db, 'demo_clock', now);
  });
}

const untouched = {
  cards: 'SELECT id FROM cards WHERE demo = 1',
  zones: 'SELECT id FROM zones WHERE demo = 1',
  chats: 'SELECT id FROM chats WHERE demo = 1',
};

/** Moves what nobody has touched, together with all that hangs on it. */
function moveDates(db: Database, by: number): void {
  db.run(`UPDATE comments SET created_at = created_at + ? WHERE card_id IN (${untouched.cards})`, [by]);
  db.run(
    `UPDATE notifications SET created_at = created_at + ? WHERE card_id IN (${untouched.cards}) OR zone_id IN (${untouched.zones})`,
    [by],
  );
  db.run('UPDATE cards SET published_at = published_at + ? WHERE demo = 1', [by]);
  db.run(
    `UPDATE messages SET sent_at = sent_at + :by, deleted_at = deleted_at + :by
    WHERE chat_id IN (${untouched.chats}) OR zone_id IN (${untouched.zones})`,
    { by },
  );
  db.run(`UPDATE meetings SET started_at = started_at + ? WHERE zone_id IN (${untouched.zones})`, [by]);
  db.run(
    `UPDATE zones SET created_at = created_at + :by, deleted_at = deleted_at + :by,
    expires_at = datetime(expires_at, (:by / 1000) || ' seconds') WHERE demo = 1`,
    { by },
  );
}
