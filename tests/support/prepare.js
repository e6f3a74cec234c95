import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findBrowser } from '../../scripts/browser.mjs';
import { appDir, build } from '../../scripts/workspace.mjs';

/** Runs once before the end-to-end tests: finds a browser and builds the app as its sources stand now. */
export default async function prepare() {
  const [browser, { ok, output }] = await Promise.all([findBrowser(), build()]);
  if (!ok) throw new Error(`The app could not be built.\n${output}`);

  // A copy, so that a build in the meantime takes no file away from a running test.
  const copy = mkdtempSync(join(tmpdir(), 'app-'));
  cpSync(appDir, copy, { recursive: true });
  process.env.CHROMIUM = browser;
  process.env.APP_DIR = copy;
  return () => rmSync(copy, { recursive: true, force: true });
}
