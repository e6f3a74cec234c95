/*
 * Reads, scrolls, searches and refreshes the feed in a browser as a member would, and checks that
 * it keeps its place, its drafts and its cards. Most tests note where a card stands with placeOf,
 * do something that could move it, and compare. Failures are made by routes that abort or answer
 * in the server's stead; the error text they cause is passed to app.allow beforehand. Waits for a
 * request or response are set up before the action that causes it, since they only see what comes
 * afterwards.
 */
import type { Page, Response } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import type { FeedItem } from '../src/records/card.ts';
import { toBase64 } from '../src/text/encode.ts';
import { community } from './support/community.ts';
import { askAs, keepEnglish, loseConnection, pressBack, signIn, untilQuiet, welcome } from './support/phone.ts';

const app = community();

/**
 * Searched for as parts of a card's text. COFFEE is also compared with startsWith, so it has to be
 * the beginning of its title.
 */
const LAKE = 'The lake path is open again';
const COFFEE = 'Where do you get filter coffee';
const SCHOOL = 'Finished: a courtyard school for 200 children';

const cards = (page: Page) => page.getByRole('article');
/**
 * The text may stand anywhere in the card, in an answer too; of several such cards the topmost is
 * taken. As a locator it looks anew at each use, so it survives a redrawn feed.
 */
const card = (page: Page, title: string) => cards(page).filter({ hasText: title }).first();
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

/**
 * Without `exact` the name would also fit the 'Close' button of a flash card, for capitals are
 * ignored then.
 */
const close = (page: Page) => page.getByRole('button', { name: 'CLOSE', exact: true }).click();

/** Counts what the app asks for from now on. */
function requests(page: Page, address: RegExp): () => number {
  let count = 0;
  // The expression must not have the `g` flag: `test` would then remember its position from one
  // address to the next and miss some.
  page.on('request', request => void (address.test(request.url()) && count++));
  return () => count;
}

/**
 * The element that scrolls is inside ion-content, which hands it out only through a promise.
 */
const scrollTop = (page: Page) =>
  page
    .locator('page-timeline ion-content')
    .evaluate(async (feed: HTMLIonContentElement) => (await feed.getScrollElement()).scrollTop);

async function turnWheel(page: Page, distance: number): Promise<void> {
  // The wheel turns whatever is under the pointer. On a screen 390 wide, 195 is the middle.
  await page.mouse.move(195, 420);
  await page.mouse.wheel(0, distance);
}

/** The browser scrolls a moment after the wheel has turned. */
async function scrollDown(page: Page, distance: number): Promise<void> {
  // Measured before the wheel turns, for the poll waits until this value is exceeded. At the very
  // end of the feed it would fail.
  const before = await scrollTop(page);
  await turnWheel(page, distance);
  await expect.poll(() => scrollTop(page)).toBeGreaterThan(before);
}

/** Where the card stands on the screen, once it has come to rest. */
async function placeOf(page: Page, title: string): Promise<number> {
  // A card without a box gives NaN. NaN doesn't equal itself, so a missing card never passes for
  // one at rest.
  const top = async () => Math.round((await card(page, title).boundingBox())?.y ?? NaN);
  let last = await top();
  // The array is filled from left to right: first the old value, then the new one, which is also
  // kept for the next round. Tops of 412, 380 and 380 give the pairs [412, 380] and [380, 380],
  // and only the second ends the wait.
  await expect.poll(async () => [last, (last = await top())], { interval: 100 }).toSatisfy(([a, b]) => a === b);
  return last;
}

/** On a screen so high, a card further down can be judged without leaving the top of the feed. */
const HIGH = { viewport: { width: 390, height: 3000 } };

/** Whoever has liked or disliked a card finds the feed read anew on coming back to its top. */
async function judgeAndComeBack(page: Page): Promise<void> {
  // The ending fits the address of a like as well as that of a dislike.
  const judged = page.waitForResponse(/like$/);
  await card(page, COFFEE)
    .getByRole('button', { name: /^(Like|Dislike)/, pressed: false })
    .first()
    .click();
  await judged;
  await page.getByRole('tab', { name: 'ZONES' }).click();
  await page.getByRole('tab', { name: 'HOME' }).click();
}

