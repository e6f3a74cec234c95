import type { LinkPreview, UrlPreviewResult } from '../../src/records/media.ts';
import { LONGEST } from '../../src/text/lengths.ts';
import { firstLink, isdomainName } from '../../src/text/links.ts';
import { imageOf, toAddress } from './addresses.ts';

/** Lists carry the address and what is made of it beside the text that holds it. */
const longestAddress = 1000;

/**
 * The preview of a web address, made from the address alone: this server fetches nothing from outside.
 * Undefined for addresses that others can't reach, and for endless ones.
 */
export function previewOf(address: string): UrlPreviewResult | undefined {
  // The same rule as while typing: private addresses and incomplete ones have no preview.
  const link = firstLink(address.trim());
  if (!link || link.length > longestAddress || !URL.canParse(link)) return undefined;
  const { hostname, pathname } = new URL(link);
  if (/(^|\.)(invalid|localhost|local|internal)\.?$/.test(hostname)) return undefined;
  const site = isdomainName(link.replace(/[?#].*/, ''));
  const words = decoded(pathname.split('/').filter(Boolean).at(-1) ?? '')
    .replace(/\.\w{2,5}$/, '')
    .replace(/[-_+]+/g, ' ')
    .trim()
    .slice(0, LONGEST.line);
  return {
    title: words ? words[0].toUpperCase() + words.slice(1) : site,
    description: words ? `A page of ${site}` : '',
    image: '',
    domain: site,
    url: link,
  };
}

/** The preview that is kept with a text, for its first web address. */
export function linkPreviewFor(...texts: string[]): string | null {
  const link = texts.map(firstLink).find(found => found);
  const preview = link && previewOf(link);
  if (!preview) return null;
  const { title, description, url } = preview;
  return JSON.stringify({ title, description, image: null, source: new URL(url).origin, url } satisfies LinkPreview);
}

export function readLinkPreview(asking: { origin: string }, stored: string | null): LinkPreview | null {
  if (!stored) return null;
  const preview = JSON.parse(stored) as LinkPreview;
  return {
    ...preview,
    image: imageOf(asking, preview.image?.url ?? null),
    source: toAddress(asking, preview.source),
    url: preview.url && toAddress(asking, preview.url),
  };
}

function decoded(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    return part;
  }
}
