/*
 * Drives the composer of a social app in a real browser: cards are written, tagged, sent to
 * followers or zones, and shared again with their attachments. `write` and `sendTo` are the usual
 * path, and `published` records what really leaves the phone, so tests can check the requests as
 * well as the page. A second member often reloads to see what arrived. Several tests keep a
 * half-written card around while another one is shared, because the composer has to set the draft
 * aside and bring it back.
 */
import type { Locator, Page, Request } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { fromBase64 } from '../src/text/encode.ts';
import { community } from './support/community.ts';
import { pressBack, pressSend, untilQuiet } from './support/phone.ts';

const app = community();

/**
 * There is no `first()` here, so Playwright's strict mode fails a click when the name fits more
 * than one button. Callers narrow it to the composer or a card, or choose one of several
 * themselves.
 */
const button = (page: Page | Locator, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const composer = (page: Page) => page.getByRole('region', { name: 'New card' });
const title = (page: Page) => composer(page).getByRole('textbox').first();
const tagField = (page: Page) => composer(page).getByRole('textbox', { name: 'Search / create a new #tag' });
const option = (page: Page, number: number) => composer(page).getByRole('textbox', { name: `Option ${number}` });
/**
 * The text is matched as a part of the card. An original and its shared copy both fit, so tests
 * that have both add a filter or pick one.
 */
const card = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text });

async function write(page: Page, text: string, tag = 'bengaluru'): Promise<void> {
  await title(page).fill(text);
  // The blank ends the #tag, and it is typed key by key because the field reacts to keys. Without
  // the blank the word would stay in the field as unfinished text.
  await tagField(page).pressSequentially(`${tag} `);
}

async function sendTo(page: Page, zone = 'All #Tag Followers'): Promise<void> {
  await pressSend(page);
  // The zone is offered only after SEND in the composer, and the second 'Send' belongs to that
  // choice. Nothing is published before it.
  await button(page, zone).click();
  await button(page, 'Send').click();
}

/** What the app asks the server to publish from now on. */
function published(page: Page): Request[] {
  // The list is filled after it has been returned. Call this before anything is sent; a test that
  // expects nothing to go out checks that it stayed empty.
  const requests: Request[] = [];
  page.on('request', request => {
    if (/\/story\/\w+\/create$/.test(request.url())) requests.push(request);
  });
  return requests;
}

/** A word as a phone's keyboard brings it: whole again with every letter, until it is finished. */
async function compose(page: Page, word: string): Promise<void> {
  // Composing needs the browser's debugging protocol, which Playwright offers for Chromium only.
  const keyboard = await page.context().newCDPSession(page);
  for (let end = 1; end <= word.length; end++) {
    // Each step replaces the whole unfinished word and puts the cursor at its end. For 'कब' the
    // field gets 'क' and then 'कब', not one letter after the other.
    const letters = { text: word.slice(0, end), selectionStart: end, selectionEnd: end };
    await keyboard.send('Input.imeSetComposition', letters);
  }
  // Only this finishes the word. Until then the field is in composition, where an app that
  // rewrites its value would disturb the typing.
  await keyboard.send('Input.insertText', { text: word });
}

