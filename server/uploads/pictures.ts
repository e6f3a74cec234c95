import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Community } from '../community.ts';
import { refuse } from '../http/refusal.ts';
import { refuseWithoutRoom, wrongFormat } from './limits.ts';
import { randomName } from '../community/secrets.ts';

/** Uploaded files are reached under this path, each by a name that nobody can guess. */
export const uploadsPath = '/uploads/';

/** Keeps the pictures that came with a request, all or none; returns their paths. */
export function storePictures(community: Community, pictures: Buffer[]): string[] {
  const { db, uploadsFolder } = community;
  refuseWithoutRoom(community);
  const types = pictures.map(bytes => pictureType(bytes) ?? refuse(wrongFormat));
  return pictures.map((bytes, n) => {
    const name = `${randomName()}.${types[n]}`;
    writeFileSync(join(uploadsFolder, name), bytes);
    db.insert('uploads', { name, content_type: `image/${types[n]}`, created_at: Date.now() });
    return uploadsPath + name;
  });
}

/** What the bytes are, whatever the sender calls them. */
export function pictureType(bytes: Buffer): 'jpeg' | 'png' | 'gif' | 'webp' | undefined {
  const start = bytes.toString('latin1', 0, 12);
  if (start.startsWith('\xff\xd8\xff')) return 'jpeg';
  if (start.startsWith('\x89PNG\r\n\x1a\n')) return 'png';
  if (/^GIF8[79]a/.test(start)) return 'gif';
  if (/^RIFF[^]{4}WEBP/.test(start)) return 'webp';
  return undefined;
}
