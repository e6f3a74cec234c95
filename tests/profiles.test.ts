/*
 * Drives profiles in a real browser through Playwright: a member switches to the mask and back,
 * edits the card, looks at and blocks others, and narrows a profile to one #tag. Tests open pages
 * by signing a member in through the shared `app` and then act by role and visible name, so a
 * changed label breaks them. Trouble is staged by intercepting requests, and an interception has
 * to stand before the tap that sends the request. Most steps end by waiting for something visible,
 * because the next step relies on that page or state being there.
 */
import type { Locator, Page, Request, Route } from 'playwright-core';
import { expect, it } from 'vitest';
import { toBase64 } from '../src/text/encode.ts';
import { community } from './support/community.ts';
import { askAs, breakOff, goBack, loseAnswer, pressBack } from './support/phone.ts';

const app = community();

const RECONNECT = 'Connection dropped';
/**
 * `exact` counts for plain strings only; Playwright ignores it when the name is a pattern. With
 * `first()` a name that occurs on several cards or stacked pages doesn't stop the test, but takes
 * the earliest in the document.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).first();
const card = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title }).first();
/**
 * The name is matched as a part, so without a state this finds the switch whether it is on or off.
 * With 'ON' or 'OFF' it resolves only once the switch has changed its name, which is how the tests
 * wait for a change of identity.
 */
const maskSwitch = (page: Page, state = '') => page.getByRole('switch', { name: `MASK ${state}` });

async function openProfile(page: Page): Promise<void> {
  await button(page, 'Menu').click();
  await button(page, 'My Profile').click();
  // Callers use the switch or the card at once, so the function returns only when the page has
  // drawn them.
  await maskSwitch(page).waitFor();
}

async function search(page: Page, text: string): Promise<void> {
  await button(page, 'Search').click();
  await page.getByRole('searchbox').fill(text);
  await page.keyboard.press('Enter');
}

async function refuse(page: Page, path: string, message: string): Promise<void> {
  const refusal = { status: 400, json: { status: 0, error: { message } } };
  // `times: 1` lets the next request to the same path through to the server. That is why a test
  // can refuse an action and then simply repeat it, without removing the route.
  await page.route(path, route => route.fulfill(refusal), { times: 1 });
}

/** Closes the alert that says so. */
async function understand(page: Page, message: string): Promise<void> {
  // Filtering by the message makes this a check as well: an alert with other words is not closed,
  // and the step times out.
  const alert = page.getByRole('alertdialog').filter({ hasText: message });
  await alert.getByRole('button', { name: /^ok$/i }).click();
  // A closing alert can still cover the page and catch the next tap, so it has to be gone first.
  await alert.waitFor({ state: 'detached' });
}

/** Everything that the app has sent as the mask. */
function sentMasked(page: Page): string[] {
  // The array is returned empty and filled later by the listener. It holds only what is sent after
  // this call, so call it before the actions in question and read it after them.
  const sent: string[] = [];
  page.on('request', request => {
    if (request.method() === 'POST' && request.headers()['token']?.startsWith('mask.'))
      sent.push(new URL(request.url()).pathname);
  });
  return sent;
}

