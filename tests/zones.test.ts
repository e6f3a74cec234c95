/*
 * Follows zones from founding to leaving in two long stories, in which requests or their answers
 * are dropped on purpose. The first has a founder and a second member change the same zone on two
 * pages; the second takes one member through finding, joining, muting and leaving a public zone.
 * Every step builds on the state left by the one before, in the app as well as in the database, so
 * steps can't be moved or dropped singly. After a lost answer the tests look for the outcome on
 * the page, which shows that the app found out what the server had done.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';
import { holdNavigation, openPage } from './support/open-page.ts';
import { breakOff, goBack, loseAnswer, loseConnection, pressSend } from './support/phone.ts';

const app = community();

/**
 * Takes the first match, and a string matches any part of a name in any case: 'Ok' finds 'OK'.
 * Where the rest of a name matters, the tests use a pattern with ^ and $. Counts through this
 * helper are never above 1.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first();
const field = (page: Page, name: string) => page.getByRole('textbox', { name });
const box = (page: Page, name: string) => page.getByRole('checkbox', { name });
const openZones = (page: Page) => page.getByRole('tab', { name: 'ZONES' }).click();

/** The role of a member as the page of the zone's members shows it. */
const role = (page: Page, name: string, role: string) =>
  page.getByRole('listitem').filter({ hasText: name }).getByText(role, { exact: true });

