import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { Database } from '../data/database.ts';
import { Outbox } from '../realtime/outbox.ts';
import { prepareDemo } from './demo.ts';
import { day } from './seed.ts';

test('a later start keeps the ages of untouched cards and the dates of touched ones', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'merrow-'));
  const db = new Database(folder);
  prepareDemo(db);
  const published = () => db.column<number>('SELECT published_at FROM cards ORDER BY id');
  const commented = () => db.value<number>('SELECT created_at FROM comments ORDER BY id DESC LIMIT 1')!;
  const [before, comment] = [published(), commented()];
  new Outbox({ db, channels: { send() {} } } as unknown as ConstructorParameters<typeof Outbox>[0]).card(1);

  // As if the first start had been a month ago.
  db.run("UPDATE settings SET value = value - ? WHERE name = 'demo_clock'", [30 * day]);
  prepareDemo(db);
  const moved = published().map((time, n) => Math.round((time - before[n]) / day));
  expect(moved).toEqual([0, ...Array(before.length - 1).fill(30)]);
  expect(Math.round((commented() - comment) / day)).toBe(30);

  db.close();
  await rm(folder, { recursive: true });
});