it('what was begun as the member never goes out as the mask', async () => {
  const kavya = await app.member('kavya@example.org');
  const sent = sentMasked(kavya);

  // A reply, and the mask in the same moment: if the reply was quicker, it is Kavya's
  await openProfile(kavya);
  const own = card(kavya, 'You are allowed to ask');
  const box = own.getByRole('textbox');
  await box.fill('It is me, Kavya');
  // Both clicks happen in one piece of script, so no answer from the server can be handled between
  // them. Two separate Playwright clicks would leave time for the reply to finish and the race
  // would never be tried.
  await kavya.evaluate(() => {
    const page = document.querySelector('page-your-profile')!;
    // The page has a reply box under several cards; the one with text in it is the one filled
    // above.
    const replyBox = [...page.querySelectorAll('reply-box')].find(box => box.querySelector('textarea')?.value)!;
    replyBox.querySelector<HTMLElement>('[aria-label=Send]')!.click();
    page.querySelector<HTMLElement>('[role=switch]')!.click();
  });
  await maskSwitch(kavya, 'ON').waitFor();
  await maskSwitch(kavya).click();
  await maskSwitch(kavya, 'OFF').waitFor();
  // Two outcomes are right: the reply went out as Kavya and stands in the card, or it was held
  // back and still stands in the box. Joining both texts accepts either and fails only if her
  // words have vanished.
  await expect.poll(async () => (await box.inputValue()) + (await own.textContent())).toContain('It is me, Kavya');
  // Switching the mask may cause masked posts of its own, so only paths with "story" in them count
  // here.
  expect(sent.filter(path => /story/.test(path))).toEqual([]);

  // A card being edited, and the mask put on from a page above it
  await button(kavya, 'edit').click();
  await kavya.getByRole('textbox', { name: 'Designation' }).fill('Still Kavya');
  await button(kavya, 'edit WORK').click();
  await kavya.getByRole('tab', { name: 'TAGS' }).waitFor();
  // This opens a second profile page above the #tags, which themselves lie above the profile being
  // edited. The mask is put on up here, and going back twice leads to the card with her unsaved
  // text.
  await openProfile(kavya);
  await maskSwitch(kavya).click();
  await maskSwitch(kavya, 'ON').waitFor();
  await goBack(kavya, 'page-your-profile');
  await kavya.getByRole('tab', { name: 'TAGS' }).waitFor();
  await pressBack(kavya);
  await maskSwitch(kavya, 'ON').waitFor();
  // The editing begun as the member has to end by itself: no 'Done' may be left that would save
  // her text under the mask.
  await expect.poll(() => button(kavya, 'Done').count()).toBe(0);
  await button(kavya, 'edit').click();
  await button(kavya, 'Change Pic').click();
  await button(kavya, /, 7$/).click();
  await kavya.getByRole('dialog').getByRole('button', { name: 'Done' }).click();
  // Refused alone, the picture still comes with the rest
  await refuse(kavya, '**/user/profile/image/update', 'Not alone');
  // The wait is set up before the tap, since a request that has already gone out would be missed.
  const saved = kavya.waitForRequest('**/user/profile/update');
  await button(kavya, 'Done').click();
  // `toEqual` compares the whole body. Only the picture may be in it; a designation of 'Still
  // Kavya' would show that the member's text had gone over to the mask.
  expect((await saved).postDataJSON()).toEqual({ profile_image: expect.stringContaining('07.png') });
  await kavya.getByRole('tab', { name: 'HOME' }).waitFor();

  // Her own photo, tapped while she is masked: it only shows
  await search(kavya, 'the whole street came out');
  await card(kavya, 'the whole street came out').getByRole('button', { name: 'Kavya Hegde' }).click();
  await button(kavya, 'Picture').click();
  await kavya.locator('.pswp__img').first().waitFor();
});

