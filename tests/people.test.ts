/*
 * Plays members who find and write to each other and invite people into zones, some in several
 * pages at once. The invitation tests go through `inviteInto` and then choose addresses, members
 * or whole lists. What came of it is checked by the lines in `app.printed`, by whom a new search
 * still lists and by what the zone's page shows. In these tests requests are broken off midway,
 * and the same button is tapped again without entering anything anew.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';
import { breakOff, introduce, loseAnswer, trySigningIn } from './support/phone.ts';

const app = community();

/**
 * Takes the first match, because a name may be on the page more than once, in two result lists for
 * instance. `field` makes no such choice and fails if two match.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first();
const field = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name });
/** The way out of a page, while the one below it may still be seen. */
const onPage = (page: Page, name: string, control: string | RegExp) =>
  page.locator(`page-${name}`).getByRole('button', { name: control });

/** The ways to invite somebody into a zone, on its page. */
async function inviteInto(page: Page, zone: string): Promise<void> {
  await page.getByRole('tab', { name: 'ZONES' }).click();
  await button(page, zone).click();
  await onPage(page, 'zone-timeline', 'Send Invites').click();
}

/** What the member is told, however soon it is gone again. */
async function isTold(page: Page, words: string | RegExp, when: () => Promise<void>): Promise<void> {
  await Promise.all([page.getByText(words).waitFor(), when()]);
}

it('somebody new finds a colleague by the company, though the line breaks, and writes to her', async () => {
  app.allow(/ERR_CONNECTION_RESET/);
  const [dev, asha] = await Promise.all([app.newcomer('dev@example.org'), app.member('asha@example.org')]);
  await dev.getByRole('tab', { name: 'PEOPLE' }).click();
  await dev.getByText('in your network').waitFor();

  // Nobody searches again after this: the page repeats the request by itself, shows the matches
  // and takes the message away.
  await breakOff(dev, '**/util/search/people');
  await dev.getByRole('searchbox', { name: 'SEARCH for people' }).fill('lumen studio');
  await dev.getByText('Connection dropped').waitFor();
  await dev.getByRole('heading', { name: 'MATCHES by "Company"' }).waitFor();
  await expect.poll(() => dev.getByText('Connection dropped').count()).toBe(0);
  await button(dev, 'View More...').click();
  await expect.poll(() => dev.getByText('Harbour Works').count()).toBe(0);
  await button(dev, 'Chats, Asha Menon').click();
  await field(dev, /message/i).fill('Is there a desk free?');
  await button(dev, 'Send').click();
  await button(asha, /^Chats/).click();
  await button(asha, /New here/).click();
  await asha.getByText('Is there a desk free?', { exact: true }).waitFor();
});

it('a founder invites by e-mail, and somebody who was never here begins in the zone', async () => {
  app.allow(/ERR_CONNECTION_RESET/);
  const asha = await app.member('asha@example.org');
  const invite = button(asha, /^Invite Members$/i);
  const mails = () => app.printed.filter(line => line.includes('Blank Page'));

  // One address is wrong, then the answer gets lost: nothing has to be typed again, and nobody gets two mails.
  await inviteInto(asha, 'Blank Page');
  await button(asha, 'EMAIL').click();
  await field(asha, 'Email #1').fill('dev@example.org');
  // Without an ending such as .org this address is refused, and then neither of the two may be
  // sent anything. The capital N is gone in the mail.
  await field(asha, 'Email #2').fill('Nandini@example');
  await invite.click();
  await asha.getByText('* Please enter a valid email').waitFor();
  expect(await field(asha, 'Email #1').getAttribute('aria-invalid')).toBe('false');
  await field(asha, 'Email #2').fill('Nandini@example.org');
  expect(mails()).toEqual([]);
  await loseAnswer(asha, '**/invite', 2);
  await invite.click();
  await button(asha, 'OK').click();
  await invite.click();
  await asha.getByText('Your invitations are sent').waitFor();
  await button(asha, 'Okay').click();
  expect(mails()).toEqual([expect.stringMatching(/nandini@example\.org: Asha Menon invites you/)]);

  // Somebody who has nothing but this message.
  const nandini = await app.open();
  await nandini.goto(/Open (http\S+) and sign in/.exec(mails()[0])![1]);
  // The mail names her address too, so the last such line is wanted; its last six characters are
  // the code. It is handed over as a function because the code is printed only after she has asked
  // for it.
  const code = () => app.printed.findLast(line => line.includes('nandini@example.org'))!.slice(-6);
  await trySigningIn(nandini, 'nandini@example.org', code);
  await introduce(nandini, 'Nandini Rao');
  await nandini.getByRole('heading', { name: 'Blank Page' }).waitFor();
});

