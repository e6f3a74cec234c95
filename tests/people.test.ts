import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';
import { trySigningIn } from './support/phone.ts';

const app = community();

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first();
const field = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name });

it('somebody new finds a colleague by the company, and writes to her', async () => {
  const [dev, asha] = await Promise.all([app.newcomer('dev@example.org'), app.member('asha@example.org')]);
  await dev.getByRole('tab', { name: 'PEOPLE' }).click();
  await dev.getByText('in your network').waitFor();

  await dev.getByRole('searchbox', { name: 'SEARCH for people' }).fill('lumen studio');
  await dev.getByRole('heading', { name: 'MATCHES by "Company"' }).waitFor();
  await button(dev, 'View More...').click();
  expect(await dev.getByText('Harbour Works').count()).toBe(0);
  await button(dev, 'Chats, Asha Menon').click();
  await field(dev, /message/i).fill('Is there a desk free?');
  await button(dev, 'Send').click();
  await button(asha, /^Chats/).click();
  await button(asha, /New here/).click();
  await asha.getByText('Is there a desk free?').waitFor();
});

it('a founder fills a zone by e-mail, one by one and with a whole list, until it is full', async () => {
  app.allow(/ERR_CONNECTION_RESET|ERR_FAILED/);
  const asha = await app.member('asha@example.org');
  const openZone = async (name: string) => {
    await asha.getByRole('tab', { name: 'ZONES' }).click();
    await button(asha, name).click();
    await asha.getByRole('heading', { name }).waitFor();
    await button(asha, 'Send Invites').click();
  };
  const invite = button(asha, /^Invite Members$/i);
  const mails = () => app.printed.filter(line => line.includes('Blank Page'));

  // One address is wrong, then the answer gets lost: nothing has to be typed again, and nobody gets two mails.
  await openZone('Blank Page');
  await button(asha, 'EMAIL').click();
  await field(asha, 'Email #1').fill('dev@example.org');
  await field(asha, 'Email #2').fill('Nandini@example');
  await invite.click();
  await asha.getByText('* Please enter a valid email').waitFor();
  expect(await field(asha, 'Email #1').getAttribute('aria-invalid')).toBe('false');
  await field(asha, 'Email #2').fill('Nandini@example.org');
  expect(mails()).toEqual([]);
  await asha.route('**/invite', route => route.fetch().then(() => route.abort()), { times: 1 });
  await invite.click();
  await button(asha, 'OK').click();
  await invite.click();
  await asha.getByText('Your invitations are sent').waitFor();
  await button(asha, 'Okay').click();
  expect(mails()).toEqual([expect.stringContaining('nandini@example.org')]);

  // Two members of one search, and everybody whom another one finds by the company
  await button(asha, 'Send Invites').click();
  await button(asha, 'EXISTING USERS').click();
  const search = asha.getByRole('searchbox', { name: 'Search and INVITE from Merrow' });
  await search.fill('thomas');
  await button(asha, /^Ben Thomas/).click();
  await search.fill('chitra');
  await button(asha, /^Chitra Rao/).click();
  await search.fill('hill clinic');
  await asha.getByRole('heading', { name: 'MATCHES by "Company"' }).waitFor();
  await asha.getByRole('checkbox', { name: 'Select all' }).last().check();
  await invite.click();
  await asha.getByText('Your invitations are sent').waitFor();
  // All of the list are in, also those who stood further down; nobody else is.
  await button(asha, 'Send Invites').click();
  await button(asha, 'EXISTING USERS').click();
  await search.fill('hill clinic');
  await asha.getByText('Sorry, no results').waitFor();
  await search.fill('harbour works');
  await button(asha, /Harbour Works$/).waitFor();
  await button(asha, 'Back').click();
  await asha.getByText(/29\s+members/).waitFor();

  // The invited find the zone, a newcomer at once.
  const ben = await app.member('ben@example.org');
  await ben.getByRole('tab', { name: 'ZONES' }).click();
  await button(ben, 'Blank Page').waitFor();
  const nandini = await app.open();
  const code = () => app.printed.findLast(line => line.includes('nandini@example.org'))!.slice(-6);
  await trySigningIn(nandini, 'nandini@example.org', code);
  await button(nandini, 'I am').click();
  await nandini.getByRole('option', { name: 'Alumni' }).click();
  await button(nandini, 'Done').click();
  await field(nandini, 'Name').fill('Nandini Rao');
  await button(nandini, 'Location').click();
  await button(nandini, 'Enter manually').click();
  await nandini.getByLabel('Enter your area').fill('koth');
  await button(nandini, /^Kothrud/).click();
  await button(nandini, 'Done').click();
  await button(nandini, 'Done').click();
  await button(nandini, "Let's start").click();
  await nandini.getByRole('heading', { name: 'Blank Page' }).waitFor();

  // Eight of ten chairs are taken.
  await button(asha, 'Back').click();
  await openZone('Rooftop Dinner');
  await button(asha, 'EXISTING USERS').click();
  for (const name of ['Aarav Das', 'Aarav Gupta', 'Aarav Mathew']) await button(asha, name).click();
  await asha.getByText('Sorry! You have exceeded the limit of 10 members!').waitFor();
  await button(asha, 'Okay').click();
  await button(asha, 'Send').click();
  await asha.getByText('* Please fill out all details accurately!').waitFor();
  await field(asha, 'Provide business justification').fill('The long table has come');
  await button(asha, 'Until').click();
  await button(asha, 'OK').click();
  await button(asha, 'Send').click();
  await asha.getByText('Your request is on its way').waitFor();
  expect(await invite.isDisabled()).toBe(true);
  await button(asha, 'Back').click();
  await asha.getByText('Pending').waitFor();
});