it('what lies open below is read again by whoever the member is by then', async () => {
  // Connections are reset on purpose below, and this pattern covers the browser's error text for
  // that.
  app.allow(/ERR_CONNECTION_RESET/);
  const kavya = await app.member('kavya@example.org');
  const thread = kavya.locator('page-comment');
  const comments = { name: /^Comments/ };
  // The thread is opened as the member and stays below the profile page while the identity changes
  // above it.
  await card(kavya, 'The lake path').getByRole('button', comments).click();
  await thread.getByRole('button', { name: 'My Profile' }).click();
  await loseAnswer(kavya, '**/user/toggle');
  // Nor does the profile come. It does so by itself, as soon as it can.
  await kavya.route('**/me/profile', route => route.abort('connectionreset'));
  // One tap has to be enough. The member is told of the dropped connection, yet the switch must
  // reach ON after the profile can be read again, with no second tap.
  await maskSwitch(kavya).click();
  await understand(kavya, RECONNECT);
  await kavya.unroute('**/me/profile');
  await maskSwitch(kavya, 'ON').waitFor();
  await goBack(kavya, 'page-your-profile');
  await thread.getByRole('article').filter({ hasText: 'Slow is my middle name' }).waitFor();
  await thread.getByRole('textbox').fill('Who am I?');
  await thread.getByRole('button', { name: 'Send' }).click();
  // The reply carries the mask's name. The thread was opened before the switch, so this shows that
  // it has taken on the new identity and doesn't write as the former one.
  await thread.getByRole('article').filter({ hasText: 'Who am I?' }).getByText('Marginalia').waitFor();
  await goBack(kavya, 'page-comment');

  // A chat is the mask's alone, and closes
  await button(kavya, 'Meera Nair').click();
  await button(kavya, 'Chats, Meera Nair').click();
  await kavya.locator('page-messages').getByRole('button', { name: 'Meera Nair' }).click();
  await kavya.locator('page-your-profile').getByRole('button', comments).first().click();
  await thread.getByRole('button', { name: 'My Profile' }).click();
  await maskSwitch(kavya).click();
  await maskSwitch(kavya, 'OFF').waitFor();
  // From the top down these are the pages above the chat: profile, comments, profile. The chat
  // comes next and below it Meera's profile, so if the chat has closed, the third step back lands
  // on her heading.
  for (const page of ['page-your-profile', 'page-comment', 'page-your-profile']) await goBack(kavya, page);
  await kavya.locator('page-profile-user').getByRole('heading', { name: 'Meera Nair', exact: true }).waitFor();
  await expect.poll(() => kavya.locator('page-messages').count()).toBe(0);
  await goBack(kavya, 'page-profile-user');

  // So is the list of them
  const chats = kavya.locator('page-chatList');
  await button(kavya, /^Chats/).click();
  await chats.getByText('Night Owl').waitFor();
  // The new chat page and the profile are laid over the list, so the list is hidden when the mask
  // goes on and has to be right when it comes into view again.
  await chats.getByRole('button', { name: 'New chat' }).click();
  await openProfile(kavya);
  await maskSwitch(kavya).click();
  await maskSwitch(kavya, 'ON').waitFor();
  await goBack(kavya, 'page-your-profile');
  await kavya.getByRole('tab', { name: 'PEOPLE' }).waitFor();
  await pressBack(kavya);
  // The mask's own chat is awaited before the member's is counted. A list that is still empty
  // while it loads would otherwise pass as one without 'Night Owl'.
  await chats.getByText('Design Circle').waitFor();
  await expect.poll(() => chats.getByText('Night Owl').count()).toBe(0);
});

