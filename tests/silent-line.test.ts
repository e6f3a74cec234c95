/*
 * Drives phones through the app while single requests, a file or all connections get no answer,
 * and checks that the app recovers. Where a test hands a table of cases to `goesOn`, the first
 * matching request is swallowed, the page's clock jumps, and then the screen or the server's rows
 * are looked at. The cases of one table run in order on one phone, so a later one may rely on the
 * screen, texts and rows that earlier ones left. The last two tests put a line between phone and
 * server instead and fill up the browser's connections.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';
import { mortalLine } from './support/mortal-line.ts';
import { pressBack, pressSend, signIn, trySigningIn, untilQuiet, welcome } from './support/phone.ts';

/*
 * After a change of networks a request may stay without an answer for ever, and its connection open. Each kind of request does so
 * once here. Then the time passes in which the app gives up, and it has to go on by itself: nobody taps anything again.
 */

const app = community();

/**
 * A string has to match the whole name here, while Playwright ignores `exact` for a regular
 * expression. Where several buttons match, the first in the document counts.
 */
const button = (page: Page | Locator, name: string | RegExp) => page.getByRole('button', { name, exact: true }).first();
const tab = (page: Page, name: string) => page.getByRole('tab', { name });
const card = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text }).first();
const inCard = (page: Page, text: string, name: string | RegExp) => card(page, text).getByRole('button', { name });
const said = (page: Locator, text: string) => page.getByRole('article').filter({ hasText: text });

const LAKE = 'The lake path is open again';
const COFFEE = 'Where do you get filter coffee';
/**
 * Measured on the page's own clock, which jumps, so a case doesn't take fifteen real seconds. The
 * last test installs no such clock: its timeout of 13 seconds is real.
 */
const LIMIT_MS = 15_000;
/** The first page isn't waited for as long. */
const START_MS = 7000;

/** What the member does, the request that hangs then, and what has to stand on the screen in the end. */
type Case = [request: string | RegExp, act: () => Promise<unknown>, see: () => Promise<unknown>];

/**
 * The `limit` has to be at least as long as the app waits for the request in question; after a
 * shorter jump the app would still be waiting, and `see` would run into its own timeout.
 */
async function goesOn(phone: Page, cases: Record<string, Case>, limit = LIMIT_MS): Promise<void> {
  // An error is ignored here, so that a phone can come through twice, as in 'the start', where the
  // clock is there already.
  await phone.clock.install().catch(() => undefined);
  for (const [name, [request, act, see]] of Object.entries(cases)) {
    try {
      const asked = Promise.withResolvers<void>();
      // The handler neither continues, fulfils nor aborts the route, and that is what leaves the
      // request hanging. With `times: 1` it serves for one request, so the app's second attempt
      // reaches the server.
      await phone.route(request, () => asked.resolve(), { times: 1 });
      // Both are awaited before the clock moves: if the time jumped before the request was on its
      // way, the app's limit would only begin to run afterwards and the jump would be wasted.
      await Promise.all([asked.promise, act()]);
      await phone.clock.fastForward(limit);
      await see();
    } catch (error) {
      throw new Error(`Stands still: ${name}`, { cause: error });
    }
  }
}

/** How many rows the server has that the member made since the test began. */
const stored = (table: string) => {
  const count = () => app.db.value<number>(`SELECT count(*) FROM ${table}`)!;
  // Read when `stored` is called, so a test sets up its counters before its first case. Later
  // checks count from there: with 10 comments at the start, `comments()` waits for 11 after the
  // reply and `comments(2)` for 12 after the comment.
  const before = count();
  return (more = 1) => expect.poll(count).toBe(before + more);
};

/**
 * Writes a card without sending it: the upload is what hangs in 'a picture', and 'a card' then
 * sends what the composer still holds.
 */
async function attach(page: Page): Promise<void> {
  const composer = page.getByRole('region', { name: 'New card' });
  await composer.getByRole('textbox').first().fill('Whose umbrella is this? #lostandfound');
  await composer.getByRole('button', { name: 'Attach' }).first().click();
  // The waiting starts before the click and is awaited after it, or the chooser could open with
  // nobody listening.
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Photo').click();
  await (
    await chooser
  ).setFiles([
    {
      name: 'a.png',
      mimeType: 'image/png',
      buffer: await page.screenshot({ clip: { x: 0, y: 0, width: 40, height: 40 } }),
    },
  ]);
}

