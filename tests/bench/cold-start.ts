import type { Browser } from 'playwright-core';
import { type Kept, slowPhone } from './phone.ts';

export interface Start {
  /** From the address until each of the elements has been painted, in milliseconds. */
  times: number[];
  /** Whatever was asked for until the first of them except pictures, as it travelled. */
  kilobytes: number;
}

/** Opens an address on a phone that has never seen it, and waits until the member sees the elements. */
export async function coldStart(browser: Browser, url: string, elements: string[], kept?: Kept): Promise<Start> {
  const { page, tools, close } = await slowPhone(browser, kept);
  try {
    const requests = new Map<string, { isPicture: boolean; asked: number; bytes: number }>();
    tools.on('Network.requestWillBeSent', ({ requestId, type, timestamp }) =>
      requests.set(requestId, { isPicture: type === 'Image', asked: timestamp * 1000, bytes: 0 }),
    );
    tools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
      requests.get(requestId)!.bytes = encodedDataLength;
    });
    await tools.send('Network.enable');

    await page.goto(url, { waitUntil: 'commit' });
    const times = await page.evaluate(selectors => Promise.all(selectors.map(window.painted)), elements);
    // A request that was on its way by then counts whole.
    await page.waitForLoadState('networkidle');
    const [{ asked: begin }] = requests.values();
    const counted = [...requests.values()].filter(({ isPicture, asked }) => !isPicture && asked - begin < times[0]);
    return { times, kilobytes: counted.reduce((sum, { bytes }) => sum + bytes, 0) / 1000 };
  } finally {
    await close();
  }
}