describe('a new card', () => {
  it('of every kind reaches who follows its #tag', async () => {
    const [asha, ravi] = await Promise.all([app.member('asha@example.org'), app.member('ravi@example.org')]);

    // Typing the @ and part of a name brings up the members to choose from; the choice puts the
    // full name into the text, as Ravi's view of the card shows below.
    await title(asha).pressSequentially('Who has the key? @meera');
    await composer(asha).getByRole('option', { name: 'Meera Nair' }).click();
    await tagField(asha).pressSequentially('#bengaluru ');
    // The one that still stands in the field is meant, too
    await button(composer(asha), 'See all').click();
    const suggestions = asha.locator('page-popup-interest');
    // No blank follows, so the word is unfinished when DONE is tapped, and still has to arrive in
    // the composer as a #tag.
    await suggestions.getByRole('textbox').pressSequentially('lostkeys');
    await button(suggestions, 'DONE').click();
    await button(composer(asha), '#lostkeys').waitFor();
    await sendTo(asha);
    await card(asha, 'Who has the key?').waitFor();

    await write(asha, 'How was the concert?');
    await button(composer(asha), 'RATE').click();
    await composer(asha).getByRole('switch').check();
    await composer(asha).getByRole('slider').fill('8');
    await sendTo(asha);
    await card(asha, 'How was the concert?').waitFor();

    await write(asha, 'Which evening for dinner?');
    await button(composer(asha), 'POLL').click();
    await option(asha, 1).fill('Friday');
    // The same option twice on purpose. The published poll may show 'Friday' only once.
    await option(asha, 2).fill('Friday');
    await option(asha, 3).fill('Saturday');
    await sendTo(asha);
    await card(asha, 'Which evening for dinner?').waitFor();

    await write(asha, 'Who repairs umbrellas?');
    await button(composer(asha), 'ASK').click();
    await sendTo(asha);
    await card(asha, 'Who repairs umbrellas?').waitFor();

    // Ravi reads his feed anew only after all four cards are out, so one reload covers every kind.
    await ravi.reload();
    await card(ravi, 'Who has the key? @Meera Nair').waitFor();
    await card(ravi, 'How was the concert?').getByRole('slider').waitFor();
    await card(ravi, 'Who repairs umbrellas?').getByRole('textbox').waitFor();
    const poll = card(ravi, 'Which evening for dinner?');
    // The order counts as well as the texts. 'Any other' was never typed: it is added to every
    // poll and comes last.
    expect(await poll.getByRole('button', { name: /^(Friday|Saturday|Any other)/ }).allInnerTexts()).toEqual([
      'Friday',
      'Saturday',
      'Any other',
    ]);
  });

  it('is written and sent with a phone keyboard on half of the screen', async () => {
    const asha = await app.member('asha@example.org', { viewport: { width: 390, height: 500 }, isMobile: true });
    const requests = published(asha);
    // A finger, unlike a click, doesn't wait for what is about to move.
    const finger = async (place: Locator) => {
      // The place is measured and tapped at once. If the layout shifts in between, the tap goes
      // astray as a real finger's would, whereas Playwright's own `tap` waits until the element
      // holds still.
      const { x, y, width, height } = (await place.boundingBox())!;
      await asha.touchscreen.tap(x + width / 2, y + height / 2);
    };
    await title(asha).tap();
    await compose(asha, 'कब');
    await button(composer(asha), 'POLL').tap();
    await option(asha, 2).tap();
    await compose(asha, 'शुक्रवार');
    // Goes straight from one option to the next, so leaving the field must not move the others
    // from under the finger.
    await finger(option(asha, 3));
    await compose(asha, 'शनिवार');
    // Emptied and then written anew: the first word, 'शुक्रवार', must not come back in what is
    // published.
    await option(asha, 2).fill('');
    await compose(asha, 'रविवार');
    await tagField(asha).tap();
    await compose(asha, 'यात्रा');
    // The blank that ends the #tag comes as a composition too, not as a key press. Code that waits
    // for a key would never finish the tag on such a keyboard.
    await compose(asha, ' ');

    const tapOn = async (name: string) => {
      // The tabs make room for whoever writes, and the buttons move into it.
      await asha.getByRole('tab', { name: 'HOME' }).waitFor({ state: 'hidden' });
      await finger(button(composer(asha), name));
    };
    await tapOn('PREV');
    await tagField(asha).waitFor({ state: 'detached' });
    // PREV has folded the composer up. Touching the title opens it again, with the poll and the
    // #tag still in it.
    await title(asha).tap();
    await tapOn('SEND');
    await button(asha, 'All #Tag Followers').tap();
    await button(asha, 'Send').tap();
    await card(asha, 'कब').waitFor();
    const { options, hashtags } = requests[0].postDataJSON();
    // Three entries only: the first option was left empty and sends nothing, and the replaced word
    // is missing. The texts travel in base64, so they are decoded before they are compared.
    expect(options.map(fromBase64)).toEqual(['शनिवार', 'रविवार', 'Any other']);
    expect(hashtags.map((tag: { hashtag: string }) => fromBase64(tag.hashtag))).toEqual(['यात्रा']);
  });

  it('stays as it was written while the member looks elsewhere', async () => {
    const asha = await app.member('asha@example.org');
    await write(asha, 'Half a thought', 'books');
    await button(composer(asha), 'POLL').click();
    await option(asha, 1).fill('Yes');
    // No blank follows, so 'che' is unfinished text and no #tag. It has to be kept as such, next
    // to the finished '#books'.
    await tagField(asha).fill('che');

    await button(composer(asha), 'PREV').click();
    await tagField(asha).waitFor({ state: 'detached' });
    // Two ways of looking elsewhere are tried in turn: another tab and back, then a page laid over
    // the composer and back.
    await asha.getByRole('tab', { name: 'ZONES' }).click();
    await asha.getByRole('tab', { name: 'HOME' }).click();
    await button(composer(asha), 'My profile').click();
    await composer(asha).waitFor({ state: 'hidden' });
    await pressBack(asha);
    // The #tag field is there only while the composer is open, so the title gets the focus before
    // the fields are read.
    await title(asha).focus();

    expect(await title(asha).inputValue()).toBe('Half a thought');
    expect(await option(asha, 1).inputValue()).toBe('Yes');
    expect(await tagField(asha).inputValue()).toBe('che');
    await button(composer(asha), '#books').first().waitFor();
  });

  it('goes out once, and not at all when the member turns back', async () => {
    const asha = await app.member('asha@example.org');
    const requests = published(asha);
    await title(asha).fill('Only once, please');
    // Nothing ends the tag but the tap on SEND.
    await tagField(asha).pressSequentially('bengaluru');

    await pressSend(asha);
    await button(asha, 'All #Tag Followers').click();
    // The first way out is the phone's back button, the second is Cancel. Neither may lose the
    // text or send anything.
    await pressBack(asha);
    await button(asha, 'All #Tag Followers').waitFor({ state: 'detached' });
    await pressSend(asha);
    await button(asha, 'Cancel').click();
    expect(await title(asha).inputValue()).toBe('Only once, please');
    expect(requests).toHaveLength(0);

    // Impatient tapping: five clicks on SEND must open one choice only, and the double click on
    // 'Send' must publish one card only. The number of requests is checked after the card has
    // appeared.
    await button(composer(asha), 'SEND').click({ clickCount: 5 });
    await button(asha, 'All #Tag Followers').click();
    await button(asha, 'Send').dblclick();
    await card(asha, 'Only once, please').waitFor();
    // The field is emptied only by a card that has gone out; after turning back it still held the
    // text.
    expect(await title(asha).inputValue()).toBe('');
    expect(requests).toHaveLength(1);
    expect(fromBase64(requests[0].postDataJSON().hashtags[0].hashtag)).toBe('bengaluru');
  });

  it('that was refused keeps everything and goes out when it is sent again', async () => {
    const asha = await app.member('asha@example.org');
    const refusal = { status: 400, json: { status: 0, error: { message: 'Please wait a moment' } } };
    // Just the first attempt to publish a poll is refused; the second reaches the server.
    await asha.route('**/story/poll/create', route => route.fulfill(refusal), { times: 1 });
    await write(asha, 'Tea or coffee?', 'food');
    await button(composer(asha), 'POLL').click();
    await option(asha, 1).fill('Tea');
    await sendTo(asha);
    await asha.getByText('Please wait a moment').waitFor();
    expect(await title(asha).inputValue()).toBe('Tea or coffee?');

    // Nothing is typed again in between, so text, #tag and option have to come from what the
    // composer kept.
    await sendTo(asha);
    await card(asha, 'Tea or coffee?').waitFor();
    // The option has to be there once: sending the poll a second time must neither drop nor double
    // it.
    await expect.poll(() => card(asha, 'Tea or coffee?').getByRole('button', { name: /^Tea/ }).count()).toBe(1);
  });

  it('never goes to everybody just because the list of zones got lost on the way', async () => {
    const asha = await app.member('asha@example.org');
    // Set up before the reload, because the list is read as the app starts. That one reading
    // fails, and later ones go through.
    await asha.route('**/user/zones/grouped', route => route.fulfill({ status: 400, json: {} }), { times: 1 });
    await asha.reload();
    await write(asha, 'For friends only');
    await pressSend(asha);
    // A lost list is not the same as having no zones. The app has to ask again when the card is
    // sent; if it took the list for empty, she would get no choice and the card would go to all.
    await button(asha, 'Rooftop Dinner').waitFor();
  });

  it('says what is missing, and takes neither too much text nor tags of one letter', async () => {
    const asha = await app.member('asha@example.org');
    const requests = published(asha);
    const send = () => button(composer(asha), 'SEND').click();

    // Blanks and a line break only, which has to count as no title.
    await title(asha).fill('   \n  ');
    await send();
    await asha.getByText('Please provide a title').waitFor();

    await title(asha).fill('No tag yet');
    // Each blank ends a #tag of one letter. Both are dropped, so the card is treated as one
    // without any #tag.
    await tagField(asha).pressSequentially('a b ');
    await send();
    await asha.getByText('To post the card, add at least one #tag').waitFor();

    await tagField(asha).pressSequentially('books ');
    // The line has 22 characters with its break, so 140 of them make 3080. The limit is 3000 and
    // the counter below has to show -80.
    const page = 'A whole page of text.\n'.repeat(140);
    await title(asha).fill(page);
    await asha.getByText('You exceeded the allowed text content limit').waitFor();
    await button(asha, 'OK').click();
    await composer(asha)
      .getByText(String(3000 - page.length))
      .waitFor();
    // The way through the zones is still open with too much text; the refusal comes at the end, so
    // the alert has to be closed again.
    await sendTo(asha);
    await button(asha, 'OK').click();
    // The text is kept whole, not cut at the limit, so the member can shorten it.
    expect(await title(asha).inputValue()).toBe(page);
    expect(requests).toHaveLength(0);
  });
});

