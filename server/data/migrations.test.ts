/*
 * Tests migrations on communities that already hold data. A test has `earlier` build a database
 * file up to, but without, the migration it names, fills it with rows in the old form and closes
 * it. Opening the same folder with Database then applies that migration and all later ones, so
 * expectations describe the newest state and not the one right after the named migration. Results
 * are read partly by SQL and partly through the functions that the server uses.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { readdirSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { expect, test } from 'vitest';
import { beginCommunity } from '../community/beginning.ts';
import { searchCards } from '../community/card-lists.ts';
import { findHashtag } from '../community/hashtags.ts';
import { People } from '../community/people.ts';
import { readConfig, readKept } from '../community/settings.ts';
import { ownerOf } from '../community/sign-in-names.ts';
import type { Viewer } from '../community/viewer.ts';
import { acceptInvitations } from '../community/zone-invitations.ts';
import type { Outbox } from '../realtime/outbox.ts';
import { Database } from './database.ts';

/**
 * The same folder from which Database takes its migrations.
 */
const folder = join(import.meta.dirname, 'migrations');

/** A database as it was before a migration. */
function earlier(dataDir: string, migration: string): DatabaseSync {
  // The name has to be the one that databaseIn gives; otherwise Database would begin an empty file
  // beside this one.
  const db = new DatabaseSync(join(dataDir, 'community.sqlite'));
  // Functions belong to a connection and aren't stored in the file, so this one needs its own
  // `fold` for SQL that calls it.
  db.function('fold', { deterministic: true }, text => String(text).toLowerCase());
  db.exec('CREATE TABLE migrations (name TEXT PRIMARY KEY, applied_at INTEGER NOT NULL) STRICT');
  for (const name of readdirSync(folder).sort()) {
    // Names are compared as text, which follows their order because the numbers have leading
    // zeros. The named migration itself is left for Database to apply.
    if (name >= migration) break;
    db.exec(readFileSync(join(folder, name), 'utf8'));
    // Database skips the names it finds here. Without this row it would run the same file a second
    // time.
    db.prepare('INSERT INTO migrations VALUES (?, 0)').run(name);
  }
  return db;
}

test('whoever could sign in before names had to be confirmed still can', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'merrow-'));
  const before = earlier(dataDir, '018-proven-names.sql');
  // A number with its country code, one without, a lone zero and an empty one. Only the first is
  // expected to become a phone to sign in with.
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
  // Members 2 to 4 get no phone from what stood on their cards, and member 2 still comes in by
  // email above.
  expect(db.column('SELECT id FROM members WHERE phone IS NOT NULL')).toEqual([1]);
  db.close();
  await rm(dataDir, { recursive: true });
});

test('what told whose mask it is goes from communities that have it already', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'merrow-'));
  const before = earlier(dataDir, '030-notification-ids.sql');
  // Identity 1 and its mask -1 belong to the same member. The title names both by id between
  // char(2) and char(3), while the old search_text holds the real name, through which a search
  // would have told whose mask wrote the card.
  before.exec(`
    INSERT INTO members (id, created_at, gender, country, membership_role, channel) VALUES (1, 0, 'female', 'India', 'alumni', '');
    INSERT INTO identities (id, member_id, public_id, name, invite_code)
      VALUES (1, 1, '1', 'Ásha', 'a'), (-1, 1, '_mask', 'Silent Kite', 'b');
    INSERT INTO cards (id, type, author_id, published_at, title, search_text, channel) VALUES
      (1, 'Story.Post', -1, 0, 'Is ' || char(2) || '-1' || char(3) || ' or ' || char(2) || 1 || char(3) || ' there?',
        'is @asha in disguise there?', '');
    INSERT INTO notifications (member_id, cause, card_id, created_at) VALUES (1, 'like', 1, 0), (1, 'vote', 1, 0);`);
  // An address whose file name is the parameter and whose token stays the same, so that the
  // expected address can be built by the same function.
  const film = (name: string) => `/v0/b/merrow/o/MerrowVidoes%2F${name}?alt=media&token=tokenOfTheFilm`;
  // Attachments are compared as text below, so the order of the keys counts as well.
  const sent = (...urls: string[]) => JSON.stringify(urls.map(url => ({ type: 'video', url, name: 'name_video' })));
  before
    .prepare('UPDATE cards SET attachments = ?')
    .run(
      sent('/uploads/plan', film('82g9k-Asha%20Menon%20PXL_20270101.mp4'), 'https://files.example.org/o/a%2Fb?token=c'),
    );
  before.close();

  const db = new Database(dataDir);
  // Only the film changes: its file name, which contained a person's name, gives way to the token
  // from its own address. The upload and the file elsewhere stay as they were.
  expect(db.value('SELECT attachments FROM cards')).toBe(
    sent('/uploads/plan', film('tokenOfTheFilm'), 'https://files.example.org/o/a%2Fb?token=c'),
  );
  // Mentions are now spelled with the name of the identity they point to, -1 as the mask and 1 as
  // the member. The last line is the author's name, here the mask's since author_id is -1.
  expect(db.value('SELECT search_text FROM cards')).toBe('is @silent kite or @ásha there?\n\n\nsilent kite');
  const ids = db.column<string>('SELECT public_id FROM notifications');
  // Two notifications about the same card at the same time must still get different ids.
  expect(new Set(ids).size).toBe(2);
  for (const id of ids) expect(id).toMatch(/^[0-9a-f]{20}$/);
  // The mask must keep the country it had. If it followed the member's profile, a change in both
  // at once would show that they belong together.
  db.run("UPDATE members SET country = 'Portugal'");
  expect(new People(db, { memberId: 2, origin: '' } as Viewer).get(-1)).toMatchObject({
    gender: 'female',
    country: 'India',
  });
  db.close();
  await rm(dataDir, { recursive: true });
});

