/*
 * Tests what clients can rely on after an answer: that stored data outlives a killed process, that
 * simultaneous changes don't overwrite one another, and that a folder in use is refused to a
 * second server. The first test forks a real server process, because SIGKILL has to hit something
 * other than the test runner, and then starts another on the same folder to look at what is left.
 * The other tests work with openTestServer. Child processes and folders of the first test are
 * collected in two arrays and cleared away after the last test, also when an expectation failed.
 */
import { fork } from 'node:child_process';
import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { afterAll, expect, test } from 'vitest';
import { demoCode } from '../demo/accounts.ts';
import { startServer } from '../start.ts';
import { b64, openTestServer } from '../test-server.ts';

const folders: string[] = [];
const children: ChildProcess[] = [];
// Processes end before their folders go, so that no server still writes into a folder being
// removed. The second child is stopped only here.
afterAll(async () => {
  for (const child of children) child.kill('SIGKILL');
  for (const folder of folders) await rm(folder, { recursive: true, force: true });
});

/** A server in a process of its own, which can die. */
async function start(dataDir: string) {
  // An empty execArgv keeps the child from inheriting the Node flags of the test runner.
  const child = fork(join(import.meta.dirname, '../bench/served.ts'), [dataDir], { execArgv: [] });
  children.push(child);
  // The first message from the child carries its url, without which no request can be made.
  const [{ url }] = (await once(child, 'message')) as [{ url: string }];
  const post = async (path: string, token: string, body: object) => {
    const response = await fetch(url + path, {
      method: 'POST',
      headers: { 'content-type': 'application/json', token },
      body: JSON.stringify(body),
    });
    const answer = (await response.json()) as { data: any }; // eslint-disable-line @typescript-eslint/no-explicit-any
    if (!response.ok) throw new Error(`${path}: ${JSON.stringify(answer)}`);
    return answer.data;
  };
  // Signing in comes before there is a token, so it sends an empty one.
  const signIn = async (name: string): Promise<string> =>
    (await post('/user/login', '', { user_name: `${name}@example.org`, code: demoCode })).token;
  return { child, post, signIn };
}

test('what was answered is there after the server was killed in the middle of writing, once and whole', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'merrow-'));
  folders.push(dataDir);
  const first = await start(dataDir);
  const names = ['asha', 'ben', 'meera', 'ravi', 'noor', 'tara'];
  const answered: string[] = [];
  let died = false;
  // Six writers run side by side, each with one request at a time, so up to six can be under way
  // when the server dies.
  const writers = names.map(async name => {
    const token = await first.signIn(name);
    const { users } = await first.post('/user/search', token, { search_string: 'Kavya' });
    const { id } = await first.post('/get/chat/user', token, { to_user: users[0].id });
    // The loop has no end of its own: it stops when a request throws, be it a failed fetch or an
    // answer that isn't ok.
    for (let n = 0; ; n++) {
      const text = `${name} writes ${n}`;
      try {
        // A card is several rows; half of one would show.
        if (n % 2)
          await first.post('/story/post/create', token, { title: b64(text), hashtags: [{ hashtag: b64('tea') }] });
        else await first.post(`/chat/${id}/send/message`, token, { message: b64(text) });
      } catch (error) {
        // Before the kill an error is a real failure; after it, it is how a writer is meant to
        // end.
        if (!died) throw error;
        return;
      }
      // Noted only once the answer is here. A request cut off by the kill is missing from this
      // list, whether it was stored or not.
      answered.push(text);
      if (answered.length === 300) {
        // Set before the kill, so that errors caused by it are recognised.
        died = true;
        first.child.kill('SIGKILL');
      }
    }
  });
  await Promise.all(writers);
  // Answers already on their way can still be noted after the 300th, so there may be more.
  expect(answered.length).toBeGreaterThanOrEqual(300);

  const second = await start(dataDir);
  const token = await second.signIn('asha');
  // Odd numbers were cards and even ones messages: "asha writes 7" gives 7 % 2 = 1 and stays,
  // "asha writes 8" drops out.
  const [last] = answered.filter(text => text.startsWith('asha') && Number(text.split(' ').at(-1)) % 2).slice(-1);
  expect((await second.post('/story/search', token, { search_string: last })).stories[0].feed.title).toBe(last);
  const db = new DatabaseSync(join(dataDir, 'community.sqlite'));
  const stored = db
    .prepare(
      "SELECT title AS text FROM cards WHERE title LIKE '% writes %' UNION ALL SELECT message FROM messages WHERE message LIKE '% writes %'",
    )
    .all()
    .map(row => row.text as string);
  // Compared in one direction only: a stored text without an answer is allowed, an answered one
  // that isn't stored is not.
  expect(answered.filter(text => !stored.includes(text))).toEqual([]);
  // Name and number make each text unique, so a text found twice was stored twice.
  expect(new Set(stored).size).toBe(stored.length);
  // Each of these cards was sent with a tag. One without a row in card_hashtags would be half a
  // card.
  const untagged = db.prepare(
    "SELECT count(*) AS n FROM cards WHERE title LIKE '% writes %' AND id NOT IN (SELECT card_id FROM card_hashtags)",
  );
  expect(untagged.get()).toEqual({ n: 0 });
  expect(db.prepare('PRAGMA integrity_check').get()).toEqual({ integrity_check: 'ok' });
  db.close();
});

