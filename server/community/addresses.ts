import type { ImageRef } from '../../src/records/common.ts';
import type { Attachment, SentAttachment } from '../../src/records/media.ts';
import type { Database } from '../data/database.ts';
import { nameUpload } from '../uploads/receiving.ts';
import { readSetting } from './settings.ts';

/** Whoever addressed the server: a viewer, or an open call. */
interface Asking {
  origin: string;
}

/**
 * A file of this server as it is stored: as a path, so that it outlives a change of port or host. Null for any other
 * address: whoever serves it would learn who looks at it.
 */
export function toStored({ origin }: Asking, address: string): string | null {
  const own = address.startsWith(origin + '/') ? address.slice(origin.length) : address;
  return /^\/(?!\/)/.test(own) ? own : null;
}

export function toAddress({ origin }: Asking, stored: string): string {
  return stored.startsWith('/') ? origin + stored : stored;
}

export function imageOf(asking: Asking, stored: string | null): ImageRef {
  return stored ? { url: toAddress(asking, stored) } : null;
}

/** Attachments as they are kept in a column. Those that lie neither here nor in the community's file store are dropped. */
export function storeAttachments(db: Database, asking: Asking, sent: SentAttachment[] = []): string {
  const fileStore = readSetting<string>(db, 'file_store');
  return JSON.stringify(
    sent.flatMap(({ type, url, name }) => {
      const elsewhere = URL.canParse(url) ? new URL(url).href : '';
      const stored = toStored(asking, url) ?? (fileStore && elsewhere.startsWith(fileStore) ? elsewhere : null);
      if (!stored) return [];
      if (type === 'file') nameUpload(db, stored, name);
      return [{ type, url: stored, name }];
    }),
  );
}

export function readAttachments(asking: Asking, stored: string): Attachment[] {
  if (stored === '[]') return [];
  return (JSON.parse(stored) as SentAttachment[]).map(({ type, url, name }) => ({
    attachment_type: type,
    url: toAddress(asking, url),
    name,
  }));
}
