import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';
import { pressBack } from './support/phone.ts';

const app = community();

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).first();
const card = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title }).first();
const maskSwitch = (page: Page, state = '') => page.getByRole('switch', { name: `MASK ${state}` });

async function openProfile(page: Page): Promise<void> {
  await button(page, 'Menu').click();
  await button(page, 'My Profile').click();
  await maskSwitch(page).waitFor();
}

/** Everything that the app has sent as the mask. */
function sentMasked(page: Page): string[] {
  const sent: string[] = [];
  page.on('request', request => {
    if (request.method() === 'POST' && request.headers()['token']?.startsWith('mask.'))
      sent.push(new URL(request.url()).pathname);
  });
  return sent;
}

it('what was begun as the member never goes out as the mask', async () => {
  const asha = await app.member('asha@example.org');
  const sent = sentMasked(asha);

  // A reply, and the mask before the reply has left
  await openProfile(asha);
  const own = card(asha, 'What did you learn far too late');
  await own.getByRole('textbox').fill('It is me, Asha');
  await asha.evaluate(() => {
    const page = document.querySelector('page-your-profile')!;
    page.querySelector<HTMLElement>('reply-box [aria-label=Send]')!.click();
    page.querySelector<HTMLElement>('[role=switch]')!.click();
  });
  await maskSwitch(asha, 'ON').waitFor();
  await asha.waitForTimeout(700);
  expect(sent.filter(path => /story/.test(path))).toEqual([]);

  await maskSwitch(asha).click();
  await maskSwitch(asha, 'OFF').waitFor();
  expect(await own.getByRole('textbox').inputValue()).toBe('It is me, Asha');

  // A card being edited, and the mask put on from a page above it
  await button(asha, 'edit').click();
  await asha.getByRole('textbox', { name: 'Designation' }).fill('Still Asha');
  await button(asha, 'edit').click();
  await openProfile(asha);
  await maskSwitch(asha).click();
  await maskSwitch(asha, 'ON').waitFor();
  await button(asha, 'Back').click();
  await asha.getByRole('tab', { name: 'TAGS' }).waitFor();
  await pressBack(asha);
  await maskSwitch(asha, 'ON').waitFor();
  expect(await button(asha, 'Done').count()).toBe(0);

  // Her own photo, tapped while she is masked: it only shows
  await button(asha, 'Back').click();
  await card(asha, 'What did you learn far too late').getByRole('button', { name: 'Asha Menon' }).click();
  await button(asha, 'Picture').click();
  await asha.locator('.pswp__img').first().waitFor();
});
