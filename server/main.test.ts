/*
 * Runs main.ts as a child process on a temporary folder and judges it from outside, by its printed
 * lines, answers, exit code and files. start() spawns it, and watch() waits until it is open or
 * has ended, then hands back ask() for requests and end() for stopping it. The folder lasts for
 * the whole test, so one test can start the server several times on the same data.
 */
import { spawn } from 'node:child_process';
import type { ChildProcessWithoutNullStreams } from 'node:child_process';
import { once } from 'node:events';
import { chmod, mkdir, mkdtemp, readdir, rm, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Database } from './data/database.ts';
import type { Answer } from './test-server.ts';

let dataDir: string;
beforeEach(async () => {
  dataDir = await mkdtemp(join(tmpdir(), 'started-'));
});
afterEach(() => rm(dataDir, { recursive: true, force: true }));

/** Starts the server as the command does; answers once it is open, or has said why it isn't. */
async function start(...options: string[]) {
  return watch(spawn(process.execPath, [main, ...options], { env: settings() }));
}

const main = join(import.meta.dirname, 'main.ts');
/**
 * A function, because dataDir changes with each test. Port 0 lets the system choose a free one.
 */
const settings = () => ({ ...process.env, PORT: '0', DATA_DIR: dataDir, APP_DIR: 'none' });

async function watch(program: ChildProcessWithoutNullStreams) {
  // Listened for from the start, so that an early end isn't missed. 'close' comes after both
  // streams have ended.
  const ended = once(program, 'close');
  const lines: string[] = [];
  let url = '';
  for (const stream of [program.stdout, program.stderr]) {
    createInterface(stream).on('line', line => lines.push(line));
  }
  // The port isn't known beforehand, so the address is taken from the line that main.ts prints. If
  // the program ends first, url stays empty.
  await Promise.race([
    ended,
    expect.poll(() => (url = /open at (\S+)/.exec(lines.join('\n'))?.[1] ?? ''), { timeout: 50_000 }).toBeTruthy(),
  ]);
  return {
    lines,
    program,
    async ask(path: string, body?: object, token = '') {
      const request = { method: body ? 'POST' : 'GET', headers: { token }, body: body && JSON.stringify(body) };
      return (await (await fetch(url + path, request)).json()) as Answer;
    },
    async end() {
      // Sends SIGTERM, on which main.ts closes and exits with 0. A program that has already ended
      // keeps its own code, so this also tells how a failed start ended.
      program.kill();
      return (await ended)[0] as number;
    },
  };
}

test('a console that nobody reads any more ends no community', async () => {
  const { program, ask, end } = await start('--empty');
  // Each invite request below makes the server print a code, now with nobody at the other end.
  program.stdout.destroy();
  program.stderr.destroy();
  for (const name of ['a', 'b', 'c']) {
    expect((await ask('/user/invite/request', { user_name: `${name}@example.org` })).status).toBe(1);
  }
  expect(await end()).toBe(0);
});

test('a terminal that is closed leaves the database whole in its one file, so that a backup can take its place', async () => {
  const { program, ask, end } = await start('--empty');
  expect((await ask('/user/invite/request', { user_name: 'fay@example.org' })).status).toBe(1);
  program.kill('SIGHUP');
  expect(await end()).toBe(0);
  // SQLite removes this file when the last connection closes properly.
  expect(await readdir(dataDir)).not.toContain('community.sqlite-wal');
});

test("a folder that can't be written is named, and not taken for a community that is open", async () => {
  await mkdir(join(dataDir, 'open'));
  const { lines, end } = await start('--empty');
  expect(await end()).toBe(1);
  expect(lines.join()).toContain(`may not read and write ${dataDir}`);
});

test('nobody else on the machine reads what members write', async () => {
  // mkdtemp makes a folder that is private already, so it is opened first; otherwise the test
  // would prove nothing.
  await chmod(dataDir, 0o755);
  await (await start('--empty')).end();
  expect((await stat(dataDir)).mode & 0o007).toBe(0);
});

test('a community with members of its own is gone on with, and never begun anew', async () => {
  const demo = await start();
  await demo.end();
  expect(demo.lines.join()).toContain('Sign in as asha@example.org');
  const refused = await start('--empty');
  expect(refused.lines.join()).toContain('npm start -- --fresh --empty');

  // Stands for a file of the operator's, which "--fresh" has to leave alone.
  await writeFile(join(dataDir, 'terms.txt'), 'Be kind');
  const founded = await start('--fresh', '--empty');
  expect(await readdir(dataDir)).toContain('terms.txt');
  const user_name = 'fay@example.org';
  await founded.ask('/user/invite/request', { user_name });
  // The code is the last six characters of the line that names the address. That line may arrive
  // after the answer, hence the poll.
  const code = () => founded.lines.find(line => line.includes(user_name))?.slice(-6) ?? '';
  await expect.poll(code).not.toBe('');
  // Signing in makes the first member, and from then on "--fresh" is refused.
  expect((await founded.ask('/user/login', { user_name, code: code() })).status).toBe(1);
  await founded.end();

  for (const options of [['--fresh'], ['--fresh', '--empty']]) {
    const { lines, end } = await start(...options);
    expect(await end()).toBe(1);
    expect(lines.join()).toContain('members of its own');
  }
  const again = await start('--empty');
  await again.end();
  const db = new Database(dataDir);
  expect(db.column('SELECT email FROM members')).toEqual([user_name]);
  db.close();
});

test('members can read while there is no room to write', async () => {
  // Builds the demo database without a limit, so that the second start finds it complete.
  await (await start()).end();
  // Files that can't grow beyond some megabytes stand for a full disk.
  const small = `ulimit -f 3000 && exec "$0" "$@"`;
  // With exec the server takes the place of the shell, so the signal from end() reaches it
  // directly.
  const { ask, end } = await watch(spawn('sh', ['-c', small, process.execPath, main], { env: settings() }));
  const { token } = (await ask('/user/login', { user_name: 'asha@example.org', code: 'merrow' })).data;
  const feedback = { feedback_type: 'BUG', feature: 'disk', feedback: 'x'.repeat(3000) };
  // Each round adds 3000 characters until a write fails.
  await expect.poll(async () => (await ask('/user/feedback', feedback, token)).status, { interval: 1 }).toBe(500);
  for (const path of ['/me/feed', '/user/2/info', '/zone/1/timeline', '/me/profile']) {
    expect((await ask(path, undefined, token)).status, path).toBe(1);
  }
  // Sent as a POST because it has a body, yet it must succeed like the reads above.
  expect((await ask('/zone/1/messages', {}, token)).status).toBe(1);
  expect(await end()).toBe(0);
});
