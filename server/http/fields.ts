import type { SentAttachment } from '../../src/records/media.ts';
import { fromBase64 } from '../../src/text/encode.ts';
import { LONGEST, TOO_LONG } from '../../src/text/lengths.ts';
import { malformed, refuse } from './refusal.ts';

/** Reads one value of a request, or refuses it in words. `name` is the field's, for the message. */
export type Field<T> = (value: unknown, name: string) => T;
export type Shape = Record<string, Field<unknown>>;
export type Read<S extends Shape> = { [K in keyof S]: ReturnType<S[K]> };

/** Takes the known fields of a body or query and ignores the others. */
export function readShape<S extends Shape>(shape: S, from: unknown, name = 'The request'): Read<S> {
  if (typeof from !== 'object' || from === null || Array.isArray(from)) malformed(`${name} must be a JSON object`);
  const source = from as Record<string, unknown>;
  return Object.fromEntries(
    Object.entries(shape).map(([key, field]) => [
      key,
      field(Object.hasOwn(source, key) ? source[key] : undefined, `"${key}"`),
    ]),
  ) as Read<S>;
}

function textUpTo(longest: number): Field<string> {
  return (value, name) => {
    if (typeof value === 'number') return String(value);
    const text = typeof value === 'string' ? clean(value) : malformed(`${name} must be a text`);
    return text.length > longest ? refuse(TOO_LONG) : text;
  };
}

/** Base64 of a UTF-8 text, as most of what members write is sent. */
function encoded(field: Field<string>): Field<string> {
  return (value, name) => {
    const sent = typeof value === 'number' ? String(value) : value;
    if (typeof sent !== 'string') malformed(`${name} must be a text`);
    return field(fromBase64(sent) ?? malformed(`${name} must be encoded as Base64`), name);
  };
}

export const text = textUpTo(LONGEST.card);

/**
 * A name, or another text of one line: with more of them it could pass for the message around it. Characters that turn a
 * line round would make a program pass for a photo.
 */
export const line: Field<string> = (value, name) =>
  textUpTo(LONGEST.line)(typeof value === 'string' ? inOneLine(value) : value, name);

function inOneLine(text: string): string {
  return text.replace(/[\u202a-\u202e\u2066-\u2069]/g, '').replace(/[\t\n\r\u0085\u2028\u2029]+/g, ' ');
}

export const encodedText = encoded(text);
export const encodedLine = encoded(line);

/** A text that may hold mentions. On its way each is longer than it reads, so `storeText` looks at its length. */
export const encodedDraft = encoded(textUpTo(2 * LONGEST.comment));

export const flag: Field<boolean> = (value, name) =>
  value === true || value === 1 || value === 'true' || value === '1'
    ? true
    : value === false || value === 0 || value === 'false' || value === '0'
      ? false
      : malformed(`${name} must be true or false`);

export function wholeNumber(least: number, most: number): Field<number> {
  return (value, name) => {
    const number = typeof value === 'string' && /^\d{1,15}$/.test(value) ? Number(value) : value;
    if (typeof number !== 'number' || !Number.isInteger(number) || number < least || number > most) {
      malformed(`${name} must be a whole number from ${least} to ${most}`);
    }
    return number;
  };
}

export function oneOf<T extends string>(...choices: T[]): Field<T> {
  return (value, name) =>
    choices.includes(value as T) ? (value as T) : malformed(`${name} must be one of: ${choices.join(', ')}`);
}

export function list<T>(item: Field<T>, most = 1000): Field<T[]> {
  return (value, name) => {
    if (!Array.isArray(value)) malformed(`${name} must be a list`);
    if (value.length > most) malformed(`${name} may have at most ${most} entries`);
    return value.map(entry => item(entry, `An entry of ${name}`));
  };
}

export function object<S extends Shape>(shape: S): Field<Read<S>> {
  return (value, name) => readShape(shape, value, name);
}

/** Left out is undefined: the stored value stays. */
export function optional<T>(field: Field<T>): Field<T | undefined> {
  return (value, name) => (value === undefined ? undefined : field(value, name));
}

/** Left out and null are both `none`. */
export function withDefault<T, const D>(field: Field<T>, none: D): Field<T | D> {
  return (value, name) => (value === undefined || value === null ? none : field(value, name));
}

/** Null is a value of its own: "none". */
export function nullable<T>(field: Field<T>): Field<T | null> {
  return (value, name) => (value === null ? null : field(value, name));
}

/** A value that is only kept and sent back. SQLite reads none that is nested too deeply, and lists with it would fail. */
export const anything: Field<unknown> = value =>
  isDeeper(value, 50) || JSON.stringify(value ?? null).length > LONGEST.comment ? refuse(TOO_LONG) : value;

function isDeeper(value: unknown, levels: number): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return levels === 0 || Object.values(value).some(inner => isDeeper(inner, levels - 1));
}

export const page: Field<number> = withDefault(wholeNumber(1, 1e9), 1);

export function pageSize(usual: number): Field<number> {
  return withDefault(wholeNumber(1, 1000), usual);
}

/** For what is heavy, as cards and messages are: nobody gets more than 20 at once, whatever is asked for. */
export function shortPageSize(usual: number): Field<number> {
  return (value, name) => Math.min(pageSize(usual)(value, name), 20);
}

/** Control characters mean something in stored texts, and nothing in a member's. */
function clean(value: string): string {
  return value.replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f]/g, '');
}

/** Of a long one the end stays: it says what the file is. */
const fileName: Field<string> = (value, name) =>
  line(typeof value === 'string' ? value.slice(-LONGEST.line) : value, name);

/** Pictures, clips and files that go with a text; none when left out. */
export const attachments: Field<SentAttachment[]> = withDefault(
  list(object({ type: oneOf('image', 'video', 'audio', 'file'), url: text, name: withDefault(fileName, '') }), 20),
  [],
);

/** Tags as the app sends them; read as their names. */
export const hashtagNames: Field<string[]> = (value, name) =>
  withDefault(list(object({ hashtag: encodedLine }), 100), [])(value, name).map(tag => tag.hashtag);
