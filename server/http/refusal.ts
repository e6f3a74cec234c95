import type { Language } from '../../src/records/common.ts';

/** A text for the member: one for everybody, or in the languages that there are. */
type Words = string | ({ english: string } & Partial<Record<Language, string>>);

/**
 * A request that is turned down, with the reason in words for the member.
 * Thrown, it undoes what the request has stored; returned by a route, it keeps it.
 */
export class Refusal extends Error {
  readonly words: Words;
  readonly httpStatus: number;

  constructor(words: Words, httpStatus = 400) {
    super(typeof words === 'string' ? words : words.english);
    this.words = words;
    this.httpStatus = httpStatus;
  }

  in(language: Language): string {
    return wordsIn(this.words, language);
  }
}

export function wordsIn(words: Words, language: Language): string {
  return typeof words === 'string' ? words : (words[language] ?? words.english);
}

export const sessionExpired = 'Oops, your login is expired. Please login';
export const invalidToken = 'Invalid token provided. Please try again';

export function refuse(words: Words): never {
  throw new Refusal(words);
}

export function notAllowed(words: Words = 'Sorry, you are not allowed to do this'): never {
  throw new Refusal(words, 403);
}

/** For what doesn't exist and for what the viewer may not see: the answer doesn't tell which. */
export function notFound(what: string): never {
  throw new Refusal(`Sorry, this ${what} is not available`, 404);
}
