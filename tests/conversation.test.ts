/*
 * Drives one or two signed-in members through a card's conversation in a real browser and checks
 * what the other side sees. A test gets its pages from the shared app and goes into a thread by
 * the card's title. From there it works with what a member can see: named buttons, the text box
 * and the entries of the list. The first tests cover an ordinary conversation, the next ones a bad
 * connection, and the last ones attachments that are made smaller or refused. Faults are staged
 * with held, broken or unanswered requests, and these must be in place before the step that causes
 * the request.
 */
import type { Page, Route } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { community } from './support/community.ts';
import { liveLine } from './support/live-line.ts';
import { loseAnswer, loseConnection, pressBack, untilQuiet } from './support/phone.ts';

const app = community();

/**
 * Titles by which the tests find their cards. Both must be among the cards that the home page
 * shows, or openThread waits in vain.
 */
const LAKE = 'The lake path is open again';
const SMELL = 'One smell, one sound or one taste';

/**
 * A file in memory, in the shape that setFiles accepts. Only the type is redefined here, so new
 * File inside a browser callback further down is still the browser's own constructor.
 */
type File = { name: string; mimeType: string; buffer: Buffer };

/**
 * With a string the whole name must match, upper and lower case included: 'Remove' doesn't find
 * 'Remove picture', and 'Ok' doesn't find 'OK'. A pattern is matched as it is written, since exact
 * has no effect on it.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
/**
 * Matches both 'Comment here...' and 'Reply here...', so the same helpers serve a thread and its
 * replies. While both boxes can be found, an action on this locator fails because it wants a
 * single match.
 */
const box = (page: Page) => page.getByRole('textbox', { name: /here\.\.\.$/ });
/** The comment or reply with this text, or the latest one. */
const entry = (page: Page, text?: string) => page.getByRole('article').filter({ hasText: text }).last();

/**
 * Returns once the text box is there. That says nothing about the comments, so callers wait for
 * the entries they need.
 */
async function openThread(page: Page, title: string): Promise<void> {
  const card = page.getByRole('article').filter({ hasText: title });
  await card.getByRole('button', { name: /^Comments/ }).click();
  await box(page).waitFor();
}

/**
 * The button that leads to the replies has no fixed name: it is found as 'Reply' before there is
 * an answer, and by the answer's author and text afterwards. The caller therefore passes the name,
 * of which a part is enough.
 */
async function openReplies(page: Page, comment: string, name: string): Promise<void> {
  await entry(page, comment).getByRole('button', { name }).click();
  await page.getByRole('textbox', { name: 'Reply here...' }).waitFor();
  // Until the new page has moved in, both are there.
  await page.getByRole('textbox', { name: 'Comment here...' }).waitFor({ state: 'hidden' });
}

/**
 * Returns after the tap, not after the text has arrived. Tests that need it delivered wait for the
 * entry on the other page.
 */
async function say(page: Page, text: string): Promise<void> {
  await box(page).fill(text);
  await button(page, 'Send').click();
}

async function choose(page: Page, way: string, ...files: File[]): Promise<void> {
  // Takes the Hindi label as well, so that the test in that language can use the same helper.
  await button(page, /^(Attach|जोड़ें)$/).click();
  // Listening begins before the tap, without awaiting, because the event may fire before the click
  // has returned. Awaiting it here would wait for a chooser that nothing has opened yet.
  const chooser = page.waitForEvent('filechooser');
  await button(page, way).click();
  await (await chooser).setFiles(files);
}

const text = (name: string, content: string, mimeType = 'text/plain'): File => ({
  name,
  mimeType,
  buffer: Buffer.from(content),
});

/**
 * A screenshot gives the bytes of a real PNG, so no picture has to be kept beside the tests.
 */
const photo = async (page: Page, name: string): Promise<File> => ({
  name,
  mimeType: 'image/png',
  buffer: await page.screenshot(),
});

