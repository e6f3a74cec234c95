/*
 * Runs the installation of `packages.mjs` in a throwaway project, with a small script in npm's
 * place, and checks that it recovers from what an earlier run left half done. Each test breaks
 * something, installs again and looks for the files named `whole`. As that npm skips folders that
 * exist, such a file returns only if the damaged folder was removed first.
 */
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { chmodSync, cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { ownNode, root } from './workspace.mjs';

let project;
beforeEach(() => {
  project = mkdtempSync(join(tmpdir(), 'project-'));
  mkdirSync(join(project, 'src/editions'), { recursive: true });
  for (const name of ['packages.mjs', 'workspace.mjs'])
    cpSync(join(root, 'scripts', name), join(project, 'scripts', name));
  write('package-lock.json', JSON.stringify({ packages }));
  write('npm.js', npm);
});
afterEach(() => rmSync(project, { recursive: true, force: true }));

const packages = { 'node_modules/first': { version: '1.0.0' }, 'node_modules/second': { version: '1.0.0' } };

/** Brings the packages one after the other and the list at last, and keeps what is there, as npm does. */
const npm = `
  const { existsSync, mkdirSync, writeFileSync } = require('fs');
  if (/ci|install/.test(process.argv[2])) {
    for (const name of ['first', 'second']) {
      const folder = 'node_modules/' + name;
      if (existsSync(folder)) continue;
      mkdirSync(folder, { recursive: true });
      if (name === 'second' && process.env.STOPS) return setInterval(() => undefined, 1000);
      writeFileSync(folder + '/whole', '');
    }
    writeFileSync('node_modules/.package-lock.json', ${JSON.stringify(JSON.stringify({ packages }))});
  }
`;

function write(path, text) {
  const file = join(project, path);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, text);
  // The cut-off Node of the last test must be executable, so that its content is what stops it.
  chmodSync(file, 0o755);
}

/**
 * With `-e`, the path counts from the working directory, so the project's own copy of the script
 * runs.
 */
const script = `import('./scripts/packages.mjs').then(({ install }) => install())`;
/**
 * `npm_execpath` comes after `process.env`, to win over the one that a run under npm sets.
 */
const how = env => ({ cwd: project, env: { ...process.env, npm_execpath: join(project, 'npm.js'), ...env } });
const install = () => spawnSync(process.execPath, ['-e', script], { ...how(), encoding: 'utf8' });
const isWhole = name => existsSync(join(project, 'node_modules', name, 'whole'));

it.each(['SIGKILL', 'SIGINT'])('an installation that %s ends goes on with the next start', async signal => {
  // `detached` gives the process a group of its own; the negative pid below then reaches the npm
  // it started, too.
  const first = spawn(process.execPath, ['-e', script], { ...how({ STOPS: '1' }), detached: true });
  const ended = once(first, 'close');
  await expect.poll(() => existsSync(join(project, 'node_modules/second')), { timeout: 20_000 }).toBe(true);
  // The first installation still hangs here, so the second has to refuse and name what to kill.
  expect(install().stderr).toContain(`kill ${readFileSync(join(project, 'dist/installing'), 'utf8')}`);
  process.kill(-first.pid, signal);
  await ended;
  expect(install()).toMatchObject({ status: 0, stderr: '' });
  expect(isWhole('second')).toBe(true);
});

it('packages are brought anew when the list of them came by half', () => {
  expect(install().status).toBe(0);
  rmSync(join(project, 'node_modules/first/whole'));
  write('node_modules/.package-lock.json', '{ "packages": {');
  expect(install()).toMatchObject({ status: 0, stderr: '' });
  expect(isWhole('first')).toBe(true);
});

it("the project's own Node is brought again if it doesn't run", () => {
  expect(install().status).toBe(0);
  // Keeps the path below `node_modules`, to put the broken copy at the same place in the project.
  const node = join('node_modules', ownNode().slice(join(root, 'node_modules').length));
  write(node, readFileSync(ownNode()).subarray(0, 5000));
  expect(install()).toMatchObject({ status: 0, stderr: '' });
  // The npm of this test brings no Node, so the broken one stays away once removed.
  expect(existsSync(join(project, node))).toBe(false);
  expect(isWhole('first')).toBe(true);
});
