/*
 * Drives the app in a browser as members of one community and checks what happens to a card when
 * they like, answer, vote, rate, edit, remove or share it. The tests share `app`, which opens a
 * page for a member and gives direct access to the database. Cards are found by part of their
 * title, and the small helpers below narrow that down to a button or a box. Results are read from
 * the page that acted or from another member's, mostly from the accessible names of buttons. Those
 * hold exact counts, so they depend on the community's data.
 */
import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { community } from './support/community.ts';
import { liveLine } from './support/live-line.ts';
import { pressBack, tapFor } from './support/phone.ts';

const app = community();

/**
 * Parts of titles, not whole ones: they are matched as substrings of a card's text, wrapped in `%`
 * for the database, and `LAKE` is also used as the beginning of a title.
 */
const LAKE = 'The lake path is open again';
const COFFEE = 'Where do you get filter coffee';
const CHART = 'How clear is this chart';
const MEETUP = 'Our next meet-up';

/**
 * A locator is looked up anew whenever it is used, so it survives a redrawn card. The text may
 * stand anywhere in the card, its comments included, and upper and lower case count as the same.
 */
const card = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title });
/**
 * A string matches a part of the name, so "Send" or "Like, 2" need not be all of it. Where the end
 * matters, as with the votes of a poll, a pattern with `$` is passed instead.
 */
const button = (page: Page, title: string, name: string | RegExp) => card(page, title).getByRole('button', { name });
/**
 * Searches the whole page, since questions and menus stand outside the card. The exact match tells
 * "Ok" from "OK", and both occur in the app's messages.
 */
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const alert = (page: Page) => page.getByRole('alertdialog');

async function answer(page: Page, title: string, text: string): Promise<void> {
  await card(page, title).getByRole('textbox').fill(text);
  // An impatient finger sends it once all the same.
  await button(page, title, 'Send').dblclick();
}

/** Refuses the next request to this address as the server would. */
async function refuseOnce(page: Page, path: string): Promise<void> {
  // After one refusal the route is used up, and the next request reaches the server. That is what
  // lets a test send the same thing again and see it succeed. The path has to be the end of the
  // address, and a `*` in it stands for one segment.
  const refusal = { status: 400, json: { status: 0, error: { message: 'Not today' } } };
  await page.route(`**${path}`, route => route.fulfill(refusal), { times: 1 });
}

async function option(page: Page, title: string, choice: string): Promise<void> {
  // The choice is looked for on the page and not in the card, because the menu isn't part of the
  // card that opened it.
  await tapFor(button(page, title, 'Card options'), page.getByRole('button', { name: choice, exact: true }));
  await tap(page, choice);
}