/** Half a minute of quiet, large enough to travel in several pieces. */
function clip(): File {
  // In unsigned 8-bit sound 128 is the middle line, which is silence; zeros would be the lowest
  // amplitude.
  const sound = Buffer.alloc(700_000, 128);
  const head = Buffer.alloc(44);
  head.write('RIFF');
  // A WAV header states the file's size without its first 8 bytes: 44 + 700,000 - 8 = 700,036,
  // which is 36 plus the length of the sound.
  head.writeUInt32LE(36 + sound.length, 4);
  head.write('WAVEfmt ', 8);
  head.writeUInt32LE(16, 16);
  head.writeUInt16LE(1, 20);
  head.writeUInt16LE(1, 22);
  head.writeUInt32LE(22_050, 24);
  // Bytes per second are rate × channels × bytes per sample, here 22,050 × 1 × 1. That makes
  // 700,000 bytes last about 31.7 seconds. Whoever changes the rate, channels or bits must change
  // this field and the block size below too.
  head.writeUInt32LE(22_050, 28);
  head.writeUInt16LE(1, 32);
  head.writeUInt16LE(8, 34);
  head.write('data', 36);
  head.writeUInt32LE(sound.length, 40);
  // Name and type say MP4 so that it can be picked as a video, while the bytes are a plain WAV
  // that needs no encoder.
  return { name: 'quiet.mp4', mimeType: 'video/mp4', buffer: Buffer.concat([head, sound]) };
}

