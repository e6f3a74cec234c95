/*
 * Drives the TAGS tab of a running app through a browser and checks that following a #tag shows
 * alike on the tab, in the feed at home and beside single cards. A scenario opens phones through
 * the shared community, brings the tab to its popular #tags, then taps, types or holds as a member
 * would. Requests are held back, refused or cut off on the way, so that an answer arrives at a
 * chosen moment or gets lost. Such a route has to be set before the tap that sends the request, or
 * the request slips past it.
 */
import type { Page, Route } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';
import { pressBack, tapFor, untilQuiet } from './support/phone.ts';

const app = community();

/**
 * `exact` counts for strings: '#design' finds no longer #tag that begins alike. Playwright ignores
 * it for a regular expression, which has to bring its own anchors.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const tab = (page: Page, name: string) => page.getByRole('tab', { name });
const card = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text });
/**
 * The attribute comes as text, so callers compare with 'true' and 'false', not with booleans.
 */
const isFollowed = (page: Page, tag: string) => button(page, tag).getAttribute('aria-pressed');

const LAKE = 'The lake path is open again';
const SCHOOL = 'Finished: a courtyard school';

/** Once all has come that the tab begins with. */
async function showPopular(page: Page): Promise<void> {
  // The heading has to be seen before its going means anything: waiting for 'detached' is over at
  // once while the tab hasn't drawn it yet.
  const recommended = page.getByRole('heading', { name: 'Recommended for you' });
  await recommended.waitFor();
  await button(page, 'POPULAR').click();
  await recommended.waitFor({ state: 'detached' });
  // This #tag stands for the loaded list. Searches below take its disappearance as the sign that
  // their own results have replaced the popular ones.
  await button(page, '#design').waitFor();
}

/** Rests a finger on a #tag until it shows what else there is to do with it. */
async function hold(page: Page, tag: string): Promise<void> {
  // Playwright's own touchscreen taps and lets go at once. The browser's debugging protocol can
  // leave the finger down, but its coordinates are those of the viewport, so the button must be
  // scrolled into sight before it is measured.
  const finger = await page.context().newCDPSession(page);
  await button(page, tag).scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await button(page, tag).boundingBox())!;
  // The middle of the button: with x 20 and width 100 the finger lands at 70.
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  // The finger stays down until the options show, so no holding time has to be guessed. The end of
  // a touch is then sent with an empty list, as the protocol demands.
  await page.getByRole('heading', { name: 'Options' }).waitFor();
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await finger.detach();
}

/** The next answer comes when the member is elsewhere already: once what this returns is called. */
async function answerLate(page: Page, path: string): Promise<() => void> {
  // It is the request that waits here, so the server knows nothing of it until the release.
  // Releasing before the request has come does no harm: the promise is then already resolved and
  // the request goes straight on. Later requests to the same path aren't held.
  const elsewhere = Promise.withResolvers<void>();
  await page.route(path, async route => elsewhere.promise.then(() => route.continue()), { times: 1 });
  return elsewhere.resolve;
}