describe('what members do with a card', () => {
  it('reaches the others at once', async () => {
    const asha = await app.member('asha@example.org');
    await card(asha, LAKE).waitFor();
    const gurpreet = await app.member('gurpreet@example.org');

    // Gurpreet's like is already among the two, so his first tap takes it back and the second
    // restores it: 2, 1, 2. Asha's page was open before and isn't reloaded, so the new count has
    // to come to her.
    await button(gurpreet, LAKE, 'Like, 2').click();
    await button(asha, LAKE, 'Like, 1').waitFor();
    await button(gurpreet, LAKE, 'Like, 1').click();
    await button(asha, LAKE, 'Like, 2').waitFor();

    await answer(asha, LAKE, 'I bring “tea”');
    await button(gurpreet, LAKE, 'Comments, 2').waitFor();
    // Typed with curly quotes, the text is expected with straight ones.
    await card(gurpreet, LAKE).getByText('I bring "tea"').first().waitFor();

    // Before the vote the option's name ends with its text; afterwards the number of votes
    // follows, hence `brass$` here and `brass 12$` below.
    await button(gurpreet, COFFEE, /brass$/).click();
    expect(await alert(gurpreet).textContent()).toContain('Asha Menon wrote:');
    await tap(gurpreet, 'VOTE');
    await button(asha, COFFEE, /brass 12$/).waitFor();
    // Together the bars are as long as one row: each shows a share of all votes.
    const bars = card(asha, COFFEE).locator('poll-options i');
    // The style holds a text with a unit, from which `parseFloat` takes the number. Three options
    // with equal votes would give 33.33 each, and the sum is compared with a small tolerance
    // because of such fractions.
    const lengths = await bars.evaluateAll(bars => bars.map(bar => parseFloat((bar as HTMLElement).style.inlineSize)));
    expect(lengths.reduce((sum, length) => sum + length, 0)).toBeCloseTo(100);

    // In a poll a written answer first brings up a question. Posted as an answer, it becomes an
    // option of its own that starts with one vote.
    await answer(gurpreet, COFFEE, 'The night train to Amritsar');
    await tap(gurpreet, 'Post as answer');
    await button(asha, COFFEE, /Amritsar 1$/).waitFor();
  });

  it('shows also when nobody could tell of it: after a gap in the live line, and to who comes back', async () => {
    const asha = await app.member('asha@example.org');
    const line = await liveLine(asha);
    await card(asha, CHART).waitFor();
    // "Like, 5" splits at the space into "Like," and "5", and the second part becomes the number.
    const shown = async () => Number((await button(asha, CHART, /^Like, /).getAttribute('aria-label'))!.split(' ')[1]);
    const likes = await shown();
    // Writes past the server, so no request tells it of the like. The two tables are joined
    // without a condition; the title and the email narrow the pairs down to one card and one
    // member, which adds one row.
    const like = (member: string) =>
      app.db.run(
        `INSERT INTO card_reactions SELECT cards.id, members.id, 'LIKE' FROM cards, members WHERE title LIKE ? AND email = ?`,
        [`%${CHART}%`, `${member}@example.org`],
      );

    // The like has to fall between the cut and the mending: the page can then learn of it only by
    // asking again once the line is back. The second like comes with the line intact, and it is
    // the event of returning to the page that must make it ask.
    const mend = await line.cut(app.db.value('SELECT channel FROM cards WHERE title LIKE ?', [`%${CHART}%`]));
    like('member7');
    mend();
    await expect.poll(shown).toBe(likes + 1);
    like('member8');
    await asha.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await expect.poll(shown).toBe(likes + 2);
  });

  it('leads from its latest comments to the conversation, and from a link in them to where that leads', async () => {
    const meera = await app.member('meera@example.org');
    // Set on the context, because the link opens a new page, and a route of Meera's page wouldn't
    // catch the first request of that one.
    await meera.context().route('https://example.org/**', route => route.fulfill({ body: 'The way' }));
    await answer(meera, LAKE, 'Here: https://example.org/map');
    const latest = card(meera, LAKE).locator('latest-comments');
    // The waiting starts before the click, or the popup could be there before anybody listens.
    const opened = meera.waitForEvent('popup');
    await latest.getByRole('link', { name: 'example.org' }).click();
    expect((await opened).url()).toBe('https://example.org/map');
    await latest.getByRole('button', { name: 'Here:' }).click();
    await meera.getByRole('heading', { level: 1, name: LAKE }).waitFor();
  });

  it('of two quick taps the later one counts', async () => {
    const meera = await app.member('meera@example.org');
    // The pattern leaves out the count, which changes with the taps, so the same locator fits
    // throughout.
    const like = button(meera, MEETUP, /^Like/);
    // Both in the same place, also when the cards above still grow.
    await like.evaluate((one: HTMLElement) => [one, one].forEach(tapped => tapped.click()));
    await expect.poll(() => like.getAttribute('aria-pressed')).toBe('false');
    await like.click();
    await button(meera, MEETUP, 'Like, 1').waitFor();
    // What the page shows after a tap may be its own guess; after a reload it comes from the
    // server.
    await meera.reload();
    await expect.poll(() => like.getAttribute('aria-pressed')).toBe('true');
    await button(meera, MEETUP, 'Like, 1').waitFor();
  });
});

describe('when the server refuses', () => {
  it('an answer returns to its box and can be sent again', async () => {
    const ravi = await app.member('ravi@example.org');
    await refuseOnce(ravi, '/story/post/response/create');
    // The double tap matters here too: the refusal holds for one request, so a second one would
    // get through and the answer would be posted in spite of the message.
    await answer(ravi, LAKE, 'Wait for me');
    expect(await alert(ravi).textContent()).toContain('Not today');
    await tap(ravi, 'Ok');
    expect(await card(ravi, LAKE).getByRole('textbox').inputValue()).toBe('Wait for me');
    await button(ravi, LAKE, 'Send').click();
    await card(ravi, LAKE).getByText('Wait for me').first().waitFor();
    expect(await card(ravi, LAKE).getByRole('textbox').inputValue()).toBe('');
  });

  it('a vote is taken back', async () => {
    const asha = await app.member('asha@example.org');
    await refuseOnce(asha, '/story/poll/response/create');
    const market = button(asha, COFFEE, /old market/);
    // Read before the tap, so that the whole text, votes included, can be compared once the vote
    // is undone.
    const before = await market.textContent();
    await market.click();
    await tap(asha, 'VOTE');
    await alert(asha).filter({ hasText: 'Not today' }).waitFor();
    await tap(asha, 'Ok');
    expect(await market.textContent()).toBe(before);
    expect(await market.getAttribute('aria-pressed')).toBe('false');
  });

  it('a card that could not be deleted stays', async () => {
    const asha = await app.member('asha@example.org');
    await refuseOnce(asha, '/story/*/delete');
    await option(asha, MEETUP, 'Delete card');
    await alert(asha).filter({ hasText: 'Something went wrong' }).waitFor();
    await tap(asha, 'OK');
    await card(asha, MEETUP).waitFor();
  });
});

