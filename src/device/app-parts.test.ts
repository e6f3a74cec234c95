import { afterEach, expect, it, vi } from 'vitest';
import { loadPart } from './app-parts';

afterEach(() => vi.unstubAllGlobals());

it('lets the module loader see only files that are all there', async () => {
  const files: Record<string, string> = {
    'chunk-page.js':
      'import{a}from"./chunk-shared.js";import{b}from"./main-app.js";const later=()=>import(`./chunk-next.js`)',
    'chunk-shared.js': 'const a="./chunk-none.js";export{a}',
  };
  let isLost = true;
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (name: string) => {
    asked.push(name);
    if (isLost && name === 'chunk-shared.js') throw new TypeError('lost');
    return new Response(files[name]);
  });
  const load = vi.fn(async () => 'the page');
  load.toString = () => 'function(){return import(`./chunk-page.js`).then(m=>m.Page)}';

  await expect(loadPart(load)).rejects.toThrow('lost');
  expect(load).not.toHaveBeenCalled();
  isLost = false;
  expect(await loadPart(load)).toBe('the page');
  await loadPart(load);
  // Once more by itself, and again with the next tap
  expect(asked).toEqual(['chunk-page.js', 'chunk-shared.js', 'chunk-shared.js', 'chunk-shared.js']);
});
