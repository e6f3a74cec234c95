import type { Writable } from 'node:stream';

/**
 * A text of members can't begin a line of its own on the console, nor reach the terminal as a command: the codes there
 * are believed.
 */
export function oneLine(text: string): string {
  return text.replace(/[\p{Cc}\p{Zl}\p{Zp}\u202a-\u202e\u2066-\u2069]+/gu, ' ');
}

/** A closed terminal, a reader that has ended or a full disk costs lines, and doesn't end the community. */
export function outlive(...streams: Writable[]): void {
  for (const stream of streams) stream.on('error', () => undefined);
}