it('a founder picks two members and a whole list', async () => {
  app.allow(/ERR_CONNECTION_RESET/);
  const asha = await app.member('asha@example.org');
  await inviteInto(asha, 'Blank Page');
  const count = asha.getByText(/^\s*\d+\s+members?\s*$/);
  // Kept for the end of the test. `parseInt` reads the leading digits and stops at the word, so
  // "12 members" gives 12.
  const before = parseInt(await count.innerText());

  await button(asha, 'EXISTING USERS').click();
  const search = asha.getByRole('searchbox', { name: 'Search and INVITE from Merrow' });
  await search.fill('thomas');
  await button(asha, /^Ben Thomas/).click();
  // A new search must not drop who was picked in the one before; all are sent by the same button
  // below.
  await search.fill('chitra');
  await button(asha, /^Chitra Rao/).click();
  await search.fill('hill clinic');
  await asha.getByRole('heading', { name: 'MATCHES by "Company"' }).waitFor();
  await asha.getByRole('checkbox', { name: 'Select all' }).last().check();
  // The two are invited, the list isn't yet: another tap sends what is left.
  const invite = button(asha, /^Invite Members$/i);
  await breakOff(asha, '**/selectall/members');
  await isTold(asha, 'Connection dropped', () => invite.click());
  await isTold(asha, 'Your invitations are sent', () => invite.click());

  // All of the list are in, also those who stood further down; nobody else is.
  await onPage(asha, 'zone-timeline', 'Send Invites').click();
  await button(asha, 'EXISTING USERS').click();
  // People who are in the zone are no longer offered, so an empty result means that the whole list
  // got in.
  await search.fill('hill clinic');
  await asha.getByText('Sorry, no results').waitFor();
  await search.fill('harbour works');
  await button(asha, /Harbour Works$/).waitFor();

  // So are all whom a search found but one, also after another search.
  await search.fill('mumbai');
  await asha.getByRole('heading', { name: 'MATCHES by "Location"' }).waitFor();
  await asha.getByRole('checkbox', { name: 'Select all' }).first().check();
  const there = asha.getByRole('button', { name: /Mumbai, India/ });
  // The name is the first line of the button's text. It is read before the click that unticks this
  // person, to be compared with who is left at the end.
  const left = (await there.nth(1).innerText()).split('\n')[0];
  await there.nth(1).click();
  // Takes both lists off the screen, so the choice has to outlast the boxes it was made with.
  await search.fill('nobody of that name');
  await asha.getByText('Sorry, no results').waitFor();
  await isTold(asha, 'Your invitations are sent', () => invite.click());
  await onPage(asha, 'zone-timeline', 'Send Invites').click();
  await button(asha, 'EXISTING USERS').click();
  await search.fill('mumbai');
  await asha.getByRole('heading', { name: 'MATCHES by "Location"' }).waitFor();
  // In the general list and in that of places.
  expect((await there.allInnerTexts()).map(text => text.split('\n')[0])).toEqual([left, left]);
  await onPage(asha, 'invite-members', 'Back').click();
  // The page had loaded fifteen of them.
  await expect.poll(async () => parseInt(await count.innerText()) - before).toBeGreaterThan(27 + 15);

  const ben = await app.member('ben@example.org');
  await ben.getByRole('tab', { name: 'ZONES' }).click();
  await button(ben, 'Blank Page').waitFor();
});

it('who has no room left asks for more, and for help with many, and types nothing twice', async () => {
  app.allow(/ERR_CONNECTION_RESET/);
  const asha = await app.member('asha@example.org');

  // Eight of ten chairs are taken.
  await inviteInto(asha, 'Rooftop Dinner');
  await button(asha, 'EXISTING USERS').click();
  // Tapped one after the other, since the third is the one too many: 8 + 3 = 11, over the limit of
  // 10.
  for (const name of ['Aarav Das', 'Abbas Lokhandwala', 'Adil Shaikh']) await button(asha, name).click();
  await asha.getByText('Sorry! You have exceeded the limit of 10 members!').waitFor();
  await button(asha, 'Okay').click();
  const send = button(asha, 'Send');
  await send.click();
  await asha.getByText('* Please fill out all details accurately!').waitFor();
  await field(asha, 'Provide business justification').fill('The long table has come');
  await button(asha, 'Until').click();
  await button(asha, 'OK').click();
  await breakOff(asha, '**/zone/approval/request');
  // The second tap sends the same form, so the reason and the date must still be in it.
  await isTold(asha, 'Connection dropped', () => send.click());
  await isTold(asha, 'Your request is on its way', () => send.click());
  await expect.poll(() => button(asha, /^Invite Members$/i).isDisabled()).toBe(true);
  await onPage(asha, 'invite-members', 'Back').click();
  await asha.getByText('Pending').waitFor();

  await onPage(asha, 'zone-timeline', 'Send Invites').click();
  await button(asha, 'LARGER GROUP? CONTACT US').click();
  await field(asha, 'Specific Requirements:').fill('Three hundred guests');
  await breakOff(asha, '**/large_group/contact');
  await button(asha, 'SUBMIT').click();
  await asha.getByText('Connection dropped').waitFor();
  await button(asha, 'OK').click();
  // Sent again without typing, so the text must have outlasted the dialog.
  await button(asha, 'SUBMIT').click();
  await asha.getByText('Thank you! We will write to you soon').waitFor();
  await button(asha, 'OK').click();
  await onPage(asha, 'zone-timeline', 'Send Invites').waitFor();
});