it('somebody new chooses a #tag and reads about it at home, until it is unfollowed there', async () => {
  // With the fifth #tag the feed becomes one's own.
  app.db.run(`INSERT INTO hashtag_follows (member_id, hashtag_id, followed_at) SELECT members.id, hashtags.id, 0
    FROM members, hashtags WHERE email = 'dev@example.org' AND hashtags.name IN ('origami', 'sewing', 'tabla', 'hockey')`);
  // The four rows are in the database before this phone signs in, so the tap on #architecture
  // below makes the fifth.
  const dev = await app.newcomer('dev@example.org');
  await card(dev, LAKE).waitFor();
  await tab(dev, 'TAGS').click();
  await showPopular(dev);
  await dev.getByRole('searchbox').fill('archi');
  await button(dev, '#design').waitFor({ state: 'detached' });
  const answerFollow = await answerLate(dev, '**/user/hashtags/follow');
  await button(dev, '#architecture').click();

  await tab(dev, 'HOME').click();
  // The old feed must be on the screen while the follow is still held; otherwise the wait for this
  // card to go could be over before the feed had loaded.
  await card(dev, LAKE).waitFor();
  answerFollow();
  await card(dev, LAKE).waitFor({ state: 'detached' });
  await card(dev, SCHOOL).waitFor();

  // Its cards alone, and back to where the #tag was found
  await tab(dev, 'TAGS').click();
  await hold(dev, '#architecture');
  await button(dev, 'All cards').click();
  const filter = dev.getByRole('heading', { name: '#architecture' });
  await filter.waitFor();
  // A #tag tapped on one of them leads no further away.
  const topic = card(dev, SCHOOL).last().getByRole('button', { name: '#architecture' });
  // Listening starts before the tap, since a quick answer would be gone by the time a later line
  // asked for it. One CLOSE must then be enough to get back to the search.
  await Promise.all([dev.waitForResponse('**/util/hashtags/feed?*'), topic.click()]);
  await button(dev, 'CLOSE').click();
  await filter.waitFor({ state: 'detached' });
  expect(await dev.getByRole('searchbox').inputValue()).toBe('archi');

  // Unfollowed at home, it is gone from the tab too.
  await button(dev, 'FOLLOWED').click();
  await expect.poll(() => isFollowed(dev, '#architecture')).toBe('true');
  await tab(dev, 'HOME').click();
  await card(dev, SCHOOL).getByRole('button', { name: '#architecture' }).click();
  const answerUnfollow = await answerLate(dev, '**/user/hashtags/unfollow');
  await button(dev, '- Unfollow').click();
  await tab(dev, 'TAGS').click();
  // The tab is open again before the server hears of the unfollowing, so the change has to reach a
  // list already drawn. The button stays there and its pressed state turns to 'false'.
  await button(dev, '#architecture').waitFor();
  answerUnfollow();
  await expect.poll(() => isFollowed(dev, '#architecture')).toBe('false');

  // Followed again beside related cards, it is back.
  await tab(dev, 'HOME').click();
  const related = button(dev, 'Show related cards');
  await tapFor(card(dev, SCHOOL).getByRole('button', { name: 'Card options' }), related);
  await related.click();
  // Looked for within the page of related cards, because the card at home carries a button of the
  // same name.
  await dev.locator('page-viewby-hash-topics').getByRole('button', { name: '#architecture' }).click();
  await dev.getByText('#tag added to your profile').waitFor();
  await button(dev, 'Back').last().click();
  await tab(dev, 'TAGS').click();
  await expect.poll(() => isFollowed(dev, '#architecture')).toBe('true');
});

