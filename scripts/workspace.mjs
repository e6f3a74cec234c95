// What the npm commands share. The first start runs on the machine's own Node, without
// any package: only what Node 18 brings may be used here.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  cpSync,
  existsSync,
  mkdirSync,
  readFileSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { createServer } from 'node:net';
import { constants } from 'node:os';
import { basename, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { setInterval } from 'node:timers';
import { promisify, stripVTControlCharacters } from 'node:util';
import { brotliCompress, gzip } from 'node:zlib';

export const root = fileURLToPath(new URL('..', import.meta.url));
export const windows = process.platform === 'win32';

const shell = process.ppid;

export const port = process.env.PORT || '8100';

export const isRunning = pid => {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    return error.code === 'EPERM';
  }
};

/** How somebody ends a program whose terminal is gone. */
export const ending = pid => (windows ? `taskkill /F /PID ${pid}` : `kill ${pid}`);

/** A failure that is told in words, without a stack trace. */
export class Trouble extends Error {}

/** Runs a script; whatever goes wrong is told in words and ends in a failing exit code. */
export async function main(script) {
  try {
    process.exitCode = (await script()) ?? 0;
  } catch (error) {
    console.error(`\n${error instanceof Trouble ? error.message : error.stack}`);
    process.exitCode = 1;
  }
}

/** Starts a command and collects what it prints, or shows it at once with `show`. */
export function run(command, args, { show = false, cwd = root, env = {}, shell = false, signal } = {}) {
  return new Promise((done, failed) => {
    const print = show ? 'inherit' : 'pipe';
    const terminal = process.stdout.isTTY;
    const colour = terminal && { FORCE_COLOR: '1' };
    const child = spawn(command, args, {
      cwd,
      shell,
      signal,
      killSignal: 'SIGKILL',
      env: { ...process.env, ...colour, ...env },
      stdio: ['ignore', print, print],
    });
    let output = '';
    child.stdout?.on('data', text => (output += text));
    child.stderr?.on('data', text => (output += text));
    child.on('error', failed);
    child.on('close', code => done({ ok: code === 0, output: terminal ? output : stripVTControlCharacters(output) }));
  });
}

export function ownNode() {
  const system = windows ? 'win' : process.platform;
  const names = [`node-${system}-${process.arch}`, `node-bin-${system}-${process.arch}`];
  return names.map(name => join(root, 'node_modules', name, 'bin', windows ? 'node.exe' : 'node')).find(existsSync);
}

/** A file that was broken off while it was written doesn't. */
export const runs = file => spawnSync(file, ['--version']).status === 0;

/** The Node that the project brings along: Angular's tools and the server need 24. */
export function node() {
  const own = ownNode();
  if (own) return own;
  if (Number(process.versions.node.split('.')[0]) >= 24) return process.execPath;
  throw new Trouble(
    `There is no Node 24 package for ${process.platform} on ${process.arch}. Install Node 24 or newer and try again.`,
  );
}

/** Runs a package's command, for example `tool('@angular/cli/bin/ng.js', ['build'])`. */
export const tool = (file, args, options) => run(node(), [join(root, 'node_modules', file), ...args], options);

/** Runs a program that shows its own output and lives until somebody ends it. Answers its exit code. */
export function runUntilEnd(args, env = {}) {
  const child = spawn(node(), args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } });
  // Ctrl-C reaches the program by itself; a signal sent to this process alone is passed on.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'])
    process.on(signal, () => setTimeout(() => child.kill(signal), 300).unref());
  // Whoever ends npm by its process id ends npm and its shell alone.
  if (process.env.npm_lifecycle_event) setInterval(() => process.ppid !== shell && child.kill(), 500).unref();
  return new Promise((ended, failed) => {
    child.on('error', failed);
    child.on('exit', (code, signal) => ended(code ?? 128 + constants.signals[signal]));
  });
}

