/*
 * Browser tests of the page that lists the cards sharing #tags with a given one: going on from
 * card to card and back, following a #tag there, leaving while a link is looked up, and a refused
 * list. The tests sign a member in through one shared community and open the page with
 * openRelated, whose locator keeps later lookups inside that page although the feed may hold the
 * same cards. Where a test bends the server's answer, its route stands before the step that sends
 * the request.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';
import { pressBack, tapFor } from './support/phone.ts';

const app = community();

const LAKE = 'The lake path is open again';
const COFFEE = 'Where do you get filter coffee';
const RAILWAY = 'The old railway line';

const button = (page: Page | Locator, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const card = (page: Page | Locator, title: string) => page.getByRole('article').filter({ hasText: title });

/** Answers the page that opens. One such page may lead to the next. */
async function openRelated(phone: Page, from: Page | Locator, title: string): Promise<Locator> {
  const pages = phone.locator('page-viewby-hash-topics');
  // A locator is looked up anew at each use, so the count taken before the tap names the page
  // still to come: with one such page open, nth(1) is the second.
  const next = pages.nth(await pages.count());
  const related = button(phone, 'Show related cards');
  await tapFor(button(card(from, title).first(), 'Card options'), related);
  await related.click();
  await next.getByRole('heading', { name: 'Related Cards' }).waitFor();
  return next;
}

/** As a finger does it: nothing that covers the control is moved out of the way first. */
async function tapWhereItStands(phone: Page, control: Locator): Promise<void> {
  // A click on the locator would scroll and wait until the control can be hit; the mouse hits
  // whatever lies at the point. A control at x 20 with width 100 is tapped at x 70. The box is
  // null while the control isn't shown, so wait for it first.
  const { x, y, width, height } = (await control.boundingBox())!;
  await phone.mouse.click(x + width / 2, y + height / 2);
}

it('a card leads to others with its #tags, and each of them on and back again', async () => {
  const asha = await app.member('asha@example.org');
  const toLake = await openRelated(asha, asha, LAKE);
  const railway = card(toLake, RAILWAY);
  const coffee = card(toLake, COFFEE);
  await coffee.waitFor();
  // Waiting for another card first makes this count mean something: an empty list would have none
  // either.
  await expect.poll(() => card(toLake, LAKE).count()).toBe(0);

  await button(coffee, /old market/).click();
  await button(asha, 'VOTE').click();
  // The box stands right below the #tags, and the names where a finger can reach them
  const box = railway.getByRole('textbox');
  await box.evaluate(field => field.scrollIntoView());
  // The wheel turns whatever lies under the pointer, so the pointer goes over the page first.
  await asha.mouse.move(195, 600);
  await asha.mouse.wheel(0, -80);
  await box.pressSequentially('Ask @charu');
  const names = railway.getByRole('option');
  await expect.poll(() => names.count()).toBe(1);
  await tapWhereItStands(asha, names);
  await button(railway, 'Send').click();
  await railway.getByText('@Charu Mehta').first().waitFor();

  const toRailway = await openRelated(asha, toLake, RAILWAY);
  await card(toRailway, LAKE).waitFor();
  await button(toRailway, 'Back').last().click();
  await railway.getByText('@Charu Mehta').first().waitFor();

  await button(coffee, /^Share/).click();
  await button(asha, /Repost/).click();
  await asha.getByRole('region', { name: 'New card' }).getByText(COFFEE).first().waitFor();
});

it('the #tags of a card can be followed above its related cards', async () => {
  const asha = await app.member('asha@example.org');
  const tag = button(await openRelated(asha, asha, LAKE), '#bengaluru').first();
  // Reads the attribute as it is at that moment, so wait for the message of the app before asking.
  const isFollowed = () => tag.getAttribute('aria-pressed');
  await tag.click();
  await asha.getByText('#tag removed from your profile').waitFor();
  expect(await isFollowed()).toBe('false');

  // Used up by one request: the tap after it reaches the server again.
  const refusal = { status: 400, json: { status: 0, error: { message: 'Not today' } } };
  await asha.route('**/user/hashtags/follow', route => route.fulfill(refusal), { times: 1 });
  await tag.click();
  await asha.getByText('Sorry, something went wrong!').waitFor();
  expect(await isFollowed()).toBe('false');

  await tag.click();
  await asha.getByText('#tag added to your profile').waitFor();
  expect(await isFollowed()).toBe('true');
});

it('closes while a link that was typed there is still being looked up', async () => {
  const asha = await app.member('asha@example.org');
  const related = await openRelated(asha, asha, LAKE);
  let lookUp = () => {};
  // The function given to a promise runs at once, so lookUp is already the real resolver when the
  // route is set.
  const closed = new Promise<void>(resolve => (lookUp = resolve));
  await asha.route('**/util/url/preview', async route => {
    await closed;
    await route.continue();
  });
  // Listening begins before the text is filled in, or the request could go by unnoticed.
  const [asked] = await Promise.all([
    asha.waitForRequest('**/util/url/preview'),
    card(related, RAILWAY).getByRole('textbox').fill('See https://example.com/a'),
  ]);
  await pressBack(asha);
  await related.waitFor({ state: 'detached' });
  lookUp();
  await (await asked.response())?.finished();
  // What fails then is told before the next answer of the page.
  await button(card(asha, LAKE), /^Comments/)
    .first()
    .click();
  await asha.getByRole('textbox', { name: 'Comment here...' }).waitFor();
});

it('says in place of the cards why there are none', async () => {
  const ben = await app.member('ben@example.org');
  const refusal = { status: 404, json: { status: 0, error: { message: 'Sorry, this card is not available' } } };
  await ben.route('**/story/*/related', route => route.fulfill(refusal));
  // The page has to open with its heading even though its list is refused, or openRelated would
  // wait in vain.
  await openRelated(ben, ben, LAKE);
  await ben.getByRole('paragraph').filter({ hasText: 'Sorry, this card is not available' }).waitFor();
});
