import { fetchFirst } from './pending-pictures';
import { isPhone } from './platform';

/** The member waits at a closed door: when nothing has come for so long, of no part, the line is dead. */
const SILENCE_MS = 8000;
let lastHeard = 0;

/** What each file of the app needs beside itself, once it has been fetched. */
const known = new Map<string, Promise<string[]>>();

/**
 * Loads a part of the app that comes with its first use: `() => import(…)`. Many browsers remember a module that didn't come as
 * long as the page lives, and with it whatever needs it. So its files are fetched like any other first, and the module loader
 * finds them all on the phone: what got lost can be asked for again.
 */
export async function loadPart<T>(load: () => Promise<T>): Promise<T> {
  const names = [...String(load).matchAll(/import\(\W\.\/([\w-]+\.js)\W\)/g)].map(([, name]) => name);
  const seen = new Set<string>();
  // Phones carry the whole app with them.
  if (!isPhone()) await Promise.all(names.map(name => fetchPart(name, seen)));
  return load();
}

async function fetchPart(name: string, seen: Set<string>): Promise<void> {
  if (seen.has(name)) return;
  seen.add(name);
  const needed = known.get(name) ?? neededBy(name);
  known.set(name, needed);
  needed.catch(() => known.delete(name));
  await Promise.all((await needed).map(other => fetchPart(other, seen)));
}

async function neededBy(name: string): Promise<string[]> {
  const text = await read(name).catch(() => read(name));
  return [...text.matchAll(/(?:from|import)"\.\/(chunk-[\w-]+\.js)"/g)].map(([, other]) => other);
}

async function read(name: string): Promise<string> {
  const limit = new AbortController();
  const begin = Date.now();
  // On a slow line a part may wait for long until the others have come.
  const timer = setInterval(() => {
    if (Date.now() - Math.max(begin, lastHeard) >= SILENCE_MS) limit.abort();
  }, 1000);
  try {
    const answer = await fetchFirst(name, { signal: limit.signal });
    if (!answer.ok) throw new Error(`${name} is missing`);
    const hear = new TransformStream<Uint8Array, Uint8Array>({
      transform(bytes, stream) {
        lastHeard = Date.now();
        stream.enqueue(bytes);
      },
    });
    return await new Response(answer.body?.pipeThrough(hear)).text();
  } finally {
    clearInterval(timer);
  }
}