it('who leads a zone reaches all its members; nobody else is offered to', async () => {
  const [asha, gurpreet] = await Promise.all([app.member('asha@example.org'), app.member('gurpreet@example.org')]);
  const everybody = button(asha, '#allmembers');
  // The #tag stands in the title and the field stays empty; it counts all the same.
  await title(asha).fill('Helmets on for #roundtheworld');
  await pressSend(asha);
  await button(asha, 'Sunday Riders').click();
  await everybody.click();
  // Changing the zone must take the offer away again: she may reach all members only in a zone
  // that she leads. The #tag of the other zone is awaited first, so the absence isn't checked on a
  // list that hasn't been redrawn.
  await button(asha, 'Bengaluru Makers').click();
  await button(asha, '#engineering').waitFor();
  await everybody.waitFor({ state: 'detached' });
  await button(asha, 'Sunday Riders').click();
  await everybody.click();
  const endOf = async (name: string) => {
    // The lower edge of a button, counted from the top of the screen: with y at 420 and a height
    // of 44 it is 464, which fits into 480.
    const { y, height } = (await button(asha, name).boundingBox())!;
    return y + height;
  };
  // The keyboard for the search covers no button.
  await asha.setViewportSize({ width: 390, height: 480 });
  // The layout follows the new height with some delay, hence the poll.
  await expect.poll(() => endOf('Send')).toBeLessThanOrEqual(480);
  // Who looks for another zone still sees to whom the card will go.
  await asha.getByRole('searchbox').fill('design');
  await button(asha, 'Design Circle').waitFor();
  // The chosen zone stays in view although it doesn't fit the search, and it ends above the Send
  // button instead of lying behind it.
  expect(await endOf('Sunday Riders')).toBeLessThanOrEqual((await button(asha, 'Send').boundingBox())!.y);
  await button(asha, 'Send').click();
  // Her own card names its #tag, though she doesn't follow it.
  await card(asha, 'Helmets on').getByRole('button', { name: '#roundtheworld', exact: true }).waitFor();

  await gurpreet.reload();
  await card(gurpreet, 'Helmets on for').waitFor();

  // Shared again, it is about the same matter, and for nobody yet.
  await button(card(asha, 'Helmets on').first(), /^Share/).click();
  await button(asha, /Repost/).click();
  // Exactly one #tag: '#allmembers' from the first sending must not come along, or the copy would
  // go to the whole zone unasked.
  await expect.poll(() => composer(asha).locator('chosen-tags').innerText()).toBe('#roundtheworld');

  // Followers can be reached only where there are some.
  const esther = await app.member('esther@example.org');
  const offered = async (leader: Page, zone: string) => {
    await title(leader).fill('Who brings the #pump');
    await pressSend(leader);
    await button(leader, zone).click();
    // Both offers appear together, so waiting for this one gives the count of the other a meaning;
    // `count()` itself doesn't wait.
    await button(leader, '#allmembers').waitFor();
    return button(leader, '#allfollowers').count();
  };
  // The leaders differ only in their zones. The first has followers to offer, the second has none,
  // so the button must be missing there.
  expect(await offered(gurpreet, 'Sunday Riders')).toBe(1);
  expect(await offered(esther, 'Design Circle')).toBe(0);
});

