/*
 * Runs one test per edition module: the app name in lower case must equal the key it is imported
 * under, and no text in its settings may look like an address or a key.
 */
import { expect, it } from 'vitest';
import type { EditionConfig } from './edition-config';
import * as kelmo from './kelmo';
import * as merrow from './merrow';
import * as pell from './pell';
import * as rovanta from './rovanta';
import * as tessalocorp from './tessalocorp';
import * as vosk from './vosk';

const editions = Object.entries({ kelmo, merrow, pell, rovanta, tessalocorp, vosk });

/** Every text in the settings, however deep it stands. */
function texts(settings: unknown): string[] {
  // Lists are walked like objects, while numbers, booleans and null give nothing: { a: ['x', 1] }
  // yields ['x'].
  if (typeof settings === 'string') return [settings];
  return typeof settings === 'object' && settings ? Object.values(settings).flatMap(texts) : [];
}

it.each<[string, { AppConfig: EditionConfig }]>(editions)('%s has its own name and no real address', (name, module) => {
  const { AppConfig } = module;
  expect(AppConfig.appName.toLowerCase()).toBe(name);
  expect(texts(AppConfig).filter(text => /\/\/|@(?!example\.org$)/.test(text))).toEqual([]);
  // A browser key of the cloud service has 39 characters.
  expect(texts(AppConfig).filter(text => /^[\w-]{30,}$/.test(text))).toEqual([]);
});
