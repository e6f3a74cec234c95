/*
 * Puts a server under mixed load: every member runs a loop of visits, and the loops run side by
 * side until the time is up. A visit reads the feed, reacts to a card, comments and reads again,
 * with rarer requests in some rounds. Failures are collected, so one bad answer doesn't end the
 * run.
 */
import { toBase64 } from '../../src/text/encode.ts';
import type { Served } from './measure.ts';

interface Item {
  feed: { id: string };
}

/** Members who read and write at the same time, each waiting for one answer before the next request. */
export async function crowd(
  server: Served,
  members: string[],
  seconds: number,
): Promise<{ requests: number; errors: string[] }> {
  const end = performance.now() + 1000 * seconds;
  const errors: string[] = [];
  let requests = 0;

  async function visit(member: string, nth: number): Promise<void> {
    const ask = (path: string, body?: object) => {
      // Counted before the answer comes, so a failed request is in the total too.
      requests++;
      return server.ask(member, path, body);
    };
    const { stories } = (await ask('/me/feed?page=1&page_size=10')) as { stories: Item[] };
    const card = stories[nth % stories.length].feed.id;
    await ask(`/story/${card}/${nth % 2 ? 'like' : 'dislike'}`, {});
    await ask(`/story/${card}/update-comment`, { description: toBase64(`Comment ${nth} by ${member}`) });
    await ask(`/story/${card}/get-comment`);
    await ask('/me/feed?page=2&page_size=10');
    if (nth % 5 === 0) await ask('/story/search', { page: 1, page_size: 7, search_string: 'rain' });
    if (nth % 7 === 0) await ask('/story/post/create', { title: toBase64(`Card ${nth} by ${member}`), hashtags: [] });
    if (nth % 9 === 0) await ask('/me/profile');
  }

  await Promise.all(
    members.map(async (member, start) => {
      // Starting at the member's index spreads members over cards and rare requests. A visit begun
      // before the end is finished after it.
      for (let nth = start; performance.now() < end; nth++) {
        await visit(member, nth).catch(error => errors.push(String(error)));
      }
    }),
  );
  return { requests, errors };
}