/** Moves one finger over the screen. */
async function swipe(page: Page, from: [x: number, y: number], to: [x: number, y: number]): Promise<void> {
  // Touches go through Chromium's own protocol, since Playwright's touchscreen can only tap.
  const phone = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints });
  // A point on the straight line between both ends: 0 is the start, 1 the end. When pull goes from
  // 200 to 420, step 3 of 15 is at 200 + 220 × 0.2 = 244.
  const at = (share: number) => ({
    x: from[0] + (to[0] - from[0]) * share,
    y: from[1] + (to[1] - from[1]) * share,
  });
  await touch('touchStart', at(0));
  // Fifteen small moves with pauses of 16 ms, about a frame each, make a drag of about a quarter
  // of a second instead of a jump.
  for (let step = 1; step <= 15; step++) {
    await touch('touchMove', at(step / 15));
    await page.waitForTimeout(16);
  }
  // Sent without points, as the protocol wants it when the last finger is lifted.
  await touch('touchEnd');
}

/** Pulls the feed down to refresh it. */
async function pull(page: Page): Promise<void> {
  // A busy phone makes it later than the rest of the page.
  await page.locator('ion-refresher-content').waitFor({ state: 'attached' });
  // Further down, the finger would only scroll.
  await expect.poll(() => scrollTop(page)).toBe(0);
  await swipe(page, [195, 200], [195, 420]);
}

