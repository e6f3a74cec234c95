/** Where a #tag stands, these address the members of a zone or the followers of its leader. They say nothing of a card's matter. */
export const AUDIENCE_MARKS = ['allmembers', 'allfollowers'] as const;

/** Which of them a tag is, if any. Some are typed with their "#". */
export function audienceMark(tag: string): (typeof AUDIENCE_MARKS)[number] | undefined {
  const name = tag.replace(/^[\s#]+|\s+$/g, '').toLowerCase();
  return AUDIENCE_MARKS.find(mark => mark === name);
}

export function isAudienceMark(tag: string): boolean {
  return audienceMark(tag) !== undefined;
}

/** A title that begins its first hashtag with a letter needs no tag of its own. */
export function isTagged(title: string): boolean {
  return /^[^#]*#+[A-Za-z]/.test(title.replace(/#+([^\s#,.!?;:]+)/g, (tag, name) => (isAudienceMark(name) ? '' : tag)));
}

/** What stands in the tag field, without the "#" that members like to type. */
export function bareTag(text: string): string {
  return text.startsWith('#') ? text.split('#')[1] : text;
}

/** Empty when too little is left for a tag. */
export function cleanTag(text: string): string {
  const tag = text.trim().replace(/[?.]$/, '').trim();
  return tag.length < 2 ? '' : tag;
}

/** The tags that a blank or a comma in the tag field has completed; null while the member is still typing one. */
export function committedTags(text: string, clean = cleanTag, bare = bareTag): string[] | null {
  const typed = bare(text);
  const blank = typed.indexOf(' ');
  const comma = typed.indexOf(',');
  if (blank < 1 && comma < 1) return null;

  const completed: string[] = [];
  if (blank > 0) completed.push(typed);
  if (comma > 0) completed.push(typed.slice(0, comma));
  return completed.map(clean).filter(tag => tag !== '');
}