test('who never filled in the card goes from lists and zones, and comes into these with it', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'merrow-'));
  const before = earlier(dataDir, '050-finished-cards.sql');
  // Bea is in the zone already, though her card was never finished; Ann's is complete.
  before.exec(`
    INSERT INTO zones (id, name, zone_type, created_at, channel, invite_code) VALUES (1, 'Books', 'PRIVATE', 0, '', '');
    INSERT INTO members (id, email, is_profile_complete, created_at, channel) VALUES
      (1, 'ann@example.org', 1, 0, 'a'), (2, 'bea@example.org', 0, 0, 'b');
    INSERT INTO identities (id, member_id, public_id, invite_code) VALUES (1, 1, '1', 'a'), (2, 2, '2', 'b');
    INSERT INTO zone_members (zone_id, member_id, joined_at) VALUES (1, 1, 0), (1, 2, 0);`);
  before.close();

  const db = new Database(dataDir);
  // A function, because it has to read anew after the changes below.
  const state = () => [db.column('SELECT member_id FROM directory'), db.value('SELECT members_count FROM zones')];
  // Two members were put into the zone, but Bea is taken out of both the directory and the count.
  expect(state()).toEqual([[1], 1]);
  db.run('UPDATE members SET is_profile_complete = 1');
  acceptInvitations({ db, outbox: { zone: () => undefined } as unknown as Outbox }, 2);
  expect(state()).toEqual([[1, 2], 2]);
  db.close();
  await rm(dataDir, { recursive: true });
});

test('comments keep their replies and reactions', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'merrow-'));
  const before = earlier(dataDir, '090-numbers-of-comments.sql');
  // The ids 3 and 7 leave gaps on purpose: numbering the comments anew would part reply 7 from its
  // parent and the reactions from their comments.
  before.exec(`
    INSERT INTO members (id, created_at, channel) VALUES (1, 0, '');
    INSERT INTO identities (id, member_id, public_id, invite_code) VALUES (1, 1, '1', 'a');
    INSERT INTO cards (id, type, author_id, published_at, title, channel) VALUES (1, 'Story.Post', 1, 0, '', '');
    INSERT INTO comments (id, card_id, parent_id, author_id, description, created_at) VALUES
      (3, 1, NULL, 1, 'Tea?', 0), (7, 1, 3, 1, 'Yes', 0);
    INSERT INTO comment_reactions VALUES (3, 1, 'LIKE'), (7, 1, 'DISLIKE');`);
  before.close();

  const db = new Database(dataDir);
  const stored = () =>
    db.all(`SELECT id, parent_id, description, reaction FROM comments JOIN comment_reactions ON comment_id = id`);
  expect(stored()).toEqual([
    { id: 3, parent_id: null, description: 'Tea?', reaction: 'LIKE' },
    { id: 7, parent_id: 3, description: 'Yes', reaction: 'DISLIKE' },
  ]);
  // Deleting the parent has to take reply 7 along. If the link between them were lost in the
  // migration, the join would still return 7 with its reaction.
  db.run('DELETE FROM comments WHERE id = 3');
  expect(stored()).toEqual([]);
  db.close();
  await rm(dataDir, { recursive: true });
});

