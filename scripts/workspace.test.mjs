/*
 * Builds seven app versions in a temporary folder, each from the one before, and checks which
 * script files the newest still holds. `keepFormerParts` runs after a version's files are written,
 * because it lists them in that version's `.parts`.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { keepFormerParts } from './workspace.mjs';

it('an app that is open finds its parts through five new versions, and they go with the sixth', () => {
  const folder = mkdtempSync(join(tmpdir(), 'versions-'));
  const version = number => join(folder, String(number));
  const parts = number => readdirSync(version(number)).filter(name => !name.startsWith('.'));
  try {
    for (const number of [0, 1, 2, 3, 4, 5, 6]) {
      mkdirSync(version(number));
      // One part is the same in all of them, and the page has no number in its name.
      for (const name of [
        `chunk-aaaaaaa${number}.js`,
        `chunk-aaaaaaa${number}.js.br`,
        'chunk-sameSame.js',
        'index.html',
      ])
        writeFileSync(join(version(number), name), String(number));
      // Version 0 follows a folder `-1` that doesn't exist, which counts as one without parts. At
      // 6 the list names versions 5 to 0, and its first five leave 0 out.
      keepFormerParts(version(number - 1), version(number));
    }
    expect(parts(5)).toContain('chunk-aaaaaaa0.js');
    expect(parts(6)).toEqual(
      [
        ...[1, 2, 3, 4, 5, 6].flatMap(n => [`chunk-aaaaaaa${n}.js`, `chunk-aaaaaaa${n}.js.br`]),
        'chunk-sameSame.js',
        'index.html',
      ].sort(),
    );
  } finally {
    rmSync(folder, { recursive: true });
  }
});