it('a zone is founded on a bad line, led by two, and left by who is sent away', async () => {
  app.allow(/ERR_CONNECTION_RESET|ERR_FAILED/);
  const [asha, ben] = await Promise.all([app.member('asha@example.org'), app.member('ben@example.org')]);

  // With everything that a zone can have
  await openZones(asha);
  await button(asha, 'Create Zone').click();
  await field(asha, 'GIVE YOUR ZONE A NAME').fill('Kite makers');
  // The chooser is awaited before the click that opens it, or its event could be missed. A
  // screenshot of the page serves as the picture.
  const chooser = asha.waitForEvent('filechooser');
  await button(asha, 'ADD A COVER PIC').click();
  await (await chooser).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: await asha.screenshot() });
  await button(asha, 'Confirm').click();
  await asha.getByRole('img', { name: 'ADD A COVER PIC' }).waitFor();
  // Name and picture are there but no description yet, and without one the zone can't be created.
  expect(await button(asha, 'Create').isDisabled()).toBe(true);
  await field(asha, 'ADD A DESCRIPTION').fill('Paper, bamboo and wind');
  await field(asha, 'WORK: Enter #tags').pressSequentially('desi');
  await button(asha, /^#design$/).click();
  // Three ways to finish a tag are tried: choosing a suggestion, typing a comma, and typing a
  // space. 'kites' is left without any ending and still has to be saved.
  await field(asha, 'WORK: Enter #tags').pressSequentially('bamboo,');
  await field(asha, 'LIFE: Enter #tags').pressSequentially('design kites');
  await box(asha, 'Allow Founders/Leaders').uncheck();

  // First the request gets lost, then the answer: nothing has to be written again, and there is one zone.
  await breakOff(asha, '**/zone/create');
  await button(asha, 'Create').click();
  await button(asha, 'OK').click();
  // This time the zone is created, but the phone doesn't hear of it. Nothing is pressed again
  // afterwards; the next step for Asha is already the inviting.
  await loseAnswer(asha, '**/zone/create');
  await button(asha, 'Create').click();

  // Ben is taken in, and sees the zone come and who is who in it.
  await openZones(ben);
  // Ben's list is loaded before he is invited, so the new zone has to come into a list already on
  // show.
  await button(ben, 'Harbour Crew').waitFor();
  await button(asha, 'EXISTING USERS').click();
  await asha.getByRole('searchbox').fill('Ben Thomas');
  await button(asha, 'Ben Thomas').click();
  await button(asha, 'INVITE').click();
  await button(ben, 'Kite makers').click();
  await button(ben, 'Members').click();
  await role(ben, 'Asha Menon', 'FOUNDER, MEMBER').waitFor();
  // A plain member gets no boxes to mark others with. They appear once he leads.
  await expect.poll(() => ben.getByRole('checkbox').count()).toBe(0);

  // The founder is offered it again.
  await asha.locator('page-invite-popup').waitFor();
  await button(asha, 'Close').click();
  // The browser's own Back closes what lies open, then leads to the zones, never out of the app.
  await expect.poll(() => asha.locator('ion-popover, ion-toast').count()).toBe(0);
  await asha.goBack();
  // Counted without the `button` helper, whose `first()` would hide a second zone made by the
  // repeated request.
  await expect.poll(() => asha.getByRole('button', { name: 'Kite makers' }).count()).toBe(1);
  await button(asha, 'Kite makers').click();

  // Made a leader, he has their controls at once.
  await button(asha, 'Members').click();
  // `role` compares the whole text, so 'MEMBER' doesn't match 'FOUNDER, MEMBER'.
  await role(asha, 'Ben Thomas', 'MEMBER').click();
  await box(asha, 'LEADER').check();
  await button(asha, 'OK').click();
  await role(asha, 'Ben Thomas', 'LEADER').waitFor();
  // Ben hasn't left the members' page since he was a plain member; it has to change under his
  // eyes. His own box stays disabled, so he can't mark himself for removal.
  await ben.getByRole('heading', { name: 'Edit/Remove Zone Members' }).waitFor();
  expect(await box(ben, 'Ben Thomas').isDisabled()).toBe(true);
  await role(ben, 'Asha Menon', 'FOUNDER').click();
  await box(ben, 'FOUNDER').uncheck();
  await button(ben, 'OK').click();
  await ben.getByText('Sorry, only a founder can make, change or remove a founder').waitFor();
  await button(ben, 'OK').click();

  // Both change the zone, and both changes last.
  await goBack(ben);
  // Both forms are open before either is saved. Ben's still holds the old description and #bamboo
  // when Asha's changes are stored, and his update mustn't bring them back.
  await button(ben, 'Options').click();
  await button(ben, 'Edit Zone').click();
  await goBack(asha);
  await button(asha, 'Options').click();
  await button(asha, 'Edit Zone').click();
  expect(await box(asha, 'Allow Founders/Leaders').isChecked()).toBe(false);
  await field(asha, 'ADD A DESCRIPTION').fill('Every windy Sunday');
  await button(asha, 'Remove #bamboo').click();
  await button(asha, 'Update').click();
  await asha.getByText('Every windy Sunday').waitFor();
  await field(ben, 'GIVE YOUR ZONE A NAME').fill('Kite flyers');
  await field(ben, 'LIFE: Enter #tags').fill('hills');
  await button(ben, 'Update').click();
  await ben.getByText('Every windy Sunday').waitFor();
  await button(ben, 'choose tags').click();
  const tags = ben.getByRole('button', { name: /^#/ });
  // #design was entered under both WORK and LIFE but is listed once. #bamboo went with Asha's
  // update, #hills came with Ben's, and #kites is left from the founding.
  await expect.poll(async () => (await tags.allInnerTexts()).join(' ')).toBe('#design #hills #kites');

  // Who looks on sees each change, too.
  await goBack(asha);
  await goBack(ben);
  await button(ben, 'Kite flyers').click();
  await button(ben, 'Members').click();
  await button(asha, 'Kite flyers').click();
  await button(asha, 'Members').click();
  const search = asha.getByRole('searchbox', { name: 'Search members' });
  await search.fill('Ben');
  await expect.poll(() => asha.getByRole('listitem').count()).toBe(1);
  await box(asha, 'Ben Thomas').check();
  await button(asha, 'Remove Selected Members').click();
  await button(asha, 'OK').click();
  await asha.getByText('Successfully removed members').waitFor();
  // The search for 'Ben' still applies, so his removal leaves no result. Emptied, it shows the one
  // member left, Asha.
  await asha.getByText('Sorry, no results').waitFor();
  await search.fill('');
  await expect.poll(() => asha.getByRole('listitem').count()).toBe(1);
  await ben.getByRole('alertdialog').getByText('You no longer belong to this zone').waitFor();
  await button(ben, 'Ok').click();
  await goBack(ben);
  await expect.poll(() => button(ben, 'Kite flyers').count()).toBe(0);
  await button(ben, 'Harbour Crew').waitFor();
});

it('a public zone is found, joined, silenced and left again, though every answer gets lost', async () => {
  app.allow(/ERR_CONNECTION_RESET|ERR_FAILED|ERR_INTERNET_DISCONNECTED/);
  const asha = await app.member('asha@example.org');
  // Two pages have a search box of the same name, so the page's element has to be given.
  const search = (page: string) => asha.locator(page).getByRole('searchbox', { name: 'Search for zones' });
  await openZones(asha);
  await button(asha, 'Bird Count MEMBER').waitFor();
  await button(asha, 'City Circles').click();
  await asha.getByRole('heading', { name: 'PUBLIC ZONES', level: 1 }).waitFor();
  await search('page-public-zones').fill('CHESS');
  await expect.poll(() => button(asha, 'Bird Count').count()).toBe(0);
  // Both words have to be found together: 'chess' alone matches Corner Chess, 'chess club' matches
  // nothing.
  await search('page-public-zones').fill('chess club');
  await asha.getByText('Sorry, no results').waitFor();
  await search('page-public-zones').fill('CHESS');

  // What members write to each other is for them alone.
  const zoneId = app.db.value("SELECT id FROM zones WHERE name = 'Corner Chess'");
  await holdNavigation(asha);
  // Goes straight to the chat page with the zone's id, past the buttons a member would use.
  // Someone who hasn't joined is asked to join.
  await openPage(asha, 'ChatStreamAllPage', { kind: 'push', params: { zoneId: String(zoneId) } });
  await asha.getByText('Please join this zone first').waitFor();
  await goBack(asha);

  // Refused, nobody has become a member.
  const refusal = { status: 400, json: { status: 0, error: { message: 'Not today' } } };
  // Refuses one request; the next attempt to join gets through to the server.
  await asha.route('**/join', route => route.fulfill(refusal), { times: 1 });
  await button(asha, 'Corner Chess').click();
  await asha.getByText('10 members').waitFor();
  await button(asha, 'Join').click();
  await asha.getByText('Not today').waitFor();
  // The name must end here. A zone she belonged to would read 'Corner Chess MEMBER', so this also
  // shows that the refusal left her outside.
  await button(asha, /^Corner Chess$/).click();
  await loseAnswer(asha, '**/join');
  await button(asha, 'Join').click();
  await asha.getByText('Welcome to Corner Chess').waitFor();

  await button(asha, 'Options').click();
  await loseAnswer(asha, '**/mute');
  await button(asha, 'Mute').click();
  // The options are opened anew to see that the muting was taken over although its answer was
  // lost.
  await button(asha, 'Options').click();
  await button(asha, 'Unmute').waitFor();
  await expect.poll(() => button(asha, 'Edit Zone').count()).toBe(0);
  await button(asha, 'Unmute').click();
  await goBack(asha);
  await goBack(asha);

  // From now on a card can go there.
  await asha.getByRole('tab', { name: 'HOME' }).click();
  await field(asha, 'What say you?').first().fill('Who has a second board? #chess');
  await pressSend(asha);
  // Being offered the zone is all that is checked; the card is cancelled and goes nowhere.
  await asha.locator('page-popup-list-zones').getByRole('button', { name: 'Corner Chess' }).waitFor();
  await button(asha, 'Cancel').click();
  await openZones(asha);
  await search('page-zones').fill('chess');
  await button(asha, 'Corner Chess MEMBER').click();

  await button(asha, 'Options').click();
  await loseAnswer(asha, '**/leave');
  await button(asha, 'Exit zone').click();
  await search('page-zones').fill('chess');
  // Without MEMBER after the name, she has left, though the answer never came. The zone is still
  // found because it is public.
  await button(asha, /^Corner Chess$/).waitFor();
  await button(asha, 'Create Zone').waitFor();
  await expect.poll(() => button(asha, 'Design Circle').count()).toBe(0);

  // What couldn't be read without a connection comes with the next one.
  await loseConnection(asha);
  await button(asha, 'RETRY').click();
  await search('page-zones').fill('');
  // With the search emptied, a zone that she has left is no longer listed.
  await expect.poll(() => button(asha, 'Corner Chess').count()).toBe(0);
  await asha.context().setOffline(false);
  // Nothing is pressed after the connection returns; the list has to fill by itself.
  await button(asha, 'Design Circle').waitFor();
});