/** Tells of what would be in the way before anybody waits for packages and a build. */
export async function canOpen() {
  if (!(Number(port) > 0 && Number(port) < 65536))
    throw new Trouble(`"${port}" is no port. Choose one: PORT=8100 npm start`);
  const open = await openAlready();
  if (open)
    throw new Trouble(`This community is open already, at ${open.url}\nEnd that server first: ${ending(open.pid)}`);
  await portIsFree();
}

/** Where another server has opened the community of this folder. After one that was killed its note is still there. */
async function openAlready() {
  try {
    const file = join(process.env.DATA_DIR || join(root, '.data'), 'server.json');
    const place = JSON.parse(readFileSync(file, 'utf8'));
    if (!isRunning(place.pid)) return undefined;
    await fetch(place.url, { signal: AbortSignal.timeout(2000) });
    return place;
  } catch {
    return undefined;
  }
}

function portIsFree() {
  return new Promise((free, taken) => {
    const probe = createServer();
    probe.once('error', error =>
      taken(
        new Trouble(
          error.code === 'EADDRINUSE'
            ? `Port ${port} is taken by another program, perhaps by an earlier start.\nEnd that one, or choose another port: PORT=${Number(port) + 1} npm start`
            : `Port ${port} can't be used: ${error.message}`,
        ),
      ),
    );
    probe.listen(Number(port), process.env.HOST || '127.0.0.1', () => probe.close(free));
  });
}

/** A place beside a folder, in which its next contents are made. What runs left there that were ended meanwhile goes. */
export function placeBeside(folder) {
  const around = dirname(folder);
  mkdirSync(around, { recursive: true });
  for (const name of readdirSync(around)) {
    const [, pid] = name.startsWith(`${basename(folder)}.`) ? (name.match(/\.(\d+)$/) ?? []) : [];
    if (pid && !isRunning(Number(pid))) rmSync(join(around, name), { recursive: true, force: true });
  }
  return `${folder}.${process.pid}`;
}

const pictures = 'assets/editions';

/** The editions of the app: each has a file of settings, and a folder of pictures under its own name. */
export const editions = readdirSync(join(root, 'src/editions')).flatMap(
  file => file.match(/^(.+)\.edition\.ts$/)?.[1] ?? [],
);
export const nameOf = edition => readdirSync(join(root, 'src', pictures)).find(name => name.toLowerCase() === edition);

