/*
 * Compares the picture paths written in the sources with the files under `src`.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';

it('finds every picture that the sources name', () => {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(file =>
    /(?<!\.test)\.(ts|html|css)$/.test(file),
  );
  const named = sources.flatMap(
    file => readFileSync(join('src', file), 'utf8').match(/assets\/images\/[\w-]+\.\w+/g) ?? [],
  );
  // Without one known picture, a pattern that matches nothing would let the next check pass on an
  // empty list.
  expect(named).toContain('assets/images/person.svg');
  expect(named.filter(picture => !existsSync(join('src', picture)))).toEqual([]);
});
