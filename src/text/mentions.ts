import { straighten } from './encode.ts';

/*
 * A mention has three forms: `@[Ann Lee]` while a member types, `@[17]` on its way to the
 * server, and `{"id": "17", "name": "Ann Lee"}` in every text that the server sends.
 */

export interface PickedMember {
  id: string;
  name: string;
}

/** A text being typed. `picks[k]` is the member picked for the k-th "@[" of the text. */
export interface Draft {
  text: string;
  picks: (PickedMember | null)[];
}

export const NO_TEXT: Draft = { text: '', picks: [] };

/** Phones write the first letter of a sentence as a capital, also that of an address. */
const LINKS = /(?:[Hh]ttps?:\/\/|[Ww]ww\.)\S*/g;
export const LINKS_IN_ANY_CASE = new RegExp(LINKS, 'gi');

export type Segment =
  | { kind: 'text'; text: string }
  | { kind: 'mention'; id: string; name: string }
  | { kind: 'link'; text: string; href: string };

/**
 * The draft after a change of the field. A mention keeps its member as long as its "@[" wasn't
 * touched. Two members may share a name, so the caret tells which of two equal mentions went:
 * what stands behind it is unchanged.
 */
export function retype(before: Draft, text: string, caret = text.length): Draft {
  const old = before.text;
  const shorter = Math.min(old.length, text.length);
  const behindCaret = sameEnd(old, text, Math.min(shorter, text.length - caret));
  const start = sameStart(old, text, shorter - behindCaret);
  const end = sameEnd(old, text, shorter - start);

  const picked = picksByPosition(before);
  return draftOf(text, at => {
    if (at + 2 <= start) return picked.get(at);
    if (at >= text.length - end) return picked.get(at - text.length + old.length);
    return null;
  });
}

/** Two texts one after the other, each with its mentions; nothing comes between them when one is empty. */
export function joined(first: Draft, second: Draft): Draft {
  if (!first.text.trim()) return second;
  if (!second.text.trim()) return first;
  return { text: `${first.text}\n${second.text}`, picks: [...first.picks, ...second.picks] };
}

/** The name being typed after an "@" at the caret, or null when the word there is no mention. */
export function detectMentions(text: string, caret = text.length): { start: number; query: string } | null {
  const start = wordStart(text, caret);
  const word = text.slice(start, caret);
  if (!word.startsWith('@') || word.startsWith('@[')) return null;
  return { start, query: word.split('@')[1] };
}

/** Puts the picked member in place of the word before the caret. */
export function selectName(draft: Draft, caret: number, member: PickedMember): { draft: Draft; caret: number } {
  const start = wordStart(draft.text, caret);
  const mention = editorForm(member.name);
  const text = draft.text.slice(0, start) + mention + draft.text.slice(caret);
  const end = start + mention.length;

  const picked = picksByPosition(draft);
  return {
    draft: draftOf(text, at => {
      if (at < start) return picked.get(at);
      if (at === start) return { id: member.id, name: member.name };
      return at >= end ? picked.get(at - end + caret) : null;
    }),
    caret: end,
  };
}

/** The mentions of a typed text, with their places. One that was edited after it was picked is none any more. */
export function mentionsIn({ text, picks }: Draft): { at: number; end: number; id: string }[] {
  let done = 0;
  return markPositions(text).flatMap((at, k) => {
    const pick = picks[k];
    if (!pick || at < done || !text.startsWith(editorForm(pick.name), at)) return [];
    done = at + editorForm(pick.name).length;
    return [{ at, end: done, id: pick.id }];
  });
}

/** A typed text with the ids of the members mentioned in it, and a `gap` before each. */
export function convertTextToId(draft: Draft, gap = ''): string {
  const { text } = draft;
  let sent = '';
  let done = 0;
  for (const { at, end, id } of mentionsIn(draft)) {
    sent += `${text.slice(done, at)}${gap}@[${id}]`;
    done = end;
  }
  return sent + text.slice(done);
}