/** Reads the edition and the server's address from a command line. */
export function readArguments(words, known = editions) {
  const option = words.find(word => word.startsWith('--server='));
  const [edition = 'merrow', ...others] = words.filter(word => word !== option).map(word => word.toLowerCase());
  if (!known.includes(edition) || others.length) throw new Trouble(`Name one edition: ${known.join(', ')}.`);
  const server = option?.slice('--server='.length).replace(/\/+$/, '');
  if (option && !/^https?:\/\/[^/?#\s]+$/.test(server))
    throw new Trouble('A server is named as in --server=https://example.org');
  return { edition, server };
}

/**
 * Builds an edition into a folder, unless it has been built from these very sources.
 * `server` is needed where the server doesn't hand out the app itself, as on phones. Answers what the build printed.
 */
export async function build({
  edition = 'merrow',
  server = '',
  into = join(root, 'dist/app'),
  always = false,
  forWeb = true,
} = {}) {
  const settings = ['angular.json', 'package-lock.json', 'tsconfig.json', 'tsconfig.app.json', 'scripts/workspace.mjs'];
  const sources = [edition, server, forWeb, fingerprint('src', 'server/labels/english.json', ...settings)].join(' ');
  const ready = [into, join(root, 'dist/app')].find(folder => {
    const stamp = join(folder, '.sources');
    return existsSync(stamp) && readFileSync(stamp, 'utf8') === sources;
  });
  if (ready && !always) {
    if (ready !== into) cpSync(ready, into, { recursive: true });
    return { ok: true, output: '' };
  }
  // Built aside and swapped in, so that a failed build leaves the last good one.
  const aside = placeBeside(into);
  const files = join(aside, 'browser');
  const name = nameOf(edition);
  if (!name) throw new Trouble(`${edition} has no pictures yet: npx node scripts/edition-pictures.mjs ${edition}`);
  try {
    const result = await compile(edition, server, aside);
    if (!result.ok) return result;
    putIntoEdition(files, name);
    renameSync(join(aside, '3rdpartylicenses.txt'), join(files, '3rdpartylicenses.txt'));
    if (forWeb) {
      await compress(files);
      keepFormerParts(into, files);
    }
    writeFileSync(join(files, '.sources'), sources);
    rmSync(into, { recursive: true, force: true });
    renameSync(files, into);
    return result;
  } finally {
    rmSync(aside, { recursive: true, force: true });
  }
}

/** The same for whoever can't go on without it. */
export async function buildOrStop(how) {
  const { ok, output } = await build(how);
  if (!ok) throw new Trouble(`${output}\nThe app could not be built; the reasons stand above.`);
}

async function compile(edition, server, folder) {
  const tsConfig = `dist/${edition}.${process.pid}.json`;
  const paths = { edition: [`../src/editions/${edition}.edition.ts`] };
  mkdirSync(join(root, 'dist'), { recursive: true });
  writeFileSync(join(root, tsConfig), JSON.stringify({ extends: '../tsconfig.app.json', compilerOptions: { paths } }));
  const result = await tool('@angular/cli/bin/ng.js', [
    'build',
    '--progress=false',
    `--output-path=${folder}`,
    `--ts-config=${tsConfig}`,
    `--define=SERVER_URL=${JSON.stringify(server)}`,
  ]);
  rmSync(join(root, tsConfig));
  if (!result.ok) return result;
  const files = join(folder, 'browser');
  const start = join(
    files,
    readdirSync(files).find(name => /^main-.*\.js$/.test(name)),
  );
  // Tells browsers that most of it runs at once: they then compile it while it is still arriving, on a thread of its own.
  writeFileSync(start, `//# allFunctionsCalledOnLoad\n${readFileSync(start, 'utf8')}`);
  return result;
}

/** Until here the page names Merrow, and every edition's pictures are there. */
function putIntoEdition(files, name) {
  const page = join(files, 'index.html');
  writeFileSync(page, readFileSync(page, 'utf8').replaceAll('Merrow', name));
  for (const other of readdirSync(join(files, pictures)))
    if (other !== name) rmSync(join(files, pictures, other), { recursive: true });
}

const partsIn = folder =>
  (existsSync(folder) ? readdirSync(folder) : []).filter(name => /-[\w-]{8}\.(js|css)/.test(name));

/**
 * An app that is open when a new version comes goes on as the former one, and loads the rest of that when a member first
 * opens a page. So the parts of the last five versions stay.
 */
export function keepFormerParts(former, next) {
  const list = join(former, '.parts');
  const versions = existsSync(list) ? JSON.parse(readFileSync(list, 'utf8')) : [partsIn(former)];
  const kept = versions.slice(0, 5);
  writeFileSync(join(next, '.parts'), JSON.stringify([partsIn(next), ...kept]));
  for (const name of partsIn(former))
    if (kept.flat().includes(name)) cpSync(join(former, name), join(next, name), { force: false });
}

/** Puts a smaller form beside each file that gains by it; the server sends what a browser takes. */
export async function compress(folder) {
  const files = readdirSync(folder, { recursive: true }).filter(name => /\.(html|js|css|json|svg|txt)$/.test(name));
  const forms = { br: promisify(brotliCompress), gz: promisify(gzip) };
  await Promise.all(
    files.flatMap(name => {
      const bytes = readFileSync(join(folder, name));
      return Object.entries(forms).map(async ([ending, squeeze]) =>
        writeFileSync(join(folder, `${name}.${ending}`), await squeeze(bytes)),
      );
    }),
  );
}

function fingerprint(...paths) {
  const hash = createHash('sha1');
  const add = path => {
    const file = statSync(join(root, path));
    if (file.isDirectory())
      readdirSync(join(root, path))
        .sort()
        .forEach(name => add(`${path}/${name}`));
    else if (!path.endsWith('.test.ts')) hash.update(`${path} ${file.mtimeMs} ${file.size}\n`);
  };
  paths.forEach(add);
  return hash.digest('hex');
}
