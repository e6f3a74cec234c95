/*
 * Sends nonsense to the routes of a running test server and expects a refusal in words, never a
 * server error. One test puts the same value into all fields, one sends a record nested too
 * deeply, and one mixes fitting with senseless values by a repeatable dice. They share one server
 * and its database, so what an earlier test stored is still there for the later ones.
 */
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { Afterwards } from '../realtime/afterwards.ts';
import { routes } from '../routes/index.ts';
import { allCards, b64, openTestServer } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let token: string;
beforeAll(async () => {
  // What a request leaves for later would look like a change by the next one.
  vi.spyOn(Afterwards.prototype, 'add').mockImplementation((_name, work) => work());
  server = await openTestServer();
  token = (await server.signIn('asha')).token;
});
afterAll(() => server.close());

// These end the session that the others need.
const paths = routes.filter(route => !/logout|toggle$/.test(route.path));
/**
 * The keys become the titles of the tests. A value arrives in two ways: as JSON in the body, where
 * undefined makes the field disappear, and through String() in the query, where the same undefined
 * becomes the word "undefined".
 */
const values = {
  nothing: undefined,
  'an empty text': '',
  null: null,
  'a negative number': -1,
  'a fraction': 0.5,
  'a huge number': 1e308,
  'a list of lists': [[]],
  'a list of empty records': [{}],
  'a record': { id: 1, min: 'x', city: 5 },
  'a text that is no Base64': '%%%',
  'a long text': b64('ü'.repeat(3000)),
  'quotes and wildcards': `'";--%_\u0000`,
  'an address without a host': '/\\[',
  'a record that can never be a text': { toJSON: () => ({ toString: 1 }) },
  'a text with half a letter': b64('x') + '\ud800',
};

test.each(Object.entries(values))('%s in every field of every request is answered in words', async (_name, value) => {
  for (const { method, path, body, query } of paths) {
    // An ordinary id, one too large for a 64-bit integer, and one with an encoded zero byte.
    for (const id of ['1', '999999999999999999999', 'x%00_']) {
      const asked = new URLSearchParams(Object.keys(query).map(key => [key, String(value)]));
      const response = await fetch(`${server.url}${path.replace(/:\w+/g, id)}?${asked}`, {
        method,
        headers: { token, 'content-type': 'application/json' },
        body:
          method === 'POST'
            ? JSON.stringify(Object.fromEntries(Object.keys(body).map(key => [key, value])))
            : undefined,
      });
      const text = await response.text();
      // This also checks the successful answers: one that isn't JSON throws here.
      const answer = JSON.parse(text);
      expect(response.status, `${method} ${path}: ${text}`).toBeLessThan(500);
      if (!response.ok) expect(answer).toEqual({ status: 0, error: { message: expect.stringMatching(/\w{3}/) } });
    }
  }
});

test('what the database could not read again is refused: one such card would empty the feed of all', async () => {
  const asha = server.client(token);
  // Each of the 1500 steps wraps the previous result in one more list, so the text ends up 1500
  // lists deep.
  const components = Array.from({ length: 1500 }).reduce<unknown>(inner => [inner], 'x');
  const place = { country: 'India', city: 'Pune', components };
  const card = { title: b64('Hello Pune'), target_method: 'location', target_values: place };
  expect((await asha.post('/story/post/create', card)).httpStatus).toBe(400);
  expect((await asha.post('/user/location/update', place)).httpStatus).toBe(400);
  // The feed is read last, to show that neither request left behind something that breaks it.
  expect((await asha.get('/me/feed')).status).toBe(1);
});

// The same "random" requests every time.
function dice(seed: number) {
  let state = seed;
  return (sides: number) => {
    // Math.imul keeps the low 32 bits exactly, which a plain product would lose to rounding. The
    // mask drops the sign, so the remainder below can't be negative. Seed 7 gives 1282168116 as
    // its first state; shifted by 8 that is 5008469, and a roll of 16 sides returns 5.
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff;
    // The lowest bits of such a generator repeat after a few steps, so they are shifted away.
    return (state >> 8) % sides;
  };
}

/**
 * Two spellings of one word, with and without the sign in front.
 */
const tags = ['tea', '# tea'].map(name => ({ hashtag: b64(name), hashtag_type: 'life', language: 'english' }));
/** Values that a field of this name takes: a request full of nonsense is refused at its first one. */
const fitting: [field: RegExp, values: unknown[]][] = [
  [
    /^(title|description|name|message|recommendation|designation|gender|attribute_\d|membership_role)$/,
    [b64('Tea'), b64('@[2] {"id": "3", "name": "x"} #tea https://x.example.org/a')],
  ],
  [/^(in_reply_to|original_story_id)$/, [undefined]],
  [/^(.*_id|to_user|member|id)$/, ['1', '2', '3', '4', '7', '17', '18', '19']],
  [/^(members|users|user_ids|chat_messages)$/, [['2'], ['3', '4'], []]],
  [/hashtags$/, [tags, []]],
  [/^(topics|options)$/, [[b64('A'), b64('B')]]],
  [/^emails$/, [['new@example.org']]],
  [/^invite_members$/, [{ users: ['4'], emails: ['guest@example.org'] }]],
  [/^attachments$/, [[], ...['/demo/scene-sea.svg', '/\n/['].map(url => [{ type: 'image', url, name: 'a' }])]],
  [/^role$/, [['LEADER'], ['MEMBER']]],
  [/^reaction$/, ['LIKE', 'DISLIKE']],
  [/^(page|page_size|percentage)$/, [1, 5]],
  [/^(content_sharable|not_sure|all|location|company)$/, [true, false]],
  [/^(image_data)$/, [[{ data: 'R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==' }]]],
  [/^notif_config$/, [{ all_cards_in_my_feed: 1, my_cards_only: 0 }]],
  [/^target_method$/, ['everyone', 'age_range']],
  [/^target_values$/, [{ min: 5, max: 90 }, '']],
  [/^type$/, ['poll', 'recommend', 'get_feedback']],
  [/^language$/, ['hindi']],
  [/^feedback_type$/, ['BUG']],
  [/^channel$/, ['email']],
  [/^(group_type|filter_by)$/, ['WORK', 'POPULAR']],
  [/^(expires_at|until|dob)$/, ['2031-05-01', null]],
  [/./, ['tea', '']],
];
/**
 * Everything from the first test again, and texts that look almost like numbers, ids, dates,
 * addresses or encoded records.
 */
