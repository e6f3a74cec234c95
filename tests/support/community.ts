import type { Browser, BrowserContextOptions, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll } from 'vitest';
import { toBase64 } from '../../src/text/encode.ts';
import { openApp, signIn, startBrowser, startCommunity } from './phone.ts';

/**
 * A community server with the demo members, and a browser, for the tests of one file.
 * After each test its phones are closed; a page error or an unexpected console error fails it.
 */
export function community() {
  const printed: string[] = [];
  const phones: Page[] = [];
  let troubles: string[] = [];
  let allowed: RegExp[] = [];
  let server: Awaited<ReturnType<typeof startCommunity>>;
  let browser: Browser;

  beforeAll(async () => {
    [server, browser] = await Promise.all([startCommunity(line => printed.push(line)), startBrowser()]);
  });

  afterAll(async () => {
    await browser?.close();
    await server?.close();
  });

  afterEach(async ({ task }) => {
    const failed = task.result?.state === 'fail';
    const unexpected = troubles.filter(trouble => !allowed.some(pattern => pattern.test(trouble)));
    const picture = (number: number) => `dist/failures/${task.name.replace(/[^\w]+/g, '-')}-${number}.png`;
    if (failed || unexpected.length) {
      for (const [index, page] of phones.entries()) {
        await page.screenshot({ path: picture(index + 1) }).then(
          () => console.log(`See ${picture(index + 1)}`),
          () => undefined,
        );
      }
    }
    await Promise.all(phones.map(page => page.context().close()));
    phones.length = 0;
    troubles = [];
    allowed = [];
    if (!unexpected.length) return;
    const report = `The app reported errors:\n${unexpected.join('\n')}`;
    if (failed) console.log(report);
    else throw new Error(report);
  });

  async function open(options?: BrowserContextOptions): Promise<Page> {
    const page = await openApp(browser, server.url, options, trouble => troubles.push(trouble));
    phones.push(page);
    return page;
  }

  return {
    /** Everything the server would send outside: sign-in codes, e-mails, push messages. */
    printed,
    /** The address of the server, for requests beside the app. */
    get url() {
      return server.url;
    },
    /** The server's records, for what no member can do. */
    get db() {
      return server.db;
    },
    /** A new phone on which nobody has signed in. */
    open,
    /** A new phone on which this member has signed in. */
    async member(name: string, options?: BrowserContextOptions): Promise<Page> {
      const page = await open(options);
      await signIn(page, name);
      return page;
    },
    /** The same with somebody who has only just filled in the card. */
    async newcomer(name: string): Promise<Page> {
      const post = async (path: string, body: object, token = '') => {
        const headers = { 'content-type': 'application/json', token };
        return (await fetch(server.url + path, { method: 'POST', headers, body: JSON.stringify(body) })).json();
      };
      const { data } = await post('/user/login', { user_name: name, code: 'merrow' });
      const card = { name: toBase64('New here'), membership_role: toBase64('alumni') };
      await post('/user/membership/update', card, data.token);
      return this.member(name);
    },
    /** Errors that belong to what this one test does. */
    allow(...patterns: RegExp[]) {
      allowed.push(...patterns);
    },
  };
}
