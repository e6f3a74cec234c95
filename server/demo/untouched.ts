import type { Community } from '../community.ts';
import type { Database } from '../data/database.ts';
import type { Seed } from './seed.ts';

/*
 * Cards, zones and chats of the demo community keep their ages until a member does something with them: then an event
 * goes out on their channel, and the channel leaves the table `demo_untouched`.
 */

const untouched = 'channel IN (SELECT channel FROM demo_untouched)';
/** A card moves together with those that share it, or a copy would be older than what it shows. */
const cards = `SELECT id FROM cards WHERE coalesce(original_card_id, id) NOT IN (
  SELECT coalesce(original_card_id, id) FROM cards WHERE NOT ${untouched})`;
const zones = `SELECT id FROM zones WHERE ${untouched}`;
const chats = `SELECT id FROM chats WHERE ${untouched}`;

/** From now on all that stands in the database moves with the date. */
export function keepDates({ db }: Seed): void {
  for (const table of ['cards', 'zones', 'chats']) db.run(`INSERT INTO demo_untouched SELECT channel FROM ${table}`);
}

/** Lets go of what a member touches from now on. */
export function watchTouches({ db, channels }: Community): void {
  // A message to a large zone goes out on thousands of channels at once; most have never been in the table.
  const kept = new Set(db.column<string>('SELECT channel FROM demo_untouched'));
  channels.watch(channel => {
    if (kept.delete(channel)) db.run('DELETE FROM demo_untouched WHERE channel = ?', [channel]);
  });
}

/** Moves what nobody has touched, together with all that hangs on it. */
export function moveDates(db: Database, by: number): void {
  db.run(`UPDATE comments SET created_at = created_at + ? WHERE card_id IN (${cards})`, [by]);
  db.run(`UPDATE notifications SET created_at = created_at + ? WHERE card_id IN (${cards}) OR zone_id IN (${zones})`, [
    by,
  ]);
  db.run(`UPDATE cards SET published_at = published_at + ? WHERE id IN (${cards})`, [by]);
  db.run(
    `UPDATE messages SET sent_at = sent_at + :by, deleted_at = deleted_at + :by
    WHERE chat_id IN (${chats}) OR zone_id IN (${zones})`,
    { by },
  );
  db.run(`UPDATE meetings SET started_at = started_at + ? WHERE zone_id IN (${zones})`, [by]);
  db.run(
    `UPDATE zones SET created_at = created_at + :by, deleted_at = deleted_at + :by,
    expires_at = datetime(expires_at, (:by / 1000) || ' seconds') WHERE ${untouched}`,
    { by },
  );
}
