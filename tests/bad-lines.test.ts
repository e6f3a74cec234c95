import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { isDeepStrictEqual } from 'node:util';
import type { Browser, Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { BadLine, dice, wait } from './support/bad-line.ts';
import { MortalServer } from './support/mortal-server.ts';
import { openApp, signIn, startBrowser } from './support/phone.ts';

// Another seed, and a longer run: `SEED=12 STORM=300 npm test -- bad-lines`
const seed = Number(process.env.SEED ?? 1);
const seconds = Number(process.env.STORM ?? 20);

const LAKE = 'The lake path is open again';
const ZONE = 'Bengaluru Makers';
/** As long as the app may need to find out that a request got lost, and to ask again. */
const PATIENCE = { timeout: 45_000 };

let browser: Browser;
let server: MortalServer;
let dataDir: string;

beforeAll(async () => {
  dataDir = await mkdtemp(join(tmpdir(), 'bad-lines-'));
  server = new MortalServer(dataDir);
  [browser] = await Promise.all([startBrowser(), server.start()]);
});
afterAll(async () => {
  await browser?.close();
  await server?.kill();
  await rm(dataDir, { recursive: true, force: true });
});

const button = (place: Page | Locator, name: string | RegExp) => place.getByRole('button', { name, exact: true });

/** Somebody with a phone on a bad line. What they say is numbered, so that each text can be found again. */
class Member {
  readonly name: string;
  readonly phone: Page;
  readonly line: BadLine;
  readonly said: string[] = [];
  #roll: () => number;

  constructor(name: string, phone: Page, line: BadLine, roll: () => number) {
    this.name = name;
    this.phone = phone;
    this.line = line;
    this.#roll = roll;
  }

  get home(): Locator {
    return this.phone.locator('page-timeline');
  }
  get lake(): Locator {
    return this.home.getByRole('article').filter({ hasText: LAKE });
  }
  /** Where a text is written on the page in front. */
  get box(): Locator {
    return this.front.getByRole('textbox', { name: /^(Comment|Write)/ });
  }

  async live(until: number): Promise<void> {
    const ways = [this.like, this.like, this.reply, this.discuss, this.discuss, this.chat, this.chat, this.travel];
    while (Date.now() < until) await ways[Math.floor(this.#roll() * ways.length)].call(this);
  }

  async like(): Promise<void> {
    await button(this.lake, this.#roll() < 0.7 ? /^Like, / : /^Dislike, /).click();
  }

  async reply(): Promise<void> {
    await this.#say(this.lake.getByRole('textbox'), button(this.lake, 'Send'));
  }

  async discuss(): Promise<void> {
    await this.openThread();
    await this.#talk();
    await this.goHome();
  }

  async chat(): Promise<void> {
    await this.openChat();
    await this.#talk();
    await this.goHome();
  }

  /** The phone has no connection, or sleeps, or finds another network. */
  async travel(): Promise<void> {
    if (this.#roll() < 0.5) {
      await this.phone.context().setOffline(true);
      await wait(3000 * this.#roll());
      await this.phone.context().setOffline(false);
    } else {
      await this.line.cut();
      await wait(1000 * this.#roll());
    }
    if (this.#roll() < 0.5) await this.phone.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  }

  async openThread(): Promise<void> {
    await this.#turn(button(this.lake, /^Comments/));
    await this.box.waitFor();
  }

  async openChat(): Promise<void> {
    await this.#turn(button(this.home, /^Chats/));
    await this.#turn(this.front.getByRole('listitem').getByRole('button', { name: new RegExp(`^${ZONE}`) }));
    await this.box.waitFor();
  }

  async goHome(): Promise<void> {
    while (!(await this.home.isVisible())) await this.#turn(button(this.front, /^back$/i));
  }

  /** To another page. When none comes, one taps again. */
  async #turn(control: Locator): Promise<void> {
    const pages = this.phone.locator('ion-nav > .ion-page');
    const before = await pages.count();
    const isThere = async () => (await pages.count()) !== before;
    while (!(await isThere())) {
      await control.click();
      await expect
        .poll(isThere)
        .toBe(true)
        .catch(() => undefined);
    }
  }

  async #talk(): Promise<void> {
    const send = button(this.front, 'Send');
    for (let texts = 1 + 3 * this.#roll(); texts > 0; texts--) {
      await this.#say(this.box, send);
      if (this.#roll() < 0.5) await wait(1500 * this.#roll());
    }
  }

  /** What couldn't be sent before may stand in the box, and goes out with it. */
  async #say(box: Locator, send: Locator): Promise<void> {
    const text = `${this.name}${this.said.length + 1};`;
    this.said.push(text);
    // An alert may come between, and take what is being typed.
    while (!(await box.inputValue()).includes(text)) {
      await box.press('ControlOrMeta+End');
      await this.phone.keyboard.insertText(`${text} `);
    }
    await this.#send(send);
  }

  /** The text may already have left with the one before. */
  async #send(send: Locator): Promise<void> {
    await send.click({ timeout: 5000 }).catch(() => undefined);
  }

  /** Sends what has come back to its box, until nothing is left there and nothing on its way. */
  async settle(place: Locator, box: Locator): Promise<void> {
    const onTheWay = this.phone.locator(
      'thread-entry:visible:not(:has(.controls)), chat-bubble:visible[data-message=""]',
    );
    const rest = async () => {
      if (await box.inputValue()) await this.#send(button(place, 'Send'));
      return `${await box.inputValue()}${await onTheWay.count()}`;
    };
    await expect.poll(rest, PATIENCE).toBe('0');
  }

  get front(): Locator {
    return this.phone.locator('ion-nav > .ion-page').last();
  }

  /** How the conversation in front ends. */
  async texts(): Promise<string[]> {
    return (await this.front.locator('thread-entry card-text, chat-bubble card-text').allInnerTexts()).slice(-15);
  }

  /** What stands on the home page: the numbers of each card, and the badges. */
  async numbers(): Promise<Record<string, string>> {
    const cards = await this.home.getByRole('article').evaluateAll(articles =>
      articles.map(article => {
        const labels = [...article.querySelectorAll('action-row [aria-label]')].map(one =>
          one.getAttribute('aria-label'),
        );
        return [article.querySelector('card-text')?.textContent?.trim().slice(0, 27) ?? '', labels.join()];
      }),
    );
    const badges = await this.home
      .locator('home-header [aria-label]')
      .evaluateAll(buttons => buttons.map(one => one.ariaLabel));
    return { ...Object.fromEntries(cards), badges: badges.join() };
  }
}

/**
 * Whatever the app has to say is read and closed. By an event: of two clicks on one page that both wait for the page below to go,
 * one would wait for ever.
 */
async function readAlerts(phone: Page): Promise<void> {
  const ok = phone.getByRole('alertdialog').getByRole('button').last();
  while (!phone.isClosed()) {
    await ok.dispatchEvent('click', {}, { timeout: 1000 }).catch(() => undefined);
    await wait(200);
  }
}

it(
  'on the worst of lines every text is stored once, and in the end all phones show the same',
  { timeout: 1000 * seconds + 180_000 },
  async ({ onTestFailed }) => {
    const roll = dice(seed);
    const members = await Promise.all(
      ['asha', 'meera', 'ravi'].map(async (name, number) => {
        const phone = await openApp(browser, server.url);
        phone.setDefaultTimeout(PATIENCE.timeout);
        const line = new BadLine(dice(100 * seed + number));
        await signIn(phone, `${name}@example.org`);
        await line.lay(phone);
        await phone.reload({ waitUntil: 'commit' });
        void readAlerts(phone);
        return new Member(name, phone, line, dice(100 * seed + 50 + number));
      }),
    );

    onTestFailed(async () => {
      for (const { name, phone } of members)
        await phone.screenshot({ path: `dist/failures/bad-lines-${name}-${seed}.png` });
    });

    for (const { line } of members) line.isBad = true;
    const until = Date.now() + 1000 * seconds;
    const storm = async () => {
      while (Date.now() < until) {
        await wait(4000 + 8000 * roll());
        await server.kill();
        await wait(3000 * roll());
        await server.start();
      }
    };
    await Promise.all([storm(), ...members.map(member => member.live(until))]);
    for (const { line } of members) line.isBad = false;

    // Nobody starts the app anew; whoever finds a text in its box sends it again.
    const all = (step: (member: Member) => Promise<void>) => Promise.all(members.map(step));
    // At one moment: a reaction that is sent late reaches one phone after the other.
    const sameOnAll = (look: (member: Member) => Promise<unknown>) =>
      expect
        .poll(() => Promise.all(members.map(look)), PATIENCE)
        .toSatisfy(([first, ...others]) => others.every((other: unknown) => isDeepStrictEqual(other, first)));
    await all(member => member.settle(member.lake, member.lake.getByRole('textbox')));
    for (const open of [Member.prototype.openThread, Member.prototype.openChat]) {
      await all(member => open.call(member));
      await all(member => member.settle(member.front, member.box));
      await sameOnAll(member => member.texts());
      await all(member => member.goHome());
    }

    const db = new DatabaseSync(join(dataDir, 'community.sqlite'), { readOnly: true });
    const stored = db
      .prepare('SELECT description AS text FROM comments UNION ALL SELECT message FROM messages')
      .all()
      .flatMap(({ text }) => String(text).match(/(asha|meera|ravi)\d+;/g) ?? []);
    db.close();
    expect(stored.sort()).toEqual(members.flatMap(({ said }) => said).sort());

    await expect.poll(async () => (await members[0].numbers())[LAKE]).toContain('Comments');
    await sameOnAll(async member => (await member.numbers())[LAKE]);
    await all(async member => {
      const shown = await member.numbers();
      await member.phone.reload({ waitUntil: 'commit' });
      await member.lake.waitFor();
      await expect.poll(async () => ({ ...shown, ...(await member.numbers()) }), PATIENCE).toEqual(shown);
    });
    expect(server.faults).toEqual([]);
  },
);