it('a rating is confirmed on its own page, sent with its text, and opens the results', async () => {
  const asha = await app.member('asha@example.org');
  const slider = card(asha, CHART).getByRole('slider', { name: 'Rating' });
  // From here the test can move the page's time, so the delay before the question needn't be
  // waited for. A tap 8 px from the left edge of the slider means 0, which must count as a rating
  // and not as none.
  await asha.clock.install();
  await slider.tap({ position: { x: 8, y: 22 } });
  await asha.clock.fastForward(2000);
  expect(await alert(asha).textContent()).toContain('You rated: 0 out of 10');
  await tap(asha, 'Cancel');

  await card(asha, CHART).getByRole('textbox').fill('Fog with a view');
  // However slow the phone is, the member is on the other page before the question would come.
  await asha.clock.pauseAt(await asha.evaluate(() => Date.now() + 1000));
  await slider.fill('3');
  await asha.getByRole('button', { name: /^Chats/ }).click();
  const chats = asha.getByRole('heading', { name: 'Chats' });
  // Time stands still now, and the change of pages needs some. Each attempt grants 50 ms and looks
  // again, so no more passes than the change takes.
  await expect.poll(() => asha.clock.runFor(50).then(() => chats.isVisible())).toBe(true);
  // As much time as brought the question up before, but now spent on another page, where it must
  // not appear. It waits for the member to come back.
  await asha.clock.runFor(2000);
  await expect.poll(() => alert(asha).count()).toBe(0);
  await asha.clock.resume();
  await pressBack(asha);
  await tap(asha, 'Cancel');
  // Without a number before the slash there is no rating: cancelling takes back the 3, and the
  // text with it.
  await expect.poll(() => slider.getAttribute('aria-valuetext')).toBe('/10');
  expect(await card(asha, CHART).getByRole('textbox').inputValue()).toBe('');

  await card(asha, CHART).getByRole('textbox').fill('Clear to me');
  await slider.fill('9');
  expect(await alert(asha).textContent()).toContain('You rated: 9 out of 10');
  await tap(asha, 'Confirm');
  await card(asha, CHART).getByText('9/10').waitFor();
  await card(asha, CHART).getByText('Clear to me').first().waitFor();
});

describe('the menu of a card', () => {
  it('edits an own card for everybody, mentions included, and deletes it', async () => {
    const noor = await app.member('noor@example.org');
    const lakshmi = await app.member('lakshmi@example.org');
    await card(lakshmi, 'Nine Spoons of Salt').waitFor();
    await option(noor, 'Nine Spoons of Salt', 'Edit Card');
    const title = noor.getByRole('textbox', { name: 'What say you?' });
    // The form must have received the old title first; filled earlier, the new one could be
    // overwritten by it.
    await expect.poll(() => title.inputValue()).toContain('Nine Spoons of Salt');
    await title.fill('“Nine Spoons of Salt”, read twice');
    await noor.getByRole('textbox', { name: 'Got more to share?' }).fill('Lent to me by @');
    const candidate = noor.getByRole('option').first();
    // Who is offered first depends on the data, so the name is read from the list and looked for
    // later as a mention on both phones.
    const friend = (await candidate.textContent())?.trim();
    await candidate.click();
    await tap(noor, 'Update');
    for (const phone of [noor, lakshmi]) {
      const edited = card(phone, '"Nine Spoons of Salt", read twice');
      await edited.getByRole('button', { name: `@${friend}`, exact: true }).waitFor();
    }

    await option(noor, 'read twice', 'Delete card');
    await alert(noor).filter({ hasText: 'You deleted this card successfully' }).waitFor();
    await tap(noor, 'Ok');
    await card(noor, 'read twice').waitFor({ state: 'detached' });
  });

  it("takes somebody else's card out of the feed", async () => {
    const ben = await app.member('ben@example.org');
    await option(ben, COFFEE, 'Remove from my feed');
    await alert(ben).filter({ hasText: 'You removed this card successfully' }).waitFor();
    await tap(ben, 'OK');
    await card(ben, COFFEE).waitFor({ state: 'detached' });
    await option(ben, LAKE, 'Report offensive content');
    await card(ben, LAKE).waitFor({ state: 'detached' });
    await tap(ben, 'OK');
    await ben.reload();
    // Without a card on the page the count below would be 0 at once and prove nothing.
    await ben.getByRole('article').first().waitFor();
    await expect.poll(() => card(ben, COFFEE).or(card(ben, LAKE)).count()).toBe(0);
  });
});