describe('two members under one card', () => {
  it('see at once what the other says, answers, likes and deletes', async () => {
    const [asha, ravi] = await Promise.all([app.member('asha@example.org'), app.member('ravi@example.org')]);
    await Promise.all([openThread(asha, LAKE), openThread(ravi, LAKE)]);

    await box(asha).pressSequentially('Who joins? @rav');
    await asha.getByRole('option', { name: 'Ravi Shenoy' }).click();
    await button(asha, 'Send').click();
    const question = entry(ravi, 'Who joins? @Ravi Shenoy');
    // The button's name contains the count, so the change from '0 Like' to '1 Like' on the other
    // page shows that the like arrived without a reload.
    await question.getByRole('button', { name: '0 Like' }).click();
    await entry(asha, 'Who joins?').getByRole('button', { name: '1 Like' }).waitFor();
    await expect.poll(() => question.getByRole('button', { name: 'Delete' }).count()).toBe(0);

    // Held for a while it is copied, also where a page without a secure connection has no clipboard.
    await ravi.evaluate(() => Object.defineProperty(navigator, 'clipboard', { value: undefined }));
    // The button goes down and stays down until the notice appears, so the test needs no guess at
    // how long holding takes. Releasing earlier would make it an ordinary click.
    await question.locator('card-text').hover();
    await ravi.mouse.down();
    await ravi.getByText('Message copied').waitFor();
    await ravi.mouse.up();
    // Pasting with the keyboard shows that the text really reached the clipboard, although the
    // page has no clipboard object to write with.
    await box(ravi).press('ControlOrMeta+V');
    expect(await box(ravi).inputValue()).toBe('Who joins? @Ravi Shenoy');
    await box(ravi).fill('');

    await openReplies(ravi, 'Who joins?', 'Reply');
    // Markup and quotes must come through as typed. The next step looks for the same characters in
    // the button's name, which would fail if the tags had been taken for HTML.
    await say(ravi, 'Me <b>& my</b> "dog"');
    await openReplies(asha, 'Who joins?', 'Ravi Shenoy Me <b>& my</b> "dog"');
    await say(asha, 'Both are welcome');
    await entry(ravi, 'Both are welcome').waitFor();

    // The comment goes from both pages of the one who deletes it, and a double tap asks once.
    await asha.getByRole('article').first().getByRole('button', { name: 'Delete' }).dblclick();
    // This is where the double tap is checked: two open questions would offer two 'Remove'
    // buttons, and the click fails on more than one match.
    await button(asha, 'Remove').click();
    await asha.getByText('No replies yet').waitFor();
    // The box is filled first, so that an empty text can't be the reason why 'Send' is disabled.
    await box(asha).fill('Too late');
    expect(await button(asha, 'Send').isDisabled()).toBe(true);
    await button(asha, /^back/i).click();
    await expect.poll(() => entry(asha, 'Who joins?').count()).toBe(0);
  });

  it('see the latest word while they read the end, also beside the keyboard, and keep their place further up', async () => {
    const [asha, ravi] = await Promise.all([app.member('asha@example.org'), app.member('ravi@example.org')]);
    await Promise.all([openThread(asha, SMELL), openThread(ravi, SMELL)]);
    const isSeen = async (text: string) => {
      const bottom = await entry(asha, text).evaluate(one => one.getBoundingClientRect().bottom);
      // An entry counts as seen when its lower edge lies above the text box: with the edge at 380
      // and the box starting at 400 it is seen, with the edge at 420 it is not.
      return bottom < (await box(asha).boundingBox())!.y;
    };
    await expect.poll(() => isSeen('The gate, closing behind me')).toBe(true);
    await say(ravi, 'Old books');
    await expect.poll(() => isSeen('Old books')).toBe(true);
    // The lower window stands for the room that is left beside an open keyboard.
    await asha.setViewportSize({ width: 390, height: 480 });
    await expect.poll(() => isSeen('Old books')).toBe(true);

    // The wheel turns whatever lies under the mouse, so it first goes to the middle of the 390 ×
    // 480 window, over the list.
    await asha.mouse.move(195, 240);
    await asha.mouse.wheel(0, -400);
    await expect.poll(() => isSeen('Old books')).toBe(false);
    await say(ravi, 'And new ones');
    // The entry must be in the list before its place is measured; until then there is nothing to
    // tell whether the page has jumped to it.
    await entry(asha, 'And new ones').waitFor();
    expect(await isSeen('And new ones')).toBe(false);
  });

  it('exchange photos, a film, a recording and a document', async () => {
    const asha = await app.member('asha@example.org', { hasTouch: false });
    const ravi = await app.member('ravi@example.org');
    await Promise.all([openThread(asha, LAKE), openThread(ravi, LAKE)]);

    await choose(asha, 'Photo', await photo(asha, 'a.png'), await photo(asha, 'b.png'));
    await button(asha, 'Remove picture').first().click();
    await say(asha, 'One photo');
    // Finds exactly one button only if the removed picture was not sent along, since the click
    // below fails on two.
    const picture = entry(ravi, 'One photo').getByRole('button', { name: /^Picture/ });
    // However the photo is closed, the conversation stays.
    for (const close of [() => button(ravi, 'Close').click(), () => pressBack(ravi)]) {
      await picture.click();
      await button(ravi, 'Close').waitFor();
      await close();
      await ravi.locator('page-photo-viewer').waitFor({ state: 'detached' });
      await picture.waitFor();
    }

    await button(asha, 'Attach').click();
    await button(asha, 'Speak').click();
    await button(asha, 'Stop Recording').waitFor();
    // One second is recorded but only half a second is asked for below, which leaves room for a
    // recorder that starts late.
    await asha.waitForTimeout(1000);
    await button(asha, 'Stop Recording').click();
    await button(asha, 'Remove recording').waitFor();
    await say(asha, 'One recording');
    await expect.poll(() => seconds(ravi, 'One recording', 'audio')).toBeGreaterThan(0.5);

    await button(asha, 'Attach').click();
    await button(asha, 'Shoot').click();
    await button(asha, 'Start filming').click();
    await asha.waitForTimeout(1000);
    await button(asha, 'Stop filming').click();
    await button(asha, 'Remove video').waitFor();
    await say(asha, 'One film');
    await expect.poll(() => seconds(ravi, 'One film', 'video')).toBeGreaterThan(0.5);

    await choose(asha, 'File', text('plan.html', '<script>alert(1)</script>', 'text/html'));
    await button(asha, 'Remove file').waitFor();
    await say(asha, 'One document');
    // As a download a page from somebody else can't run beside the app.
    const download = ravi
      .context()
      .waitForEvent('response', answer => /^attachment;.*plan\.html$/.test(answer.headers()['content-disposition']));
    // The wait above is already running when this is tapped, and it listens on the whole context,
    // so the answer counts whichever page of the context asked for it. Answers without the header
    // don't match.
    await entry(ravi, 'One document').getByRole('button', { name: 'plan.html' }).click();
    await download;
  });
});

