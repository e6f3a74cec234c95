import { isPhone } from './platform';

/** Until the first byte, since the member waits at a closed door; and for all of a large part on a slow line. */
const ANSWER_TIMEOUT_MS = 8000;
const WHOLE_TIMEOUT_MS = 60_000;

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
  const giveUp = () => limit.abort();
  let timer = setTimeout(giveUp, ANSWER_TIMEOUT_MS);
  try {
    const answer = await fetch(name, { signal: limit.signal });
    if (!answer.ok) throw new Error(`${name} is missing`);
    clearTimeout(timer);
    timer = setTimeout(giveUp, WHOLE_TIMEOUT_MS);
    return await answer.text();
  } finally {
    clearTimeout(timer);
  }
}