test('a #tag that was written in two codings becomes one, with its cards and followers', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'merrow-'));
  const before = earlier(dataDir, '119-letters-with-two-codings.sql');
  // The same word twice: its middle letter is U+0922 followed by the dot U+093C in one, and the
  // single character U+095D in the other. They look alike but differ as strings.
  const [first, second] = ['प\u0922\u093Cना', 'प\u095Dना'];
  // Member 1 follows both tags and card 2 carries both, so merging meets duplicates: three follows
  // and three uses must become two of each.
  before.exec(`
    INSERT INTO members (id, created_at, channel) VALUES (1, 0, 'a'), (2, 0, 'b');
    INSERT INTO identities (id, member_id, public_id, invite_code) VALUES (1, 1, '1', 'a'), (2, 2, '2', 'b');
    INSERT INTO hashtags (id, name, folded, created_at) VALUES (1, '${first}', '${first}', 0), (2, '${second}', '${second}', 0);
    INSERT INTO hashtag_follows (member_id, hashtag_id, followed_at) VALUES (1, 1, 0), (1, 2, 0), (2, 2, 0);
    INSERT INTO cards (id, type, author_id, published_at, title, search_text, channel) VALUES
      (1, 'Story.Post', 1, 0, '', '${second}', 'a'), (2, 'Story.Post', 1, 0, '', '', 'b');
    INSERT INTO card_hashtags (card_id, position, hashtag_id) VALUES (1, 0, 2), (2, 0, 1), (2, 1, 2);`);
  before.close();

  const db = new Database(dataDir);
  // Tag 1 remains and tag 2 is gone. The counts are 2 and not 3, since a follower or card that had
  // both tags counts once.
  expect(db.all('SELECT id, followers_count, public_cards FROM hashtags')).toEqual([
    { id: 1, followers_count: 2, public_cards: 2 },
  ]);
  const viewer = { memberId: 1, masked: false } as Viewer;
  // Both spellings must lead to the one tag. The search finds only card 1, because the search_text
  // of card 2 is empty although it carries the tag.
  for (const name of [first, second]) {
    expect(findHashtag(db, name)).toBe(1);
    expect(searchCards(db, viewer, name, { page: 1, page_size: 5, after: '' })).toEqual([1]);
  }
  db.close();
  await rm(dataDir, { recursive: true });
});

test('profiles show companies and newcomers are asked for their role, also where a community began without', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'merrow-'));
  const before = earlier(dataDir, '093-company.sql');
  // A config from before, with nothing but its languages.
  before.exec(`INSERT INTO settings (name, value) VALUES ('config', '{"languages":["english"]}')`);
  before.close();

  const db = new Database(dataDir);
  const options = { show_extra_fields: 1, multiple_memberships_enabled: 1 };
  // Compared exactly: the migration adds the two options and leaves the languages alone.
  expect(readConfig(db)).toEqual({ languages: ['english'], ...options });
  // With the settings gone, beginCommunity has to write the same options itself. Its config may
  // hold more, hence the looser comparison.
  db.run('DELETE FROM settings');
  beginCommunity(db);
  expect(readConfig(db)).toMatchObject(options);
  db.close();
  await rm(dataDir, { recursive: true });
});

test('the labels with which a community began speak both languages, its own stay as they were typed', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'merrow-'));
  const before = earlier(dataDir, '125-languages-of-labels.sql');
  // "Name" is one of the labels a community began with and gets its Hindi form; "Hobbies" is the
  // community's own and has none.
  const labels = [{ label: 'Name' }, { label: 'Hobbies' }];
  before.prepare("INSERT INTO settings (name, value) VALUES ('labels', ?)").run(JSON.stringify(labels));
  // The quotes in this title test that a text somebody typed comes back unchanged, although kept
  // values are read through readKept.
  before.exec(`INSERT INTO quiz_cards (title, qcard_type) VALUES ('What do you "read"?', 'BLANK')`);
  before.close();

  const db = new Database(dataDir);
  // Reads a stored value as a Hindi reader gets it. The query must find a row, as the result is
  // taken as present.
  const inHindi = (query: string) => readKept(db.value<string>(query)!, 'hindi');
  expect(inHindi("SELECT value FROM settings WHERE name = 'labels'")).toEqual([{ label: 'नाम' }, { label: 'Hobbies' }]);
  expect(inHindi('SELECT title FROM quiz_cards')).toBe('What do you "read"?');
  db.close();
  await rm(dataDir, { recursive: true });
});
