/**
 * The member behind an id: "17_a" is the mask of member "17".
 * A mask that isn't the reader's own begins with "_" and names nobody else.
 */
export function baseId(id = ''): string {
  const cut = id.indexOf('_');
  return cut > 0 ? id.slice(0, cut) : id;
}

export function sameMember(a?: string, b?: string): boolean {
  return !!a && !!b && baseId(a) === baseId(b);
}
