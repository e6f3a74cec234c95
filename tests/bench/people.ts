import type { Browser, Page, Route } from 'playwright-core';
import type { PeopleSearchResult } from '../../src/records/members.ts';
import { readOn } from './long-feed.ts';
import { type Kept, SLOWED, slowPhone } from './phone.ts';

const MEMBERS = 20_000;
const FOUND = 1234;
/** Somebody who types quickly, in milliseconds. */
const PACE = 120;

export interface Search {
  /** From the key of a letter until it is seen, at most, also while people are being listed, in milliseconds. */
  letter: number;
  /** From the server's answer until the member sees it, in milliseconds. */
  shown: number;
  /** Frames of more than 50 ms in 36,000 px of scrolling. */
  slowFrames: number;
}

declare global {
  interface Window {
    slowestLetter: number;
  }
}

/** Looks for somebody among 20,000 members, and reads on in the list of all. */
export async function searchPeople(browser: Browser, url: string, kept: Kept): Promise<Search> {
  const { page, tools, close } = await slowPhone(browser, kept);
  try {
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    await page.route('**/util/search/people', manyPeople);
    await page.goto(url);
    await page.getByRole('tab', { name: 'PEOPLE' }).click();
    await page.locator('page-people member-row').first().waitFor();
    await page.waitForTimeout(1000);
    await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
    const slowFrames = await readOn(page, tools);

    await page.evaluate(watchLetters);
    const field = page.getByRole('searchbox');
    await field.pressSequentially('asha', { delay: PACE });
    const shown = await listed(page);
    // The next letters come while the rest is still being drawn.
    await field.pressSequentially(' menon', { delay: PACE });
    return { letter: await page.evaluate(() => window.slowestLetter), shown, slowFrames };
  } finally {
    await close();
  }
}

/** Everybody on every page, whatever is searched; a text finds them in each respect. */
async function manyPeople(route: Route): Promise<void> {
  const asked = route.request().postDataJSON() as { search_string: string };
  const all = await route.fetch({ postData: { ...asked, page: 1, search_string: '' } });
  const { users } = ((await all.json()) as { data: PeopleSearchResult }).data;
  const isSearched = !!asked.search_string;
  const matches = isSearched ? users : [];
  const found = { users, name: matches, company_name: matches, designation: matches, location: matches };
  await route.fulfill({ json: { data: { ...found, user_count: isSearched ? FOUND : MEMBERS } } });
}

/** Runs in the page. */
function watchLetters(): void {
  window.slowestLetter = 0;
  addEventListener('keydown', ({ timeStamp }) =>
    requestAnimationFrame(() => {
      const seen = () => (window.slowestLetter = Math.max(window.slowestLetter, performance.now() - timeStamp));
      void window.scheduler.postTask(seen, { priority: 'user-blocking' });
    }),
  );
}

/** From the answer of the server until the member sees how many it found. */
function listed(page: Page): Promise<number> {
  return page.evaluate(async found => {
    const lines = document.getElementsByTagName('p');
    const shown = await window.painted(() => [...lines].find(line => line.innerText.startsWith(found)) ?? null);
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    return shown - requests.findLast(({ name }) => name.endsWith('/util/search/people'))!.responseEnd;
  }, `${FOUND}`);
}