async function openMenu(page: Page, name: string): Promise<void> {
  await button(page, 'Menu').click();
  await page.getByRole('navigation', { name: 'menu' }).getByRole('button', { name }).last().click();
}

it('the start', async () => {
  const asha = await app.member('asha@example.org');
  const restart = () => asha.reload();
  const lake = () => card(asha, LAKE).waitFor();
  await lake();
  const cases: Record<string, Case> = {
    'the session check': ['**/user/token/validate', restart, lake],
    'the profile': ['**/me/profile', restart, lake],
    'the feed': ['**/me/feed?*', restart, lake],
  };
  await goesOn(asha, cases, START_MS);
  // Without what a browser asks for ahead
  await asha.evaluate(() => localStorage.removeItem('firstRequests'));
  await goesOn(asha, { 'the session check of a new phone': cases['the session check'] }, START_MS);
});

it('a tab whose file hangs on its way', async () => {
  const asha = await app.member('asha@example.org');
  await card(asha, LAKE).waitFor();
  const asked = Promise.withResolvers<void>();
  let isHung = false;
  // Each chunk is really fetched and handed on, apart from the first one whose text contains
  // 'page-zones'. That one is kept back without an answer, and `isHung` lets the next request for
  // it through. The file is recognised by its content, not by its name.
  await asha.route('**/chunk-*.js', async route => {
    const response = await route.fetch();
    if (isHung || !(await response.text()).includes('page-zones')) return route.fulfill({ response });
    isHung = true;
    asked.resolve();
  });
  // Installed before the reload, so that the timers of the new page belong to this clock from the
  // start.
  await asha.clock.install();
  await asha.reload();
  await tab(asha, 'ZONES').click();
  await asked.promise;
  await asha.getByRole('status', { name: 'Loading' }).waitFor();
  await asha.clock.fastForward(LIMIT_MS);
  await button(asha, /^Design Circle/).waitFor();
});

it('the home page and what is said there', async () => {
  const asha = await app.member('asha@example.org');
  const composer = asha.getByRole('region', { name: 'New card' });
  const lake = card(asha, LAKE);
  const thread = asha.locator('page-comment');
  const [likes, votes, comments, cards] = ['card_reactions', 'poll_votes', 'comments', 'cards'].map(stored);
  await lake.waitFor();
  await goesOn(asha, {
    'a like': ['**/story/*/like', () => inCard(asha, LAKE, /^Like/).click(), () => likes()],
    'a vote': [
      '**/poll/response/create',
      async () => {
        await inCard(asha, COFFEE, /old market/).click();
        await button(asha, 'VOTE').click();
      },
      () => votes(),
    ],
    'a reply': [
      '**/post/response/create',
      async () => {
        await lake.getByRole('textbox').fill('I bring tea');
        await lake.getByRole('button', { name: 'Send' }).click();
      },
      () => Promise.all([comments(), lake.getByText('I bring tea').waitFor()]),
    ],
    'a picture': [
      '**/util/upload/images',
      () => attach(asha),
      () => composer.getByRole('button', { name: 'Remove picture' }).waitFor(),
    ],
    'a card': [
      '**/story/post/create',
      async () => {
        await pressSend(asha);
        await button(asha, 'All #Tag Followers').click();
        await button(asha, 'Send').click();
      },
      () => Promise.all([cards(), card(asha, 'Whose umbrella').waitFor()]),
    ],
    'the cards of a #tag': [
      '**/util/hashtags/feed?*',
      () => inCard(asha, 'Finished: a courtyard school', '#architecture').click(),
      () => button(asha, 'CLOSE').click(),
    ],
    'a search': [
      '**/story/search',
      async () => {
        await button(asha, 'Search').click();
        await asha.getByRole('searchbox').fill('Cover A or cover B?');
        await asha.keyboard.press('Enter');
      },
      async () => {
        // Closing the results belongs to the check, since the next case needs the lake card again.
        await card(asha, 'Cover A or cover B?').waitFor();
        await button(asha, 'CLOSE').click();
      },
    ],
    'a thread': [
      '**/get-comment',
      () => lake.getByRole('button', { name: /^Comments/ }).click(),
      () => said(thread, 'I bring tea').waitFor(),
    ],
    'a comment': [
      '**/update-comment',
      async () => {
        // The thread is open from the case before, which in turn looked there for the 'I bring
        // tea' of 'a reply', so these cases can't change places.
        await thread.getByRole('textbox').fill('And cups');
        await thread.getByRole('button', { name: 'Send' }).click();
      },
      () => Promise.all([comments(2), said(thread, 'And cups').getByRole('button', { name: 'Reply' }).waitFor()]),
    ],
  });
});

