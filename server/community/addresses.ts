import type { ImageRef } from '../../src/records/common.ts';
import type { Attachment, SentAttachment } from '../../src/records/media.ts';
import type { Database } from '../data/database.ts';
import { notFound } from '../http/refusal.ts';
import { isFile, nameUpload } from '../uploads/stored-files.ts';
import { readSetting } from './settings.ts';

/** Of files. Longer ones would only make lists heavy. */
const longestAddress = 500;

/** How a request reached the server, and what the answer's addresses begin with. */
export interface Asked {
  /** Begins the addresses of the server's own files. */
  origin: string;
  /** Named by the request. The app puts some addresses together itself, with the host of its page. */
  host: string;
}

/**
 * A file of this server as it is stored: as a path, so that it outlives a change of port or host. Null for any other
 * address: whoever serves it would learn who looks at it.
 */
export function toStored({ origin, host }: Asked, address: string): string | null {
  if (address.length > longestAddress) return null;
  const url = URL.canParse(address) ? new URL(address) : undefined;
  const own = url && [origin.split('://')[1], host].includes(url.host) ? url.pathname + url.search : address;
  // With two strokes of either kind begins the address of another server, also with a line break between them.
  return /^\/(?![\s/\\])/.test(own) ? own : null;
}

/** The same for a picture that somebody has chosen; undefined for none. */
export function chosenPicture(db: Database, asked: Asked, address: string | null | undefined): string | undefined {
  if (!address) return undefined;
  const stored = toStored(asked, address);
  return stored && isFile(db, stored, 'image') ? stored : notFound('file');
}

export function toAddress({ origin }: Pick<Asked, 'origin'>, stored: string): string {
  return stored.startsWith('/') ? origin + stored : stored;
}

export function imageOf(asking: Pick<Asked, 'origin'>, stored: string | null): ImageRef {
  return stored ? { url: toAddress(asking, stored) } : null;
}

/** Attachments as they are kept in a column. Each must be a file that lies here, or in the community's file store. */
export function storeAttachments(db: Database, asked: Asked, sent: SentAttachment[] = []): string {
  const fileStore = readSetting<string>(db, 'file_store');
  return JSON.stringify(
    sent.map(({ type, url, name }) => {
      const own = toStored(asked, url);
      const elsewhere = URL.canParse(url) && url.length <= longestAddress ? new URL(url).href : '';
      const isKnown = own ? isFile(db, own, type) : !!fileStore && elsewhere.startsWith(fileStore);
      const stored = isKnown ? (own ?? elsewhere) : notFound('file');
      if (type === 'file') nameUpload(db, stored, name);
      return { type, url: stored, name };
    }),
  );
}

export function readAttachments(asking: Pick<Asked, 'origin'>, stored: string): Attachment[] {
  if (stored === '[]') return [];
  return (JSON.parse(stored) as SentAttachment[]).map(({ type, url, name }) => ({
    attachment_type: type,
    url: toAddress(asking, url),
    name,
  }));
}

/** Where a list has no room for all of them, in the form in which they are kept. */
export function firstAttachment(stored: string): string {
  return JSON.stringify((JSON.parse(stored) as SentAttachment[]).slice(0, 1));
}
