/*
 * Checks each edition's settings against the rest of the project: the name, the picture files, the
 * colour tokens in the stylesheet, and that no text in them looks like a real address or key.
 */
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { editions, nameOf, root } from './workspace.mjs';

const tokens = readFileSync(join(root, 'src/theme/tokens.css'), 'utf8');

/** Every text in the settings, however deep it stands. */
const texts = settings =>
  typeof settings === 'object' && settings ? Object.values(settings).flatMap(texts) : [String(settings)];

it.each(editions)('%s has its pictures, colours that exist, and no real address or key', async edition => {
  const { AppConfig } = await import(`../src/editions/${edition}.edition.ts`);
  expect(AppConfig.appName).toBe(nameOf(edition));
  for (const picture of [
    'header-logo.png',
    'header-logo-dark.png',
    'logo-white.png',
    'icon.png',
    'push-icon.png',
    'tab-icon.svg',
    'login_bg.jpeg',
  ])
    expect(existsSync(join(root, 'src/assets/editions', AppConfig.appName, picture)), picture).toBe(true);
  for (const token of Object.keys(AppConfig.colours)) expect(tokens).toContain(`--${token}: `);

  expect(texts(AppConfig).filter(text => /\/\/|@(?!example\.org$)/.test(text))).toEqual([]);
  expect(AppConfig.serverUrl).toBe('');
  // A browser key of the cloud service has 39 characters.
  expect(texts(AppConfig).filter(text => /^[\w-]{30,}$/.test(text))).toEqual([]);
});