it('a member changes everything on the card on a bad line, and others see it', async () => {
  app.allow(/ERR_FAILED|ERR_CONNECTION_RESET/);
  // The card starts with an address that is still to be confirmed, which the form has to show
  // without calling it invalid.
  app.db.run("UPDATE members SET new_email = 'tara@press.company' WHERE email = 'tara@example.org'");
  const [tara, ravi] = await Promise.all([app.member('tara@example.org'), app.member('ravi@example.org')]);
  const field = (name: string) => tara.getByRole('textbox', { name });
  await openProfile(tara);
  await button(tara, 'edit').click();

  await button(tara, 'Edit: User Name').click();
  // Two blanks, not an empty field: a name made of spaces has to be refused like none at all.
  await field('User Name').fill('  ');
  await button(tara, 'Done').click();
  await understand(tara, 'Please enter your name');
  await field('User Name').fill('Tara Fernandes Pinto');
  // Nobody is told off for an address that was accepted once
  const isInvalid = tara.getByText('Invalid email address');
  // `count()` doesn't wait, so the address has to be on the page before the absence of the
  // complaint means anything.
  await tara.getByText('tara@press.company').waitFor();
  expect(await isInvalid.count()).toBe(0);
  await button(tara, 'Edit: Update your email id').click();
  await field('Update your email id').fill('tara');
  await isInvalid.waitFor();
  await field('Update your email id').fill('tara@example.com');
  // A keyboard has letters, and numbers are written in groups
  await field('Mobile number').fill('call me: 98222-0000');
  await tara.getByText('Please enter valid phone number').waitFor();
  expect(await field('Mobile number').inputValue()).toMatch(/^[ 98220-]+$/);
  await field('Mobile number').fill('098222 00001');
  await tara.getByText('Please enter valid phone number').waitFor({ state: 'detached' });
  await button(tara, /^Select gender/).click();
  await tara.getByRole('option', { name: 'Other' }).click();
  await button(tara, /^Select Dob/).click();
  await button(tara, 'OK').click();
  for (const name of ['Designation', 'Company', 'Hobbies']) await field(name).fill(`New ${name}`);
  await button(tara, /^Year of passing/).click();
  await button(tara, 'OK').click();

  // Other dialogs can be open too, so this one is told apart by the search field in it.
  const place = tara.getByRole('dialog').filter({ has: tara.getByRole('searchbox') });
  await button(tara, /^search/).click();
  await button(tara, 'Enter manually').click();
  await place.getByRole('searchbox').fill('koth');
  await button(tara, /^Kothrud/).click();
  await breakOff(tara, '**/user/location/update');
  await place.getByRole('button', { name: 'Done' }).click();
  await understand(tara, RECONNECT);
  // The same button again, with nothing chosen anew: the broken connection must not have cost the
  // place that was picked.
  await place.getByRole('button', { name: 'Done' }).click();
  await button(tara, /^search: Kothrud/).waitFor();

  // The former picture stands there until the new one has been accepted
  const photo = { name: 'me.png', mimeType: 'image/png', buffer: await ravi.screenshot() };
  const picture = tara.locator('page-your-profile member-card img').first();
  // Read before anything is uploaded, so that the refusal further down can be checked against it.
  const former = await picture.getAttribute('src');
  const choosePhoto = async () => {
    // The listener comes before the tap that opens the chooser; the other way round the event
    // could pass unheard and the test would hang.
    const chooser = tara.waitForEvent('filechooser');
    await button(tara, 'Change Pic').click();
    await (await chooser).setFiles(photo);
    await button(tara, 'Confirm').click();
  };
  await refuse(tara, '**/user/profile/image/update', 'Not that one');
  await choosePhoto();
  await understand(tara, 'Not that one');
  expect(await picture.getAttribute('src')).toBe(former);
  // This time no alert is closed afterwards: the upload whose answer got lost has to lead to the
  // new picture without the member's doing.
  await loseAnswer(tara, '**/util/upload/images');
  await choosePhoto();
  await expect.poll(() => picture.getAttribute('src')).toContain('/uploads/');
  await button(tara, 'Done').click();
  await tara.getByRole('tab', { name: 'HOME' }).waitFor();

  await ravi.getByRole('tab', { name: 'PEOPLE' }).click();
  await ravi.getByRole('searchbox').fill('Pinto');
  await button(ravi, /^Tara Fernandes Pinto/).click();
  await ravi.getByRole('heading', { name: "Tara Fernandes Pinto's Profile" }).waitFor();
  const seen = await ravi.locator('member-card').innerText();
  for (const text of ['Other', 'Kothrud', 'New Designation', 'New Company', 'New Hobbies']) {
    expect(seen).toContain(text);
  }
  // Her number begins with 98222. It was saved with the rest, but other members must not get to
  // see it.
  expect(seen).not.toContain('98222');
  await ravi.locator('member-card img[src*="/uploads/"]').waitFor();
});