it('everything that an answer on the home page brings is seen in the thread', async () => {
  const [asha, ravi] = await Promise.all([app.member('asha@example.org'), app.member('ravi@example.org')]);
  await openThread(ravi, LAKE);
  const card = asha.getByRole('article').filter({ hasText: LAKE });
  for (const [way, file] of [
    ['File', text('map.txt', 'left, then right')],
    ['Photo', await photo(asha, 'a.png')],
  ] as const) {
    await card.getByRole('button', { name: 'Attach' }).click();
    const chooser = asha.waitForEvent('filechooser');
    await button(asha, way).click();
    await (await chooser).setFiles([file]);
    // From the second round on there can be two buttons that remove something, and a plain wait
    // would fail on them. Waiting also keeps 'Send' from being tapped before anything is attached.
    await card
      .getByRole('button', { name: /^Remove/ })
      .last()
      .waitFor();
  }
  await card.getByRole('textbox').fill('A map and a photo');
  await card.getByRole('button', { name: 'Send' }).click();
  for (const name of ['map.txt', 'Picture 1']) {
    await entry(ravi, 'A map and a photo').getByRole('button', { name }).waitFor();
  }
});

/**
 * The duration is NaN until the player knows its file, and becomes 0 here, so callers poll. Being
 * declared below its first use does no harm, because the tests run after the whole module has been
 * evaluated.
 */
const seconds = (page: Page, comment: string, player: 'audio' | 'video') =>
  entry(page, comment)
    .locator(player)
    .evaluate(element => (element as HTMLMediaElement).duration || 0);

