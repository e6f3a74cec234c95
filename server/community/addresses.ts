import type { ImageRef } from '../../src/records/common.ts';
import type { Attachment, SentAttachment } from '../../src/records/media.ts';
import { webAddress } from '../../src/text/web-address.ts';

/** Whoever addressed the server: a viewer, or an open call. */
interface Asking {
  origin: string;
}

/** Files of this server are stored as paths, so that they outlive a change of port or host. */
export function toStored({ origin }: Asking, address: string): string | null {
  const own = address.startsWith(origin + '/') ? address.slice(origin.length) : address;
  return /^\/(?!\/)/.test(own) ? own : webAddress(own);
}

export function toAddress({ origin }: Asking, stored: string): string {
  return stored.startsWith('/') ? origin + stored : stored;
}

export function imageOf(asking: Asking, stored: string | null): ImageRef {
  return stored ? { url: toAddress(asking, stored) } : null;
}

/** Attachments as they are kept in a column. One without a usable address is dropped. */
export function storeAttachments(asking: Asking, sent: SentAttachment[] = []): string {
  return JSON.stringify(
    sent.flatMap(({ type, url, name }) => {
      const stored = toStored(asking, url);
      return stored ? [{ type, url: stored, name }] : [];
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
