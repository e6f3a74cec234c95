import type { Browser, Page, Route } from 'playwright-core';
import type { FeedItem } from '../../src/records/card.ts';
import { type Kept, SLOWED, slowPhone } from './phone.ts';

const CARDS = 500;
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
    await page.route(/\/me\/feed\?/, answerWithMany);
    await page.goto(url);
    await page.waitForFunction(count => document.querySelectorAll('card-item').length === count, CARDS);
    await page.waitForTimeout(2000);
    await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });

    const readings: Reading[] = [];
    for (let round = 0; round < rounds; round++) {
      const before = await page.evaluate(() => window.slowFrames);
      const gesture = { x: 195, y: 400, yDistance: -DISTANCE, speed: PACE, gestureSourceType: 'mouse' } as const;
      await tools.send('Input.synthesizeScrollGesture', gesture);
      const slowFrames = (await page.evaluate(() => window.slowFrames)) - before;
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

/** Every card that the demo community has for the member, again and again under new ids. */
async function answerWithMany(route: Route): Promise<void> {
  const url = new URL(route.request().url());
  const isFirst = url.searchParams.get('page') === '1';
  const all: FeedItem[] = [];
  for (let page = 1; isFirst; page++) {
    url.searchParams.set('page', String(page));
    const { data } = await (await route.fetch({ url: url.href })).json();
    if (!data.stories.length) break;
    all.push(...data.stories);
  }
  const stories = Array.from({ length: all.length && CARDS }, (_, place) => {
    const { id, feed, user } = all[place % all.length];
    const again = Math.floor(place / all.length);
    return again ? { id: `${id}-${again}`, feed: { ...feed, id: `${feed.id}-${again}` }, user } : { id, feed, user };
  });
  await route.fulfill({ json: { data: { stories, stories_count: 0 } } });
}

/** Taps the first control of that name on the screen. Answers the time until an element is seen, in milliseconds. */
async function tap(page: Page, name: string, shows: string): Promise<number> {
  const find = () =>
    page.evaluate(name => {
      const controls = document.querySelectorAll(`button[aria-label^="${name}"]:not([aria-pressed=true])`);
      const control = [...controls].find(window.isSeen);
      if (!control) return undefined;
      // By its id it is found in no time: what is measured is the app, not the search.
      document.getElementById(name)?.removeAttribute('id');
      control.id = name;
      const { left, top, width } = control.getBoundingClientRect();
      return { x: left + width / 2, y: top + 10 };
    }, name);
  let place = await find();
  while (!place) {
    await page.mouse.move(195, 400);
    await page.mouse.wheel(0, 300);
    await page.waitForTimeout(300);
    place = await find();
  }

  await page.evaluate(shows => {
    window.response = new Promise(done => {
      const measure = async (tap: Event) => done((await window.painted(shows)) - tap.timeStamp);
      addEventListener('click', measure, { capture: true, once: true });
    });
  }, shows);
  // A finger rests for a moment.
  await page.mouse.click(place.x, place.y, { delay: 80 });
  return page.evaluate(() => window.response);
}

declare global {
  interface Window {
    response: Promise<number>;
  }
}
