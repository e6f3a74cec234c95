import { fork } from 'node:child_process';
import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';

/** A server in a process of its own, which can be killed in the middle of anything and comes back at the same address. */
export class MortalServer {
  readonly faults: string[] = [];
  url = '';
  #dataDir: string;
  #process: ChildProcess | undefined;

  constructor(dataDir: string) {
    this.#dataDir = dataDir;
  }

  async start(): Promise<void> {
    const { port } = this.url ? new URL(this.url) : { port: '0' };
    const served = join(import.meta.dirname, '../../server/bench/served.ts');
    const stdio = ['ignore', 'ignore', 'pipe', 'ipc'] as const;
    const child = fork(served, [this.#dataDir, port], { execArgv: [], stdio: [...stdio] });
    this.#process = child;
    child.stderr!.on('data', said => {
      for (const line of String(said).split('\n')) if (/ failed: |^\s+at /.test(line)) this.faults.push(line);
    });
    [{ url: this.url }] = (await once(child, 'message')) as [{ url: string }];
  }

  async kill(): Promise<void> {
    const child = this.#process!;
    child.kill('SIGKILL');
    if (child.exitCode === null && child.signalCode === null) await once(child, 'exit');
  }
}