it('nothing typed on the card is lost by a look elsewhere, a refusal or a lost answer', async () => {
  app.allow(/ERR_FAILED|ERR_CONNECTION_RESET/);
  const esther = await app.member('esther@example.org');
  const field = (name: string) => esther.getByRole('textbox', { name });
  // Later two profile pages lie on top of each other, and `last()` is the upper one. A locator is
  // looked up at each use, so this one line serves before and after.
  const done = esther.locator('page-your-profile').last().getByRole('button', { name: 'Done' });

  // What the phone knows shows without an answer
  await esther.route('**/me/profile', route => route.abort());
  await openProfile(esther);
  await esther.getByRole('heading', { name: 'Esther Mathew' }).waitFor();
  await button(esther, 'edit').click();
  for (const name of ['Designation', 'Company']) await field(name).fill(`New ${name}`);
  // On her other phone she has changed something else.
  const onOtherPhone = await askAs(esther, app.url);
  // The phone in the test can't learn of this change, since its profile requests fail. 'Other' is
  // expected at the end, so saving here may send only what was edited here, not a whole outdated
  // profile.
  await onOtherPhone('/user/profile/update', { gender: toBase64('other') });

  // Back from the #tags by another way
  await button(esther, 'edit WORK').click();
  await esther.getByRole('tab', { name: 'TAGS' }).waitFor();
  await openProfile(esther);
  await button(esther, 'edit').click();

  // Three failures follow one another: a refusal, a broken connection and a lost answer. The first
  // two raise an alert and leave the form open; after the third the page must close as if saved.
  await refuse(esther, '**/user/profile/update', 'Sorry, not on a Friday');
  await done.click();
  await understand(esther, 'Sorry, not on a Friday');
  await breakOff(esther, '**/user/profile/update');
  await done.click();
  await understand(esther, RECONNECT);
  await loseAnswer(esther, '**/user/profile/update');
  // Checked before the last attempt, while the fields are still on the page. The text was typed on
  // the profile page below and has to have come along to this one.
  for (const name of ['Designation', 'Company']) expect(await field(name).inputValue()).toBe(`New ${name}`);
  // A double tap while the answer is lost must neither show an alert nor keep the page from
  // closing.
  await done.dblclick();
  await esther.getByRole('tab', { name: 'HOME' }).waitFor();

  // Saved once more before the phone has heard of it
  await openProfile(esther);
  await button(esther, 'edit').click();
  await field('Hobbies').fill('Ships in bottles');
  // Let through only after the new text is in the field, so the older stored profile is what the
  // phone knew while she typed.
  await esther.unroute('**/me/profile');
  await done.click();
  await esther.getByRole('tab', { name: 'HOME' }).waitFor();
  await openProfile(esther);
  const shown = () => esther.locator('member-card').innerText();
  for (const text of ['New Designation', 'New Company', 'Ships in bottles', 'Other']) {
    // The stored card can show before the fresh one arrives, so each text gets time to appear.
    await expect.poll(shown).toContain(text);
  }
});

