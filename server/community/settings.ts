import type { Database } from '../data/database.ts';

export function readSetting<T>(db: Database, name: string): T | undefined {
  const value = db.value<string>('SELECT value FROM settings WHERE name = ?', [name]);
  return value === undefined ? undefined : JSON.parse(value as string);
}

export function writeSetting(db: Database, name: string, value: unknown): void {
  db.run('INSERT INTO settings (name, value) VALUES (?, ?) ON CONFLICT DO UPDATE SET value = excluded.value', [
    name,
    JSON.stringify(value),
  ]);
}