describe('when the connection is bad', () => {
  it('a text comes back to its box, and sent again it stands there once', async () => {
    app.allow(/ERR_INTERNET_DISCONNECTED|ERR_FAILED|ERR_CONNECTION/);
    const [asha, ravi] = await Promise.all([app.member('asha@example.org'), app.member('ravi@example.org')]);
    await Promise.all([openThread(asha, LAKE), openThread(ravi, LAKE)]);

    // In a browser parts of the home page may still be on their way.
    await untilQuiet(asha);
    await loseConnection(asha);
    await button(asha, 'RETRY').click();
    await say(asha, 'Not lost');
    await button(asha, 'Ok').click();
    // The text is back in the box, and the check that follows makes sure that it doesn't stand in
    // the list as well.
    expect(await box(asha).inputValue()).toBe('Not lost');
    await expect.poll(() => entry(asha, 'Not lost').count()).toBe(0);
    await say(ravi, 'Said meanwhile');
    await asha.context().setOffline(false);
    // Something said while this member was offline has to show up first. Only then is it clear
    // that the page is connected again and that the text can be sent once more.
    await entry(asha, 'Said meanwhile').waitFor();
    // Tapped directly instead of through say, which would fill the box anew and hide a text that
    // had not come back.
    await button(asha, 'Send').click();
    await entry(ravi, 'Not lost').waitFor();

    // The answer to this text gets lost, and another text follows at once. The counts below show
    // that neither page ends up with it twice.
    await loseAnswer(asha, '**/update-comment');
    await say(asha, 'Not doubled');
    await say(asha, 'The end');
    await entry(ravi, 'The end').waitFor();
    for (const page of [asha, ravi]) {
      for (const once of ['Not lost', 'Not doubled', 'The end']) {
        expect(await page.getByRole('article').filter({ hasText: once }).count(), once).toBe(1);
      }
    }
  });

  it('what is said while the live connection is broken shows once it stands again', async () => {
    const [asha, ravi] = await Promise.all([app.member('asha@example.org'), app.member('ravi@example.org')]);
    const line = await liveLine(asha);
    await Promise.all([openThread(asha, LAKE), openThread(ravi, LAKE)]);
    // Resolves to the function that restores the line. The other member speaks only after the cut,
    // so the text can't have come over the live connection.
    const mend = await line.cut();
    await say(ravi, 'Into the gap');
    await entry(ravi, 'Into the gap').waitFor();
    await expect.poll(() => entry(asha, 'Into the gap').count()).toBe(0);
    mend();
    await entry(asha, 'Into the gap').waitFor();
  });

  it('a text that is refused after its page was left waits there', async () => {
    const asha = await app.member('asha@example.org');
    await openThread(asha, LAKE);
    // The promise runs its callback at once, so from the next line on fail is the function that
    // lets the request go. The empty one only gives the variable a value and a type.
    let fail = () => {};
    const left = new Promise<void>(resolve => (fail = resolve));
    const refusal = { status: 0, error: { message: 'Not now' } };
    await asha.route('**/update-comment', route => left.then(() => route.fulfill({ status: 400, json: refusal })));
    await say(asha, 'Typed on the train');
    await button(asha, /^back/i).click();
    // The refusal is released only after the home page is there; earlier it would meet the thread
    // still open, which is a different case.
    await asha.getByRole('tab', { name: 'HOME' }).waitFor();
    fail();
    await button(asha, 'Ok').click();
    await openThread(asha, LAKE);
    expect(await box(asha).inputValue()).toBe('Typed on the train');
  });

  it('quick texts keep their order though the first is slow on its way', async () => {
    const asha = await app.member('asha@example.org');
    await openThread(asha, LAKE);
    const slowly = async (route: Route) => {
      await new Promise(resolve => setTimeout(resolve, 500));
      await route.continue();
    };
    // Only the first request is held for half a second. If the texts were sent side by side,
    // 'Beta' and 'Gamma' would overtake 'Alpha'.
    await asha.route('**/update-comment', slowly, { times: 1 });
    for (const word of ['Alpha', 'Beta', 'Gamma']) await say(asha, word);
    await entry(asha, 'Gamma').getByRole('button', { name: 'Reply' }).waitFor();
    // After a reload the order comes from what was stored, not from the order in which this page
    // put its own texts into the list.
    await asha.reload();
    await openThread(asha, LAKE);
    await entry(asha, 'Gamma').waitFor();
    // Earlier comments become undefined and stand before the three words, so the last three places
    // are enough to compare.
    const said = (await asha.getByRole('article').allTextContents()).map(said => /Alpha|Beta|Gamma/.exec(said)?.[0]);
    expect(said.slice(-3)).toEqual(['Alpha', 'Beta', 'Gamma']);
  });

  it('a photo opens though the next one never comes', async () => {
    const [asha, ravi] = await Promise.all([app.member('asha@example.org'), app.member('ravi@example.org')]);
    await openThread(asha, LAKE);
    await choose(asha, 'Photo', await photo(asha, 'a.png'), await photo(asha, 'b.png'));
    await say(asha, 'Two photos');
    const pictures = entry(asha, 'Two photos').getByRole('button', { name: /^Picture/ });
    const address = await pictures.last().locator('img').first().getAttribute('src');
    // A handler that neither answers nor continues leaves the request hanging for good. It is set
    // before this member opens the thread, as the picture might otherwise be loaded already.
    await ravi.route(address!, () => undefined);
    await openThread(ravi, LAKE);
    await entry(ravi, 'Two photos').getByRole('button', { name: 'Picture 1' }).click();
    await button(ravi, 'Close').click();
  });

  it('an upload that breaks in the middle, and then gets no answer, goes on and arrives whole', async () => {
    app.allow(/ERR_CONNECTION_RESET/);
    const asha = await app.member('asha@example.org');
    await openThread(asha, LAKE);
    // Puts the page's timers under the test's control before the upload starts any, so that a
    // minute's wait can be skipped.
    await asha.clock.install();
    let pieces = 0;
    const silence = Promise.withResolvers<void>();
    await asha.route(/upload_id=/, route => {
      pieces++;
      // The first piece goes through, the second breaks off, the third never gets an answer, and
      // from the fourth on all go through. Resolving the promise returns nothing and leaves the
      // third request open.
      if (pieces === 2) return route.abort('connectionreset');
      return pieces === 3 ? silence.resolve() : route.continue();
    });
    const film = clip();
    await choose(asha, 'Video', film);
    await silence.promise;
    // The jump comes only after the third request was seen. Made earlier, it would pass before the
    // wait for that answer had begun.
    await asha.clock.fastForward(60_000);
    await button(asha, 'Remove video').waitFor();
    await say(asha, 'The whole film');
    const address = await entry(asha, 'The whole film').locator('video').getAttribute('src');
    // The file's own name would tell everybody who made it.
    expect(address).toMatch(/MerrowVidoes%2F[a-z\d]{20}(\.\w{3,4})?\?/);
    const arrived = Buffer.from(await (await fetch(address!)).arrayBuffer());
    // At least three requests prove that both the break and the silence took place; a clip small
    // enough for one piece would test neither.
    expect(pieces).toBeGreaterThan(2);
    expect(arrived.equals(film.buffer)).toBe(true);
  });

  it('an upload whose progress was closed attaches nothing', async () => {
    const asha = await app.member('asha@example.org');
    await openThread(asha, LAKE);
    let goOn = () => {};
    const cancelled = new Promise<void>(resolve => (goOn = resolve));
    await asha.route(/upload_id=/, route => cancelled.then(() => route.continue()));
    // Set up before the upload begins, so that its answer can't be missed.
    const stored = asha.waitForResponse(/MerrowVidoes%2F[^?]+$/);
    await choose(asha, 'Video', clip());
    await button(asha, 'Cancel upload').click();
    goOn();
    // Waits for the answer that came after the cancelling, since that is the moment when a late
    // upload could still attach itself.
    await stored;
    await box(asha).fill('Nothing here');
    await expect.poll(() => button(asha, 'Remove video').count()).toBe(0);
  });
});

