/*
 * Compares the Hindi labels with the English ones, which are the app's own file and the server's
 * additions taken together. Both are flattened into maps from section and key to text, whose keys,
 * outer blanks and placeholders must agree. The last test searches the source files instead, for
 * Hindi written directly in the code.
 */
import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

type Labels = Record<string, Record<string, unknown>>;

const read = (file: string): Labels => JSON.parse(readFileSync(join(import.meta.dirname, file), 'utf8'));

/** Every label as "SECTION.key" with its text; a list counts as its values, which the app compares. */
function texts(...tables: Labels[]): Map<string, string> {
  const all = tables
    .flatMap(Object.entries)
    .flatMap(([section, labels]) =>
      Object.entries(labels).map(([key, text]): [string, string] => [`${section}.${key}`, textOf(text)]),
    );
  // Sorted by key, so that the order within the files doesn't matter when the key lists are
  // compared.
  return new Map(all.sort(([one], [other]) => (one < other ? -1 : 1)));
}

const textOf = (label: unknown) =>
  typeof label === 'string' ? label : (label as { value: string }[]).map(choice => choice.value).join();

const english = texts(read('../../src/assets/i18n/english.json'), read('english.json'));
const hindi = texts(read('hindi.json'));

test('Hindi has exactly the English labels', () => {
  expect([...hindi.keys()]).toEqual([...english.keys()]);
});

// An ending like "'s" joins the word before it; in Hindi it is a word of its own.
const blanks = (text: string) => [/^\s*/.exec(text.replace(/^'/, ' '))?.[0], /\s*$/.exec(text)?.[0]];
/**
 * Sorted, since Hindi may place a name elsewhere in the sentence.
 */
const marks = (text: string) => text.match(/\{\{ ?name ?\}\}|<br>|\n/g)?.sort();

test.each([
  ['blanks at the ends, with which screens join texts', blanks],
  ['placeholders and line breaks', marks],
])('Hindi keeps the %s', (_, part) => {
  for (const [key, text] of english) expect(part(hindi.get(key)!), key).toEqual(part(text));
});

test('what the code says in Hindi beside the labels is Hindi', () => {
  const root = join(import.meta.dirname, '../..');
  const said = globSync('{server,src}/**/*.ts', { cwd: root, exclude: path => path.endsWith('.test.ts') }).flatMap(file =>
    [...readFileSync(join(root, file), 'utf8').matchAll(/\bhindi: *(['"`].+ .+)/g)].map(([, text]) => `${file}: ${text}`),
  );
  // If the pattern stopped matching, the next check would pass on an empty list.
  expect(said.length).toBeGreaterThan(50);
  expect(said.filter(text => !/[\u0900-\u097f]{2}/.test(text))).toEqual([]);
});
