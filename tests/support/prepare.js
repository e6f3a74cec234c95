import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findBrowser, hasIphone } from '../../scripts/browser.mjs';
import { preparePlaces } from '../../server/places/gazetteer.ts';
import { buildOrStop } from '../../scripts/workspace.mjs';

/**
 * Finds a browser and builds the app as its sources stand now, once before all end-to-end tests.
 * The build lies in a folder of its own, so that another one in the meantime takes no file away.
 */
export default async function prepare() {
  const appDir = mkdtempSync(join(tmpdir(), 'app-'));
  const remove = () => rmSync(appDir, { recursive: true, force: true });
  try {
    const [browser] = await Promise.all([findBrowser(), buildOrStop({ into: appDir }), preparePlaces()]);
    process.env.CHROMIUM = browser;
    process.env.IPHONE = hasIphone() ? 'yes' : '';
    process.env.APP_DIR = appDir;
    return remove;
  } catch (error) {
    remove();
    throw error;
  }
}
