import type { Browser, Page } from 'playwright-core';
import type { ChatMessage } from '../../src/records/chats.ts';
import { type Kept, SLOWED, slowPhone } from './phone.ts';
import { tap } from './tap.ts';

const MESSAGES = 3000;
const PAGE = 20;
const DISTANCE = 36_000;
/** Pixels in a second: somebody who looks for a certain message. */
const PACE = 3600;

interface Talk {
  /** From the tap on the chat until its newest message is seen, in milliseconds. */
  open: number;
  /** How far the text on the screen moves when older messages come above it, in pixels. */
  moved: number;
  /** From the tap on "Send" until the own message is seen, in milliseconds. */
  own: number;
  /** Frames of more than 50 ms in 36,000 px of scrolling. */
  slowFrames: number;
}

/** Opens a chat of 3,000 messages on a phone that has just started, looks through it, and answers. */
export async function longChat(browser: Browser, url: string, kept: Kept): Promise<Talk> {
  const { page, tools, close } = await slowPhone(browser, kept);
  const slow = (rate: number) => tools.send('Emulation.setCPUThrottlingRate', { rate });
  const scroll = (yDistance: number, speed: number) =>
    tools.send('Input.synthesizeScrollGesture', { x: 195, y: 400, yDistance, speed, gestureSourceType: 'mouse' });
  try {
    const readOn = await holdOlder(page);
    await page.goto(url);
    await page.getByRole('button', { name: /^Chats/ }).click();
    await page.locator('chat-row').first().waitFor();
    await page.waitForTimeout(1000);
    const open = await tap(page, 'Meera Nair', '[data-message=m0]');

    await slow(1);
    // As long as the page is moving in, it doesn't scroll.
    await page.waitForFunction(() => !document.querySelector('ion-nav')!.getAnimations({ subtree: true }).length);
    await scroll(2000, 8000);
    const place = () =>
      page.evaluate(() => document.querySelector(`chat-bubble[data-message="m19"]`)!.getBoundingClientRect().top);
    const before = await place();
    readOn();
    await page.waitForFunction(count => document.querySelectorAll('chat-bubble').length === count, MESSAGES);
    await page.waitForTimeout(2000);
    const moved = Math.abs((await place()) - before);

    await slow(SLOWED);
    const frames = await page.evaluate(() => window.slowFrames);
    await scroll(DISTANCE, PACE);
    const slowFrames = (await page.evaluate(() => window.slowFrames)) - frames;

    await page.getByRole('textbox').fill('Seen it');
    // To look for it among 3,000 others would take as long as showing it does.
    const last = await page.evaluateHandle(() => () => {
      const message = document.querySelector('.messages')!.lastElementChild!.lastElementChild!;
      return message.textContent!.includes('Seen it') ? message : null;
    });
    const own = await tap(page, 'Send', last);
    return { open, moved, own, slowFrames };
  } finally {
    await close();
  }
}

/** Every chat has 3,000 messages. All but the newest come in one go, and only when the returned function says so. */
async function holdOlder(page: Page): Promise<() => void> {
  let readOn!: () => void;
  const asked = new Promise<void>(resolve => (readOn = resolve));
  let all: ChatMessage[] | undefined;
  await page.route(/\/chat\/\d+\/messages$/, async route => {
    const { page: number } = route.request().postDataJSON() as { page: number };
    if (number > 1) await asked;
    const known: ChatMessage[] = all ?? (await (await route.fetch()).json()).data;
    all ??= Array.from({ length: MESSAGES }, (_, index) => {
      const sent_at = new Date(Date.now() - index * 1_800_000).toISOString().slice(0, -1);
      return { ...known[index % known.length], id: `m${index}`, sent_at };
    });
    const data = number === 1 ? all.slice(0, PAGE) : number === 2 ? all.slice(PAGE) : [];
    await route.fulfill({ json: { data } });
  });
  return readOn;
}
