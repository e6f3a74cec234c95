import type { Browser } from 'playwright-core';
import { CARDS, manyCards, readOn } from './long-feed.ts';
import { type Kept, SLOWED, slowPhone } from './phone.ts';
import { tap } from './tap.ts';

const ZONE = 'Design Circle';

/** From the tap on a zone's tile until its first card is seen, in milliseconds. Nothing of the page has been loaded before. */
export async function openZone(browser: Browser, url: string, card: string, kept: Kept): Promise<number> {
  const { page, tools, close } = await slowPhone(browser, kept);
  try {
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    // The first card stands below everything about the zone.
    await page.setViewportSize({ width: 390, height: 1500 });
    await page.goto(url);
    await page.getByRole('tab', { name: 'ZONES' }).click();
    await page.getByRole('button', { name: ZONE }).waitFor();
    await page.waitForTimeout(1000);
    await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
    return await tap(page, ZONE, `page-zone-timeline ${card}`);
  } finally {
    await close();
  }
}

/** Frames of more than 50 ms while a member reads on in a zone with the same cards as the long feed; several times. */
export async function longZone(browser: Browser, url: string, kept: Kept, rounds: number): Promise<number[]> {
  const { page, tools, close } = await slowPhone(browser, kept);
  try {
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    await page.route(/\/timeline\?/, async route => route.fulfill({ json: { data: await manyCards(route) } }));
    await page.goto(url);
    await page.getByRole('tab', { name: 'ZONES' }).click();
    await page.getByRole('button', { name: ZONE }).click();
    const isThere = (count: number) => document.querySelectorAll('page-zone-timeline card-item').length === count;
    await page.waitForFunction(isThere, CARDS);
    await page.waitForTimeout(2000);
    await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
    const frames: number[] = [];
    for (let round = 0; round < rounds; round++) frames.push(await readOn(page, tools));
    return frames;
  } finally {
    await close();
  }
}