describe('the feed', () => {
  it('goes on while the member reads, and is where it was after a look at somebody', async () => {
    const asha = await app.member('asha@example.org');
    await card(asha, LAKE).waitFor();
    const first = await cards(asha).count();
    // Each round turns the wheel again before it counts, because one turn may end before the next
    // cards are there.
    await expect.poll(() => turnWheel(asha, 3000).then(() => cards(asha).count())).toBeGreaterThan(first);

    // Whichever of the two stands higher in the feed. Its title is read afterwards, because
    // placeOf finds cards by their text.
    const read = card(asha, 'Walks through the old city').or(card(asha, SCHOOL)).first();
    await read.scrollIntoViewIfNeeded();
    const title = (await read.getByRole('heading').first().textContent()) ?? '';
    const place = await placeOf(asha, title);
    // Begins after the feed has loaded, so any request counted here would be a second reading of
    // the first page.
    const asked = requests(asha, /\/me\/feed\?page=1&/);
    await button(asha, 'Chats').click();
    await asha.getByRole('heading', { name: 'Chats' }).waitFor();
    await pressBack(asha);
    await asha.getByRole('tab', { name: 'ZONES' }).click();
    await asha.getByRole('tab', { name: 'HOME' }).click();
    expect(await placeOf(asha, title)).toBe(place);
    expect(asked()).toBe(0);
  });

  it('stays where it was when an alert comes by itself', async () => {
    app.allow(/ERR_INTERNET_DISCONNECTED/);
    const asha = await app.member('asha@example.org');
    // A judged card makes the feed due for a new reading, as judgeAndComeBack describes. An alert
    // that comes and goes must not set that off.
    await card(asha, LAKE)
      .getByRole('button', { name: /^Dislike/ })
      .click();
    await card(asha, SCHOOL).scrollIntoViewIfNeeded();
    await untilQuiet(asha);
    const place = await placeOf(asha, SCHOOL);
    await loseConnection(asha);
    const alert = asha.getByRole('alertdialog', { name: 'No internet?' });
    await alert.waitFor();
    // Back on the net before RETRY is tapped, else the alert would have reason to stay.
    await asha.context().setOffline(false);
    await alert.getByRole('button', { name: 'RETRY' }).click();
    await alert.waitFor({ state: 'detached' });
    expect(await placeOf(asha, SCHOOL)).toBe(place);
  });

  it('says how old a card is also when the page stays open, on a phone that slept for example', async () => {
    const asha = await app.member('asha@example.org');
    // The clock is replaced first and the page loaded again, so that the app runs on the replaced
    // clock from its start.
    await asha.clock.install();
    await asha.reload();
    await card(asha, SCHOOL)
      .getByText(/^\dh ago$/)
      .waitFor();
    // Jumps ahead and lets each timer that is due fire once at most, much as after a sleep. A card
    // of 5 hours is then 29 hours old; the test accepts one day or two.
    await asha.clock.fastForward('24:00:00');
    await card(asha, SCHOOL)
      .getByText(/^[12]D ago$/)
      .waitFor();
  });

  it('leads to the top, but not over the keyboard', async () => {
    const asha = await app.member('asha@example.org', { viewport: { width: 390, height: 480 } });
    const up = button(asha, 'Back to the top');
    await asha.getByRole('textbox', { name: 'What say you?' }).first().click();
    const tag = asha.getByRole('textbox', { name: 'Search / create a new #tag' });
    await tag.click();
    // Shows first that the button does appear here once the field has lost focus. Without this
    // step, its absence further down would prove nothing.
    await tag.blur();
    await up.waitFor();
    await tag.focus();
    await up.waitFor({ state: 'detached' });
  });

  it('has a whole page of cards, however busy the phone is', async () => {
    const asha = await app.member('asha@example.org');
    // Idle time never comes: the callback isn't called, and 0 stands in for its handle. The script
    // only works on pages loaded later, hence the reload.
    await asha.addInitScript(() => (window.requestIdleCallback = () => 0));
    await asha.reload();
    // Counts the Comments buttons and not the articles, so a card counts only once its controls
    // are drawn.
    await expect
      .poll(() =>
        cards(asha)
          .getByRole('button', { name: /^Comments/ })
          .count(),
      )
      .toBe(10);
  });

  it('stays in place after every look at comments', async () => {
    const asha = await app.member('asha@example.org');
    for (const title of [COFFEE, SCHOOL]) {
      const comments = card(asha, title).getByRole('button', { name: /^Comments/ });
      // Playwright scrolls to a button before it clicks. Doing so first keeps the click from
      // moving the card after its place was noted.
      await comments.scrollIntoViewIfNeeded();
      const place = await placeOf(asha, title);
      await comments.click();
      await asha.getByRole('heading', { level: 1, name: title }).waitFor();
      await pressBack(asha);
      expect(await placeOf(asha, title)).toBe(place);
    }
  });

  it('keeps what is being read in place while others answer further up', async () => {
    const asha = await app.member('asha@example.org');
    await card(asha, COFFEE).waitFor();
    const gurpreet = await app.member('gurpreet@example.org');

    await card(asha, SCHOOL).scrollIntoViewIfNeeded();
    // Moves the card that will be answered further out of sight above, where growing could push
    // down what is being read.
    await scrollDown(asha, 300);
    const place = await placeOf(asha, SCHOOL);
    await card(gurpreet, COFFEE).getByRole('textbox').fill('The station, platform two');
    await card(gurpreet, COFFEE).getByRole('button', { name: 'Send' }).click();
    await button(gurpreet, 'Post as answer').click();
    // The answer has to be in asha's page before the place is compared, or the test would pass
    // without having tried anything.
    await card(asha, COFFEE).getByText('The station, platform two').waitFor({ state: 'attached' });
    expect(await placeOf(asha, SCHOOL)).toBe(place);
  });

  it('goes on behind the last card, whatever came and went further up', async () => {
    const meera = await app.member('meera@example.org');
    // Ten cards are the whole first page. The app must hold it before the changes below, so that
    // its next request follows on an outdated list.
    await cards(meera).nth(9).waitFor();
    type Feed = { stories: FeedItem[] };
    const ask = await askAs(meera, app.url);
    const titles = ({ stories }: Feed) => stories.map(({ feed }) => feed.title);
    const { stories } = await ask<Feed>('/me/feed?page=1&page_size=10');
    const second = await ask<Feed>('/me/feed?page=2&page_size=10');

    // One card goes and two come, so all from the fifth on move down by one. Counted by position
    // alone, page 2 would now begin with the old tenth card, which the member has seen already.
    await ask(`/feed/${stories[3].id}/delete`, {});
    for (const title of ['T25l', 'VHdv']) await ask('/story/post/create', { title, hashtags: [] });
    const newest = await ask<Feed>('/me/feed?page=1&page_size=10');
    // Makes sure that the server's own first page has really changed: both new cards lead it, the
    // later one first, and the deleted one is gone.
    expect(titles(newest).slice(0, 2)).toEqual(['Two', 'One']);
    expect(titles(newest)).not.toContain(stories[3].feed.title);
    const next = meera.waitForResponse(/\/me\/feed\?page=2&/);
    // Cards take their full height only when they come near the screen: the end moves on once or twice.
    await expect.poll(() => turnWheel(meera, 20_000).then(() => cards(meera).count())).toBeGreaterThan(10);
    // The app has to receive the cards that page 2 held before the changes, with none repeated and
    // none left out.
    expect(titles((await (await next).json()).data)).toEqual(titles(second));
  });

  it('advises to follow more #tags at its end, but not who reads everything already', async () => {
    const advice = (page: Page) => page.getByText('Please follow more tags');
    const [asha, newcomer] = await Promise.all([app.member('asha@example.org'), app.newcomer('dev@example.org')]);
    for (const page of [newcomer, asha]) {
      const isLast = page.waitForResponse(/\/me\/feed\?page=2&/);
      // An empty second page ends the feed after ten cards for both of them.
      await page.route(/\/me\/feed\?page=2&/, route =>
        route.fulfill({ json: { status: 1, data: { stories: [], stories_count: 0 } } }),
      );
      await expect.poll(() => turnWheel(page, 20_000).then(() => cards(page).count())).toBe(10);
      // Another turn reaches the end. The wait began before the scrolling, so it also counts an
      // answer that came during the poll.
      await Promise.all([isLast, turnWheel(page, 20_000)]);
    }
    await advice(asha).waitFor();
    // Looked at once, without waiting. That is enough here, because the newcomer's feed reached
    // its end before asha's, and her advice is already showing.
    expect(await advice(newcomer).count()).toBe(0);
  });

  it('counts new cards once they are listed, also when the member has been away before', async () => {
    const asha = await app.member('asha@example.org', HIGH);
    await card(asha, LAKE).waitFor();
    // Speaks to the server straight from the test, so gurpreet needs no page. Signing in goes
    // without a token and returns the one for the next call.
    const send = async (path: string, body: object, token = '') => {
      const headers = { 'content-type': 'application/json', token };
      return (await fetch(app.url + path, { method: 'POST', headers, body: JSON.stringify(body) })).json();
    };
    const { data } = await send('/user/login', { user_name: 'gurpreet@example.org', code: 'merrow' });
    await send('/story/post/create', { title: toBase64('Fresh bread'), hashtags: [] }, data.token);

    const cardsReadAgain = asha.waitForResponse(/\/me\/feed\?page=1&/);
    // The event that a browser sends when a page is hidden or shown again; here it makes the app
    // read the first page anew.
    await asha.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await cardsReadAgain;
    await judgeAndComeBack(asha);
    await card(asha, 'Fresh bread').waitFor();
    // By now the first page has been read twice since the card was posted, and still it counts as
    // one. `exact` keeps '11 NEW POST' from passing.
    await asha.getByText('1 NEW POST', { exact: true }).waitFor();
  });

  it('takes no finger that scrolls over a slider for a rating', async () => {
    const asha = await app.member('asha@example.org');
    const slider = asha.getByRole('slider').first();
    await slider.evaluate(control => control.scrollIntoView({ block: 'center' }));
    // A point 22 pixels below the upper edge of the slider, where the finger is put down.
    const place = async () => (await slider.boundingBox())!.y + 22;
    const before = await place();
    await swipe(asha, [195, before], [195, before - 150]);
    // The feed must have moved, else an unrated slider would only show that the swipe did nothing.
    await expect.poll(place).toBeLessThan(before);
    // No number before the slash means that there is no rating.
    expect(await slider.getAttribute('aria-valuetext')).toBe('/10');
  });

  it('rates with the finger on the slider, and leaves the side menu closed', async () => {
    const asha = await app.member('asha@example.org');
    const slider = asha.getByRole('slider').first();
    await slider.evaluate(control => control.scrollIntoView({ block: 'center' }));
    const { x, width } = (await slider.boundingBox())!;
    const y = (await slider.boundingBox())!.y + 22;
    // Ends at seven tenths of the width, which is a 7 out of 10. The movement to the right is also
    // one that could draw out a side menu.
    await swipe(asha, [x + 10, y], [x + width * 0.7, y]);
    await asha.getByRole('alertdialog', { name: 'You rated: 7 out of 10' }).waitFor();
    expect(await asha.locator('side-menu').isVisible()).toBe(false);
  });

  it('says that it could not be read, and comes with the next pull', async () => {
    const asha = await app.member('asha@example.org');
    await card(asha, LAKE).waitFor();
    app.allow(/ERR_FAILED/);
    await asha.route('**/me/feed?*', route => route.abort());
    await asha.reload();
    await asha.getByRole('alertdialog', { name: 'No internet?' }).getByRole('button').click();
    // The way is cleared before the pull, so that only the new reading can bring the cards.
    await asha.unroute('**/me/feed?*');
    await pull(asha);
    await card(asha, LAKE).waitFor();
  });

  it('is pulled without a loss for the card that was begun', async () => {
    const asha = await app.member('asha@example.org');
    const composer = asha.getByRole('region', { name: 'New card' });
    const title = composer.getByRole('textbox').first();
    const option = composer.getByRole('textbox', { name: 'Option 1' });
    await title.focus();
    await composer.getByRole('button', { name: 'POLL', exact: true }).click();
    await option.fill('On Friday');
    // Types key by key, with a space at the end, after which the word is expected as a tag of its
    // own.
    await composer.getByRole('textbox', { name: 'Search / create a new #tag' }).pressSequentially('kitefestival ');
    await composer.getByRole('button', { name: 'PREV' }).click();

    // Only a request with refresh=true shows that the pull was taken as one, and not as mere
    // scrolling.
    const pulled = asha.waitForRequest(/\/me\/feed\?.*refresh=true/);
    await pull(asha);
    await pulled;
    // Comes back to the draft after the refresh: both the option and the tag have to be there
    // still.
    await title.focus();
    expect(await option.inputValue()).toBe('On Friday');
    await composer.getByRole('button', { name: '#kitefestival', exact: true }).waitFor();
  });

  it('that could not be read anew leaves who reads on in peace', async () => {
    const asha = await app.member('asha@example.org', HIGH);
    await card(asha, LAKE).waitFor();
    app.allow(/ERR_FAILED/);
    await asha.route('**/me/feed?*', route => route.abort());
    // Leaves the feed due for a reading that has failed. The next success arrives when the member
    // is already further down, and must not move the cards.
    await judgeAndComeBack(asha);
    await asha.getByRole('alertdialog', { name: 'No internet?' }).getByRole('button').click();
    await scrollDown(asha, 1500);
    const place = await placeOf(asha, SCHOOL);
    await asha.unroute('**/me/feed?*');
    const read = asha.waitForResponse(/\/me\/feed\?page=1&/);
    await asha.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    // The place is compared only after the late answer, since nothing could have moved before it.
    await read;
    expect(await placeOf(asha, SCHOOL)).toBe(place);
  });

  it('says that the session is over and asks to sign in again', async () => {
    const asha = await app.member('asha@example.org');
    await card(asha, LAKE).waitFor();
    const refusal = {
      status: 401,
      json: { status: 0, error: { message: 'Oops, your login is expired. Please login' } },
    };
    // Only the feed is refused; other requests still reach the server.
    await asha.route('**/me/feed?*', route => route.fulfill(refusal));
    await asha.reload();
    await keepEnglish(asha);
    await asha
      .getByRole('alertdialog', { name: /login is expired/ })
      .getByRole('button', { name: 'OK' })
      .click();
    await asha.getByRole('textbox', { name: /Email Id/ }).waitFor();
  });

  it('leaves nothing of a member open whose session has ended elsewhere', async () => {
    const noor = await app.member('noor@example.org');
    await card(noor, 'Nine Spoons of Salt').getByRole('button', { name: 'Card options' }).click();
    await noor.getByRole('button', { name: 'Edit Card' }).click();
    const editing = noor.getByRole('dialog', { name: 'Edit Card' });
    await editing.getByRole('textbox', { name: 'Got more to share?' }).fill('Half a thought');
    // Ends the sessions behind the app's back. The page learns of it only with its next request,
    // which the event below brings about.
    app.db.run('DELETE FROM sessions');
    await noor.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await welcome(noor).waitFor();
    // It isn't enough that the welcome page is there: the dialog with the unsaved text lies above
    // the pages and has to go too.
    await editing.waitFor({ state: 'detached' });
  });
});

