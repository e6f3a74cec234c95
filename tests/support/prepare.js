import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findBrowser, hasIphone } from '../../scripts/browser.mjs';
import { build, Trouble } from '../../scripts/workspace.mjs';

/**
 * Finds a browser and builds the app as its sources stand now, once before all end-to-end tests.
 * The build lies in a folder of its own, so that another one in the meantime takes no file away.
 */
export default async function prepare() {
  const appDir = mkdtempSync(join(tmpdir(), 'app-'));
  const remove = () => rmSync(appDir, { recursive: true, force: true });
  try {
    const [browser, { ok, output }] = await Promise.all([findBrowser(), build({ into: appDir })]);
    if (!ok) throw new Trouble(`${output}\nThe app could not be built; the reasons stand above.`);
    process.env.CHROMIUM = browser;
    process.env.IPHONE = hasIphone() ? 'yes' : '';
    process.env.APP_DIR = appDir;
    return remove;
  } catch (error) {
    remove();
    throw error;
  }
}
