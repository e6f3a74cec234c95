import { mkdirSync, readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';

const lock = 'open';

/**
 * Takes the folder of a community for one server; returns how to give it back. The system keeps the lock, so it ends
 * with its process, however that ends.
 */
export function openFolder(folder: string): () => void {
  mkdirSync(folder, { recursive: true });
  const file = new DatabaseSync(join(folder, lock));
  try {
    file.exec('BEGIN EXCLUSIVE');
  } catch {
    file.close();
    throw new Error('this community is open already, in another server. End that one first');
  }
  return () => file.close();
}

/** Removes the community of a folder that is open. */
export function emptyFolder(folder: string): void {
  for (const name of readdirSync(folder)) {
    if (name !== lock) rmSync(join(folder, name), { recursive: true, force: true });
  }
}
