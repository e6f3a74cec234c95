import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { chmod, mkdtemp, rm, stat } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Database } from './data/database.ts';

let dataDir: string;
beforeEach(async () => {
  dataDir = await mkdtemp(join(tmpdir(), 'started-'));
});
afterEach(() => rm(dataDir, { recursive: true, force: true }));

/** Starts the server as the command does; answers once it is open, or has said why it isn't. */
async function start(...options: string[]) {
  const env = { ...process.env, PORT: '0', DATA_DIR: dataDir, APP_DIR: 'none' };
  const program = spawn(process.execPath, [join(import.meta.dirname, 'main.ts'), ...options], { env });
  const ended = once(program, 'close');
  const lines: string[] = [];
  let url = '';
  for (const stream of [program.stdout, program.stderr]) {
    createInterface(stream).on('line', line => lines.push(line));
  }
  await Promise.race([
    ended,
    expect.poll(() => (url = /open at (\S+)/.exec(lines.join('\n'))?.[1] ?? ''), { timeout: 50_000 }).toBeTruthy(),
  ]);
  return {
    lines,
    program,
    ask: async (path: string, body: object) =>
      (await (await fetch(url + path, { method: 'POST', body: JSON.stringify(body) })).json()).status as number,
    async end() {
      program.kill();
      return (await ended)[0] as number;
    },
  };
}

test('a console that nobody reads any more ends no community', async () => {
  const { program, ask, end } = await start('--empty');
  program.stdout.destroy();
  program.stderr.destroy();
  for (const name of ['a', 'b', 'c']) {
    expect(await ask('/user/invite/request', { user_name: `${name}@example.org` })).toBe(1);
  }
  expect(await end()).toBe(0);
});

test('nobody else on the machine reads what members write', async () => {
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

  const founded = await start('--fresh', '--empty');
  const user_name = 'fay@example.org';
  await founded.ask('/user/invite/request', { user_name });
  const code = () => founded.lines.find(line => line.includes(user_name))?.slice(-6) ?? '';
  await expect.poll(code).not.toBe('');
  expect(await founded.ask('/user/login', { user_name, code: code() })).toBe(1);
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
