/*
 * Breaks off requests, answers and file downloads in a running app and checks what the member sees
 * and, for some actions, what the server has stored. The tests share one community and mostly go
 * the same way: a route is cut, the member acts, and the screen or a count in the database has to
 * come out as if the action had happened once. The cut has to be in place before the tap that it
 * is meant for.
 */
import type { Locator, Page } from 'playwright-core';
import { beforeEach, expect, it } from 'vitest';
import { community } from './support/community.ts';
import {
  breakOff,
  goBack,
  loseAnswer,
  loseConnection,
  pressBack,
  pressSend,
  tapFor,
  untilQuiet,
} from './support/phone.ts';

const app = community();

/**
 * With a string, `exact` keeps 'Send' from matching longer names that contain it; a regular
 * expression is applied as it stands.
 */
const button = (page: Page | Locator, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const composer = (page: Page) => page.getByRole('region', { name: 'New card' });
const title = (page: Page) => composer(page).getByRole('textbox').first();
const card = (page: Page, text: string | RegExp) => page.getByRole('article').filter({ hasText: text });

// The connections are cut on purpose, so the errors that follow from it are expected in each test.
// Two tests add a pattern of their own.
beforeEach(() => app.allow(/ERR_CONNECTION_RESET|ERR_FAILED/));

/**
 * Sending takes two steps: the composer's button leads to the choice of who gets the card, and the
 * next 'Send' confirms it.
 */
async function sendCard(page: Page): Promise<void> {
  await pressSend(page);
  await button(page, 'All #Tag Followers').click();
  await button(page, 'Send').click();
}

it('a card whose answer gets lost is published once, and the member isn’t told otherwise', async () => {
  const asha = await app.member('asha@example.org');
  await title(asha).fill('Whose umbrella is this? #lostandfound');
  await loseAnswer(asha, '**/story/post/create');
  // Nor does the list come at once that would show it.
  await asha.route('**/me/feed?*', route => route.abort('connectionreset'), { times: 1 });
  await sendCard(asha);
  await card(asha, 'Whose umbrella').waitFor();
  // An empty title means that the draft counts as sent. If it were still there, the member would
  // be tempted to publish it again.
  expect(await title(asha).inputValue()).toBe('');

  await loseAnswer(asha, '**/story/post/create');
  await button(card(asha, 'Finished: a courtyard school').last(), /^Share/).click();
  await button(asha, /Repost/).click();
  await sendCard(asha);
  await card(asha, 'Originally posted by').filter({ hasText: 'courtyard school' }).waitFor();
  expect(await title(asha).inputValue()).toBe('');
  // There is no event to wait for when nothing should appear, so a late alert or toast gets 300 ms
  // to show up.
  await asha.waitForTimeout(300);
  expect(await asha.locator('ion-alert, ion-toast').allInnerTexts()).toEqual([]);
});

it('a connection that drops while a card is on its way leaves the member something to tap', async () => {
  app.allow(/ERR_INTERNET_DISCONNECTED/);
  const asha = await app.member('asha@example.org');
  const posting = asha.getByText('Posting');
  await title(asha).fill('Half way there #lostandfound');
  // A handler that neither continues nor aborts leaves the request hanging, so the card is still
  // on its way when the connection drops.
  await asha.route('**/story/post/create', () => undefined);
  await sendCard(asha);
  await posting.waitFor();
  await loseConnection(asha);
  await button(asha, 'RETRY').click();
  await asha.getByRole('alertdialog').waitFor({ state: 'detached' });
  // The route still holds requests back, so after RETRY the card is on its way again and has to be
  // shown as such.
  expect(await posting.isVisible()).toBe(true);
});

it('the same words are another card, and a phone whose clock is wrong knows its own cards', async () => {
  const asha = await app.member('asha@example.org');
  // Waits for the emptied title, so that the next step doesn't begin while this card is still
  // being sent.
  const publish = async (text: string) => {
    await title(asha).fill(text);
    await sendCard(asha);
    await expect.poll(() => title(asha).inputValue()).toBe('');
  };
  const stored = (words: string) => app.db.value('SELECT count(*) FROM cards WHERE title LIKE ?', [`${words}%`]);
  await publish('Tea is ready #tea');
  await card(asha, 'Tea is ready').waitFor();
  await breakOff(asha, '**/story/post/create');
  await publish('Tea is ready #tea');
  // Both cards have the same words, so taking a card for already published because of its text
  // would leave a count of 1 here.
  expect(stored('Tea is ready')).toBe(2);

  // Init scripts run before the page's own, from the next load on, hence the reload. The real
  // clock is bound first, as the replacement would otherwise call itself; 3,600,000 ms put the
  // phone one hour ahead.
  await asha.addInitScript(() => {
    const now = Date.now.bind(Date);
    Date.now = () => now() + 3_600_000;
  });
  await asha.reload();
  // The server receives and handles the request, and just its answer is thrown away. As this holds
  // for repeated attempts too, a card stored anew with each of them would push the count above 1.
  await asha.route('**/story/post/create', route => route.fetch().then(() => route.abort('connectionreset')));
  await publish('Cake is ready #tea');
  expect(stored('Cake is ready')).toBe(1);
});

it('whatever is said under a card is said once, though the answer gets lost', async () => {
  const asha = await app.member('asha@example.org');
  const lake = card(asha, 'The lake path is open again').first();
  const reply = lake.getByRole('textbox');
  const send = lake.getByRole('button', { name: 'Send' });
  const said = (text: string) => asha.getByRole('article').filter({ hasText: text });

  // Under the card itself, with a photo that needs several seconds, as while the server starts anew
  await asha.route('**/util/upload/images', route => route.abort('connectionreset'), { times: 7 });
  await lake.getByRole('button', { name: 'Attach' }).click();
  // The wait starts before the tap that opens the chooser, or the event could be missed. A
  // screenshot then serves as the picture, so no image file is needed.
  const chooser = asha.waitForEvent('filechooser');
  await button(asha, 'Photo').click();
  await (await chooser).setFiles([{ name: 'a.png', mimeType: 'image/png', buffer: await asha.screenshot() }]);
  await lake.getByRole('button', { name: 'Remove picture' }).waitFor();
  await loseAnswer(asha, '**/story/post/response/create');
  // Typed with curly quotes, but looked for with straight ones further down: what comes back isn't
  // the very text that was typed, and still has to be shown once.
  await reply.fill('See you “there”');
  await send.click();
  await expect.poll(() => reply.inputValue()).toBe('');
  await lake.getByRole('button', { name: 'Remove picture' }).waitFor({ state: 'detached' });

  // In its thread; and where nobody can tell at first, the text stands there on its way, also for who leaves meanwhile
  await lake.getByRole('button', { name: /^Comments/ }).click();
  const box = asha.getByRole('textbox', { name: 'Comment here...' });
  await loseAnswer(asha, '**/update-comment');
  await box.fill('From the thread');
  await button(asha, 'Send').click();
  await said('From the thread').getByRole('button', { name: 'Reply' }).waitFor();
  await loseAnswer(asha, '**/update-comment');
  // Covers reading the comments as well as writing one, so the app can't find out whether the text
  // has arrived.
  const silent = /\/(get|update)-comment$/;
  await asha.route(silent, route => route.abort('connectionreset'));
  await box.fill('Did it arrive?');
  await button(asha, 'Send').click();
  await button(asha, /^back/i).click();
  await lake.getByRole('button', { name: /^Comments/ }).click();
  await said('Did it arrive?').waitFor();
  // The Reply button tells the two states apart: a comment on its way is shown without it, and one
  // that has arrived gets it.
  expect(await said('Did it arrive?').getByRole('button', { name: 'Reply' }).count()).toBe(0);
  await asha.unroute(silent);
  for (const text of ['See you "there"', 'From the thread', 'Did it arrive?']) {
    await said(text).getByRole('button', { name: 'Reply' }).waitFor();
    // The wait before has made sure that the text has arrived; a second copy, say the one that was
    // on its way, would make this 2.
    expect(await said(text).count(), text).toBe(1);
  }

  // Deleting it
  await loseAnswer(asha, '**/comment/*/delete');
  await said('Did it arrive?').getByRole('button', { name: 'Delete' }).click();
  await button(asha, 'Remove').click();
  await said('Did it arrive?').waitFor({ state: 'detached' });
});

it('a like or a report that breaks off on its way is sent once more', async () => {
  const asha = await app.member('asha@example.org');
  const likes = () => app.db.value<number>('SELECT count(*) FROM card_reactions');
  const before = likes()!;
  await asha.route('**/story/*/like', route => route.abort('connectionreset'), { times: 1 });
  await card(asha, 'The lake path is open again').first().getByRole('button', { name: /^Like/ }).click();
  // One more than before: a like that was given up would leave the count as it was.
  await expect.poll(likes).toBe(before + 1);

  await asha.route('**/report/abuse', route => route.abort('connectionreset'), { times: 1 });
  // The first one is her own by now.
  const report = button(asha, /^Report/);
  await tapFor(card(asha, 'Finished: a courtyard school').last().getByRole('button', { name: 'Card options' }), report);
  await report.click();
  // What the server prints is the evidence that the report has reached it.
  await expect.poll(() => app.printed.filter(line => /reports card .*courtyard/.test(line)).length).toBe(1);
});

it('a card published in a zone doesn’t look lost when the zone can’t be read again', async () => {
  const asha = await app.member('asha@example.org');
  await asha.getByRole('tab', { name: 'ZONES' }).click();
  await button(asha, /Sunday Riders/).click();
  await card(asha, 'water tower').waitFor();
  await title(asha).fill('The pump is back #cycling');
  await pressSend(asha);
  // Matches a zone and what lies below it, such as /zone/12 or /zone/12/x, but not /zone/create,
  // as digits have to follow.
  const zone = /\/zone\/\d+(\/.*)?$/;
  await asha.route(zone, route => route.abort('connectionreset'));
  await button(asha.getByRole('dialog'), 'Send').click();
  // Publishing has succeeded and just the reading after it fails, so the member has to be told of
  // the success.
  await asha.getByRole('alertdialog').getByText('Your card is posted').waitFor();
  await asha.unroute(zone);
  await button(asha, /^ok$/i).click();
  await expect.poll(() => asha.getByRole('alertdialog').count()).toBe(0);
});

it('whatever is opened while the server is silent fills itself once it answers', async () => {
  const asha = await app.member('asha@example.org');
  // The last page in the navigation is the one on top. Pages beneath it stay in the document, and
  // their buttons must not be mistaken for its own.
  const shown = asha.locator('ion-nav > .ion-page').last();
  const isRequest = ({ pathname }: URL) => /^\/(zone|chat|util|user|me)\//.test(pathname);
  // Nobody taps RETRY here: once the requests get through again, the content has to come by
  // itself. The control is awaited first, since it may itself depend on an answer from the server.
  const openInSilence = async (way: Locator, content: RegExp) => {
    await way.waitFor();
    await asha.route(isRequest, route => route.abort());
    await way.click();
    await button(shown, 'RETRY').waitFor();
    await asha.unroute(isRequest);
    await button(shown, content).first().waitFor();
    expect(await button(shown, 'RETRY').count()).toBe(0);
  };
  await openInSilence(asha.getByRole('tab', { name: 'ZONES' }), /Sunday Riders/);
  await openInSilence(button(shown, 'City Circles'), /Corner Chess/);
  await goBack(asha);
  await button(shown, /Sunday Riders/).click();
  await openInSilence(button(shown, /^\d+ Followers/), /India/);
});

it('a page, a menu or a library whose file got lost comes with the next tap, and what was typed is still there', async () => {
  app.allow(/Failed to fetch/);
  const asha = await app.member('asha@example.org');
  const lake = card(asha, 'The lake path is open again').first();
  await title(asha).fill('Half a thought');
  // The app has loaded ahead what it will.
  await asha.waitForFunction(() => ['ion-toast', 'ion-popover'].every(part => customElements.get(part)));
  // Waits for the loading to end, so that the routes below cut what a tap asks for and not a file
  // that was on its way anyway.
  await untilQuiet(asha);
  const ways = [
    [lake.getByRole('button', { name: 'Card options' }), button(asha, 'Show related cards')],
    [lake.getByRole('button', { name: /^Comments/ }), asha.getByRole('textbox', { name: 'Comment here...' })],
  ];
  for (const [control, opened] of ways) {
    await asha.route('**/chunk-*.js', route => route.abort('connectionreset'));
    await control.click();
    await asha.getByText('Connection dropped').waitFor();
    await asha.unroute('**/chunk-*.js');
    // The same control is tapped again without a reload, so a failed download must not be
    // remembered as final.
    await control.click();
    await opened.waitFor();
    // A message left over from this round would satisfy the wait of the next one at once.
    await asha.getByText('Connection dropped').waitFor({ state: 'detached' });
    await pressBack(asha);
    await opened.waitFor({ state: 'detached' });
  }
  expect(await title(asha).inputValue()).toBe('Half a thought');
});

it('a page that moves in needs no file but those that the app has fetched, and could fetch again', async () => {
  const asha = await app.member('asha@example.org');
  // Switches Ionic's page transitions on through the address, since the test is about a page that
  // moves in.
  await asha.goto(`${app.url}/?ionic:animated=true`);
  const comments = button(card(asha, 'The lake path is open again').first(), /^Comments/);
  await comments.waitFor();
  await untilQuiet(asha);
  const fetched = new Set<string>();
  await asha.route('**/chunk-*.js', route => {
    const request = route.request();
    // A file may load once it has been asked for with fetch. If a chunk is first requested as a
    // script, it isn't in the set and is cut; if it was fetched before, the later script request
    // passes.
    if (request.resourceType() === 'fetch') fetched.add(request.url());
    return fetched.has(request.url()) ? route.continue() : route.abort('connectionreset');
  });
  await comments.click();
  await asha.getByRole('textbox', { name: 'Comment here...' }).waitFor();
});
