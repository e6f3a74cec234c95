export type Id = string;

/** The server sends 0 and 1; a missing flag is off. */
export type Flag = 0 | 1 | boolean;

/** `2024-05-01T09:30:00`, sometimes with a fraction, never with a zone: always UTC. */
export type UtcTime = string;

/** Without a `url` there is no picture. */
export type ImageRef = { url?: string } | null;

/** BOTH belongs to work and to life. */
export type Category = 'WORK' | 'LIFE' | 'BOTH';

export type Language =
  | 'english'
  | 'hindi'
  | 'kannada'
  | 'telugu'
  | 'tamil'
  | 'malayalam'
  | 'bengali'
  | 'marathi'
  | 'gujarati'
  | 'urdu'
  | 'odia'
  | 'punjabi';

/** What a member reads, in every language that the code itself speaks. */
export type Words = { english: string; hindi: string } & Partial<Record<Language, string>>;

export function wordsIn(words: Words, language: Language): string {
  return words[language] ?? words.english;
}

export function isOn(flag: Flag | null | undefined): boolean {
  return flag === 1 || flag === true;
}