it('zones, their chats, #tags and people', async () => {
  const asha = await app.member('asha@example.org');
  const zones = asha.locator('page-zones');
  const chat = asha.locator('page-chat-stream-all');
  const [members, messages, follows] = ['zone_members', 'messages', 'hashtag_follows'].map(stored);
  await card(asha, LAKE).waitFor();
  // The pattern for 'a zone' ends after the digits: it catches `/zone/12` but not
  // `/zone/12/messages`, which could otherwise use up its single catch.
  await goesOn(asha, {
    'the zones': [
      '**/zone/all/overview',
      () => tab(asha, 'ZONES').click(),
      () => button(zones, /^Design Circle/).waitFor(),
    ],
    'joining a zone': [
      '**/join',
      async () => {
        await zones.getByRole('searchbox').fill('chess');
        await button(zones, 'Corner Chess').click();
        await button(asha, 'Join').click();
      },
      () => Promise.all([members(), asha.getByText('Welcome to Corner Chess').waitFor()]),
    ],
    'leaving it': [
      '**/leave',
      async () => {
        await button(asha, 'More zone options').click();
        await button(asha, 'Exit zone').click();
      },
      async () => {
        // With `members(0)` the number from before the joining is expected, so the row that the
        // case before added has to be gone again.
        await button(asha, 'Ok').click();
        await members(0);
      },
    ],
    'a zone': [
      /\/zone\/\d+$/,
      () => button(zones, /^Design Circle/).click(),
      () => asha.getByRole('heading', { name: /^Design Circle/, level: 1 }).waitFor(),
    ],
    'the chats': [
      '**/chat/new/list',
      async () => {
        await pressBack(asha);
        await button(asha, /^Chats/).click();
      },
      () => button(asha, /^Bengaluru Makers/).waitFor(),
    ],
    'a chat': [
      '**/zone/*/messages',
      () => button(asha, /^Bengaluru Makers/).click(),
      () => chat.getByRole('article').first().waitFor(),
    ],
    'a message': [
      '**/send/message',
      async () => {
        await chat.getByRole('textbox').fill('Is the kiln on?');
        await button(chat, 'Send').click();
      },
      () => Promise.all([messages(), said(chat, 'Is the kiln on?').waitFor()]),
    ],
    'the people': [
      '**/util/search/people',
      async () => {
        // One step back leaves the chat, the next one the list of chats, both opened by the cases
        // before.
        await pressBack(asha);
        await pressBack(asha);
        await tab(asha, 'PEOPLE').click();
      },
      () => asha.getByText('in your network').waitFor(),
    ],
    'the #tags': [
      '**/util/search/hashtags',
      () => tab(asha, 'TAGS').click(),
      () => button(asha, 'DO IT LATER').click(),
    ],
    'following a #tag': ['**/user/hashtags/follow', () => button(asha, '#law').click(), () => follows()],
  });
});

