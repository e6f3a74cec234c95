import type { Browser, Page } from 'playwright-core';
import { goBack } from '../support/phone.ts';
import { type Kept, slowPhone } from './phone.ts';

const VISITS = 60;
/** By then the app has everything that it keeps. */
const SETTLED = 10;

/** What members open again and again: the control that leads there, and what they see then. */
const PAGES = {
  HOME: [/^Comments/, 'page-comment thread-entry'],
  ZONES: [/^Design Circle/, 'page-zone-timeline card-item'],
  PEOPLE: [/^Chats/, 'page-chatList chat-row'],
} as const;

/** By how much the memory in use has grown from the tenth to the sixtieth visit to a page, at the most: 0.1 is a tenth. */
export async function memoryGrowth(browser: Browser, url: string, kept: Kept): Promise<number> {
  const { page, tools, close } = await slowPhone(browser, kept);
  const used = async () => {
    await tools.send('HeapProfiler.collectGarbage');
    return (await tools.send('Runtime.getHeapUsage')).usedSize;
  };
  try {
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    await page.goto(url);
    let most = 0;
    for (const [tab, [control, shows]] of Object.entries(PAGES)) {
      await page.getByRole('tab', { name: tab }).click();
      await visit(page, control, shows, SETTLED);
      const before = await used();
      await visit(page, control, shows, VISITS - SETTLED);
      most = Math.max(most, (await used()) / before - 1);
    }
    return most;
  } finally {
    await close();
  }
}

async function visit(page: Page, control: RegExp, shows: string, times: number): Promise<void> {
  for (let time = 0; time < times; time++) {
    await page.getByRole('button', { name: control }).first().click();
    await page.locator(shows).first().waitFor();
    await goBack(page);
  }
}