test('changes that arrive at once all stay', async () => {
  const server = await openTestServer();
  const members = await Promise.all(Array.from({ length: 20 }, (_, n) => server.signIn(`member${n + 1}`)));
  const asha = await server.signIn('asha');
  await asha.post('/story/post/create', { title: b64('Everybody at once'), hashtags: [] });
  const { feed } = (await asha.post('/story/search', { search_string: 'Everybody at once' })).data.stories[0];
  // Sixty requests at once, three from each of 20 members. If two of them read the same count and
  // both stored it plus one, a total would end below 20.
  await Promise.all(
    members.flatMap(member => [
      member.post(`/story/${feed.id}/like`),
      member.post(`/story/${feed.id}/comment`, { description: b64('Me too') }),
      member.post(`/story/${feed.id}/share/count/increment`, { channel: 'email' }),
    ]),
  );
  const { data } = await asha.get(`/feed/story/${feed.id}`);
  expect([data.feed.likes, data.feed.comments.length, data.feed.shares]).toEqual([20, 20, 20]);

  // One member on two phones, another field on each.
  const [phone, tablet] = [members[0], await server.signIn('member1')];
  // Two sessions of one member change different fields together. Storing a whole profile as it was
  // read earlier would undo the other's field.
  await Promise.all([
    phone.post('/user/profile/update', { designation: b64('Lighthouse keeper') }),
    tablet.post('/user/profile/update', { attribute_3: b64('Storms') }),
    phone.post('/user/set/notification-config', { notif_config: { all_cards_in_my_feed: false, my_cards_only: true } }),
  ]);
  expect((await phone.get('/me/profile')).data).toMatchObject({
    designation: 'Lighthouse keeper',
    attribute_3: 'Storms',
    notification_config: { my_cards_only: true },
  });
  await server.close();
});

test('a second server leaves the community of a running one alone, even when told to begin anew', async () => {
  const server = await openTestServer();
  // Port 0 lets the system choose a free port, so the refusal can't come from a port that is
  // taken.
  const again = { port: 0, dataDir: server.dataDir, print: () => undefined };
  await expect(startServer(again)).rejects.toThrow('open already');
  // The refusal has to come before anything is emptied; the feed below shows that the stories are
  // still there.
  await expect(startServer({ ...again, fresh: true })).rejects.toThrow('open already');
  const asha = await server.signIn('asha');
  expect((await asha.get('/me/feed')).data.stories.length).toBeGreaterThan(0);
  await server.close();
});