it('a topic narrows the feed, and can be followed from there', async () => {
  const ravi = await app.member('ravi@example.org');
  await button(ravi, COFFEE, '#food').click();
  await ravi.getByRole('heading', { name: '#food' }).waitFor();
  await card(ravi, LAKE).waitFor({ state: 'detached' });
  await tap(ravi, '- Unfollow');
  await tap(ravi, '+ Follow');
  // The refused attempt has to leave the topic followed, so the button offers "- Unfollow" again.
  await refuseOnce(ravi, '/user/hashtags/unfollow');
  await tap(ravi, '- Unfollow');
  await ravi.getByText('Sorry, something went wrong!').waitFor();
  await ravi.getByRole('button', { name: '- Unfollow' }).waitFor();
  await tap(ravi, 'CLOSE');
  await card(ravi, LAKE).waitFor();

  // Other #tags, other cards: the feed under the filter is read again, each time.
  await button(ravi, COFFEE, '#food').click();
  // Both waits begin together with their taps, so a quick answer isn't missed. The filter is
  // closed after the server has confirmed the change, and closing it must ask for the first page
  // again.
  await Promise.all([ravi.waitForResponse(/\/hashtags\/unfollow$/), tap(ravi, '- Unfollow')]);
  await Promise.all([ravi.waitForRequest(/\/me\/feed\?page=1&/), tap(ravi, 'CLOSE')]);
});

it('only a card that may be shared says so', async () => {
  const asha = await app.member('asha@example.org');
  await asha.route('**/me/feed?page=1&*', async route => {
    const answer = await (await route.fetch()).json();
    // Sets the mark on all stories of the first page, so the outcome doesn't depend on the data:
    // false for the lake path, true for the others. The reload is needed because the feed was
    // already read without it.
    for (const { feed, user } of answer.data.stories) user.shareable = !feed.title.startsWith(LAKE);
    await route.fulfill({ json: answer });
  });
  await asha.reload();
  await button(asha, COFFEE, /^Share/).waitFor();
  // Shows that the card is there with its buttons, so that the missing "Share" isn't just a
  // missing card.
  expect(await button(asha, LAKE, /^Comments/).count()).toBe(1);
  expect(await button(asha, LAKE, /^Share/).count()).toBe(0);
});

it('what can be attached is offered beside the button, also in the middle of a small phone', async () => {
  const asha = await app.member('asha@example.org', { viewport: { width: 375, height: 667 } });
  const attach = (await button(asha, COFFEE, 'Attach').elementHandle())!;
  await attach.evaluate(clip => clip.scrollIntoView({ block: 'center' }));
  await attach.click();
  const photo = (await asha.getByRole('dialog').getByRole('button', { name: 'Photo' }).boundingBox())!;
  // Both places are measured from the top of the screen, so a greater `y` means that the choice
  // stands lower than the top of the button.
  expect(photo.y).toBeGreaterThan((await attach.boundingBox())!.y);
});

it('a card leaves the community by the ways that a browser has, and is counted', async () => {
  // Held sideways, where there is no room for them beside the button
  const screen = { width: 844, height: 390 };
  const meera = await app.member('meera@example.org', { viewport: screen });
  const share = async (channel: string) => {
    await button(meera, LAKE, /^Share/).click();
    await tap(meera, 'Share Externally');
    // The menu before this one may still be closing.
    const ways = meera.getByRole('dialog').filter({ has: meera.getByRole('button', { name: channel, exact: true }) });
    // The lowest button has to end above the screen's edge: one at 340 with a height of 44 ends at
    // 384 and fits into 390.
    const last = (await ways.getByRole('button').last().boundingBox())!;
    expect(last.y + last.height).toBeLessThan(screen.height);
    await tap(meera, channel);
  };
  await meera.context().route('https://wa.me/**', route => route.fulfill({ body: 'Outside' }));
  const [outside] = await Promise.all([meera.waitForEvent('popup'), share('Whatsapp')]);
  // A popup may be reported before it has reached its address, which is read next.
  await outside.waitForURL('https://wa.me/**');
  const text = new URL(outside.url()).searchParams.get('text');
  expect(text).toMatch(/^Shared via WhatsApp from .+: http.+\?id=\w+&campaign=whatsapp$/);
  await outside.close();
  await button(meera, LAKE, 'Share, 1').waitFor();
  await share('Instagram');
  expect(await alert(meera).textContent()).toContain('Instagram app not installed in your mobile');
  await tap(meera, 'OK');
  // The attempt that failed must not be counted: it is still the one share from before.
  await button(meera, LAKE, 'Share, 1').waitFor();
});
