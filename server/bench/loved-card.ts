/*
 * Measures how a server copes when many phones watch one card that keeps changing. A worker thread
 * plays the phones, so that their work doesn't hold up the timing here. It first reports that they
 * are open, then how many comments each one shows. Meanwhile one loop likes and comments and
 * another times the feed, until the last comment is sent and the phones have caught up.
 */
import { Worker } from 'node:worker_threads';
import { toBase64 } from '../../src/text/encode.ts';
import type { FeedItem } from '../../src/records/card.ts';
import type { Served } from './measure.ts';
import type { OpenPhones } from './open-phones.ts';

const seconds = 10;
const wait = (time: number) => new Promise(done => setTimeout(done, time));

/**
 * While so many phones show one card, others like it and comment on it, three times a second. In milliseconds: the median wait for a
 * feed meanwhile, and how long the last phone takes to show the last comment.
 */
export async function lovedCard(server: Served, phones: number): Promise<{ feed: number; news: number }> {
  const feed = () => server.ask('ravi', '/me/feed?page=1&page_size=10') as Promise<{ stories: FeedItem[] }>;
  const title = toBase64(`Who comes along? ${phones}`);
  await server.ask('asha', '/story/post/create', { title, hashtags: [{ hashtag: toBase64('cycling') }] });
  const { stories } = (await server.ask('asha', '/me/feed?page=1&page_size=10')) as { stories: FeedItem[] };
  // Takes the top of Asha's feed for the card she has just posted.
  const { id, websocket_channel: channel } = stories[0].feed;
  const tokens: string[] = [];
  // At most 100 members are used, so 1,000 phones are ten for each of them.
  for (let n = 1; n <= phones; n++) tokens.push(await server.token(`member${1 + (n % 100)}`));

  const shown = new Map<number, number>();
  const workerData: OpenPhones = { url: server.url, tokens, card: { id, channel } };
  const crowd = new Worker(new URL('open-phones.ts', import.meta.url), { workerData });
  try {
    await new Promise<void>((resolve, reject) => {
      crowd.on('error', reject);
      crowd.on('message', news => {
        // The listener stays after the start and keeps the latest count of each phone.
        if (news === 'open') resolve();
        else shown.set(news.phone, news.comments);
      });
    });
    let comments = 0;
    let isOver = false;
    const visitors = (async () => {
      // Of 30 rounds, 10 comment and 20 like; with the closing comment, each phone must reach 11.
      for (let n = 0; n < seconds * 3; n++) {
        const member = `member${1 + (n % 50)}`;
        if (n % 3) await server.ask(member, `/story/${id}/like`, {});
        else await server.ask(member, `/story/${id}/update-comment`, { description: toBase64(`I do, ${++comments}`) });
        await wait(333);
      }
      await server.ask('asha', `/story/${id}/update-comment`, { description: toBase64(`Off we go, ${++comments}`) });
      isOver = true;
    })();
    const waits: number[] = [];
    while (!isOver) {
      const begin = performance.now();
      await feed();
      waits.push(performance.now() - begin);
      await wait(20);
    }
    await visitors;
    const end = performance.now();
    const isShown = () => shown.size === phones && [...shown.values()].every(count => count === comments);
    // Gives up after a minute; `news` is then `Infinity`, which misses any limit.
    while (!isShown() && performance.now() - end < 60_000) await wait(10);
    return {
      feed: waits.sort((a, b) => a - b)[Math.floor(waits.length / 2)],
      news: isShown() ? performance.now() - end : Infinity,
    };
  } finally {
    await crowd.terminate();
  }
}
