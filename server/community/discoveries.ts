/*
 * Shapes a stored find into the record sent with its card; link and permalink carry the same
 * address.
 */
import type { DiscoverResult } from '../../src/records/card.ts';
import { imageOf, toAddress } from './addresses.ts';

export interface DiscoverRow {
  card_id: number;
  title: string;
  link: string;
  domain: string;
  excerpt: string;
  cover_image: string | null;
}

/** One of the finds on a discovery card. */
export function discoverResult(asking: { origin: string }, row: DiscoverRow): DiscoverResult {
  const { title, domain, excerpt, cover_image } = row;
  const link = toAddress(asking, row.link);
  // With null or an empty text the field is left out, not sent as null.
  const picture = cover_image ? { cover_image: imageOf(asking, cover_image) } : {};
  return { feed: { title, link, domain, excerpt, permalink: link, ...picture } };
}