it('others show what both share and what they wrote, can be blocked, and are gone once they have left', async () => {
  const ravi = await app.member('ravi@example.org');
  const profile = ravi.locator('page-profile-user');
  const MEERA = "Meera Nair's Profile";
  await refuse(ravi, '**/collection?*', 'Not all at once');
  await button(ravi, 'Meera Nair').click();
  await understand(ravi, 'Sorry, something went wrong!');
  await ravi.getByRole('heading', { name: MEERA }).waitFor();
  // The alert gives only the general words; the server's own message stands in the page, next to
  // the button for another try.
  await profile.getByText('Not all at once').waitFor();
  await button(ravi, 'RETRY').click();
  await ravi.getByRole('heading', { name: 'WORK (1 match with you)' }).waitFor();

  // Her cards with one #tag, and back to all of them
  const cards = profile.getByRole('article');
  // More than one card is needed: otherwise the single card under the #tag couldn't be told from
  // the full list. It also keeps `all` from being counted while the list is still empty.
  await expect.poll(() => cards.count()).toBeGreaterThan(1);
  const all = await cards.count();
  // Refused, the #tag stands over the cards that were there, and no further ones come
  await refuse(ravi, '**/util/hashtags/feed?*', 'Not this one');
  await card(ravi, 'The lake path').getByRole('button', { name: '#bengaluru' }).click();
  await ravi.getByText('Not this one').waitFor();
  const pages: Request[] = [];
  // `void` drops the result, so the handler returns nothing. Listening begins after the first
  // cards have been read, so any entry is a request for further ones.
  ravi.on('request', request => void (/collection/.test(request.url()) && pages.push(request)));
  await cards.last().scrollIntoViewIfNeeded();
  // That something doesn't happen can't be awaited. Scrolling to the last card is what would ask
  // for more, and a second gives such a request time to show.
  await ravi.waitForTimeout(1000);
  expect(pages).toEqual([]);
  await button(ravi, 'CLOSE').last().click();
  await expect.poll(() => cards.count()).toBe(all);
  await card(ravi, 'The lake path').getByRole('button', { name: '#bengaluru' }).click();
  await ravi.getByRole('heading', { name: '#bengaluru' }).waitFor();
  await expect.poll(() => cards.count()).toBe(1);
  await button(ravi, 'CLOSE').last().click();
  await expect.poll(() => cards.count()).toBe(all);

  // A refusal brings the button back; what was stored stays
  await refuse(ravi, '**/block', 'Not now');
  await button(ravi, 'Block').click();
  // The button has to be offered again after the refusal before it can be tapped a second time.
  await button(ravi, 'Block').waitFor();
  await button(ravi, 'Block').click();
  await button(ravi, 'Unblock').waitFor();
  await goBack(ravi, 'page-profile-user');
  await button(ravi, 'Meera Nair').click();
  // The profile was left and opened anew, so 'Unblock' can only come from what was stored.
  await button(ravi, 'Unblock').click();
  await button(ravi, 'Chats, Meera Nair').click();

  // An answer from before the tap comes behind it
  const [asked, tapped] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  const answerLate = async (route: Route) => {
    const answer = await (await route.fetch()).json();
    // The changed name marks the late answer. Once 'Meera N.' stands in the heading, the page has
    // surely taken it in, and only then is the button worth checking.
    answer.data.profile.name = 'Meera N.';
    asked.resolve();
    await tapped.promise;
    await route.fulfill({ json: answer });
  };
  await ravi.route('**/user/*/info', answerLate, { times: 1 });
  await goBack(ravi, 'page-messages');
  await asked.promise;
  await button(ravi, 'Block').click();
  await button(ravi, 'Unblock').waitFor();
  tapped.resolve();
  await ravi.getByRole('heading', { name: "Meera N.'s Profile" }).waitFor();
  // The late answer was fetched before the tap and still says that she isn't blocked. It may renew
  // the name but must not bring 'Block' back.
  expect(await button(ravi, 'Unblock').count()).toBe(1);
  await goBack(ravi, 'page-profile-user');

  await search(ravi, 'The tax form');
  await card(ravi, 'The tax form').getByRole('button', { name: 'Farid Khan' }).click();
  await ravi.getByText('This user is inactive').waitFor();
  // Nobody goes back here: the page has to close by itself after the notice.
  await profile.waitFor({ state: 'detached' });
});