const senseless = [
  ...Object.values(values),
  [null],
  [undefined, 7],
  { constructor: 1, length: -1 },
  '../../etc/passwd',
  '-1',
  '1e3',
  '0x10',
  ' 1 ',
  '1_mask',
  '_1',
  '9007199254740993',
  '\u0002-1\u0003',
  b64('\u0002-1\u0003\u0004/x'),
  b64('{"id": "1", "name": "\\"}'),
  'javascript:alert(1)',
  'http://[',
  '२',
  '0000-00-00',
  '9999-99-99',
  b64('null'),
  'null',
  '%00',
  '%',
  "' OR 1=1 --",
];

/** Hindi for the member; English where only a program could send it, and where the app knows the sentence. */
const inHindi =
  /[\u0900-\u097f]{3}|^"|^An entry of "|^The request |^User no longer active$|^This user is inactive$|^Invalid token/;

test('thousands of half sensible requests crash nothing, and what is refused is told in Hindi and has changed nothing', async () => {
  const roll = dice(7);
  const pick = <T>(from: T[]): T => from[roll(from.length)];
  // SQLite changes data_version for a connection only when another one has committed. This second,
  // reading connection therefore notices whatever the server writes. It works because the requests
  // run one after the other.
  const watching = new DatabaseSync(join(server.dataDir, 'community.sqlite'), { readOnly: true });
  const version = () => watching.prepare('PRAGMA data_version').get()!.data_version;
  const member = await server.signIn('asha');
  // The language is stored with the member, so the refusals below can be compared with the Hindi
  // pattern.
  await member.post('/user/set/language', { language: 'hindi' });
  const tally = { stored: 0, refused: 0 };
  // A wrong code is refused and counted all the same.
  for (const { method, path, body, query } of paths.filter(route => route.path !== '/user/login')) {
    for (let n = 0; n < 15; n++) {
      // Fifteen of sixteen values fit their field. The first matching pattern wins, so
      // original_story_id gets undefined and not one of the ids for names ending in _id. The last
      // pattern takes whatever is left, so find has a result.
      const value = (field: string) => pick(roll(16) ? fitting.find(([name]) => name.test(field))![1] : senseless);
      // Four of five ids lie between 1 and 20, where many requests can find something. The rest
      // are senseless; toWellFormed comes after the cut because encodeURIComponent throws on half
      // a surrogate pair.
      const address = path.replace(/:\w+/g, () =>
        encodeURIComponent(
          String(roll(5) ? 1 + roll(20) : pick(senseless))
            .slice(0, 900)
            .toWellFormed(),
        ),
      );
      const asked = new URLSearchParams(Object.keys(query).map(key => [key, String(value(key))]));
      // One field in eight is left out altogether.
      const sent = JSON.stringify(
        Object.fromEntries(Object.keys(body).flatMap(key => (roll(8) ? [[key, value(key)]] : []))),
      );
      const before = version();
      // One request in three carries the token with "mask." in place of "member.".
      const response = await fetch(`${server.url}${address}?${asked}`, {
        method,
        headers: {
          token: roll(3) ? member.token : member.token.replace('member.', 'mask.'),
          'content-type': 'application/json',
        },
        body: method === 'POST' ? sent : undefined,
      });
      const text = await response.text();
      const request = `${method} ${address} ${asked} ${sent}: ${text.slice(0, 200)}`;
      expect(response.status, request).toBeLessThan(500);
      if (response.ok) {
        // A success that wrote nothing, such as a plain read, counts in neither tally.
        if (version() !== before) tally.stored++;
        continue;
      }
      tally.refused++;
      expect(JSON.parse(text), request).toEqual({ status: 0, error: { message: expect.stringMatching(inHindi) } });
      // A refusal must come before the first commit, or the member would be told no although
      // something was stored.
      expect(version(), request).toBe(before);
    }
  }
  watching.close();
  expect(server.printed.filter(line => line.includes(' failed: '))).toEqual([]);
  // Both kinds were there, or this would say little.
  expect(Math.min(tally.stored, tally.refused)).toBeGreaterThan(200);

  // Nothing that got in makes a list unreadable.
  for (const name of ['asha', 'ben', 'noor']) {
    const who = await server.signIn(name);
    await allCards(who);
    const reads = ['/me/profile', '/chat/new/list', '/me/notification/list?page_size=200'];
    for (const path of reads) expect((await who.get(path)).httpStatus, path).toBe(200);
    const { PUBLIC, PRIVATE } = (await who.post('/zone/all/overview', { s: '' })).data;
    for (const { zone, is_member } of [...PUBLIC.list, ...PRIVATE.list]) {
      await allCards(who, `/zone/${zone.id}/timeline`);
      // Pages are read until one comes back empty. Where the reader is no member the loop doesn't
      // start.
      for (let page = 1, more = is_member; more; page++) {
        const { httpStatus, data } = await who.post(`/zone/${zone.id}/messages`, { page });
        expect(httpStatus).toBe(200);
        more = data.length > 0;
      }
    }
  }
});
