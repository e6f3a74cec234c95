/*
 * Fills a database with a large made-up community for the benchmarks and keeps it on disk for
 * later runs. The demo community comes first, then the steps add members, zones, tags, cards,
 * comments, reactions and messages in that order, since later steps pick from rows that earlier
 * ones made. All draw from one number generator with a fixed start. The work happens in a folder
 * that gets its final name at the very end, so a folder with that name is a complete one.
 */
import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { indexCard } from '../community/card-search.ts';
import { randomName } from '../community/secrets.ts';
import { Database } from '../data/database.ts';
import { prepareDemo } from '../demo/demo.ts';

/** Raise it when the filling below changes: a community of another edition is made anew. */
const edition = 2;

/**
 * `members` is the highest member id to reach, the demo's own included, while cards, comments and
 * messages come on top of what the demo has. Follows and reactions are attempts: a repeated pair
 * is ignored, so fewer rows may remain.
 */
const size = {
  members: 20_000,
  cards: 200_000,
  comments: 800_000,
  reactions: 800_000,
  follows: 400_000,
  zones: 500,
  messages: 200_000,
};
const hour = 3_600_000;

/** The demo community, grown to the size of a city. Filling takes minutes, so it is kept in `parent`. Returns its folder. */
export function largeCommunity(parent: string, print: (line: string) => void): string {
  const folder = join(parent, `community-${edition}`);
  if (existsSync(folder)) return folder;
  // Clears whatever else `parent` holds, such as communities with another number and a filling
  // that was broken off. Nothing but these communities may be kept there.
  rmSync(parent, { recursive: true, force: true });
  const unfinished = join(parent, 'unfinished');
  mkdirSync(unfinished, { recursive: true });
  const db = new Database(unfinished);
  prepareDemo(db);
  const steps = {
    members: addMembers,
    zones: addZones,
    tags: addTags,
    cards: addCards,
    comments: addComments,
    reactions: addReactions,
    messages: addMessages,
  };
  for (const [name, step] of Object.entries(steps)) {
    const begin = performance.now();
    // One transaction for a whole step spares a commit for each of up to 800,000 rows.
    db.transaction(() => step(db));
    print(`  ${name}: ${((performance.now() - begin) / 1000).toFixed(1)} s`);
  }
  // Gathers statistics on the filled tables, from which SQLite's planner chooses its indexes.
  db.run('ANALYZE');
  db.close();
  // Comes after closing, so that no open database file is moved. An error before this line leaves
  // only `unfinished`, and the next run starts over.
  renameSync(unfinished, folder);
  return folder;
}

// Numbers that look random and are the same every time.
let state = 1;
/**
 * Steps the shared `state` in 32-bit arithmetic and mixes its bits. `>>> 0` makes the result
 * unsigned, and dividing by 2 to the power of 32 gives a number from 0 up to, but not including,
 * 1. One more call anywhere shifts all numbers drawn after it.
 */
function random(): number {
  state = (state + 0x6d2b79f5) | 0;
  let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
  mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
  return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
}
const below = (count: number) => Math.floor(random() * count);
/** A few get most: tags, cards and authors are like that. */
const oftenLow = (count: number) => Math.floor(random() ** 3 * count);

function addMembers(db: Database): void {
  const now = Date.now();
  const names = db
    .column<string>("SELECT name FROM identities WHERE id > 0 AND name <> ''")
    .map(name => name.split(' '));
  // New ids go on from the demo's highest, so its members keep theirs.
  const [first] = db.column<number>('SELECT max(id) FROM members');
  for (let id = first + 1; id <= size.members; id++) {
    db.insert('members', {
      id,
      email: `citizen${id}@example.org`,
      created_at: now - below(20_000) * hour,
      membership_role: 'alumni',
      gender: id % 2 ? 'male' : 'female',
      dob: `${1950 + below(55)}-06-15`,
      city: ['Bengaluru', 'Mumbai', 'Chennai', 'Pune'][id % 4],
      country: 'India',
      is_profile_complete: 1,
      is_first_time: 0,
      channel: randomName(),
    });
    // Joins the first word of one known name with the last word of another. The id at the end
    // keeps the new names apart.
    const name = `${names[below(names.length)][0]} ${names[below(names.length)].at(-1)} ${id}`;
    db.insert('identities', { id, member_id: id, public_id: String(id), name, invite_code: randomName() });
    // The second identity has the negated id: member 500 is 500 under their name and -500 as `Mask
    // 500`. `addCards` relies on this to choose an author.
    db.insert('identities', {
      id: -id,
      member_id: id,
      public_id: `_${randomName()}`,
      name: `Mask ${id}`,
      invite_code: randomName(),
    });
  }
}

function addZones(db: Database): void {
  const now = Date.now();
  // Read before new zones are added, so that only the demo's public zones get the 5,000 extra
  // draws below.
  const open = db.column<number>("SELECT id FROM zones WHERE zone_type = 'PUBLIC'");
  const join = (zone_id: number, member_id: number) =>
    db.run('INSERT OR IGNORE INTO zone_members (zone_id, member_id, joined_at) VALUES (?, ?, ?)', [
      zone_id,
      member_id,
      now,
    ]);
  for (let n = 0; n < size.zones; n++) {
    const id = db.insert('zones', {
      name: `Neighbourhood ${n}`,
      zone_type: n % 3 ? 'PRIVATE' : 'PUBLIC',
      position: 100 + n,
      created_at: now,
      channel: randomName(),
      invite_code: randomName(),
    });
    // The same member may be drawn twice and is then ignored, so a zone gets at most 100 members
    // here.
    for (let k = 0; k < 100; k++) join(id, 1 + below(size.members));
  }
  // The zones of the demo community grow too.
  for (const zone of open) {
    for (let k = 0; k < 5000; k++) join(zone, 1 + below(size.members));
  }
}

