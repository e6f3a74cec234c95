import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import type { Browser, BrowserContextOptions, Locator, Page, Request, Route } from 'playwright-core';
import type { Database } from '../../server/data/database.ts';
import { demo } from '../../server/demo/demo.ts';
import { preparePlaces } from '../../server/places/gazetteer.ts';
import { startServer } from '../../server/start.ts';

/** A community of its own on a free port, in a folder that disappears with it. */
export async function startCommunity(print: (line: string) => void) {
  await preparePlaces();
  const dataDir = await mkdtemp(join(tmpdir(), 'community-'));
  let db!: Database;
  const begin: typeof demo = (app, community) => {
    db = community.db;
    demo(app, community);
  };
  const server = await startServer({ port: 0, dataDir, print, appDir: process.env.APP_DIR, demo: begin });
  return {
    url: server.url,
    db,
    async close() {
      await server.close();
      await rm(dataDir, { recursive: true, force: true });
    },
  };
}

/** What a test can do without. This list replaces Playwright's, of which it keeps what matters here. */
const UNUSED = [
  // Two hidden pages behind the address bar of each window, a fifth of all the work
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  // Questions to servers outside
  'AimEnabled',
  'HttpsUpgrades',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PreconnectToSearch',
  // A page that takes no tap before it has been drawn
  'PaintHolding',
];

/**
 * Whoever watches a page is told which line sent a request. Browsers note the lines only when somebody asks, and then read the
 * whole app once more: a fifth of a start that no member waits for.
 */
const NOTE_LINES = '--js-flags=--no-enable-lazy-source-positions';

/** `light` leaves out what costs time and nobody here looks at. */
export function startBrowser({ light = true } = {}): Promise<Browser> {
  return chromium.launch({
    executablePath: process.env.CHROMIUM,
    args: [
      // A camera that films a test picture, a microphone that beeps, and nobody who has to allow them.
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      ...(light ? [`--disable-features=${UNUSED.join()}`] : []),
      NOTE_LINES,
    ],
  });
}

/**
 * A phone of its own with the app open. Pages change at once.
 * `report` hears of uncaught errors, console errors and missing files; refused requests are the app's daily life.
 */
export async function openApp(
  browser: Browser,
  url: string,
  options: BrowserContextOptions = {},
  report: (trouble: string) => void = () => undefined,
): Promise<Page> {
  const phone = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, ...options });
  phone.setDefaultTimeout(10_000);
  // When a page's last route goes, the browser strands whatever leaves it at that moment. This one stays.
  await phone.route('**/never/asked', route => route.fallback());
  const page = await phone.newPage();
  page.on('pageerror', error => report(error.stack ?? error.message));
  page.on('console', message => {
    if (message.type() !== 'error') return;
    const isFile = /^[^?]*\.\w+($|\?)/.test(message.location().url);
    const refused = /the server responded with a status of 4/.test(message.text()) && !isFile;
    if (!refused) report(`${message.text()} (${message.location().url})`);
  });
  // While a page opens, the one below may still show a control of the same name. A person waits that moment, too.
  const below = page.locator('ion-nav > .ion-page:not(:last-child)').filter({ visible: true }).last();
  await page.addLocatorHandler(below, () => Promise.resolve());
  reloadForSure(page);
  forgetWhenClosed(page);
  await page.goto(`${url}/?ionic:animated=false&ionic:hardwareBackButton=true`);
  return page;
}

/**
 * A moment after a page has closed, the app takes its step out of the browser's history. The browser would drop a reload that begins
 * just then.
 */
function reloadForSure(page: Page): void {
  const reload = page.reload.bind(page);
  const isSettled = () => {
    const open = document.querySelectorAll('ion-nav > .ion-page:not(:first-child), ion-alert, ion-modal, ion-popover');
    return ((history.state as { step?: number } | null)?.step ?? 0) <= open.length;
  };
  page.reload = async options => {
    await page.waitForFunction(isSettled, undefined, { polling: 50, timeout: 3000 }).catch(() => undefined);
    return reload(options);
  };
}

/** A test can end while something that it holds up is still on its way. What then fails has nothing to tell. */
function forgetWhenClosed(page: Page): void {
  const route = page.route.bind(page);
  page.route = (url, handler, options) => {
    const handle = async (held: Route, request: Request) => {
      try {
        await handler(held, request);
      } catch (error) {
        if (!page.isClosed()) throw error;
      }
    };
    return route(url, handle, options);
  };
}

/** The phone's back key. The app hears it from its first idle moment on. */
export async function pressBack(page: Page): Promise<void> {
  await page.waitForFunction(() => {
    let isHeard = false;
    document.addEventListener('ionBackButton', () => (isHeard = true), { once: true });
    document.dispatchEvent(new Event('backbutton'));
    return isHeard;
  });
}

/**
 * Waits until the page asks for nothing more. On a busy machine the browser sometimes doesn't say that a request has ended; after so
 * long they all have.
 */
export async function untilQuiet(page: Page): Promise<void> {
  await page.waitForLoadState('networkidle', { timeout: 10_000 }).catch(() => undefined);
}

/** In a browser, what tells of it comes a moment after the first page. */
export async function loseConnection(page: Page): Promise<void> {
  await page.waitForFunction(() => customElements.get('ion-alert'));
  await page.context().setOffline(true);
}

