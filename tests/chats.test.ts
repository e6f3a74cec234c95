/*
 * Plays several members at once, each on a page of their own, and checks that what one does in a
 * chat reaches the others. Most tests open the same chat on two or three pages with `openChat`,
 * act on one through `say`, `answer` or `hold`, and wait for the outcome on another. News comes in
 * its own time, so the checks wait or poll, and a plain `expect` follows only when something else
 * has shown that the page is ready. Some tests get in the way of requests, sockets, the clock or
 * the visibility of the page to bring about what a phone goes through.
 */
import type { Locator, Page, Route, WebSocketRoute } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';
import { liveLine } from './support/live-line.ts';
import { breakOff, goBack, signIn } from './support/phone.ts';

const app = community();

/**
 * `exact` counts for strings only: a string has to be the whole name, while an expression may
 * match a part of it.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const box = (page: Page) => page.getByRole('textbox', { name: 'Write message ...' });
/**
 * An answer contains the words it quotes, so it matches too and, coming later, is the one taken.
 * Where that matters, callers pass an expression that starts with the author.
 */
const said = (page: Page, text: string | RegExp) => page.getByRole('article').filter({ hasText: text }).last();
/** The messages on the screen, as they follow each other. */
const texts = (page: Page) => page.locator('chat-bubble:visible card-text').allInnerTexts();
/**
 * The name becomes part of an expression. Callers can go on with a pattern for the last message,
 * and have to escape signs such as a question mark.
 */
const chatIn = (page: Page, name: string) =>
  page.getByRole('listitem').getByRole('button', { name: new RegExp(`^${name}`) });

/**
 * Is done when the button is clicked, not when the message has arrived. Whoever needs that has to
 * wait for the text on the other page, or for the time on one's own.
 */
async function say(page: Page, text: string): Promise<void> {
  await box(page).fill(text);
  await button(page, 'Send').click();
}

/** From the tab to the list of chats, and into one of them. */
async function openChat(page: Page, name: string): Promise<void> {
  // The button's name also carries the number of unread messages, so only its beginning is
  // compared.
  await button(page, /^Chats/).click();
  await chatIn(page, name).click();
  await box(page).waitFor();
}

/** A finger goes down in the middle of something, moves aside, and lifts once it may. */
async function touch(
  part: Locator,
  aside: number,
  mayLift: (move: (moved: number) => Promise<unknown>) => Promise<unknown> = () => Promise.resolve(),
): Promise<void> {
  // Playwright's own touchscreen can only tap, so the finger is moved through the DevTools
  // protocol, which takes Chromium.
  const finger = await part.page().context().newCDPSession(part.page());
  // Measured once, before the touch: the moves count from where the finger went down, even if the
  // part follows it.
  const { x, y, width, height } = (await part.boundingBox())!;
  const at = (moved: number) => [{ x: x + width / 2 + moved, y: y + height / 2 }];
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
  const move = (moved: number) =>
    finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(moved) });
  // Goes in steps of 8 pixels, as a finger would: 96 makes twelve moves, 0 makes none and the
  // finger just rests.
  for (let moved = 8; moved <= aside; moved += 8) await move(moved);
  // The finger stays down until this is done. The callback gets `move`, so it can also lead the
  // finger back before it lifts.
  await mayLift(move);
  // The protocol wants the list of points empty at the end of a touch.
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await finger.detach();
}
const answer = (message: Locator) => touch(message.locator('.bubble'), 96);
/**
 * Lifts when the button for deleting is there, so the test needn't know how long a hold has to
 * last.
 */
const hold = (message: Locator) =>
  touch(message.locator('.bubble'), 0, () => button(message.page(), 'Delete').waitFor());

