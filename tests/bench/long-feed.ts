import type { Browser, CDPSession, Page, Route } from 'playwright-core';
import type { FeedItem } from '../../src/records/card.ts';
import { type Kept, SLOWED, slowPhone } from './phone.ts';
import { tap } from './tap.ts';

export const CARDS = 500;
const DISTANCE = 36_000;
/** Pixels in a second: somebody who looks for a certain card. */
const PACE = 3600;

export interface Reading {
  /** Frames of more than 50 ms in 36,000 px of scrolling. */
  slowFrames: number;
  /** From the tap on "Like" until the screen shows it, in milliseconds. */
  like: number;
  /** From the tap that closes a page above the feed until the feed is there again, in milliseconds. */
  back: number;
}

/** Reads on in a feed of 500 cards, likes one, looks at its comments and comes back; several times. */
export async function longFeed(browser: Browser, url: string, kept: Kept, rounds: number): Promise<Reading[]> {
  const { page, tools, close } = await slowPhone(browser, kept);
  try {
    // They would have come ten by ten; nobody waits for 500 at once.
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    await page.route(/\/me\/feed\?/, async route =>
      route.fulfill({ json: { data: { stories: await manyCards(route), stories_count: 0 } } }),
    );
    await page.goto(url);
    await page.waitForFunction(count => document.querySelectorAll('card-item').length === count, CARDS);
    await page.waitForTimeout(2000);
    await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });

    const readings: Reading[] = [];
    for (let round = 0; round < rounds; round++) {
      const slowFrames = await readOn(page, tools);
      const like = await tap(page, 'Like', '#Like[aria-pressed=true]');
      await tap(page, 'Comments', 'page-comment');
      // The member reads for a moment.
      await page.waitForTimeout(1000);
      const back = await tap(page, 'Back', 'ion-nav:not(:has(> page-comment)) #Like');
      readings.push({ slowFrames, like, back });
    }
    return readings;
  } finally {
    await close();
  }
}

/** Frames of more than 50 ms while the member looks for a certain card. */
export async function readOn(page: Page, tools: CDPSession): Promise<number> {
  const before = await page.evaluate(() => window.slowFrames);
  const gesture = { x: 195, y: 400, yDistance: -DISTANCE, speed: PACE, gestureSourceType: 'mouse' } as const;
  await tools.send('Input.synthesizeScrollGesture', gesture);
  return (await page.evaluate(() => window.slowFrames)) - before;
}

/** Every card of the member's feed, again and again under new ids, whichever list was asked for. */
export async function manyCards(route: Route): Promise<FeedItem[]> {
  const url = new URL(route.request().url());
  const isFirst = url.searchParams.get('page') === '1';
  const all: FeedItem[] = [];
  for (let page = 1; isFirst; page++) {
    const feed = new URL(`/me/feed?page=${page}&page_size=10`, url);
    const { data } = await (await route.fetch({ url: feed.href })).json();
    if (!data.stories.length) break;
    all.push(...data.stories);
  }
  return Array.from({ length: all.length && CARDS }, (_, place) => {
    const { id, feed, user } = all[place % all.length];
    const again = Math.floor(place / all.length);
    return again ? { id: `${id}-${again}`, feed: { ...feed, id: `${feed.id}-${again}` }, user } : { id, feed, user };
  });
}