it('keeps the cross of a flash card beside its title, however large the texts are', async () => {
  const asha = await app.member('asha@example.org', { viewport: { width: 320, height: 640 } });
  const astray = await asha
    .getByRole('region', { name: 'The annual gathering' })
    .getByRole('button', { name: 'Close' })
    .evaluate(cross => {
      const title = cross.parentElement!.querySelector('h2')!;
      // Tries 100, 105 and so on up to 200 per cent, and keeps the sizes that fail, so that the
      // message names them.
      return Array.from({ length: 21 }, (_, step) => 100 + 5 * step).filter(size => {
        document.documentElement.style.fontSize = `${size}%`;
        // Asking for the boxes makes the browser lay out the page at once, so they already belong
        // to the size just set.
        const [{ top, left }, { bottom, right }] = [cross.getBoundingClientRect(), title.getBoundingClientRect()];
        // Astray is a cross that has slipped below the title or begins left of the title's right
        // edge.
        return top > bottom || left < right;
      });
    });
  expect(astray).toEqual([]);
});

it('loads anew when somebody new has said what to read about, and loses nothing', async () => {
  const dev = await app.newcomer('dev@example.org');
  const question = dev.getByRole('region', { name: 'What would you like to read about?' });
  await card(dev, LAKE).waitFor();
  await question.getByRole('button', { name: /^#/ }).first().click();
  await Promise.all([
    dev.waitForResponse(/\/me\/feed\?page=1/),
    question.getByRole('button', { name: 'Done' }).click(),
  ]);
  await question.waitFor({ state: 'detached' });
  // Choosing one topic must not narrow the feed: both cards have to be there after the new
  // reading.
  await card(dev, LAKE).waitFor();
  await card(dev, COFFEE).waitFor();
});

it('begins with the zone to which a new member was invited', async () => {
  const esha = await app.newcomer('esha@example.org');
  // Nothing is tapped before this, so the zone has to open by itself; the feed lies below it, one
  // step back.
  await esha.getByRole('heading', { name: /Reading Room|Zone/ }).waitFor();
  await pressBack(esha);
  await cards(esha).first().waitFor();
});

it('leaves a zone from an invitation waiting when the member has opened something else before it comes', async () => {
  app.db.run(
    `INSERT INTO pending_actions (member_id, action, zone_id)
     SELECT members.id, 'LOAD_ZONE', zones.id FROM members, zones WHERE email = ? AND zones.name = ?`,
    ['meera@example.org', 'Design Circle'],
  );
  // Opened without signing in, because the route below must be in place before the app asks for
  // pending actions.
  const meera = await app.open();
  const next = '**/user/pending_actions/next';
  const isElsewhere = Promise.withResolvers<void>();
  // Holds the request back until the test lets it go, so that the answer is sure to come after the
  // member has moved on.
  await meera.route(next, route => isElsewhere.promise.then(() => route.continue()));
  await Promise.all([meera.waitForRequest(next), signIn(meera, 'meera@example.org')]);
  await button(meera, 'Notifications').click();
  await meera.getByRole('heading', { name: 'Notifications' }).waitFor();
  // The wait for the response stands first in the list and is therefore set up before the request
  // is released.
  const [answer] = await Promise.all([meera.waitForResponse(next), isElsewhere.resolve()]);
  await answer.finished();
  await pressBack(meera);
  await cards(meera).first().waitFor();

  // The invitation must not have been used up by the answer that came too late: after a fresh
  // start the zone opens.
  await meera.reload();
  await meera.getByRole('heading', { name: 'Design Circle', level: 1 }).waitFor();
});

describe('less than the whole feed', () => {
  it('finds cards by a word, and gives the feed back', async () => {
    const asha = await app.member('asha@example.org');
    await card(asha, LAKE).waitFor();
    await button(asha, 'Search').click();
    // No Enter here: the cards are already narrowed while the member types.
    await asha.getByRole('searchbox').fill('changed my mind');
    await card(asha, LAKE).waitFor({ state: 'hidden' });
    await asha.getByRole('search').getByRole('button', { name: 'CLOSE' }).click();
    await card(asha, LAKE).waitFor();

    await button(asha, 'Search').click();
    await asha.getByRole('searchbox').fill('filter coffee');
    // Waits for the search answer without any cards, which means that the results have been read
    // to their end. Only then does it say something that the advice to follow more tags is
    // missing. The body is read only for this address.
    const isEmpty = async (response: Response) =>
      response.url().endsWith('/story/search') && !(await response.json()).data.stories.length;
    await Promise.all([asha.waitForResponse(isEmpty), asha.keyboard.press('Enter')]);
    await card(asha, COFFEE).waitFor();
    await expect.poll(() => card(asha, LAKE).count()).toBe(0);
    await expect.poll(() => asha.getByText('follow more tags').count()).toBe(0);

    // Another search that is given up changes nothing.
    await button(asha, 'Search').click();
    await asha.getByRole('searchbox').fill('tea');
    await card(asha, COFFEE).waitFor({ state: 'hidden' });
    await asha.getByRole('search').getByRole('button', { name: 'CLOSE' }).click();
    await card(asha, COFFEE).waitFor();
    // The CLOSE inside the search has only given up the new word and brought back the earlier
    // results; this one leaves them for the feed.
    await close(asha);
    await card(asha, LAKE).waitFor();

    await button(asha, 'Search').click();
    await asha.getByRole('searchbox').fill('zzzz');
    await asha.keyboard.press('Enter');
    await asha.getByText('Sorry, no matches currently').waitFor();
  });

  it('shows the cards of one topic, and then the feed at once', async () => {
    const asha = await app.member('asha@example.org');
    const title = asha.locator('card-composer').getByRole('textbox', { name: 'What say you?' });
    await title.fill('Not finished yet');
    await card(asha, COFFEE).getByRole('button', { name: '#food' }).click();
    await asha.getByRole('heading', { name: '#food' }).waitFor();
    await expect.poll(() => card(asha, LAKE).count()).toBe(0);
    await card(asha, COFFEE).waitFor();

    // Counts from here on, because the feed has to come back from what the app still holds,
    // without asking again.
    const asked = requests(asha, /\/me\/feed/);
    await close(asha);
    await card(asha, LAKE).waitFor();
    expect(asked()).toBe(0);
    expect(await title.inputValue()).toBe('Not finished yet');
  });

  it('opens the one card that a notification is about, or says that it has gone', async () => {
    const asha = await app.member('asha@example.org');
    await card(asha, LAKE).waitFor();
    // The page is loaded again only to catch the feed's answer, from which the id of the coffee
    // card is taken.
    const [response] = await Promise.all([asha.waitForResponse(/\/me\/feed/), asha.reload()]);
    const feed = await response.json();
    const found = feed.data.stories.find(({ feed }: FeedItem) => feed.title.startsWith(COFFEE));
    const entry = { icon: '', created_at: '2024-05-01T09:30:00', unread: 0, notification_type: 'card' };
    const notifications = [
      { ...entry, id: '1', message: ['Ravi asks about coffee', '', ''], data: { story_id: found.feed.id } },
      { ...entry, id: '2', message: ['Ravi asked something else', '', ''], data: { story_id: '999999' } },
    ];
    // Only page 1 has entries. If each page returned them, the list would repeat the same two
    // without an end.
    await asha.route('**/me/notification/list?*', route =>
      route.fulfill({
        json: { status: 1, data: { notifications: route.request().url().includes('page=1&') ? notifications : [] } },
      }),
    );

    await button(asha, 'Notifications').click();
    await button(asha, /asks about coffee/).click();
    await card(asha, COFFEE).waitFor();
    // The card alone, without the rest of the feed around it.
    await expect.poll(() => cards(asha).count()).toBe(1);
    await close(asha);
    await card(asha, LAKE).waitFor();

    // Without an answer nobody knows whether it has gone. It comes once there is one.
    app.allow(/ERR_FAILED/);
    await asha.route('**/feed/story/*', route => route.abort());
    await pressBack(asha);
    await button(asha, /asks about coffee/).click();
    // A lost connection must not be reported as a deleted card. After the route is lifted nothing
    // is tapped: the card has to come by itself.
    await asha.getByText('Connection dropped').waitFor();
    await asha.unroute('**/feed/story/*');
    await card(asha, COFFEE).waitFor();
    await expect.poll(() => cards(asha).count()).toBe(1);

    await pressBack(asha);
    await button(asha, /asked something else/).click();
    await asha.getByText('Oops, card not found. Creator may have deleted it.').waitFor();
  });
});
