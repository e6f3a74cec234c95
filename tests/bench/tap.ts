import type { JSHandle, Page } from 'playwright-core';
import type { Find } from './phone.ts';

/**
 * Taps the first control of that name on the screen. Answers the time until an element is seen, in milliseconds: that of a
 * selector, or what a function of the page finds.
 */
export async function tap(page: Page, name: string, shows: string | JSHandle<Find>): Promise<number> {
  const find = () =>
    page.evaluate(name => {
      const controls = document.querySelectorAll<HTMLElement>('button:not([aria-pressed=true])');
      const isNamed = (control: HTMLElement) => (control.ariaLabel ?? control.innerText).startsWith(name);
      const control = [...controls].find(control => isNamed(control) && window.isSeen(control));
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

  await page.evaluate((shows: string | Find) => {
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
