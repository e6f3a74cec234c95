// npm test: everything that must hold before a change is shared. `npm test -- sign-in` runs
// only the end-to-end tests whose file name matches, after a build.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { findBrowser, findIphone } from './browser.mjs';
import { install } from './packages.mjs';
import { build, main, root, tool } from './workspace.mjs';

const reports = mkdtempSync(join(tmpdir(), 'test-reports-'));
/** What came out for each file of tests, by its path: what a file says last counts. */
const results = new Map();
const failures = [];
/** Tests that passed, but not the first time: a rare fault is one, too. */
const secondTries = [];

main(async () => {
  try {
    await install();
    const names = process.argv.slice(2);
    if (names.length) {
      // Fetching one takes a while and says so here; the tests' own output comes at their end.
      await findBrowser();
      await check('build of the app', () => build());
      if (!failures.length) await endToEnd(names);
    } else {
      await everything();
    }
  } finally {
    rmSync(reports, { recursive: true, force: true });
  }
  if (failures.length) console.log(`\nFailed:\n${failures.map(name => `  ${name}`).join('\n')}`);
  if (secondTries.length)
    console.log(`\nPassed only when tried again:\n${secondTries.map(name => `  ${name}`).join('\n')}`);
  const { passed, failed, skipped } = sum(results.values());
  console.log(`\n${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`);
  return failures.length ? 1 : 0;
});

async function everything() {
  await Promise.all([
    check('types of the app', () =>
      tool('@angular/compiler-cli/bundles/src/bin/ngc.js', ['-p', 'tsconfig.test.json', '--noEmit']),
    ),
    check('types of the server', () => tool('typescript/bin/tsc', ['-p', 'tsconfig.node.json'])),
    check('lint', () => tool('eslint/bin/eslint.js', ['--max-warnings=0', '.'])),
    check('format', () => tool('prettier/bin/prettier.cjs', ['--check', '--log-level=warn', '.'])),
    tests('unit tests of the app', ngTest),
    tests('unit tests of the server', (files, options) => vitest('server', files, options)),
    check('build of the app', () => build({ always: true })),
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
async function tests(name, run) {
  const first = await step(name, run);
  if (first.ok) return;
  const files = [...new Set(first.failed.map(test => test.file))];
  const again =
    files.length <= 3 &&
    !files.includes('') &&
    (await step('those that failed, once more alone', () => run(files, ['--no-file-parallelism'])));
  const failed = (again || first).failed.map(test => test.name);
  failures.push(...failed);
  secondTries.push(...first.failed.map(test => test.name).filter(name => !failed.includes(name)));
}

async function check(name, work) {
  if (!(await step(name, work)).ok) failures.push(name);
}

async function step(name, work) {
  const begin = performance.now();
  const result = await work();
  const seconds = ((performance.now() - begin) / 1000).toFixed(1).padStart(6);
  console.log(`${result.ok ? '✓' : '✗'} ${seconds} s  ${name}${result.tests ? ` (${result.tests})` : ''}`);
  if (!result.ok) console.log(`\n${result.output.trimEnd()}\n`);
  return result;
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
    failed: [...files].flatMap(([file, { names }]) => names.map(name => ({ file, name }))),
  };
}

function read(report, ok) {
  const files = new Map();
  try {
    for (const { name, status, assertionResults } of JSON.parse(readFileSync(report, 'utf8')).testResults) {
      // Angular's command takes a path for a pattern, in which a folder such as "merrow (1)" means something else.
      const path = relative(root, name);
      const counts = { passed: 0, failed: 0, skipped: 0, names: [] };
      for (const test of assertionResults) {
        counts[test.status in counts ? test.status : 'skipped']++;
        if (test.status === 'failed') counts.names.push(`${path}: ${test.title}`);
      }
      // A file that fails to load, or in its preparation, has no failed test of its own.
      if (status === 'failed' && !counts.failed) Object.assign(counts, { failed: 1, names: [path] });
      files.set(path, counts);
    }
  } catch {
    // The run broke off before it could report: that is a failure, not nothing.
  }
  if (!ok && !sum(files.values()).failed)
    files.set('', { passed: 0, failed: 1, skipped: 0, names: ['a run that broke off'] });
  return files;
}

const sum = counts => {
  const total = { passed: 0, failed: 0, skipped: 0 };
  for (const one of counts) for (const key in total) total[key] += one[key];
  return total;
};