/** The text to send, with straight quotes. Ids come first: a picked name may hold a curly one. */
export function sentForm(draft: Draft): string {
  return straighten(convertTextToId(draft));
}

/** A new card's title to send: where no blank stands before any "@", each mention gets one, and none sticks to a word. */
export function sentTitle(draft: Draft): string {
  return straighten(convertTextToId(draft, draft.text.includes(' @') ? '' : ' '));
}

/** A received text, ready to be edited. */
export function convertIdToText(received: string): Draft {
  const picked = new Map<number, PickedMember>();
  let text = '';
  for (const part of splitMentions(received)) {
    if (typeof part === 'string') {
      text += part;
    } else {
      picked.set(text.length, part);
      text += editorForm(part.name);
    }
  }
  return draftOf(text, at => picked.get(at));
}

/** A received text in plain words, for alerts and the clipboard. */
export function desChange(received: string): string {
  return splitMentions(received)
    .map(part => (typeof part === 'string' ? part : '@' + part.name))
    .join('');
}

/** A received text in pieces that a template binds as text, so that no markup in it comes alive. */
export function segments(received = '', links = LINKS): Segment[] {
  return splitMentions(received).flatMap((part): Segment[] =>
    typeof part === 'string' ? splitLinks(part, links) : [{ kind: 'mention', id: part.id, name: part.name }],
  );
}

/** How the server writes a mention into its texts. */
export function receivedForm({ id, name }: PickedMember): string {
  return `{"id": ${JSON.stringify(id)}, "name": ${JSON.stringify(name.replaceAll('%', '%25'))}}`;
}

/** The plain parts and the mentions of a received text. Every other brace is text. */
export function splitMentions(received: string): (string | PickedMember)[] {
  const parts: (string | PickedMember)[] = [];
  let done = 0;
  for (const match of received.matchAll(/\{"id": ("(?:[^"\\]|\\.)*"), "name": ("(?:[^"\\]|\\.)*")\}/g)) {
    if (match.index > done) parts.push(received.slice(done, match.index));
    parts.push({ id: unquoted(match[1]), name: percentDecoded(unquoted(match[2])) });
    done = match.index + match[0].length;
  }
  if (done < received.length) parts.push(received.slice(done));
  return parts;
}

function splitLinks(text: string, links: RegExp): Segment[] {
  const parts: Segment[] = [];
  let done = 0;
  for (const { 0: run, index } of text.matchAll(links)) {
    if (index > done) parts.push({ kind: 'text', text: text.slice(done, index) });
    const address = run.replace(/,$/, '');
    parts.push({ kind: 'link', text: run, href: /^www\./i.test(address) ? 'http://' + address : address });
    done = index + run.length;
  }
  if (done < text.length) parts.push({ kind: 'text', text: text.slice(done) });
  return parts;
}

function editorForm(name: string): string {
  return `@[${name}]`;
}

function markPositions(text: string): number[] {
  return Array.from(text.matchAll(/@\[/g), match => match.index);
}

function picksByPosition(draft: Draft): Map<number, PickedMember | null> {
  return new Map(markPositions(draft.text).map((at, k) => [at, draft.picks[k] ?? null]));
}

function draftOf(text: string, pickAt: (position: number) => PickedMember | null | undefined): Draft {
  return { text, picks: markPositions(text).map(at => pickAt(at) ?? null) };
}

function wordStart(text: string, caret: number): number {
  let start = caret;
  while (start > 0 && /\S/.test(text[start - 1])) start--;
  return start;
}

function sameStart(a: string, b: string, most: number): number {
  let count = 0;
  while (count < most && a[count] === b[count]) count++;
  return count;
}

function sameEnd(a: string, b: string, most: number): number {
  let count = 0;
  while (count < most && a[a.length - 1 - count] === b[b.length - 1 - count]) count++;
  return count;
}

function unquoted(json: string): string {
  try {
    return JSON.parse(json);
  } catch {
    return json.slice(1, -1);
  }
}

function percentDecoded(name: string): string {
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}
