// npm test: everything that must hold before a change is shared. `npm test -- sign-in` runs
// only the end-to-end tests whose file name matches, after a build.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findBrowser, findIphone } from './browser.mjs';
import { build, install, main, tool } from './workspace.mjs';

const reports = mkdtempSync(join(tmpdir(), 'test-reports-'));
const totals = { passed: 0, failed: 0, skipped: 0 };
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
  console.log(
    `\n${totals.passed} passed, ${totals.failed} failed${totals.skipped ? `, ${totals.skipped} skipped` : ''}`,
  );
  return failures.length ? 1 : 0;
});

async function everything() {
  await Promise.all([
    step('types of the app', () =>
      tool('@angular/compiler-cli/bundles/src/bin/ngc.js', ['-p', 'tsconfig.test.json', '--noEmit']),
    ),
    step('types of the server', () => tool('typescript/bin/tsc', ['-p', 'tsconfig.node.json'])),
    step('lint', () => tool('eslint/bin/eslint.js', ['--max-warnings=0', '.'])),
    step('unit tests of the app', () =>
      counted('@angular/cli/bin/ng.js', report => [
        'test',
        '--watch=false',
        '--progress=false',
        '--reporters=default',
        '--reporters=json',
        `--output-file=${report}`,
      ]),
    ),
    step('unit tests of the server', () => vitest('server')),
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
  await step('end-to-end tests', () => vitest('app', names));
  if (!hasIphone)
    console.log(
      '– The test in the engine of iPhones was skipped: it needs WebKitWebDriver and Xvfb (Debian: webkit2gtk-driver, xvfb).',
    );
}

async function step(name, work) {
  const begin = performance.now();
  const { ok, output, tests } = await work();
  const seconds = ((performance.now() - begin) / 1000).toFixed(1).padStart(6);
  console.log(`${ok ? '✓' : '✗'} ${seconds} s  ${name}${tests ? ` (${tests})` : ''}`);
  if (ok) return;
  failures.push(name);
  console.log(`\n${output.trimEnd()}\n`);
}

const vitest = (project, names = []) =>
  counted('vitest/vitest.mjs', report => [
    'run',
    `--project=${project}`,
    '--reporter=default',
    '--reporter=json',
    `--outputFile.json=${report}`,
    ...names,
  ]);

/** Runs tests and adds their numbers to the totals. */
async function counted(file, args) {
  const report = join(reports, `${Math.random()}.json`);
  const result = await tool(file, args(report));
  const { passed, failed, skipped } = count(report, result.ok);
  totals.passed += passed;
  totals.failed += failed;
  totals.skipped += skipped;
  return {
    ...result,
    ok: result.ok && !failed,
    tests: [passed && `${passed} passed`, failed && `${failed} failed`].filter(Boolean).join(', '),
  };
}

function count(report, ok) {
  let run;
  try {
    run = JSON.parse(readFileSync(report, 'utf8'));
  } catch {
    // The run broke off before it could report: that is a failure, not nothing.
    return { passed: 0, failed: ok ? 0 : 1, skipped: 0 };
  }
  // A file that fails to load, or in its preparation, has no failed test of its own.
  const broken = run.testResults.filter(
    file => file.status === 'failed' && !file.assertionResults.some(test => test.status === 'failed'),
  );
  const failed = run.numFailedTests + broken.length;
  return {
    passed: run.numPassedTests,
    failed: failed || (ok ? 0 : 1),
    skipped: run.numPendingTests + run.numTodoTests,
  };
}