it('#tags stay where they are while one after the other is picked', async () => {
  const ravi = await app.member('ravi@example.org');
  await tab(ravi, 'TAGS').click();
  await showPopular(ravi);
  const tags = ravi.getByRole('button', { name: /^#/ });
  const places = () => tags.evaluateAll(all => all.map(one => Math.round(one.getBoundingClientRect().top)));
  // Positions are measured after the last request, as a late answer could move the #tags without
  // any tap.
  await untilQuiet(ravi);
  const before = await places();
  // The names are read once, before the first tap, so the loop goes through the same nine whatever
  // the taps change.
  for (const tag of (await tags.allInnerTexts()).slice(0, 9)) {
    // The state that the tap should lead to: 'false' now gives 'true', anything else gives
    // 'false'. It works for #tags already followed, too.
    const picked = String((await isFollowed(ravi, tag)) === 'false');
    await button(ravi, tag).click();
    await expect.poll(() => isFollowed(ravi, tag)).toBe(picked);
  }
  // More of them may have come below.
  expect((await places()).slice(0, before.length)).toEqual(before);
});

it('a #tag names who writes about it, and one of them is asked', async () => {
  const [dev, fatima] = await Promise.all([app.newcomer('dev@example.org'), app.member('fatima@example.org')]);
  await tab(dev, 'TAGS').click();
  await showPopular(dev);
  await hold(dev, '#architecture');
  await button(dev, 'Influencers').click();
  await button(dev, 'Chats, Fatima Sheikh').click();
  await dev.getByRole('textbox', { name: /message/i }).fill('Who laid the bricks?');
  await button(dev, 'Send').click();
  // A pattern, because the label may carry a number of unread messages, as in 'Chats, 1'.
  await button(fatima, /^Chats/).click();
  await button(fatima, /New here/).click();
  await fatima.getByText('Who laid the bricks?').waitFor();
});

it('what nobody waits for any more doesn’t come over what the member writes by then', async () => {
  const ravi = await app.member('ravi@example.org');
  const [answerCards, answerChat] = [
    await answerLate(ravi, '**/hashtags/feed*'),
    await answerLate(ravi, '**/chat/user*'),
  ];
  await tab(ravi, 'TAGS').click();
  await showPopular(ravi);
  await hold(ravi, '#design');
  await button(ravi, 'All cards').click();
  // This text shows that the cards have been asked for and are still held when the member goes
  // back.
  await ravi.getByText('Getting matched cards').waitFor();
  await pressBack(ravi);
  await tab(ravi, 'PEOPLE').click();
  // The capital letter after the comma picks the buttons with a person's name and passes over a
  // counter such as 'Chats, 1'.
  const chats = button(ravi, /^Chats, [A-Z]/);
  await chats.nth(0).click();
  await ravi.getByText('Loading').waitFor();
  await pressBack(ravi);
  // The route held one request, that of the first chat, so this second chat loads as usual.
  await chats.nth(1).click();
  const chat = ravi.locator('page-messages');
  await chat.getByRole('textbox').fill('Undisturbed');
  for (const answer of [answerCards, answerChat]) answer();
  await untilQuiet(ravi);
  await chat.getByRole('button', { name: 'Send' }).click();
  await chat.getByText('Undisturbed').waitFor();
  // The first page and the open chat make two. A late answer that still opened its own page would
  // make it three.
  expect(await ravi.locator('ion-nav > .ion-page').count()).toBe(2);
});

it('what fails among the #tags is told, nothing typed is lost, and the next try does it', async () => {
  app.allow(/ERR_CONNECTION_RESET|ERR_FAILED/);
  const ben = await app.member('ben@example.org');
  // Gives one request this answer. The next one finds the route used up and goes on to the server.
  const next = (path: string, answer: (route: Route) => Promise<void>) => ben.route(path, answer, { times: 1 });
  // Answered inside the browser, so the server doesn't see the request and nothing changes there.
  const refuse = (route: Route) => route.fulfill({ status: 400, json: { status: 0, error: { message: 'Not today' } } });
  const search = ben.getByRole('searchbox');

  await tab(ben, 'TAGS').click();
  await showPopular(ben);
  // The next page of the popular ones may be asked for just now.
  await ben.route('**/util/search/hashtags', route =>
    route.request().postDataJSON().search_string ? route.abort('connectionreset') : route.fallback(),
  );
  // Searches with a text fail until the route is taken away, however often the app repeats them.
  // Requests without one pass.
  await search.fill('typo');
  await ben
    .getByRole('status')
    .filter({ hasText: /connect/i })
    .waitFor();
  expect(await search.inputValue()).toBe('typo');
  await ben.unroute('**/util/search/hashtags');
  // Enter searches again with the text left in the box; nothing is typed anew.
  await search.press('Enter');
  await button(ben, '#design').waitFor({ state: 'detached' });

  const tag = button(ben, '#typography');
  await next('**/user/hashtags/follow', refuse);
  await tag.click();
  await ben.getByText('Sorry! Something went wrong.').waitFor();
  expect(await tag.getAttribute('aria-pressed')).toBe('false');
  // The server has done it, but its answer gets lost.
  await next('**/user/hashtags/follow', route => route.fetch().then(() => route.abort('connectionreset')));
  // The broken request brings the page no response, so this waits for the app's own repetition.
  // The server then gets the same follow twice, and the #tag must still end up followed.
  await Promise.all([ben.waitForResponse('**/user/hashtags/follow'), tag.click()]);
  await expect.poll(() => tag.getAttribute('aria-pressed')).toBe('true');

  await next('**/util/hashtags/feed?*', refuse);
  await hold(ben, '#typography');
  await button(ben, 'All cards').click();
  await ben.getByText('Not today').waitFor();
  // The message has to go first, or the wait for the same words further down would be content with
  // this old one.
  await ben.getByText('Not today').waitFor({ state: 'detached' });
  await next('**/util/hashtags/influencers?*', refuse);
  await hold(ben, '#typography');
  await button(ben, 'Influencers').click();
  await ben.getByText('Not today').waitFor();
  await button(ben, 'RETRY').click();
  await button(ben, /^Chats, [A-Z]/)
    .first()
    .waitFor();
});
