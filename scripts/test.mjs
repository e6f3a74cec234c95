// npm test: everything that must hold before a change is shared. `npm test -- sign-in` runs
// only the end-to-end tests whose file name matches, after a build.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findBrowser, findIphone } from './browser.mjs';
import { build, install, main, tool } from './workspace.mjs';

const reports = mkdtempSync(join(tmpdir(), 'test-reports-'));
/** What came out for each file of tests, by its path: what a file says last counts. */
const results = new Map();
const failures = [];

main(async () => {
  try {
    await install();
    const names = process.argv.slice(2);
    if (names.length) {
      await step('build of the app', () => build());
      if (!failures.length) await endToEnd(names);
    } else {
      await everything();
    }
  } finally {
    rmSync(reports, { recursive: true, force: true });
  }
  if (failures.length) console.log(`\nFailed: ${failures.join(', ')}`);
  const { passed, failed, skipped } = sum(results.values());
  console.log(`\n${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`);
  return failures.length ? 1 : 0;
});

async function everything() {
  await Promise.all([
    step('types of the app', () =>
      tool('@angular/compiler-cli/bundles/src/bin/ngc.js', ['-p', 'tsconfig.test.json', '--noEmit']),
    ),
    step('types of the server', () => tool('typescript/bin/tsc', ['-p', 'tsconfig.node.json'])),
    step('lint', () => tool('eslint/bin/eslint.js', ['--max-warnings=0', '.'])),
    tests('unit tests of the app', ngTest),
    tests('unit tests of the server', (files, options) => vitest('server', files, options)),
    step('build of the app', () => build({ always: true })),
    // A new machine installs them meanwhile. One that can't is told so by the tests that need them.
    findBrowser()
      .catch(() => undefined)
      .then(findIphone),
  ]);
  // The browser has the machine to itself, so that a slow moment doesn't look like a fault.
  if (failures.includes('build of the app')) failures.push('end-to-end tests (not run without a build)');
  else await endToEnd();
}

async function endToEnd(names) {
  const hasIphone = await findIphone();
  await tests('end-to-end tests', (files = names, options) => vitest('app', files, options));
  if (!hasIphone)
    console.log(
      '– The test in the engine of iPhones was skipped: it needs WebKitWebDriver and Xvfb (Debian: webkit2gtk-driver, xvfb).',
    );
}

/**
 * What runs at the same time can starve a test for seconds. What failed beside the others counts by how it goes alone; both
 * are printed, since it may as well be a rare fault.
 */
const tests = (name, run) =>
  step(name, run, files => step('those that failed, once more alone', () => run(files, ['--no-file-parallelism'])));

async function step(name, work, again) {
  const begin = performance.now();
  const { ok, output, tests, failed } = await work();
  const seconds = ((performance.now() - begin) / 1000).toFixed(1).padStart(6);
  console.log(`${ok ? '✓' : '✗'} ${seconds} s  ${name}${tests ? ` (${tests})` : ''}`);
  if (ok) return;
  console.log(`\n${output.trimEnd()}\n`);
  if (again && failed.length <= 3) await again(failed);
  else failures.push(name);
}

const ngTest = (files = []) =>
  counted('@angular/cli/bin/ng.js', report => [
    'test',
    '--watch=false',
    '--progress=false',
    '--reporters=default',
    '--reporters=json',
    `--output-file=${report}`,
    ...files.map(file => `--include=${file}`),
  ]);

const vitest = (project, names = [], options = []) =>
  counted('vitest/vitest.mjs', report => [
    'run',
    `--project=${project}`,
    '--reporter=default',
    '--reporter=json',
    `--outputFile.json=${report}`,
    ...options,
    ...names,
  ]);

/** Runs tests and keeps what came out for each file. */
async function counted(file, args) {
  const report = join(reports, `${Math.random()}.json`);
  const result = await tool(file, args(report));
  const files = read(report, result.ok);
  for (const [path, counts] of files) results.set(path, counts);
  const { passed, failed } = sum(files.values());
  return {
    ...result,
    ok: result.ok && !failed,
    tests: [passed && `${passed} passed`, failed && `${failed} failed`].filter(Boolean).join(', '),
    failed: [...files.keys()].filter(path => files.get(path).failed),
  };
}

function read(report, ok) {
  const files = new Map();
  try {
    for (const { name, status, assertionResults } of JSON.parse(readFileSync(report, 'utf8')).testResults) {
      const counts = { passed: 0, failed: 0, skipped: 0 };
      for (const test of assertionResults) counts[test.status in counts ? test.status : 'skipped']++;
      // A file that fails to load, or in its preparation, has no failed test of its own.
      if (status === 'failed') counts.failed ||= 1;
      files.set(name, counts);
    }
  } catch {
    // The run broke off before it could report: that is a failure, not nothing.
  }
  if (!ok && !sum(files.values()).failed) files.set(report, { passed: 0, failed: 1, skipped: 0 });
  return files;
}

const sum = counts => {
  const total = { passed: 0, failed: 0, skipped: 0 };
  for (const one of counts) for (const key in total) total[key] += one[key];
  return total;
};
