/*
 * Starts the server from the command line. It reads environment and options, refuses combinations
 * that don't fit the community already in the data folder, then opens the server and prints where
 * it is and how to sign in. Signals close the server before the process ends. An error on the way
 * is caught in one place, put into words by reasonOf and leaves exit code 1.
 */
import { existsSync, statfsSync } from 'node:fs';
import { join } from 'node:path';
import { outlive } from './console.ts';
import { demoCode, demoMember } from './demo/accounts.ts';
import { communityIn, demo } from './demo/demo.ts';
import { notePlace } from './data/folder.ts';
import { startServer } from './start.ts';

const project = join(import.meta.dirname, '..');
const appDir = process.env.APP_DIR || join(project, 'dist/app');
const dataDir = process.env.DATA_DIR || join(project, '.data');
/**
 * An empty variable counts as unset, but "0" is a filled string and stays 0.
 */
const port = Number(process.env.PORT || 8100);
const host = process.env.HOST || '127.0.0.1';
const [fresh, empty] = ['--fresh', '--empty'].map(option => process.argv.includes(option));
outlive(process.stdout, process.stderr);

try {
  const address = readAddress(process.env.ADDRESS);
  const present = communityIn(dataDir);
  if (empty && !fresh && present === 'demo') {
    throw new Error(
      `the demo community is here already. To begin an empty one in its place: ${address ? `ADDRESS=${address} ` : ''}npm start -- --fresh --empty`,
    );
  }
  if (fresh && present === 'own') {
    throw new Error(
      `a community with members of its own is here, and "--fresh" would erase it. To go on with it: npm start. To begin anew all the same, first move ${dataDir} away`,
    );
  }
  const server = await startServer({
    port,
    host,
    address,
    dataDir,
    fresh,
    appDir: existsSync(appDir) ? appDir : undefined,
    appName: process.env.APP_NAME,
    print: line => console.log(line),
    demo: empty ? undefined : demo,
  });
  // Before anybody reads that it is open, and may end it.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    // Because of once, a second signal of the same kind ends the process at once, should closing
    // hang.
    process.once(signal, () => void server.close().then(() => process.exit(0)));
  }
  notePlace(dataDir, server.url);
  console.log(`\nThe community is open at ${address ? `${address}, from this machine also at ` : ''}${server.url}`);
  // Asked again, since the start may just have created or replaced the community.
  console.log(
    communityIn(dataDir) === 'demo'
      ? `Sign in as ${demoMember} with the invite code "${demoCode}".\n`
      : 'Sign in with any e-mail address: its code appears here.\n',
  );
} catch (error) {
  console.error(reasonOf(error as NodeJS.ErrnoException & { errcode?: number }));
  process.exitCode = 1;
}

function reasonOf({ code, syscall, message, errcode = 0 }: NodeJS.ErrnoException & { errcode?: number }): string {
  if (code === 'EADDRINUSE') {
    return `Port ${port} is taken by another program. Close it, or choose another port, for example: PORT=${port + 1} npm start`;
  }
  if (code === 'EACCES' && syscall === 'listen') {
    return `This machine doesn't allow port ${port}. Choose one above 1024, for example: PORT=8100 npm start`;
  }
  // SQLite's own numbers, without what it adds to them above.
  const kind = errcode & 255;
  // The low byte is the basic code: 778 & 255 is 10. That one counts as a full disk only if no
  // block is free.
  if (code === 'ENOSPC' || kind === 13 || (kind === 10 && !statfsSync(dataDir).bavail)) {
    return `The server can't start: there is no room left on the disk of ${dataDir}`;
  }
  // A port that was denied has returned above, so EACCES is about files here.
  if (code === 'EACCES' || kind === 8 || kind === 14) {
    return `The server can't start: whoever started it may not read and write ${dataDir}, or a file in it (${message})`;
  }
  return `The server can't start: ${message}`;
}

/** Where members reach the community: a scheme and a host, since the app expects everything at its own root. */
function readAddress(typed = ''): string | undefined {
  if (!typed) return undefined;
  const url = URL.canParse(typed) ? new URL(typed) : undefined;
  // Holds only without path, query, fragment or user name: "/chat" at the end is refused.
  if (!url || !/^https?:$/.test(url.protocol) || url.href !== `${url.origin}/`) {
    throw new Error(`"${typed}" is no address of a community. It is given as in ADDRESS=https://club.example`);
  }
  return url.origin;
}
