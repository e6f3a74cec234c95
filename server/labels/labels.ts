import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

type Labels = Record<string, Record<string, unknown>>;

const appLabels = join(import.meta.dirname, '../../src/assets/i18n/english.json');
const tables = new Map<string, Labels>();

/**
 * The texts of the app in one language. `english.json` here holds what the app's own file lacks;
 * another language's file holds what is translated, and English fills the rest.
 */
export function labelsIn(language: string): Labels | undefined {
  const labels = tables.get(language) ?? readLabels(language);
  // Anybody may ask for any word. Those that name no language aren't kept.
  if (labels) tables.set(language, labels);
  return labels;
}

function readLabels(language: string): Labels | undefined {
  const file = join(import.meta.dirname, `${language}.json`);
  if (!/^[a-z]+$/.test(language) || !existsSync(file)) return undefined;
  return merge(language === 'english' ? read(appLabels) : labelsIn('english') ?? {}, read(file));
}

function merge(base: Labels, further: Labels): Labels {
  const merged = { ...base };
  for (const [section, texts] of Object.entries(further)) merged[section] = { ...merged[section], ...texts };
  return merged;
}

function read(file: string): Labels {
  return JSON.parse(readFileSync(file, 'utf8'));
}