it('a card that is shared again names who wrote it and keeps the text', async () => {
  const [asha, ravi] = await Promise.all([app.member('asha@example.org'), app.member('ravi@example.org')]);
  // Found by its name, which hides the helper of the same name inside this test.
  const title = composer(asha).getByRole('textbox', { name: 'What say you?' });
  await title.fill('Half a thought');
  // An unfinished word that has to be set aside with the draft and return with it at the end.
  await tagField(asha).fill('hal');
  await button(card(asha, 'The lake path is open again').last(), /^Share/).click();
  await button(asha, /Repost/).click();
  await composer(asha).getByText('Originally posted by @Meera Nair').waitFor();
  // The shared card begins with an empty field; 'hal' belongs to the draft and must not mix with
  // it.
  expect(await tagField(asha).inputValue()).toBe('');
  await sendTo(asha);
  // Once the shared card is out, the composer gives the draft back.
  await expect.poll(() => title.inputValue()).toBe('Half a thought');
  await card(asha, 'Originally posted by').filter({ hasText: 'The lake path' }).first().waitFor();

  await ravi.reload();
  await card(ravi, 'The lake path is open again')
    .filter({ hasText: /Originally posted by.*@Meera Nair/ })
    .waitFor();

  // From another page the card goes to a new home timeline, and what was written on the former one with it.
  await button(asha, 'Card options').first().click();
  await button(asha, 'Show related cards').click();
  await asha
    .locator('page-viewby-hash-topics')
    .getByRole('button', { name: /^Share/ })
    .first()
    .click();
  await button(asha, /Repost/).click();
  // PREV gives the shared card up without sending it, and the draft has to come back on the new
  // page too.
  await button(asha, 'PREV').click();
  await expect.poll(() => title.inputValue()).toBe('Half a thought');
  await title.focus();
  // The word was typed on the former page. The title gets the focus first because the #tag field
  // is drawn only in an open composer.
  expect(await tagField(asha).inputValue()).toBe('hal');
});

