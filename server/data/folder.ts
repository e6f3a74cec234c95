import { chmodSync, mkdirSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';

const lock = 'open';
const place = 'server.json';
/** What SQLite answers when somebody else holds the lock. */
const busy = 5;

/**
 * Takes the folder of a community for one server; returns how to give it back. The system keeps the lock, so it ends
 * with its process, however that ends.
 */
export function openFolder(folder: string): () => void {
  mkdirSync(folder, { recursive: true });
  keepPrivate(folder);
  const file = new DatabaseSync(join(folder, lock));
  try {
    file.exec('BEGIN EXCLUSIVE');
  } catch (error) {
    file.close();
    if ((error as { errcode?: number }).errcode !== busy) throw error;
    throw new Error('this community is open already, in another server. End that one first', { cause: error });
  }
  return () => {
    rmSync(join(folder, place), { force: true });
    file.close();
  };
}

/** Notes where the community is open, for whoever starts it a second time. */
export function notePlace(folder: string, url: string): void {
  writeFileSync(join(folder, place), JSON.stringify({ url, pid: process.pid }));
}

/** As the system makes folders, everybody on the machine could read the members' chats. */
function keepPrivate(folder: string): void {
  try {
    chmodSync(folder, statSync(folder).mode & 0o770);
  } catch {
    // It belongs to somebody else, who decides.
  }
}

/** Removes the community of a folder that is open. The texts that somebody has written for the next one stay. */
export function emptyFolder(folder: string): void {
  for (const name of readdirSync(folder)) {
    if (name !== lock && !name.endsWith('.txt')) rmSync(join(folder, name), { recursive: true, force: true });
  }
}