it('three members of a zone mention, answer, copy and delete', async () => {
  // Needed to read the clipboard further down.
  const options = { permissions: ['clipboard-read', 'clipboard-write'] };
  const [asha, ravi, ben] = await Promise.all(
    ['asha', 'ravi', 'ben'].map(name => app.member(`${name}@example.org`, options)),
  );
  const everybody = [asha, ravi, ben];
  await Promise.all(everybody.map(page => openChat(page, 'Bengaluru Makers')));

  await box(asha).pressSequentially('Who brings tea, @rav');
  // Looks for an option that is offered but not selected, unless told otherwise. So the first wait
  // shows that nothing is chosen in advance, and the second that the arrow key did it.
  const offered = (name: string, selected = false) => asha.getByRole('option', { name, selected });
  await offered('Ravi Shenoy').waitFor();
  await box(asha).press('ArrowDown');
  await offered('Ravi Shenoy', true).waitFor();
  // Enter takes the name offered and doesn't send: the typing goes on in the same message.
  await box(asha).press('Enter');
  await box(asha).pressSequentially('? #engi');
  await offered('#engineering').click();
  await button(asha, 'Send').click();
  const question = 'Who brings tea, @Ravi Shenoy? #engineering';
  await said(ben, question).getByRole('button', { name: 'Asha Menon' }).waitFor();

  await answer(said(ravi, question));
  // The markup has to come out as plain text, and the address as a link.
  await box(ravi).fill('I do. <b>Two</b> kinds: https://example.org/tea');
  await button(ravi, 'Send').click();
  for (const page of [asha, ben]) {
    const reply = said(page, 'I do. <b>Two</b> kinds');
    await reply.getByRole('button', { name: 'Ravi Shenoy LEADER' }).waitFor();
    // The quote is a button named after the author and the text that is answered.
    await reply.getByRole('button', { name: `Asha Menon ${question}` }).waitFor();
    await reply.getByRole('link', { name: 'https://example.org/tea' }).waitFor();
  }

  // Of several, the oldest is copied; of others' messages none goes.
  await say(ben, 'I bring cups');
  await said(ben, 'I bring cups')
    .getByText(/\d\d:\d\d/)
    .waitFor();
  await hold(said(ben, 'I bring cups'));
  // The hold has marked Ben's message, and a tap is enough to add another. Ravi's answer quotes
  // Asha but starts with his own name, so this finds her question.
  await said(ben, /^Asha Menon/).tap();
  await button(ben, 'COPY').click();
  expect(await ben.evaluate(() => navigator.clipboard.readText())).toBe(question);
  const deleteBoth = async () => {
    await hold(said(ben, 'I bring cups'));
    await said(ben, /^Asha Menon/).tap();
    await button(ben, 'Delete').click();
    await ben.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
    await ben.getByText('Only your own messages will be deleted').waitFor();
    await button(ben, 'Ok').click();
  };
  const refusal = { status: 400, json: { status: 0, error: { message: 'Not today' } } };
  // Holds for one request only: the first attempt is refused, the second reaches the server.
  await ben.route(/\/chat\/delete$/, route => route.fulfill(refusal), { times: 1 });
  await deleteBoth();
  await ben.getByText('Not today').waitFor();
  // After the refusal the message has to be there still.
  await said(ben, 'I bring cups').waitFor();
  await deleteBoth();
  for (const page of everybody) {
    await said(page, 'This message was deleted').waitFor();
    // The deleted message has no text among these any more, and Asha's question is still there
    // although it was marked along with it.
    expect((await texts(page)).slice(-2)).toEqual([question, 'I do. <b>Two</b> kinds: https://example.org/tea']);
  }

  // By the keys alone: past the deleted message, to the one that deserves an answer.
  await asha.getByRole('log').press('ArrowUp');
  await asha.keyboard.press('ArrowUp');
  // Answers the chosen message, as the swipe does, and leaves the cursor in the box, so the typing
  // needs no click.
  await asha.keyboard.press('ArrowRight');
  await asha.keyboard.type('Thank you');
  await asha.keyboard.press('ControlOrMeta+Enter');
  await said(ben, 'Thank you')
    .getByRole('button', { name: /^Ravi Shenoy I do/ })
    .waitFor();
});

