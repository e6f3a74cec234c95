import { MOST_MENTIONS, TOO_LONG, TOO_MANY_MENTIONS } from '../../src/text/lengths.ts';
import type { Database } from '../data/database.ts';
import { refuse } from '../http/refusal.ts';
import { identityOf } from './viewer.ts';
import type { Viewer } from './viewer.ts';

/**
 * A mention in a stored text: the identity between two control characters, which no request can bring in.
 * Names and ids are put in when somebody reads the text, for each reader the right ones.
 */
export const mentionMark = /\u0002(-?\d+)\u0003/g;

export function mention(identityId: number): string {
  return `\u0002${identityId}\u0003`;
}

/** Stands for the address of this server in a stored text, so that a link to it outlives a change of port or host. */
export const ownHost = '\u0004';

// `@[17]` as members send it, and the form that readers get, which comes back in texts shared again.
const sentMention = /@\[(\w{1,40})\]|\{"id": "((?:[^"\\]|\\.)*)", "name": "(?:[^"\\]|\\.)*"\}/g;

/** A sent text as it is stored. A mention of nobody stays as typed. Refuses what reads longer than `longest`. */
export function storeText(db: Database, viewer: Viewer, sent: string, longest: number): string {
  const stored = sent
    .replaceAll(`${viewer.origin}/`, `${ownHost}/`)
    .replace(sentMention, (typed: string, picked?: string, received?: string) => {
      const identity = identityOf(db, viewer, picked ?? received ?? '');
      if (identity !== undefined) return mention(identity);
      // The blank keeps a made-up name from showing as a member.
      return received === undefined ? typed : typed.replace('{', '{ ');
    });
  refuseTooLong(db, stored, longest);
  return stored;
}

function refuseTooLong(db: Database, stored: string, longest: number): void {
  if (Array.from(stored.matchAll(mentionMark)).length > MOST_MENTIONS) refuse(TOO_MANY_MENTIONS);
  // As its writer saw it: the app has put a blank around each mention and at the end.
  const written = stored.replace(/ ?\u0002(-?\d+)\u0003 ?/g, (_mark, id) => `@${nameOf(db, id)}`).trim();
  if (written.length > longest) refuse(TOO_LONG);
}

export function nameOf(db: Database, identityId: number | string): string {
  return db.value<string>('SELECT name FROM identities WHERE id = ?', [identityId]) ?? '';
}

export function mentionedIn(...stored: string[]): number[] {
  return [...new Set(stored.flatMap(text => Array.from(text.matchAll(mentionMark), ([, id]) => Number(id))))];
}
