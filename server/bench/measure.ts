import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { demoCode } from '../demo/accounts.ts';

export interface Served {
  url: string;
  /** Sends a request as a member; throws when it is refused or fails. Returns its `data`. */
  ask(member: string, path: string, body?: object): Promise<any>; // eslint-disable-line @typescript-eslint/no-explicit-any
  /** What a phone of this member sends along. */
  token(member: string): Promise<string>;
  /** The most memory that the server has used so far. */
  megabytes(): Promise<number>;
  close(): Promise<void>;
}

/** A server in a process of its own. A `small` one has 512 MB, and as many open files as most systems allow. */
export async function serve(dataDir: string, { small = false } = {}): Promise<Served> {
  const start = [
    process.execPath,
    ...(small ? ['--max-old-space-size=512'] : []),
    join(import.meta.dirname, 'served.ts'),
  ];
  const limited = ['sh', '-c', 'ulimit -n 1024; exec "$0" "$@"'];
  const [command, ...args] = [...(small ? limited : []), ...start, dataDir];
  const child = spawn(command, args, { stdio: ['ignore', 'inherit', 'inherit', 'ipc'] });
  const [{ url }] = (await once(child, 'message')) as [{ url: string }];
  const tokens = new Map<string, Promise<string>>();

  async function send(path: string, token: string, body?: object) {
    const response = await fetch(url + path, {
      method: body ? 'POST' : 'GET',
      headers: { 'content-type': 'application/json', token },
      body: body && JSON.stringify(body),
    });
    const answer = (await response.json()) as { data: unknown; error?: { message: string } };
    if (!response.ok) throw new Error(`${path}: ${response.status} ${answer.error?.message}`);
    return answer.data;
  }

  async function signIn(member: string): Promise<string> {
    const answer = await send('/user/login', '', { user_name: `${member}@example.org`, code: demoCode });
    return (answer as { token: string }).token;
  }

  function token(member: string): Promise<string> {
    if (!tokens.has(member)) tokens.set(member, signIn(member));
    return tokens.get(member)!;
  }

  return {
    url,
    token,
    async ask(member, path, body) {
      return send(path, await token(member), body);
    },
    async megabytes() {
      child.send('memory');
      const [{ megabytes }] = (await once(child, 'message')) as [{ megabytes: number }];
      return megabytes;
    },
    async close() {
      if (child.exitCode === null && child.connected) {
        child.disconnect();
        await once(child, 'exit');
      }
    },
  };
}

/** The time in milliseconds that 95 of 100 requests stay below. */
export async function percentile95(requests: (() => Promise<unknown>)[], rounds: number): Promise<number> {
  const times: number[] = [];
  for (let round = -2; round < rounds; round++) {
    for (const request of requests) {
      const begin = performance.now();
      await request();
      // The first rounds fill the caches.
      if (round >= 0) times.push(performance.now() - begin);
    }
  }
  return times.sort((a, b) => a - b)[Math.floor(times.length * 0.95)];
}
