/*
 * Checks `loadPart` against a fake `fetch`: which files it asks for before it calls the loader,
 * and when it gives up waiting. The names of the files come from the source text of the loader, so
 * the tests replace its `toString`.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { loadPart } from './app-parts';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('lets the module loader see only files that are all there', async () => {
  // Only the static import of another chunk is followed. The main file, the later `import()` and
  // the name in a mere string must not be asked for.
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

it('gives up a part that doesn’t come only when no other one comes either', async () => {
  vi.useFakeTimers();
  const given = vi.fn();
  let send: (text: string) => void = () => undefined;
  const slow = new ReadableStream({
    // `start` runs while the stream is being constructed, so `send` is ready before the first
    // load.
    start: body => {
      send = text => body.enqueue(new TextEncoder().encode(text));
    },
  });
  vi.stubGlobal('fetch', (name: string, { signal }: RequestInit) => {
    if (name === 'chunk-slow.js') return Promise.resolve(new Response(slow));
    // This answer never comes; it only ends when the request is aborted.
    return new Promise((_, reject) =>
      signal!.addEventListener('abort', () => {
        given();
        reject(signal!.reason as Error);
      }),
    );
  });
  const load = (name: string) => {
    const part = async () => undefined;
    part.toString = () => `()=>import("./${name}")`;
    // The aborted load rejects, and uncaught that would fail the test run.
    loadPart(part).catch(() => undefined);
  };
  load('chunk-slow.js');
  load('chunk-waiting.js');
  // Four rounds make 20 seconds, with a piece of the slow file after every five.
  for (let seconds = 0; seconds < 20; seconds += 5) {
    await vi.advanceTimersByTimeAsync(5000);
    send('const a=1;');
  }
  expect(given).not.toHaveBeenCalled();
  // Now nothing arrives for nine seconds, and the waiting request is aborted.
  await vi.advanceTimersByTimeAsync(9000);
  expect(given).toHaveBeenCalled();
});
