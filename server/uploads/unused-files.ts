import { readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { FastifyInstance } from 'fastify';
import type { Community } from '../community.ts';
import { day, hour } from '../community/times.ts';
import type { Database } from '../data/database.ts';
import { listValue } from '../data/database.ts';

/** Everything that can show a file, with its address somewhere in the text. */
const places = [
  `SELECT attachments || coalesce(cover_image, '') FROM cards
    WHERE (attachments <> '[]' OR cover_image IS NOT NULL) AND deleted_at IS NULL`,
  `SELECT comments.attachments FROM comments JOIN cards ON cards.id = card_id
    WHERE comments.attachments <> '[]' AND deleted_at IS NULL`,
  "SELECT attachments FROM messages WHERE attachments <> '[]'",
  'SELECT image FROM identities WHERE image IS NOT NULL',
  "SELECT concat_ws(' ', thumbnail_image, image, landscape_image, master_invite_attachment) FROM zones",
  'SELECT cover_image FROM discover_results WHERE cover_image IS NOT NULL',
  'SELECT content FROM flash_cards',
  'SELECT content FROM requests',
  'SELECT value FROM settings',
];

export function tidyUploads(app: FastifyInstance, community: Community): void {
  let work: Promise<void> | undefined;
  const tidy = () => {
    work = removeUnusedFiles(community).catch(error => community.print(`Unused files can't be removed: ${error}`));
  };
  const timer = setInterval(tidy, hour).unref();
  app.addHook('onListen', async () => tidy());
  app.addHook('preClose', async () => {
    clearInterval(timer);
    await work;
  });
}

/**
 * Removes what nothing has shown for a day: pictures of deleted cards, former profile pictures, uploads that were given up.
 * The day leaves time to whoever is still writing the card for a file.
 */
async function removeUnusedFiles(community: Community): Promise<void> {
  const { db, uploadsFolder } = community;
  db.transaction(() => forgetUnused(db, Date.now()));
  // Also what a request has left behind that was refused after all, and nothing that somebody else has put there.
  const files = (await readdir(uploadsFolder)).filter(name => /^\w{20}(\.\w+)?$/.test(name));
  // Asked for last: a file that comes meanwhile is in neither list, or in both.
  const known = new Set(db.column<string>('SELECT name FROM uploads'));
  for (const name of files) {
    if (!known.has(name)) await rm(join(uploadsFolder, name), { force: true });
  }
}

function forgetUnused(db: Database, now: number): void {
  const shown = new Set<string>();
  for (const place of places) {
    for (const text of db.column<string>(place)) {
      for (const [, name] of text.matchAll(/(?:\/uploads\/|token=)([\w.]+)/g)) shown.add(name);
    }
  }
  const files = db.all<{ name: string; unused_since: number | null }>(
    'SELECT name, unused_since FROM uploads WHERE expires_at IS NULL',
  );
  const changed = files.filter(({ name, unused_since }) => shown.has(name) === (unused_since !== null));
  db.run(
    `UPDATE uploads SET unused_since = CASE WHEN unused_since IS NULL THEN :now END
      WHERE name IN (SELECT value FROM json_each(:names))`,
    { now, names: listValue(changed.map(({ name }) => name)) },
  );
  db.run('DELETE FROM uploads WHERE unused_since <= ?', [now - day]);
}