it('a handful of large screenshots fits into one pick, no larger than phones show them', async () => {
  const asha = await app.member('asha@example.org');
  await openThread(asha, LAKE);
  await button(asha, 'Attach').click();
  const chooser = asha.waitForEvent('filechooser');
  await button(asha, 'Photo').click();
  // Made where they are picked: so much takes a test too long to hand over.
  await (await chooser).element().evaluate(async input => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1000, height: 1800 });
    // Noise is the worst that a picture can hold.
    const picture = new ImageData(canvas.width, canvas.height);
    // The browser hands out at most 65,536 random bytes per call. The picture has 1000 × 1800 × 4
    // = 7,200,000 bytes, which takes 110 calls, the last one shorter because subarray stops at the
    // end.
    for (let at = 0; at < picture.data.length; at += 65_536) {
      crypto.getRandomValues(picture.data.subarray(at, at + 65_536));
    }
    // Every fourth byte, counted from index 3, is the opacity. At 255 the noise is kept as it is,
    // with nothing see-through.
    for (let at = 3; at < picture.data.length; at += 4) picture.data[at] = 255;
    canvas.getContext('2d')!.putImageData(picture, 0, 0);
    const noise = await new Promise<Blob | null>(done => canvas.toBlob(done));
    const picked = new DataTransfer();
    for (const number of [1, 2, 3]) picked.items.add(new File([noise!], `${number}.png`, { type: 'image/png' }));
    (input as HTMLInputElement).files = picked.files;
    // Setting the files from a script fires no event, so the change has to be announced by hand.
    input.dispatchEvent(new Event('change'));
  });
  await expect.poll(() => button(asha, 'Remove picture').count()).toBe(3);
  const pictures = asha.locator('picked-media-strip img');
  const heights = () => pictures.evaluateAll(all => all.map(one => (one as HTMLImageElement).naturalHeight));
  // The set folds equal heights into one value, so all three pictures must have gone from 1800
  // down to 1600. An image that isn't loaded yet reports 0, hence the polling.
  await expect.poll(async () => new Set(await heights())).toEqual(new Set([1600]));
});