/** What is asked next never gets through. The app sends it once more by itself, so it has to fail twice. */
export async function breakOff(page: Page, path: string | RegExp): Promise<void> {
  await page.route(path, route => route.abort('connectionreset'), { times: 2 });
}

/** The server does what it is asked next, but nobody hears its answer. The second one gets through, unless `times` says otherwise. */
export async function loseAnswer(page: Page, path: string, times = 1): Promise<void> {
  const lose = async (route: Route) => {
    await route.fetch();
    await route.abort('connectionreset');
  };
  await page.route(path, lose, { times });
}

/**
 * Taps a control until it has opened this. Cards that nobody has seen yet take an estimated room, and a test jumps past them: while
 * they get their own height, the tap can miss what they push away.
 */
export async function tapFor(control: Locator, opened: Locator): Promise<void> {
  for (let taps = 0; taps < 3 && !(await opened.isVisible()); taps++) {
    await control.click({ timeout: 3000 }).catch(() => undefined);
    await opened.waitFor({ timeout: 5000 }).catch(() => undefined);
  }
  await opened.waitFor();
}

/** SEND of the card being written, up to the question where it is to go. The composer, too, moves: it grows with the #tags it offers. */
export async function pressSend(page: Page): Promise<void> {
  await tapFor(
    page.getByRole('region', { name: 'New card' }).getByRole('button', { name: 'SEND', exact: true }),
    page.getByRole('dialog').getByRole('button', { name: 'Send', exact: true }),
  );
}

/**
 * Leaves the page on top by its own button. While pages change, the one below has such a button too. Whoever has only just tapped
 * what opens the page gives its `name`.
 */
export async function goBack(page: Page, name = 'ion-nav > .ion-page'): Promise<void> {
  const top = page.locator(name).last();
  const left = (await top.elementHandle())!;
  await top.getByRole('button', { name: 'Back', exact: true }).click();
  await left.waitForElementState('hidden');
  await left.dispose();
}

/** The sign-in page says so. The question for the language may lie over it. */
export const welcome = (page: Page): Locator =>
  page.getByRole('heading', { name: 'Welcome', exact: true, includeHidden: true });

/** Signs a demo member in by the controls that a person uses. */
export async function signIn(page: Page, name: string): Promise<void> {
  await trySigningIn(page, name, () => 'merrow');
  await page.getByLabel('Enter your Invite code').waitFor({ state: 'detached' });
}

/** The same without a look at what comes of it. `code` is asked once the server has sent one. */
export async function trySigningIn(page: Page, name: string, code: () => string): Promise<void> {
  await keepEnglish(page);
  await page.getByRole('textbox', { name: /^Enter (your )?Email Id/ }).fill(name);
  // The answer sets the terms box for a known member, over whatever was ticked before.
  const invited = page.waitForResponse(/\/user\/invite\/request$/);
  await page.getByRole('button', { name: 'Next' }).click();
  await invited;
  await page.getByLabel('Enter your Invite code').fill(code());
  const terms = page.getByRole('checkbox');
  // A tap just as the app reads that answer takes the tick away again.
  await terms.check().catch(() => terms.check());
  // The browser steps back a moment after the question for the language has closed; a reload just then would be cut off.
  const end = Date.now() + 5000;
  while (Date.now() < end && (await page.evaluate(() => Boolean(history.state?.step)))) await terms.check();
  await page.getByRole('button', { name: 'Next' }).click();
  await page.removeLocatorHandler(page.getByRole('heading', { name: 'SET LANGUAGE' }));
}

/** A new phone may ask for its language before anything else. The question can also go before it is answered. */
export async function keepEnglish(page: Page): Promise<void> {
  const question = page.getByRole('heading', { name: 'SET LANGUAGE' });
  const cancel = page.getByRole('button', { name: 'CANCEL', exact: true });
  // An alert may have come over it, through which no tap gets.
  await page.addLocatorHandler(question, () =>
    cancel.dispatchEvent('click', {}, { timeout: 3000 }).catch(() => undefined),
  );
}

/** Takes somebody who has just signed in for the first time from the choice of a role through the membership card. */
export async function introduce(page: Page, name: string): Promise<void> {
  const tap = (name: string | RegExp) => page.getByRole('button', { name }).click();
  const area = page.getByLabel('Enter your area');
  await tap('I am');
  await page.getByRole('option', { name: 'Alumni' }).click();
  await tap('Done');
  await page.getByRole('textbox', { name: 'Name' }).fill(name);
  await tap('Location');
  await tap('Enter manually');
  await area.fill('koth');
  await tap(/^Kothrud/);
  await tap('Done');
  await area.waitFor({ state: 'detached' });
  await tap('Done');
  await tap("Let's start");
}

/** Asks the server as a member; answers the `data`. */
export type Ask = <T>(path: string, body?: object) => Promise<T>;

/** Asks as the member of this phone. */
export async function askAs(phone: Page, server: string): Promise<Ask> {
  const token = await phone.evaluate(() => JSON.parse(localStorage.getItem('qltkn')!) as string);
  return async (path, body) => {
    const headers = { token, 'content-type': 'application/json' };
    const answer = await fetch(server + path, { headers, method: body ? 'POST' : 'GET', body: JSON.stringify(body) });
    return (await answer.json()).data;
  };
}