it('a chat counts as read when it was seen, and every badge says the same', async () => {
  // Asha is there twice: `asha` reads, while `second` only shows what her other phone makes of it.
  const [asha, second, ravi] = await Promise.all(
    ['asha', 'asha', 'ravi'].map(name => app.member(`${name}@example.org`)),
  );
  /** What the header of her other phone tells. */
  const unread = async () =>
    Number((await second.getByRole('button', { name: /^Chats/ }).getAttribute('aria-label'))!.replace(/\D/g, ''));
  // Adds up the badges in the list on her first phone, to be compared with the one number on the
  // second.
  const sum = async () =>
    (await asha.locator('chat-row .badge').allInnerTexts()).reduce((all, count) => all + Number(count), 0);
  await openChat(ravi, 'Asha Menon');
  await button(asha, /^Chats/).click();
  const fromRavi = Number(await chatIn(asha, 'Ravi Shenoy').locator('.badge').innerText());
  // The rest is measured against this, so the test doesn't depend on how much is unread at the
  // start. With 2 from Ravi and 3 from others, both phones show 5 now and 6 after his next
  // message.
  const others = (await sum()) - fromRavi;
  expect(await unread()).toBe(others + fromRavi);

  await say(ravi, 'Are you there?');
  await chatIn(asha, 'Ravi Shenoy .* Are you there\\?').waitFor();
  await expect.poll(sum).toBe(others + fromRavi + 1);
  await expect.poll(unread).toBe(others + fromRavi + 1);
  await button(second, 'Menu').click();
  await button(second, `My Messages ${others + fromRavi + 1}`).waitFor();
  await second.keyboard.press('Escape');
  // The other number is about news, which she has seen once the bell was tapped.
  await button(second, /^Notifications, [1-9]/).click();
  // The name without a number, compared as a whole, shows that the count is gone.
  await button(second, 'Back').click();
  await button(second, 'Notifications').waitFor();
  await chatIn(asha, 'Ravi Shenoy').click();
  await said(asha, 'Are you there?').waitFor();
  await say(ravi, 'Good');
  await said(asha, 'Good').waitFor();

  // Another page lies above the chat, then the phone sleeps.
  const sleep = (sleeps: boolean) =>
    asha.evaluate(hidden => {
      // A property on the document itself hides the browser's own. It has to be configurable, or
      // waking up couldn't define it again. The event must be sent by hand, since nothing has
      // really changed.
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, sleeps);
  // Each key is also the text that Ravi sends while she is away. The first function leads away
  // from the chat, the second back to it.
  const away = {
    'Above it': [() => button(asha, 'Ravi Shenoy').click(), () => button(asha, 'Back').click()],
    'Fast asleep': [() => sleep(true), () => sleep(false)],
  };
  for (const [text, [go, comeBack]] of Object.entries(away)) {
    await expect.poll(unread).toBe(others);
    await go();
    // Until the other page covers the chat, a message would still count as seen. Asleep, the box
    // stays where it is, so there is nothing to wait for.
    if (text === 'Above it') await box(asha).waitFor({ state: 'hidden' });
    await say(ravi, text);
    // The message must not count as read while nobody can see it, even though the chat is still
    // open underneath.
    await expect.poll(unread).toBe(others + 1);
    await comeBack();
    await said(asha, text).waitFor();
    await expect.poll(unread).toBe(others);
  }
  await button(asha, 'Back').click();
  // With nothing unread there is no badge at all, rather than one with a 0.
  await expect.poll(() => chatIn(asha, 'Ravi Shenoy').locator('.badge').count()).toBe(0);
  await expect.poll(sum).toBe(others);

  // What is deleted goes from there, too, though she has read it.
  await hold(said(ravi, 'Fast asleep'));
  await button(ravi, 'Delete').click();
  await ravi.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
  // The row in the list falls back to the message before the deleted one.
  await chatIn(asha, 'Ravi Shenoy .* Above it').waitFor();
  await button(asha, 'Search').click();
  const search = asha.getByRole('searchbox', { name: 'Search Messages' });
  await search.fill('asleep');
  await asha.getByText('Sorry, no results').waitFor();
  // Shows that the search itself works, so the empty result before it means something.
  await search.fill('above');
  await expect.poll(() => asha.getByRole('listitem').count()).toBe(1);
});

it('a chat with somebody who has left is listed no more', async () => {
  const asha = await app.member('asha@example.org');
  const isListed = async () => {
    await button(asha, /^Chats/).click();
    // `isVisible` answers at once, so the list has to be there first. Zoya's row, which stays,
    // tells when.
    await chatIn(asha, 'Zoya Ansari').waitFor();
    return chatIn(asha, 'Vikram Rathore').isVisible();
  };
  expect(await isListed()).toBe(true);
  app.db.run(`UPDATE members SET status = 'deleted' WHERE email = 'vikram@example.org'`);
  // The list has to be left and opened again to show what changed in the database.
  await goBack(asha);
  expect(await isListed()).toBe(false);
});

it('a zone’s chat goes on when somebody has left it, and tells whoever is taken out', async () => {
  const [asha, ben, meera] = await Promise.all(['asha', 'ben', 'meera'].map(name => app.member(`${name}@example.org`)));
  const line = await liveLine(meera);
  await Promise.all([asha, ben, meera].map(page => openChat(page, 'Design Circle')));
  await say(asha, 'Is everybody here?');
  await said(meera, 'Is everybody here?').waitFor();

  // Her phone reads the next message with the news that Ben has gone.
  let read!: () => void;
  // The function given to a promise runs at once, so `read` is set before anything can call it.
  const isWritten = new Promise<void>(resolve => (read = resolve));
  // Holds back Meera's next request for messages until `read` is called. The answer then brings
  // Ben's departure and Asha's new message together.
  await meera.route(/\/zone\/\d+\/messages$/, route => isWritten.then(() => route.continue()), { times: 1 });
  await button(ben, 'Design Circle').last().click();
  await button(ben, 'More zone options').click();
  await button(ben, 'Exit zone').click();
  await ben.getByText('You have left Design Circle').waitFor();
  await say(asha, 'Ben has left');
  // The time on Asha's own message tells that it is written, and only then may Meera's request go
  // on.
  await said(asha, 'Ben has left')
    .getByText(/\d\d:\d\d/)
    .waitFor();
  read();
  await said(meera, 'Ben has left').waitFor();
  // One more message shows that Meera's chat still gets news after that.
  await say(asha, 'We go on');
  await said(meera, 'We go on').waitFor();

  // Of her own end there she hears when the connection is back.
  const mend = await line.cut();
  await button(asha, 'Design Circle').last().click();
  await button(asha, 'Zone Members').click();
  await asha.getByRole('searchbox').fill('Meera');
  await asha.getByRole('checkbox', { name: 'Meera Nair' }).check();
  await button(asha, 'Remove Selected Members').click();
  await button(asha, /^ok$/i).click();
  await asha.getByText('Successfully removed members').waitFor();
  mend();
  await meera.getByText('You no longer belong to this zone').waitFor();
  await goBack(meera);
  await expect.poll(() => chatIn(meera, 'Design Circle').count()).toBe(0);
});

it('what is being read stays where it is, back to the very first message and on to a quoted one', async () => {
  const [asha, meera] = await Promise.all([app.member('asha@example.org'), app.member('meera@example.org')]);
  await openChat(asha, 'Meera Nair');
  await openChat(meera, 'Asha Menon');
  /** Where a message has come to rest: what wasn't seen yet gets its size as it appears. */
  const top = async (text: string | RegExp) => {
    const place = () => said(asha, text).evaluate(row => Math.round(row.getBoundingClientRect().top));
    // Goes on until two measurements agree, so a message that is still moving isn't taken for one
    // at rest.
    for (let last = await place(); ;) {
      // The second callback runs a frame after the first, so whatever changed has been laid out
      // and drawn in between.
      await asha.evaluate(() => new Promise(drawn => requestAnimationFrame(() => requestAnimationFrame(drawn))));
      const now = await place();
      if (now === last) return now;
      last = now;
    }
  };
  const scroll = async (distance: number) => {
    // The wheel turns whatever lies under the mouse, so that has to be over the messages first.
    await asha.mouse.move(195, 400);
    await asha.mouse.wheel(0, distance);
  };
  await said(asha, 'Your cup is waiting').waitFor();
  // A photo by itself can be pushed aside like any message.
  await touch(button(asha, 'Picture 1').last(), 96);
  await button(asha, 'Close').click();
  expect(await top('Your cup is waiting')).toBeGreaterThan(680);

  await expect
    .poll(async () => {
      // Each try scrolls again, since older messages are fetched bit by bit on the way up.
      await scroll(-3000);
      return said(asha, 'Are you still in the office?').count();
    })
    .toBe(1);
  await asha.getByRole('heading', { level: 2, name: /\d/ }).first().waitFor();
  await scroll(900);
  await button(asha, 'To the newest message').waitFor({ state: 'detached' });
  const middle = 'That is a photograph of your desk';
  const before = await top(middle);
  for (const text of ['One', 'Two', 'Three']) await say(meera, text);
  await said(asha, 'Three').waitFor();
  // Three messages have been added below, and the one being read hasn't moved by a pixel.
  expect(await top(middle)).toBe(before);

  await scroll(-100);
  await button(asha, 'To the newest message').click();
  expect(await top('Three')).toBeGreaterThan(680);
  await answer(said(meera, 'Three'));
  await say(meera, 'Four');
  await scroll(-1800);
  const quote = said(asha, 'Then the desk photograph goes').getByRole('button', { name: 'I have a first slide.' });
  await quote.click();
  // The colon follows the author's name at the start of a message. With it the original is found,
  // not the answer that quotes it, and it has to lie near the top of the screen.
  expect(await top(/:\s*I have a first slide/)).toBeLessThan(100);
});

it('what a message will hold shows above its text, and can be taken out beside the keyboard', async () => {
  const asha = await app.member('asha@example.org');
  const page = (name: string) => button(asha, new RegExp(`^${name} A page of example.com`));
  const lookUp = () => asha.waitForResponse(/\/url\/preview$/);
  await openChat(asha, 'Bengaluru Makers');
  // With an answer begun, a link in the text and a photo, three things stand above the text at
  // once.
  await answer(asha.getByRole('article').last());
  await box(asha).fill('See https://example.com/lathe\nand tell me');
  await page('Lathe').waitFor();
  await button(asha, 'Attach').click();
  const chooser = asha.waitForEvent('filechooser');
  await button(asha, 'Photo').click();
  await (await chooser).setFiles({ name: 'lathe.png', mimeType: 'image/png', buffer: await asha.screenshot() });
  await button(asha, 'Remove picture').waitFor();
  // As little room as a keyboard leaves on a small phone. The button still has to be within reach.
  await asha.setViewportSize({ width: 375, height: 363 });
  await button(asha, 'Remove picture').click();

  // A text that waits has its link again, as has the next one with the same.
  await button(asha, 'Back').click();
  await chatIn(asha, 'Bengaluru Makers').click();
  await page('Lathe').waitFor();
  await button(asha, 'Send').click();
  await page('Lathe').waitFor({ state: 'detached' });
  // The capital letter shows that a link is recognised however it is written, and the page just
  // sent along is offered again.
  await box(asha).fill('Https://example.com/lathe is the one');
  await page('Lathe').waitFor();

  // That a link has no page is said while it stands there, and nowhere else.
  await box(asha).fill('https://nowhere.invalid/x');
  await asha.getByRole('alertdialog').getByText('no preview').waitFor();
  await button(asha, 'Ok').click();
  await box(asha).fill('https://nowhere.invalid/y');
  // The wait begins before the chat is left, so the answer that comes after that is caught.
  const refused = lookUp();
  await button(asha, 'Back').click();
  await (await refused).finished();
  // This comes after the refusal is in. A dialog about it would lie over the list and stop the
  // click.
  await chatIn(asha, 'Bengaluru Makers').click();
  await box(asha).fill('');
});

it('a message opens the stream, the meeting or the page that it names', async () => {
  const asha = await app.member('asha@example.org');
  await openChat(asha, 'Meera Nair');
  /** What a tap opens outside the app. */
  const opened = async (tap: () => Promise<void>) => {
    // The wait for the new page starts before the tap, or a page that opens quickly would be
    // missed.
    const [page] = await Promise.all([asha.context().waitForEvent('page'), tap()]);
    const address = page.url();
    await page.close();
    return address;
  };
  const invitation = asha.getByRole('article').filter({ hasText: 'video session' }).last();
  expect(await opened(() => invitation.getByText('You are invited').click())).toContain('/meet/');
  // The words and the preview below them have to lead to the same kind of place.
  expect(await opened(() => invitation.locator('link-preview-box').click())).toContain('/meet/');

  await asha.mouse.move(195, 400);
  await expect
    .poll(async () => {
      // Scrolls up until the older invitation has been fetched as well. It comes first on the
      // page, and its meeting has ended.
      await asha.mouse.wheel(0, -2000);
      return asha.getByRole('article').filter({ hasText: 'video session' }).count();
    })
    .toBe(2);
  await asha.getByRole('article').filter({ hasText: 'video session' }).first().getByText('You are invited').click();
  await asha.getByRole('alertdialog').getByText('this video call is over').waitFor();
  await button(asha, 'Ok').click();

  await said(asha, 'They are streaming the evening').getByRole('button', { name: /m3u8/ }).click();
  const film = asha.getByLabel('Video player');
  // Only a film that really plays gets past 0.2 seconds; an open player alone isn't enough.
  await expect.poll(() => film.evaluate(video => (video as HTMLVideoElement).currentTime)).toBeGreaterThan(0.2);
  await button(asha, 'Back').click();
  await said(asha, 'They are streaming the evening').waitFor();
});

it('days and times are those of the phone, and change at midnight', async () => {
  const [asha, ravi] = await Promise.all([
    app.member('asha@example.org', { timezoneId: 'Pacific/Kiritimati' }),
    app.member('ravi@example.org', { timezoneId: 'Pacific/Niue' }),
  ]);
  // Has to come before the chat is opened, so that the messages are dated by the clock that is
  // moved on later.
  await asha.clock.install();
  await Promise.all([openChat(asha, 'Ravi Shenoy'), openChat(ravi, 'Asha Menon')]);
  await say(ravi, 'What time is it?');
  // Undefined as long as no time is shown, which is why Ravi's is polled below.
  const time = async (page: Page) => /\d\d:\d\d [ap]m/.exec(await said(page, 'What time is it?').innerText())?.[0];
  await said(asha, 'What time is it?').waitFor();
  await expect.poll(() => time(ravi)).toBeTruthy();
  // They live a day and an hour apart.
  const hour = (text = '') => (Number(text.slice(0, 2)) % 12) + (text.endsWith('pm') ? 12 : 0);
  // Kiritimati is 14 hours ahead of UTC and Niue 11 behind, 25 in all. On the clock that leaves
  // one: with 11 pm for Ravi and 12 am for Asha, (0 - 23 + 24) % 24 = 1.
  expect((hour(await time(asha)) - hour(await time(ravi)) + 24) % 24).toBe(1);
  const day = () => asha.getByRole('heading', { level: 2 }).last().innerText();
  expect(await day()).toBe('TODAY');
  await asha.clock.fastForward('24:00:00');
  // She takes up her phone, which has its timers from before the test.
  await asha.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect.poll(day).toBe('YESTERDAY');
  await button(asha, 'Back').click();
  // The list of chats now gives a date with the month in letters instead of a time.
  await expect.poll(() => chatIn(asha, 'Ravi Shenoy').innerText()).toMatch(/\d\d [A-Z]{3}/);
});

it('on the worst of lines no text gets lost, comes twice, out of its order or stays unread', async () => {
  app.allow(/ERR_|WebSocket/);
  let seed = 7;
  // A small generator with a fixed start gives the same row of numbers between 0 and 1 in each
  // run. The products stay below 2^53, so nothing is rounded off.
  const roll = () => (seed = (seed * 48_271) % 2_147_483_647) / 2_147_483_647;
  let isBad = true;
  /** Whose phone has no connection: nothing reaches the server, not even to be lost on its way back. */
  let away: Page | undefined;
  const unreliable = async (route: Route) => {
    const [luck, delay] = [roll(), roll() * 300];
    if (!isBad) return route.continue();
    // Delays of up to 300 ms differ from request to request, so a later one can overtake an
    // earlier one.
    await new Promise(resolve => setTimeout(resolve, delay));
    if (luck < 0.15) return route.abort('connectionreset');
    // Below 0.15 a request is lost on its way there. From 0.15 to 0.3 the server gets it and only
    // the answer is lost, so the phone can't tell the two apart, and trying again must not write
    // the text twice.
    if (luck < 0.3) await route.fetch().catch(() => undefined);
    return luck < 0.3 ? route.abort('connectionreset') : route.continue();
  };
  const sockets: WebSocketRoute[] = [];
  const phones = await Promise.all(
    ['asha', 'ravi', 'ben'].map(async name => {
      // Opened without signing in, since the routes have to be there before the first requests and
      // sockets.
      const phone = await app.open();
      await phone.route(/\/(chat|zone)\/\d+\/(send\/message|messages)$/, route =>
        phone === away ? route.continue() : unreliable(route),
      );
      // Once connected, messages pass both ways by themselves. The page's end is kept so that it
      // can be closed later.
      await phone.routeWebSocket(/\/app\//, socket => void sockets.push(socket.connectToServer() && socket));
      await signIn(phone, `${name}@example.org`);
      return phone;
    }),
  );
  const [asha, ravi, ben] = phones;

  /** Each says one text a round. What didn't get through comes back into the box, and goes out with the next text. */
  const talk = async (members: Page[], rounds: number, between: Record<number, () => Promise<unknown>>) => {
    isBad = true;
    for (let round = 1; round <= rounds; round++) {
      for (const phone of members) {
        // A text that failed may be back in the box, so the new one is put behind it.
        await box(phone).press('ControlOrMeta+End');
        // A letter for the member and the number of the round, such as 'R3; ' for Ravi's third.
        await phone.keyboard.insertText(`${'ARB'[phones.indexOf(phone)]}${round}; `);
        await phone.keyboard.press('ControlOrMeta+Enter');
      }
      await between[round]?.();
    }
    // From here on all requests get through, so what is still left over can arrive.
    isBad = false;
    for (const phone of members) {
      await expect
        .poll(async () => {
          // Nobody types any more, so a text that came back last has to be sent by hand. A bubble
          // with an empty `data-message` is still on its way.
          if (await box(phone).inputValue()) await button(phone, 'Send').click();
          return phone.locator('chat-bubble:visible[data-message=""]').count();
        })
        .toBe(0);
    }
    // One message may hold several texts, such as 'A2; A3; ', so the pieces are counted and not
    // the bubbles.
    const heard = async (phone: Page) => (await texts(phone)).join(' ').match(/[ARB]\d+;/g) ?? [];
    // Twelve both times, from 4 rounds of three and 6 rounds of two. A lost text makes it less, a
    // doubled one more.
    await expect.poll(async () => (await heard(asha)).length).toBe(rounds * members.length);
    const all = await heard(asha);
    for (const phone of members) {
      // All have to show the same order as Asha's phone, and within it each member's own texts
      // have to follow the rounds.
      await expect.poll(() => heard(phone)).toEqual(all);
      const who = 'ARB'[phones.indexOf(phone)];
      const own = Array.from({ length: rounds }, (_, round) => `${who}${round + 1};`);
      expect(all.filter(text => text.startsWith(who))).toEqual(own);
    }
  };
  const breakLines = async () => {
    // Makes sure that there are lines to break. Taking them out of the list leaves room for those
    // that the phones open anew.
    expect(sockets.length).toBeGreaterThan(1);
    await Promise.all(sockets.splice(0).map(socket => socket.close()));
  };

  // Once, the list of chats doesn't come either.
  await breakOff(asha, /\/chat\/new\/list$/);
  await Promise.all(phones.map(phone => openChat(phone, 'Bengaluru Makers')));
  await talk(phones, 4, { 2: breakLines });

  await Promise.all([asha, ravi].map(phone => button(phone, 'Back').click()));
  await Promise.all([chatIn(asha, 'Ravi Shenoy').click(), chatIn(ravi, 'Asha Menon').click()]);
  // Sent to the zone while the other two are elsewhere. It alone may count as unread there at the
  // end.
  await say(ben, 'Where have you gone?');
  await talk([asha, ravi], 6, {
    1: breakLines,
    3: async () => {
      // Set before the connection goes, so that no further request of Ravi's is passed on by
      // `unreliable`. He writes the texts of rounds 4 and 5 without a line.
      away = ravi;
      await ravi.context().setOffline(true);
      await button(ravi, 'RETRY').click();
    },
    5: async () => {
      await ravi.context().setOffline(false);
      away = undefined;
    },
  });
  await button(asha, 'Back').click();
  // Exactly 1: what was said in the zone before, on the bad line, has all been counted as read.
  await expect.poll(() => chatIn(asha, 'Bengaluru Makers').locator('.badge').innerText()).toBe('1');
  await expect.poll(() => chatIn(asha, 'Ravi Shenoy').locator('.badge').count()).toBe(0);
});

it('a chat goes on live when the finger takes back the swipe that would close it', async () => {
  const [asha, ravi] = await Promise.all(['asha', 'ravi'].map(name => app.member(`${name}@example.org`)));
  // Only pages that move can be swiped, and only on iPhones.
  await asha.goto(app.url);
  await asha.locator('ion-nav').evaluate(pages => Object.assign(pages, { swipeGesture: true }));
  await Promise.all([openChat(asha, 'Ravi Shenoy'), openChat(ravi, 'Asha Menon')]);
  const isListInSight = () => chatIn(asha, 'Ravi Shenoy').isVisible();
  await expect.poll(isListInSight).toBe(false);
  // The finger goes far enough for the list to show behind the chat, then comes back to 8 pixels
  // from its start before it lifts, so the chat stays open.
  await touch(button(asha, 'Back'), 96, async move => {
    await expect.poll(isListInSight).toBe(true);
    for (const moved of [64, 32, 8]) await move(moved);
  });
  await expect.poll(isListInSight).toBe(false);
  // The chat has been on its way out and must still get what is said now.
  await say(ravi, 'Still there?');
  await said(asha, 'Still there?').waitFor();
});

it('a message says who wrote it, and is marked as long as it can be read', async () => {
  const [asha, meera] = await Promise.all(['asha', 'meera'].map(name => app.member(`${name}@example.org`)));
  await Promise.all([openChat(asha, 'Meera Nair'), openChat(meera, 'Asha Menon')]);
  await say(meera, 'On second thoughts');
  await said(asha, /^Meera Nair:\s*On second thoughts/).waitFor();
  await said(meera, /^You:\s*On second thoughts/)
    .getByText(/\d\d:\d\d/)
    .waitFor();

  // What the phone doesn't allow is told, and nothing else is on the clipboard by mistake.
  await asha.evaluate(() => {
    // Stands in for a phone that refuses the clipboard, whatever the browser of the test allows.
    navigator.clipboard.writeText = () => Promise.reject(new Error('Not allowed'));
  });
  await asha.getByRole('log').press('ArrowUp');
  // The key for the context menu marks the chosen message, as a long touch does.
  await asha.keyboard.press('ContextMenu');
  await said(asha, /^Meera Nair:\s*Marked:\s*On second thoughts/).waitFor();
  await button(asha, 'COPY').click();
  await asha.getByRole('alertdialog').getByText('Please allow this app to copy texts').waitFor();
  await button(asha, 'OK').click();

  await hold(said(asha, 'On second thoughts'));
  await hold(said(meera, 'On second thoughts'));
  await button(meera, 'Delete').click();
  await meera.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
  // The message Asha had marked was deleted by Meera, so nothing is marked any more and the
  // buttons for it go.
  await button(asha, 'Delete').waitFor({ state: 'detached' });
  // A picture has no words to copy.
  await hold(
    asha
      .getByRole('article')
      .filter({ has: button(asha, 'Picture 1') })
      .last(),
  );
  // `count` doesn't wait, so the buttons have to be there before the missing one means anything.
  await button(asha, 'Delete').waitFor();
  expect(await button(asha, 'COPY').count()).toBe(0);
});
