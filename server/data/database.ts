import { mkdirSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import type { SQLInputValue, StatementSync } from 'node:sqlite';
import { folded } from '../../src/text/folded.ts';

type Value = SQLInputValue | boolean;
/** Columns of one row; undefined ones are left out. */
type Row = Record<string, Value | undefined>;
/** Values for `:name` placeholders, or for `?` in their order. */
export type Values = Record<string, Value> | Value[];

const migrationsFolder = join(import.meta.dirname, 'migrations');

export const databaseIn = (folder: string) => join(folder, 'community.sqlite');

/** The community's one database file. Everything runs synchronously, so a transaction is never interrupted. */
export class Database {
  #file: DatabaseSync;
  #statements = new Map<string, StatementSync>();

  constructor(folder: string) {
    mkdirSync(folder, { recursive: true });
    this.#file = new DatabaseSync(databaseIn(folder));
    this.#file.exec(`
      PRAGMA busy_timeout = 5000;
      PRAGMA journal_mode = WAL;
      PRAGMA synchronous = NORMAL;
      PRAGMA foreign_keys = ON;
      PRAGMA cache_size = -32768;
      PRAGMA temp_store = MEMORY;
    `);
    // SQLite's own lower() knows the letters from A to Z only.
    this.#file.function('fold', { deterministic: true }, text => folded(String(text ?? '')));
    this.#migrate();
  }

  all<T>(sql: string, values: Values = []): T[] {
    const statement = this.#prepare(sql);
    return (Array.isArray(values) ? statement.all(...values.map(plain)) : statement.all(named(values))) as T[];
  }

  one<T>(sql: string, values: Values = []): T | undefined {
    const statement = this.#prepare(sql);
    return (Array.isArray(values) ? statement.get(...values.map(plain)) : statement.get(named(values))) as
      T | undefined;
  }

  /** The first column of the first row. */
  value<T extends string | number | null>(sql: string, values: Values = []): T | undefined {
    const row = this.one<Record<string, T>>(sql, values);
    return row && Object.values(row)[0];
  }

  /** The first column of every row. */
  column<T extends string | number>(sql: string, values: Values = []): T[] {
    return this.all<Record<string, T>>(sql, values).map(row => Object.values(row)[0] as T);
  }

  run(sql: string, values: Values = []): { changes: number; id: number } {
    const statement = this.#prepare(sql);
    const done = Array.isArray(values) ? statement.run(...values.map(plain)) : statement.run(named(values));
    return { changes: Number(done.changes), id: Number(done.lastInsertRowid) };
  }

  /** Adds a row; returns its id. */
  insert(table: string, row: Row): number {
    const values = given(row);
    const columns = Object.keys(values);
    return this.run(
      `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${columns.map(name => ':' + name).join(', ')})`,
      values,
    ).id;
  }

  /** Changes the row with this id. */
  update(table: string, id: number, row: Row): void {
    const values = given(row);
    const changes = Object.keys(values).map(name => `${name} = :${name}`);
    if (changes.length) this.run(`UPDATE ${table} SET ${changes.join(', ')} WHERE id = :id`, { ...values, id });
  }

  /**
   * Everything that `work` stores, or nothing when it throws. What only `reads` notes that somebody has read, and has its
   * result also when that can't be stored: a full disk is no reason to close the community.
   */
  transaction<T>(work: () => T, { reads = false } = {}): T {
    this.#file.exec('BEGIN IMMEDIATE');
    let isDone = false;
    let result: T | undefined;
    try {
      result = work();
      isDone = true;
      this.#file.exec('COMMIT');
    } catch (error) {
      if (this.#file.isTransaction) this.#file.exec('ROLLBACK');
      if (!reads || !isDone) throw error;
    }
    return result as T;
  }

  close(): void {
    this.#statements.clear();
    try {
      this.#file.exec('PRAGMA optimize');
    } catch {
      // It only makes later queries faster, and a full disk has no room for it.
    }
    this.#file.close();
  }

  #prepare(sql: string): StatementSync {
    let statement = this.#statements.get(sql);
    if (!statement) {
      statement = this.#file.prepare(sql);
      this.#statements.set(sql, statement);
    }
    return statement;
  }

  #migrate(): void {
    this.#file.exec(
      'CREATE TABLE IF NOT EXISTS migrations (name TEXT PRIMARY KEY, applied_at INTEGER NOT NULL) STRICT',
    );
    const applied = new Set(this.column<string>('SELECT name FROM migrations'));
    for (const name of readdirSync(migrationsFolder)
      .filter(file => file.endsWith('.sql'))
      .sort()) {
      if (applied.has(name)) continue;
      this.transaction(() => {
        this.#file.exec(readFileSync(join(migrationsFolder, name), 'utf8'));
        this.run('INSERT INTO migrations VALUES (?, ?)', [name, Date.now()]);
      });
    }
  }
}

/** For `IN (SELECT value FROM json_each(:ids))`: one prepared statement for lists of any length. */
export function listValue(values: Iterable<string | number>): string {
  return JSON.stringify([...values]);
}

function given(row: Row): Record<string, Value> {
  return Object.fromEntries(Object.entries(row).filter((entry): entry is [string, Value] => entry[1] !== undefined));
}

function plain(value: Value): SQLInputValue {
  return typeof value === 'boolean' ? Number(value) : value;
}

function named(values: Record<string, Value>): Record<string, SQLInputValue> {
  return Object.fromEntries(Object.entries(values).map(([name, value]) => [name, plain(value)]));
}