it('the profile, the mask, the settings, signing out and in', async () => {
  const kavya = await app.member('kavya@example.org');
  const mask = kavya.getByRole('switch');
  const lake = card(kavya, LAKE);
  const config = () => app.db.value("SELECT notification_config FROM members WHERE email = 'kavya@example.org'");
  // The new setting isn't spelled out: its case is done as soon as the stored value differs from
  // this one.
  const before = config();
  await lake.waitFor();
  // Signing out and in come last: the cases before them need the member, and signing in needs a
  // phone without one.
  await goesOn(kavya, {
    'the own profile': ['**/me/profile', () => openMenu(kavya, 'My Profile'), () => mask.waitFor()],
    'saving it': [
      '**/user/profile/update',
      async () => {
        await button(kavya, 'edit').click();
        await kavya.getByRole('textbox', { name: 'Designation' }).fill('Printer');
        await button(kavya, 'Done').click();
      },
      () => lake.waitFor(),
    ],
    'the mask': [
      '**/user/toggle',
      async () => {
        await openMenu(kavya, 'My Profile');
        await mask.click();
      },
      () => kavya.getByText('MASK ON').waitFor(),
    ],
    'another member': [
      '**/user/*/info',
      async () => {
        await pressBack(kavya);
        await lake.getByRole('button', { name: 'Meera Nair' }).click();
      },
      () => button(kavya, 'Chats, Meera Nair').waitFor(),
    ],
    'a setting': [
      '**/user/set/notification-config',
      async () => {
        await pressBack(kavya);
        await openMenu(kavya, 'Notification Settings');
        await kavya.getByRole('checkbox', { name: 'On my cards only' }).click();
      },
      () => expect.poll(config).not.toBe(before),
    ],
    'signing out': [
      '**/user/logout',
      async () => {
        await pressBack(kavya);
        await openMenu(kavya, 'Logout');
      },
      () => welcome(kavya).waitFor(),
    ],
    'signing in': [
      '**/user/login',
      () => trySigningIn(kavya, 'kavya@example.org', () => 'merrow'),
      () => lake.waitFor(),
    ],
  });
});

// Browsers open at most six connections to one host over HTTP/1.1, so both rows try to start more
// than that: up to seven likes, or the eight pictures `01.png` to `08.png`.
it.each([
  {
    what: 'requests',
    hang: async (phone: Page) => {
      for (const like of (await phone.getByRole('button', { name: /^Like/ }).all()).slice(0, 7)) await like.click();
    },
  },
  {
    what: 'pictures',
    hang: (phone: Page) =>
      phone.evaluate(() => {
        for (let n = 1; n < 9; n++) document.body.append(Object.assign(new Image(), { src: `/masks/0${n}.png` }));
      }),
  },
])('$what that hold all of a browser’s connections let go of them', async ({ hang }) => {
  const line = await mortalLine(app.url);
  const asha = await app.open();
  // Opened at the line's address, so that what the page asks its own origin for goes over the
  // line. The query switches Ionic's animations off.
  await asha.goto(line.url + '/?ionic:animated=false');
  await signIn(asha, 'asha@example.org');
  await card(asha, LAKE).waitFor();
  // The page's own files are there before the line dies.
  await tab(asha, 'PEOPLE').click();
  await asha.getByText('in your network').waitFor();
  await tab(asha, 'HOME').click();
  await untilQuiet(asha);
  await asha.clock.install();
  line.die();
  await hang(asha);
  // The line has to hold six requests before it is revived; with fewer, a free connection would
  // let the search through and the test would show nothing.
  await expect.poll(line.swallowing).toBeGreaterThanOrEqual(6);
  line.revive();
  await tab(asha, 'PEOPLE').click();
  // The search is asked for while the connections are still held, and its answer is awaited during
  // the jump in time that makes the app give those requests up. Both waits start together with
  // their action, so neither can miss its event.
  await Promise.all([asha.waitForRequest('**/util/search/people'), asha.getByRole('searchbox').fill('fatima')]);
  await Promise.all([asha.waitForResponse('**/util/search/people'), asha.clock.fastForward(LIMIT_MS)]);
  line.close();
});

it('a like gets through at once beside pictures that take all of a browser’s connections', async () => {
  const line = await mortalLine(app.url);
  const asha = await app.open();
  await asha.goto(line.url + '/?ionic:animated=false');
  await signIn(asha, 'asha@example.org');
  await card(asha, LAKE).waitFor();
  await untilQuiet(asha);
  await asha.evaluate(() => {
    // Each picture gets its own query, `?slow1` to `?slow8`, because a browser may load one
    // address just once for all of them.
    const picture = '/assets/editions/Merrow/icon.png?slow';
    for (let n = 1; n < 9; n++) document.body.append(Object.assign(new Image(), { src: picture + n }));
  });
  // A picture that has a width but isn't complete has begun to arrive and holds a connection. Six
  // of the eight are expected in that state, while two wait for their turn.
  const half = () => [...document.images].filter(picture => !picture.complete && picture.naturalWidth).length;
  await expect.poll(() => asha.evaluate(half)).toBe(6);
  // Sooner than the app gives anything up.
  const liked = asha.waitForResponse('**/like', { timeout: LIMIT_MS - 2000 });
  await inCard(asha, LAKE, /^Like/).click();
  await liked;
  line.close();
});