it('a discovery card that is shared again leads its readers to the discoveries', async () => {
  const ravi = await app.member('ravi@example.org');
  await button(ravi, 'Search').click();
  await ravi.getByRole('searchbox').fill('worth a detour');
  await ravi.keyboard.press('Enter');
  await button(card(ravi, 'Small museums'), /^Share/)
    .last()
    .click();
  await button(ravi, /Repost/).click();
  await sendTo(ravi);
  const shared = card(ravi, 'Small museums').filter({ hasText: 'Originally posted by' }).first();
  const page = await shared.getByRole('link', { name: /small-museums$/ }).getAttribute('href');
  // Fetched by the test itself and not in the browser, so the link has to be a full address that
  // works outside the app.
  expect(await (await fetch(page!)).text()).toContain('The typewriter room');
});

it('a card to share again waits on the home page when the member leaves the one where it was begun', async () => {
  const asha = await app.member('asha@example.org');
  await title(asha).fill('My own news');
  await button(asha, /^Notifications/)
    .first()
    .click();
  await button(asha, /^Leela Krishnan replied/)
    .first()
    .click();
  await button(asha.getByRole('article').first(), /^Share/).click();
  await button(asha, /Repost/).click();
  // The composer has opened for the shared card where it was begun; only from here on is there
  // something to carry home.
  await button(composer(asha), 'PREV').waitFor();
  // Two steps back, first to the notifications and then home. The card has to survive both.
  await pressBack(asha);
  await asha.getByRole('heading', { name: 'Notifications' }).waitFor();
  await pressBack(asha);
  await composer(asha).getByText('Originally posted by').waitFor();
  // Giving the shared card up uncovers the draft that was there first.
  await button(composer(asha), 'PREV').click();
  await expect.poll(() => title(asha).inputValue()).toBe('My own news');
});

