import type { Browser } from 'playwright-core';
import { type Kept, slowPhone } from './phone.ts';

export interface Start {
  /** From the address until the element has been painted, in milliseconds. */
  time: number;
  /** Whatever was asked for until then except pictures, as it travelled. */
  kilobytes: number;
}

/** Opens an address on a phone that has never seen it, and waits until the member sees an element. */
export async function coldStart(browser: Browser, url: string, element: string, kept?: Kept): Promise<Start> {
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
    const time = await page.evaluate(selector => window.painted(selector), element);
    // A request that was on its way by then counts whole.
    await page.waitForLoadState('networkidle');
    const [{ asked: begin }] = requests.values();
    const counted = [...requests.values()].filter(({ isPicture, asked }) => !isPicture && asked - begin < time);
    return { time, kilobytes: counted.reduce((sum, { bytes }) => sum + bytes, 0) / 1000 };
  } finally {
    await close();
  }
}
