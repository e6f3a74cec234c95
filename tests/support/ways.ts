import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { holdNavigation, watch } from './open-page.ts';
import { pressBack } from './phone.ts';

export const heading = (name: string | RegExp) => (phone: Page) =>
  phone.getByRole('heading', { level: 1, name, exact: true });
export const zone = (phone: Page) => phone.getByRole('button', { name: 'More zone options' });
export const chat = (phone: Page) => phone.getByRole('textbox', { name: 'Write message ...' });
export const tab = (name: string) => (phone: Page) => phone.getByRole('tab', { name, selected: true });
export const button = (name: string) => (phone: Page) => phone.getByRole('button', { name, exact: true });
export const dialog = (name: string | RegExp) => (phone: Page) => phone.getByRole('dialog', { name });

/** Where a control leads: to what stands on the screen then, or to the web page of this title beside the app. */
export type Place = string | ((phone: Page) => Locator);

/** Sees a web page open beside the app, and closes it: behind another window the app draws nothing. */
export async function seeBeside(phone: Page, title: string, tap: () => Promise<void>): Promise<void> {
  const [opened] = await Promise.all([phone.waitForEvent('popup'), tap()]);
  await opened.getByRole('heading', { name: title, exact: true }).waitFor();
  await opened.close();
}

/** Answers a function that taps one control after the other, sees what opens, and goes back to the same place of the same page. */
export async function traveller(phone: Page) {
  await phone.getByRole('article').first().waitFor();
  await holdNavigation(phone);
  const settled = watch(phone);
  const overlays = phone.locator('ion-popover, ion-modal');
  return async ([control, ...further]: Locator[], target: Place): Promise<void> => {
    // What the way down brings into sight may still push things about.
    await settled();
    await control.scrollIntoViewIfNeeded();
    await settled();
    const before = [await control.boundingBox(), await overlays.count()];
    const tap = async () => {
      for (const one of [control, ...further]) await one.click();
    };
    if (typeof target === 'string') {
      await seeBeside(phone, target, tap);
    } else {
      await tap();
      await target(phone).last().waitFor();
      await pressBack(phone);
    }
    await expect.poll(async () => [await control.boundingBox(), await overlays.count()]).toEqual(before);
  };
}
