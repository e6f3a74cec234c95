const letter = '[a-z\\u00a1-\\uffff]';
const letterOrDigit = '[a-z0-9\\u00a1-\\uffff]';
const label = `${letterOrDigit}(?:[a-z0-9\\u00a1-\\uffff-]*${letterOrDigit})?`;
const hostName = `(?:${label}\\.)+${letter}{2,}\\.?`;
const hostNumber = '\\d{1,3}(?:\\.\\d{1,3}){3}';
const pageAddress = new RegExp(`^https?://(?:\\S+@)?(?:(${hostNumber})|${hostName})(?::\\d{2,5})?(?:[/?#]\\S*)?$`, 'i');

/** The first web address in a text that is being typed, complete enough to ask for its preview. */
export function firstLink(text: string): string | null {
  for (const word of text.split(/\s+/)) {
    const start = word.search(/http/i);
    if (start < 0) continue;
    const candidate = word.slice(start).split(',')[0];
    const match = pageAddress.exec(candidate);
    if (match && (!match[1] || isPublicHost(match[1]))) return candidate;
  }
  return null;
}

/** The site that an address leads to, without "www."; empty for a text that is no address. */
export function isdomainName(source = ''): string {
  const start = source.indexOf('://');
  if (start < 0) return '';
  // Before an "@" stands a name to sign in with, which can look like another site. Browsers read "\\" as "/".
  const host = source
    .slice(start + 3)
    .split(/[/\\]/)[0]
    .split('@')
    .at(-1)!;
  const www = host.indexOf('www.');
  return www < 0 ? host : host.slice(www + 4);
}

/** Addresses inside a private network have no preview that others could see. */
function isPublicHost(address: string): boolean {
  const [a, b, c, d] = address.split('.').map(Number);
  const isPrivate =
    a === 10 || a === 127 || (a === 169 && b === 254) || (a === 192 && b === 168) || (a === 172 && b >= 16 && b <= 31);
  return !isPrivate && a >= 1 && a <= 223 && b <= 255 && c <= 255 && d >= 1 && d <= 254;
}
