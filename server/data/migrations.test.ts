import { mkdtemp, rm } from 'node:fs/promises';
import { readdirSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { expect, test } from 'vitest';
import { ownerOf } from '../community/sign-in-names.ts';
import { Database } from './database.ts';

const folder = join(import.meta.dirname, 'migrations');

/** A database as it was before a migration. */
function earlier(dataDir: string, migration: string): DatabaseSync {
  const db = new DatabaseSync(join(dataDir, 'community.sqlite'));
  db.exec('CREATE TABLE migrations (name TEXT PRIMARY KEY, applied_at INTEGER NOT NULL) STRICT');
  for (const name of readdirSync(folder).sort()) {
    if (name >= migration) break;
    db.exec(readFileSync(join(folder, name), 'utf8'));
    db.prepare('INSERT INTO migrations VALUES (?, 0)').run(name);
  }
  return db;
}

test('whoever could sign in before names had to be confirmed still can', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'merrow-'));
  const before = earlier(dataDir, '018-proven-names.sql');
  const cards = ['+91-9822200001', '98222 00002', '0', ''];
  cards.forEach((number, n) => {
    before
      .prepare('INSERT INTO members (id, email, created_at, channel) VALUES (?, ?, 0, ?)')
      .run(n + 1, n ? `m${n + 1}@example.org` : null, `${n}`);
    before
      .prepare('INSERT INTO identities (id, member_id, public_id, mobile_number, invite_code) VALUES (?, ?, ?, ?, ?)')
      .run(n + 1, n + 1, `${n + 1}`, number, `${n}`);
  });
  before.close();

  const db = new Database(dataDir);
  expect(ownerOf(db, '+91-9822200001')).toBe(1);
  expect(ownerOf(db, 'm2@example.org')).toBe(2);
  expect(db.column('SELECT id FROM members WHERE phone IS NOT NULL')).toEqual([1]);
  db.close();
  await rm(dataDir, { recursive: true });
});
