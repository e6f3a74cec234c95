import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { afterEach, beforeEach, expect, test } from 'vitest';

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
