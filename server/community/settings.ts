import { wordsIn } from '../../src/records/common.ts';
import type { Language, Words } from '../../src/records/common.ts';
import type { ServerConfig } from '../../src/records/settings.ts';
import type { Database } from '../data/database.ts';

export function readSetting<T>(db: Database, name: string): T | undefined {
  const value = db.value<string>('SELECT value FROM settings WHERE name = ?', [name]);
  return value === undefined ? undefined : JSON.parse(value as string);
}

/** What the server brings along is kept in every language, what a community has typed itself as it stands. */
export type KeptText = string | Words;

/** Reads JSON that was kept, with the texts as a member reads them. */
export function readKept<T>(json: string, language: Language): T {
  return JSON.parse(json, (_key, value) => (typeof value?.english === 'string' ? wordsIn(value, language) : value));
}

export function writeSetting(db: Database, name: string, value: unknown): void {
  db.run('INSERT INTO settings (name, value) VALUES (?, ?) ON CONFLICT DO UPDATE SET value = excluded.value', [
    name,
    JSON.stringify(value),
  ]);
}

/** A community without a name of its own is called as the app that it uses. */
export function readConfig(db: Database): ServerConfig {
  return { company_name: readSetting<string>(db, 'app_name'), ...readSetting<ServerConfig>(db, 'config') };
}