it('a card takes its photo and document along, also when somebody else shares it again', async () => {
  const [asha, ravi] = await Promise.all([app.member('asha@example.org'), app.member('ravi@example.org')]);
  for (const [way, name, mimeType, buffer] of [
    ['Photo', 'lake.jpg', 'image/jpeg', asTaken(await asha.screenshot({ type: 'jpeg' }))],
    ['File', 'way there.txt', 'text/plain', Buffer.from('left, then right')],
  ] as const) {
    // The buttons for attaching show in an open composer, and the focus opens it.
    await title(asha).focus();
    await button(composer(asha), 'Attach').click();
    const chooser = asha.waitForEvent('filechooser');
    await button(asha, way).click();
    await (await chooser).setFiles([{ name, mimeType, buffer }]);
    // The button to remove it appears when the upload is through. Going on earlier could send the
    // card without its attachment.
    await button(composer(asha), way === 'Photo' ? 'Remove picture' : 'Remove file').waitFor();
  }
  await write(asha, 'Where we meet');
  await sendTo(asha);
  await card(asha, 'Where we meet').waitFor();

  await ravi.reload();
  await button(card(ravi, 'Where we meet'), /^Share/).click();
  await button(ravi, /Repost/).click();
  await sendTo(ravi);
  const again = card(ravi, 'Where we meet').filter({ hasText: '@Asha Menon' });
  // The file was picked as 'way there.txt'; the blank is taken out of its name on the way.
  await button(again, 'waythere.txt').waitFor();
  const photo = button(again, 'Picture 1').locator('img').last();
  // The photo has to arrive lying on its side, turned as its facts demanded. As the facts
  // themselves are gone by then, the picture must have been turned and not merely marked.
  await expect.poll(() => photo.evaluate((img: HTMLImageElement) => img.naturalWidth > img.naturalHeight)).toBe(true);
  const bytes = await (await fetch((await photo.getAttribute('src'))!)).text();
  // The bytes are read as text only to search them for plain letters. The photo must still be a
  // JPEG, but with neither the Exif part nor the owner's name in it.
  expect(bytes).toMatch(/JFIF/);
  expect(bytes).not.toMatch(/Exif|Asha/);
});