it('a #tag picked among all of a profile shows its cards, and closing them leads back to the others', async () => {
  const kavya = await app.member('kavya@example.org');
  const profile = kavya.locator('page-your-profile');
  await openProfile(kavya);
  // The words belong to the number above them
  const viewAll = profile.getByText('view all').first();
  await viewAll.evaluate(words => words.scrollIntoView({ block: 'start' }));
  const words = (await viewAll.boundingBox())!;
  // A plain mouse click in the middle of the words, taken from their box. Unlike a locator's click
  // it doesn't check what lies at that point, so it hits whatever a finger would hit. Scrolling
  // comes first, or the box would be out of date.
  await kavya.mouse.click(words.x + words.width / 2, words.y + words.height / 2);
  await kavya.getByRole('searchbox').fill('storytelling');
  await button(kavya, /storytelling/).click();
  const strip = profile.getByRole('heading', { name: '#storytelling' });
  // The role lookup ignores case, so the exact writing is compared separately.
  expect(await strip.innerText()).toBe('#Storytelling');
  const cards = profile.getByRole('article');
  await expect.poll(() => cards.count()).toBe(4);
  // Another #tag on one of them is a look aside on the same way
  await cards.first().getByRole('button', { name: /^#/ }).first().click();
  await strip.waitFor({ state: 'detached' });
  // A single CLOSE is enough although two #tags were looked at: the second took the place of the
  // first instead of lying above it.
  await button(kavya, 'CLOSE').click();

  // The page of #tags stands there as it was left, and knows what was done meanwhile
  await button(kavya, /^LIFE/).click();
  await button(kavya, '#monsoon').click();
  await button(kavya, '- Unfollow').click();
  await kavya.getByText('#tag removed from your profile').waitFor();
  await button(kavya, 'CLOSE').click();
  await button(kavya, '#monsoon').click();
  // The page of #tags was drawn before the unfollowing. That '+ Follow' is offered now shows that
  // it has heard of it.
  await button(kavya, '+ Follow').click();
  await kavya.getByText('#tag added to your profile').waitFor();
  // Two quick messages must not pile up: the second takes the place of the first.
  expect(await kavya.getByText('#tag removed from your profile').count()).toBe(0);
  await button(kavya, 'CLOSE').click();
  await goBack(kavya, 'page-follow-hash-tags');
  await maskSwitch(kavya).waitFor();
  // The #tag had four cards, so more than four means that the whole profile is back. The fifth
  // card is also the one used below.
  await expect.poll(() => profile.getByRole('article').count()).toBeGreaterThan(4);

  // A look at one of them leads back to it
  const comments = profile
    .getByRole('article')
    .nth(4)
    .getByRole('button', { name: /^Comments/ });
  await comments.click();
  // Awaited from before the step back. The cards are measured only after this answer, because
  // drawing the profile again is what could make the page jump.
  const readAgain = kavya.waitForResponse('**/me/profile');
  await goBack(kavya, 'page-comment');
  await readAgain;
  expect((await comments.boundingBox())?.y).toBeLessThan(844);
});

it('the cards of a #tag begin with the first one, however far down a profile it was picked', async () => {
  const asha = await app.member('asha@example.org');
  const profile = asha.locator('page-profile-user');
  await search(asha, 'You are allowed to ask');
  await card(asha, 'You are allowed to ask').getByRole('button', { name: 'Kavya Hegde', exact: true }).click();
  const more = profile.getByRole('button', { name: /view all$/ }).last();
  // Puts the page far down before the #tag is picked; from the top the test would prove nothing.
  await more.evaluate(chip => chip.scrollIntoView({ block: 'center' }));
  await more.click();
  await button(asha, 'DO IT LATER').click();
  await button(asha, '#food').click();
  const [strip, first] = [profile.getByRole('heading', { name: '#food' }), profile.getByRole('article').first()];
  // A place that isn't drawn gives NaN. Every comparison with NaN is false, so the poll goes on
  // instead of passing too early.
  const from = async (place: Locator) => (await place.boundingBox())?.y ?? NaN;
  // The first card has to lie below the strip. With the strip at 60 and the card at 100 the
  // difference is 40 and passes; had the old scroll position stayed, the card might be at -300 and
  // the difference -360.
  await expect.poll(async () => (await from(first)) - (await from(strip))).toBeGreaterThan(0);
});