describe('what can’t be attached', () => {
  it('is refused in words, and the text stays', async () => {
    const asha = await app.member('asha@example.org');
    await openThread(asha, LAKE);
    await box(asha).fill('Still here');
    // The cases differ in what gives the file away: a picture offered as a document, a file
    // without content, a PNG in name and type only, and a text offered as a film.
    const cases: [way: string, file: File, words: string][] = [
      ['File', text('a.png', 'x', 'image/png'), 'Invalid file format'],
      ['File', text('a.txt', ''), 'This file is empty'],
      ['Photo', text('a.png', 'no picture', 'image/png'), 'Invalid file format'],
      ['Video', text('a.txt', 'no film'), 'Invalid file format'],
    ];
    for (const [way, file, words] of cases) {
      await choose(asha, way, file);
      const toast = asha.locator('ion-toast').getByText(words);
      await toast.waitFor();
      expect(await box(asha).inputValue()).toBe('Still here');
      await expect.poll(() => button(asha, /^Remove/).count()).toBe(0);
      await pressBack(asha);
      // The notice must be gone before the next round. Several cases expect the same words, and an
      // old notice would pass for the new one.
      await toast.waitFor({ state: 'detached' });
    }
    // Five characters 2001 times are 10,005, which is over the limit. The last check finds the
    // same length, so nothing was cut off.
    await box(asha).fill('long '.repeat(2001));
    await button(asha, 'Send').click();
    await asha.getByText('You exceeded the allowed text content limit').waitFor();
    await button(asha, /^ok$/i).click();
    expect(await box(asha).inputValue()).toHaveLength(10_005);
  });

  it('is refused in the member’s own language', async () => {
    const asha = await app.member('asha@example.org');
    // The stored value is JSON, hence the quotes inside the quotes. The reload lets the app start
    // with it.
    await asha.evaluate(() => localStorage.setItem('language', '"hindi"'));
    await asha.reload();
    const card = asha.getByRole('article').filter({ hasText: LAKE });
    await card.getByRole('button', { name: /^कमेंट/ }).click();
    await asha.getByRole('textbox', { name: 'यहाँ कमेंट करें...' }).waitFor();
    await choose(asha, 'फ़ाइल', text('a.txt', ''));
    await asha.locator('ion-toast').getByText('यह फ़ाइल खाली है').waitFor();
  });

  it('no permission and nothing recorded are told in words', async () => {
    const asha = await app.member('asha@example.org', { hasTouch: false });
    await openThread(asha, LAKE);
    await box(asha).fill('Still here');
    // No time passes between the two taps, however long they take here.
    await asha.clock.setFixedTime(new Date());
    await button(asha, 'Attach').click();
    await button(asha, 'Speak').click();
    await button(asha, 'Stop Recording').click();
    await asha.getByText('Nothing was recorded').waitFor();
    // Rejects with the error that browsers give when the member says no, without a real permission
    // prompt.
    await asha.evaluate(() => {
      navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'));
    });
    for (const [way, device] of [
      ['Speak', 'microphone'],
      ['Click', 'camera'],
    ]) {
      await button(asha, 'Attach').click();
      await button(asha, way).click();
      await asha.getByText(`Please allow this app to use your ${device}`).waitFor();
      await button(asha, 'OK').click();
    }
    expect(await box(asha).inputValue()).toBe('Still here');

    // Without a secure connection a page can't ask for them, but the browser's own recorder still serves.
    await asha.evaluate(() => Object.defineProperty(navigator, 'mediaDevices', { value: undefined }));
    // Now 'Speak' has to open a file chooser, or choose would wait in vain. The bytes are no real
    // sound; the test only asks that the recording is attached.
    await choose(asha, 'Speak', text('sound.m4a', 'la la', 'audio/mp4'));
    await button(asha, 'Remove recording').waitFor();
  });
});