function addTags(db: Database): void {
  const now = Date.now();
  const categories = ['WORK', 'LIFE', 'BOTH', ''];
  for (let n = 0; n < 5000; n++) {
    const name = `${syllables(n)}${n}`;
    db.insert('hashtags', { name, folded: name, category: categories[n % 4], created_at: now - n * hour });
  }
  // The most followed tags stand first, and `oftenLow` favours the front: it cubes a number below
  // 1, so half of the draws fall into the first eighth of the list.
  const tags = db.column<number>('SELECT id FROM hashtags ORDER BY followers_count DESC, id');
  for (let n = 0; n < size.follows; n++) {
    // Ids start at 200, so members below that get no follows here.
    db.run('INSERT OR IGNORE INTO hashtag_follows (member_id, hashtag_id, followed_at) VALUES (?, ?, ?)', [
      200 + below(size.members - 200),
      tags[oftenLow(tags.length)],
      now - below(9000) * hour,
    ]);
  }
}

/** Texts use the words of the demo community as often as it does, and now and then one of their own. */
function addCards(db: Database): void {
  const now = Date.now();
  // Repeated words stay in the list, so a word that is frequent in the demo is drawn as often
  // here.
  const words = db
    .column<string>("SELECT title || ' ' || description FROM cards")
    .join(' ')
    .replace(/[\u0002\u0003]/g, '')
    .split(/\s+/);
  const text = (length: number) => Array.from({ length }, () => words[below(words.length)]).join(' ');
  const tags = db.column<number>('SELECT id FROM hashtags ORDER BY followers_count DESC, id');
  const zones = db.all<{ id: number; zone_type: string }>('SELECT id, zone_type FROM zones WHERE deleted_at IS NULL');
  // Counts down so that higher ids are newer: the first card is about 20,000 hours old, the last
  // one seven minutes.
  for (let n = size.cards; n > 0; n--) {
    const zone = n % 5 ? undefined : zones[oftenLow(zones.length)];
    const author = 1 + oftenLow(size.members);
    // Every twentieth card is written under a negative id, thus by a mask, and `Math.max` keeps
    // that at -200 or below. Every fifth card belongs to a zone; a private zone is also entered in
    // `private_zone_id`.
    const id = db.insert('cards', {
      type: 'Story.Post',
      author_id: n % 20 ? author : -Math.max(author, 200),
      published_at: now - (n * hour) / 10 - 60_000,
      title: `${text(4 + below(12))} ${syllables(below(30_000))}`,
      description: n % 3 ? '' : text(10 + below(60)),
      zone_id: zone?.id ?? null,
      private_zone_id: zone?.zone_type === 'PRIVATE' ? zone.id : null,
      channel: randomName(),
    });
    // The set drops a tag that was drawn twice. Every tenth card gets none, the others one to
    // three.
    for (const hashtag_id of new Set(
      Array.from({ length: n % 10 ? 1 + below(3) : 0 }, () => tags[oftenLow(tags.length)]),
    )) {
      db.insert('card_hashtags', { card_id: id, hashtag_id, position: hashtag_id });
    }
    indexCard(db, id);
  }
}

function addComments(db: Database): void {
  // Comments lie one millisecond apart, so their times rise with their ids.
  const now = Date.now();
  const [last] = db.column<number>('SELECT max(id) FROM cards');
  const since = now - 100 * hour;
  for (let n = 0; n < size.comments; n++) {
    const author_id = 1 + below(size.members);
    // Counting back from the highest id reaches the 200,000 cards that were added last.
    db.insert('comments', {
      card_id: last - below(size.cards),
      author_id,
      description: `I think so too ${n}`,
      created_at: since + n,
    });
  }
}

function addReactions(db: Database): void {
  const [last] = db.column<number>('SELECT max(id) FROM cards');
  for (let n = 0; n < size.reactions; n++) {
    const row = [last - below(size.cards), 1 + below(size.members), n % 9 ? 'LIKE' : 'DISLIKE'];
    db.run('INSERT OR IGNORE INTO card_reactions VALUES (?, ?, ?)', row);
  }
}

function addMessages(db: Database): void {
  const now = Date.now();
  const asha = db.value<number>("SELECT id FROM members WHERE email = 'asha@example.org'")!;
  for (let n = 0; n < size.messages / 100; n++) {
    // The first chat is Asha's, so that she has a long one to read. The others pair ids 201 to
    // 2199 with ids from 3000 on, so nobody meets themselves and no pair comes twice.
    const pair = n ? [200 + n, 3000 + below(10_000)] : [asha, 300];
    const chat = db.insert('chats', { first_id: pair[0], second_id: pair[1], channel: randomName() });
    // The two take turns, a minute apart: the first message is 100 minutes old, the last one
    // minute.
    for (let k = 0; k < 100; k++) {
      db.insert('messages', {
        chat_id: chat,
        sender_id: pair[k % 2],
        message: `Message ${k}`,
        sent_at: now - (100 - k) * 60_000,
      });
    }
  }
}

/**
 * Writes a number in base 12 with a syllable for each digit, the lowest first. 200 has the digits
 * 8, 4 and 1 from the lowest up, which gives `pirsuri`.
 */
function syllables(number: number): string {
  const parts = ['ka', 'ri', 'mo', 'tel', 'su', 'dha', 'ven', 'lo', 'pir', 'na', 'gu', 'shi'];
  let word = parts[number % 12];
  for (let rest = number; rest >= 12; rest = Math.floor(rest / 12)) word += parts[Math.floor(rest / 12) % 12];
  return word;
}
