import { createWriteStream, mkdirSync, renameSync, rmSync } from 'node:fs';
import { stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { SentAttachment } from '../../src/records/media.ts';
import type { Community } from '../community.ts';
import type { Database } from '../data/database.ts';
import { refuseLarger, refuseWithoutRoom } from './limits.ts';
import { uploadsPath } from './pictures.ts';
import { randomName } from '../community/secrets.ts';
import { hour } from '../community/times.ts';
import { notFound, Refusal } from '../http/refusal.ts';

const checkEvery = 2 ** 24;

export interface UploadRow {
  name: string;
  content_type: string;
  as_download: 0 | 1;
  /** Null once all its bytes are there. */
  expires_at: number | null;
  /** Where the cloud file store keeps it. */
  path: string | null;
  /** Whether it comes from a member. Films and recordings come without a session, so of them nobody can tell. */
  by_member: 0 | 1;
}

/** Makes room for one file, for an hour. Nobody can read it before `finish`. */
export function reserve(community: Community, file: Omit<UploadRow, 'name' | 'expires_at'>): string {
  const { db, uploadsFolder } = community;
  mkdirSync(uploadsFolder, { recursive: true });
  for (const name of db.column<string>('DELETE FROM uploads WHERE expires_at < ? RETURNING name', [Date.now()])) {
    discard(community, name);
  }
  const name = randomName();
  db.insert('uploads', { name, ...file, expires_at: Date.now() + hour, created_at: Date.now() });
  return name;
}

/** Writes the bytes to the disk as they come. What has arrived when the connection breaks stays, for whoever goes on. */
export async function receive(
  community: Community,
  name: string,
  bytes: Readable,
  { from = 0, megabytes, byMember = false }: { from?: number; megabytes?: number; byMember?: boolean } = {},
): Promise<void> {
  let size = from;
  async function* limited() {
    for await (const chunk of bytes.iterator({ destroyOnReturn: false })) {
      if (size % checkEvery < (chunk as Buffer).length) refuseWithoutRoom(community, byMember);
      refuseLarger((size += (chunk as Buffer).length), megabytes);
      yield chunk as Buffer;
    }
  }
  const file = join(community.uploadsFolder, name);
  await pipeline(limited, createWriteStream(file, from ? { flags: 'r+', start: from } : {})).catch(error => {
    if (error instanceof Refusal) discard(community, name);
    // The rest is still on its way, and whatever the phone asks next on this connection comes behind it.
    bytes.resume();
    throw error;
  });
  community.db.run('UPDATE uploads SET expires_at = ? WHERE name = ? AND expires_at IS NOT NULL', [
    Date.now() + hour,
    name,
  ]);
}

/** Of what is refused nothing stays on the disk. */
export function discard({ uploadsFolder }: Community, name: string): void {
  rmSync(join(uploadsFolder, name), { force: true });
}

/** Puts a file in another one's place. */
export function move({ db, uploadsFolder }: Community, from: string, to: string): void {
  renameSync(join(uploadsFolder, from), join(uploadsFolder, to));
  db.run('DELETE FROM uploads WHERE name = ?', [from]);
}

/** From now on everybody with the address can read it. */
export function finish({ db }: Community, name: string): void {
  db.run('UPDATE uploads SET expires_at = NULL, created_at = ? WHERE name = ?', [Date.now(), name]);
}

export function findUpload({ db }: Community, name: string): UploadRow {
  const sql = 'SELECT * FROM uploads WHERE name = ? AND (expires_at IS NULL OR expires_at > ?)';
  return db.one<UploadRow>(sql, [name, Date.now()]) ?? notFound('file');
}

export async function receivedSize({ uploadsFolder }: Community, name: string): Promise<number> {
  return (await stat(join(uploadsFolder, name)).catch(() => undefined))?.size ?? 0;
}

/**
 * Whether a path of this server leads to a file: to an upload that has arrived, or to what came with the server. Pictures must
 * have been sent as such: other files aren't looked at, and may be far larger.
 */
export function isFile(db: Database, path: string, type: SentAttachment['type']): boolean {
  const { pathname, searchParams } = new URL(path, 'http://localhost');
  if (/^\/(demo|masks|media)\/[\w./-]+$/.test(pathname)) return true;
  // The store for films and recordings has addresses of its own.
  const isFilm = pathname.startsWith('/v0/b/');
  if (!isFilm && !pathname.startsWith(uploadsPath)) return false;
  const stored = db.value<string>(
    'SELECT content_type FROM uploads WHERE name = ? AND (path IS NOT NULL) = ? AND expires_at IS NULL',
    [isFilm ? searchParams.get('token') : pathname.slice(uploadsPath.length), isFilm],
  );
  return stored !== undefined && (type !== 'image' || stored.startsWith('image/'));
}

/** From now on a document is saved under this name; the first one counts. */
export function nameUpload(db: Database, path: string, shownName: string): void {
  if (!path.startsWith(uploadsPath) || !shownName) return;
  const name = path.slice(uploadsPath.length);
  db.run('UPDATE uploads SET shown_name = ? WHERE name = ? AND shown_name IS NULL', [shownName, name]);
}