/** A photo as a phone writes it: to be turned by a quarter, and with a word about its owner. */
function asTaken(photo: Buffer): Buffer {
  const facts = [
    'ffe1 0039 457869660000', // a part of 57 bytes: Exif
    '4d4d 002a 00000008 0002', // two facts
    '0112 0003 00000001 0006 0000', // turned
    '013b 0002 0000000b 00000026 00000000', // 11 letters behind these numbers: the owner
  ];
  // Ten letters and a closing zero byte make the 11 that the numbers above announce. Another name
  // of a different length needs both that number and the 57 changed.
  const owner = Buffer.from('Asha Menon\0');
  // The new part goes right behind the first two bytes, with which every JPEG begins, and the rest
  // of the photo follows untouched. The blanks in the table are for reading only and have to go,
  // since `Buffer.from` stops decoding hex at the first character that isn't a digit.
  return Buffer.concat([
    photo.subarray(0, 2),
    Buffer.from(facts.join('').replaceAll(' ', ''), 'hex'),
    owner,
    photo.subarray(2),
  ]);
}

it('a card found by a search opens the composer when it is shared again', async () => {
  const asha = await app.member('asha@example.org');
  await button(asha, 'Search').first().click();
  await asha.getByRole('searchbox').fill('courtyard school');
  await asha.keyboard.press('Enter');
  await button(card(asha, 'Finished: a courtyard school').last(), /^Share/).click();
  await button(asha, /Repost/).click();
  await composer(asha).getByText('Originally posted by @Fatima Sheikh').waitFor();
  await button(composer(asha), 'PREV').click();
  // No draft existed, so giving the shared card up must leave the title empty and nothing of the
  // shared text in it.
  expect(await title(asha).inputValue()).toBe('');
});

it('a showcase goes into a zone as it is, and leaves the card being written alone', async () => {
  const asha = await app.member('asha@example.org');
  const repost = async () => {
    await button(card(asha, 'kitchen garden on a balcony').first(), /^Share/).click();
    await button(asha, /Repost/).click();
  };
  await title(asha).fill('Still thinking');
  await button(asha, 'Search').first().click();
  await asha.getByRole('searchbox').fill('kitchen garden on a balcony');
  await asha.keyboard.press('Enter');
  await repost();
  // Turned down once and then begun again: cancelling must not block the second try.
  await button(asha, 'Cancel').click();
  await repost();
  await button(asha, 'Reading Room').click();
  await button(asha, 'Send').click();
  // The message names the zone that the showcase went to. No composer was involved, so the draft
  // from the beginning has to be unchanged.
  await button(asha, 'Reading Room (Tap to open)').waitFor();
  await button(asha, 'CLOSE').click();
  expect(await title(asha).inputValue()).toBe('Still thinking');
});

