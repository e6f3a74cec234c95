import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';

const app = community();

const LAKE = 'The lake path is open again';
const COFFEE = 'Where do you get filter coffee';
const RAILWAY = 'The old railway line';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const card = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title });

async function openRelated(page: Page, title: string): Promise<void> {
  await card(page, title).getByRole('button', { name: 'Card options' }).first().click();
  await button(page, 'Show related cards').click();
  // One such page may lead to the next.
  await page.getByRole('heading', { name: 'Related Cards' }).last().waitFor();
}

it('a card leads to others with its #tags, and each of them on and back again', async () => {
  const asha = await app.member('asha@example.org');
  await openRelated(asha, LAKE);
  await card(asha, COFFEE).waitFor();
  expect(await card(asha, LAKE).count()).toBe(0);

  await card(asha, COFFEE)
    .getByRole('button', { name: /old market/ })
    .click();
  await button(asha, 'VOTE').click();
  await card(asha, RAILWAY).getByRole('textbox').pressSequentially('Ask @aarav');
  await button(asha, 'Aarav Das').click();
  await card(asha, RAILWAY).getByRole('button', { name: 'Send' }).click();
  await card(asha, RAILWAY).getByText('@Aarav Das').first().waitFor();

  await openRelated(asha, RAILWAY);
  await card(asha, LAKE).waitFor();
  await button(asha, 'Back').last().click();
  await card(asha, RAILWAY).getByText('@Aarav Das').first().waitFor();

  await card(asha, COFFEE)
    .getByRole('button', { name: /^Share/ })
    .click();
  await button(asha, /Repost/).click();
  await asha.getByRole('region', { name: 'New card' }).getByText(COFFEE).first().waitFor();
});

it('the #tags of a card can be followed above its related cards', async () => {
  const asha = await app.member('asha@example.org');
  await openRelated(asha, LAKE);
  const tag = button(asha, '#bengaluru').first();
  const isFollowed = () => tag.getAttribute('aria-pressed');
  await tag.click();
  await asha.getByText('#tag removed from your profile').waitFor();
  expect(await isFollowed()).toBe('false');

  const refusal = { status: 400, json: { status: 0, error: { message: 'Not today' } } };
  await asha.route('**/user/hashtags/follow', route => route.fulfill(refusal), { times: 1 });
  await tag.click();
  await asha.getByText('Sorry, something went wrong!').waitFor();
  expect(await isFollowed()).toBe('false');

  await tag.click();
  await asha.getByText('#tag added to your profile').waitFor();
  expect(await isFollowed()).toBe('true');
});

it('says in place of the cards why there are none', async () => {
  const ben = await app.member('ben@example.org');
  const refusal = { status: 404, json: { status: 0, error: { message: 'Sorry, this card is not available' } } };
  await ben.route('**/story/*/related', route => route.fulfill(refusal));
  await openRelated(ben, LAKE);
  await ben.getByRole('paragraph').filter({ hasText: 'Sorry, this card is not available' }).waitFor();
});
