import type { Browser, BrowserContext, CDPSession, Page } from 'playwright-core';

/** A middling phone computes about four times slower than the machine of a developer. */
export const SLOWED = 4;

/** What a phone keeps between two starts of the app, such as the session. */
export type Kept = Awaited<ReturnType<BrowserContext['storageState']>>;

interface SlowPhone {
  page: Page;
  tools: CDPSession;
  close(): Promise<void>;
}

/** A phone with a slow processor and an empty cache. Its pages have `painted` and `slowFrames`. */
export async function slowPhone(browser: Browser, kept?: Kept): Promise<SlowPhone> {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    storageState: kept,
  });
  const page = await context.newPage();
  await page.addInitScript(watchFrames);
  const tools = await context.newCDPSession(page);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  return { page, tools, close: () => context.close() };
}

export type Find = () => Element | null;

declare global {
  interface Window {
    /** The element is on the screen with nothing over it. */
    isSeen(element: Element | null): boolean;
    /** When an element was first seen, on the page's clock. */
    painted(shows: string | Find): Promise<number>;
    /** The frames of more than 50 ms so far. */
    slowFrames: number;
  }
}

/** Runs in the page. */
function watchFrames(): void {
  window.isSeen = element => {
    const place = element?.getBoundingClientRect();
    if (!place?.height) return false;
    const options = { opacityProperty: true, visibilityProperty: true, contentVisibilityAuto: true };
    // While pages change, nothing can be tapped: then the tap would go to something around the element.
    const top = document.elementFromPoint(place.left + place.width / 2, place.top + 10);
    return !!top && (element!.contains(top) || top.contains(element)) && element!.checkVisibility(options);
  };
  window.painted = shows =>
    new Promise(painted => {
      const find = typeof shows === 'string' ? () => document.querySelector(shows) : shows;
      const look = () => (window.isSeen(find()) ? painted(performance.now()) : next());
      // What is asked for within a frame and goes before everything else is done right after its painting.
      const next = () =>
        requestAnimationFrame(() => void window.scheduler.postTask(look, { priority: 'user-blocking' }));
      next();
    });

  window.slowFrames = 0;
  let last = Infinity;
  const count = (now: number) => {
    // Three refreshes of the screen take 50 ms; the clock tells them as 49.9 to 50.1.
    if (now - last > 50.5) window.slowFrames++;
    last = now;
    requestAnimationFrame(count);
  };
  requestAnimationFrame(count);
}