describe('what greets the member above the feed', () => {
  it('stays away once it is closed: for this run, or for good', async () => {
    const dev = await app.newcomer('dev@example.org');
    const prompt = (name: string) => dev.getByRole('region', { name });
    await button(prompt('Who is missing here?'), 'Close').click();
    await button(dev, 'OK').click();
    await prompt('Who is missing here?').waitFor({ state: 'detached' });
    await button(prompt('Two things worth knowing'), 'Close').click();
    // This box is the difference between the two: the first notice is closed without it and
    // returns after the reload, the second must stay away.
    await dev.getByRole('checkbox', { name: /show this again/ }).check();
    await button(dev, 'OK').click();
    await prompt('And the second').waitFor({ state: 'detached' });
    // A reload cuts off requests that are under way, and with them the choice just made, so they
    // have to finish first.
    await untilQuiet(dev);

    await dev.reload();
    // The notice that does return is awaited first; right after a reload both would be missing
    // simply because nothing is drawn yet.
    await prompt('Who is missing here?').waitFor();
    await expect.poll(() => prompt('Two things worth knowing').count()).toBe(0);
  });

  it('asks for topics, and where new ones belong', async () => {
    const dev = await app.newcomer('dev@example.org');
    const asked = 'What could you talk about for an hour?';
    // The real answer is fetched and its first card rewritten into an open question without
    // options, so the test depends neither on the stored cards nor on their number.
    await dev.route('**/qcard/list', async route => {
      const answer = await (await route.fetch()).json();
      const [card] = answer.data.qcards;
      await route.fulfill({
        json: { data: { qcards: [{ ...card, title: asked, qcard_type: 'BLANK', options: [] }] } },
      });
    });
    await dev.reload();
    const question = dev.getByRole('region', { name: asked });
    // A comma and a blank both end a topic, and the single letter between them is no topic. The
    // last blank finishes 'lighthouses'.
    await question.getByRole('textbox').pressSequentially('beekeeping,a lighthouses ');
    await button(question, 'Done').click();
    // A #tag that is new needs a place among the subjects before DONE.
    await dev.getByRole('group', { name: '#lighthouses' }).getByRole('button', { name: 'life' }).click();
    await button(dev, 'DONE').click();
    await question.waitFor({ state: 'detached' });
    await dev.getByRole('group', { name: '#lighthouses' }).waitFor({ state: 'detached' });

    await title(dev).focus();
    await tagField(dev).fill('lightho');
    // Part of the word is enough to have it suggested, so the new #tag is known to the composer
    // without a reload.
    await button(composer(dev), '#lighthouses').waitFor();
  });
});

it('what is attached slowly stays with the text it was picked for', async () => {
  const asha = await app.member('asha@example.org');
  /** Picks a file whose upload goes on only when it is told to, and no longer waits for it. */
  const attach = async (way: string, upload: string | RegExp, buffer: Buffer = Buffer.from('some bytes')) => {
    let goOn = () => {};
    // The function given to a promise runs at once, so `goOn` is already the real one when the
    // route below is set. The empty one before it only satisfies the type checker.
    const told = new Promise<void>(resolve => (goOn = resolve));
    // The request is held until `goOn` is called. A caller that never calls it leaves the upload
    // hanging.
    await asha.route(upload, route => told.then(() => route.continue()), { times: 1 });
    await button(composer(asha), 'Attach').click();
    const chooser = asha.waitForEvent('filechooser');
    await button(asha, way).click();
    const mimeType = { File: 'text/plain', Photo: 'image/png', Video: 'video/mp4' }[way]!;
    await (await chooser).setFiles([{ name: 'slow', mimeType, buffer }]);
    const indicator = asha.locator('ion-loading, page-popup-progressbar');
    // The indicator shows that the upload has begun. The back button then closes only the
    // indicator, and the member can go on writing while the file is under way.
    await indicator.waitFor();
    await pressBack(asha);
    await indicator.waitFor({ state: 'detached' });
    return goOn;
  };

  await write(asha, 'Without its plan');
  const goOnWithPlan = await attach('File', '**/util/upload_url/create');
  // The card goes out while its file is still held, so the file has no card left to join when it
  // arrives.
  await sendTo(asha);
  await card(asha, 'Without its plan').waitFor();

  await write(asha, 'For others');
  // Waiting starts before the upload is let go, as its answer could come at once. The file thus
  // arrives while the next card is being written.
  const planIsThere = asha.waitForResponse(answer => answer.request().method() === 'PUT');
  goOnWithPlan();
  await planIsThere;
  const filmIsThere = asha.waitForResponse(/MerrowVidoes%2F[^?]+$/);
  (await attach('Video', /MerrowVidoes/))();
  await filmIsThere;
  // This one still belongs to the card being written.
  (await attach('Photo', '**/util/upload/images', await asha.screenshot()))();
  await button(composer(asha), 'Remove picture').waitFor();
  // Counts what is attached but not the #tags, whose buttons read 'Remove #…'. One is left, the
  // picture: the plan of the first card has not slipped into this one.
  await expect.poll(() => button(composer(asha), /^Remove [^#]/).count()).toBe(1);
});
