/*
 * Plays out what happens on a zone's page in real browser pages, mostly with two members side by
 * side, where what one does has to turn up for the other. The tests take signed-in pages from
 * `app.member`, go to a zone through `openZone` and act through small locator helpers that look
 * elements up afresh at every use. Waits on locators and `expect.poll` stand in for fixed delays,
 * so the order of steps matters: many waits are there to prove that a page was ready before the
 * other member acted. Names and counts such as 7 members rely on the data that the community
 * starts with.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';
import { liveLine } from './support/live-line.ts';
import { goBack, loseConnection, pressSend } from './support/phone.ts';

const app = community();

/**
 * A string has to match the whole name, capitals included, so 'OK' doesn't find 'Ok'. Playwright
 * ignores `exact` for a pattern, which therefore needs its own ^ and $. Passing a card or dialog
 * instead of a page keeps the search inside it.
 */
const button = (page: Page | Locator, name: string | RegExp) => page.getByRole('button', { name, exact: true });
/**
 * Dialogs can lie over each other; the last in the document is taken as the one in front.
 */
const dialog = (page: Page) => page.getByRole('dialog').last();
/**
 * The text may stand anywhere in the card, in any case. Clicking or waiting fails if two cards
 * match, so tests choose words that single one out.
 */
const card = (page: Page, text: string | RegExp) => page.getByRole('article').filter({ hasText: text });
const composer = (page: Page) => page.getByRole('region', { name: 'New card' });
/**
 * The pattern is open at its end, so a button that shows more after the name is found as well.
 */
const tag = (page: Page, name: string) => button(page, new RegExp(`^#${name}`)).first();

/**
 * The name becomes a pattern, because the button in the list may carry further text. Waiting for
 * the heading keeps callers from acting on the page they came from.
 */
async function openZone(page: Page, name: string): Promise<void> {
  await page.getByRole('tab', { name: 'ZONES' }).click();
  await button(page, new RegExp(name)).click();
  await page.getByRole('heading', { name, level: 1 }).waitFor();
}

/**
 * Without `zone` the dialog is sent with the choice it opens with. It returns once the card is on
 * the writer's own page, so a later look at another page can't come before the card exists.
 */
async function publish(page: Page, text: string, zone?: string): Promise<void> {
  await composer(page).getByRole('textbox').first().fill(text);
  await pressSend(page);
  if (zone) await button(dialog(page), zone).click();
  await button(dialog(page), 'Send').click();
  await card(page, text).waitFor();
}

it('what happens in a zone shows on every phone on which it is open', async () => {
  const [asha, meera] = await Promise.all([app.member('asha@example.org'), app.member('meera@example.org')]);
  await Promise.all([openZone(asha, 'Design Circle'), openZone(meera, 'Design Circle')]);
  // Her cards have to be loaded before Asha writes. Otherwise the new card could arrive with the
  // first load and would prove nothing about live updates.
  await card(meera, 'How we do this').waitFor();

  // One writes, the other reads and answers
  await publish(asha, 'Who has a long ruler? #design');
  await card(meera, 'long ruler').getByRole('textbox').fill('I have, two metres');
  await button(card(meera, 'long ruler'), 'Send').click();
  await card(asha, 'long ruler').getByText('two metres').first().waitFor();

  // A pinned card comes first, as soon as nobody is reading below
  await button(card(asha, 'long ruler'), 'Card options').click();
  await button(dialog(asha), /^Pin/).click();
  await button(asha, 'Yes, replace').click();
  // The mark is looked for from the parent of the article, as it needn't be inside the article
  // itself.
  await card(meera, 'long ruler').locator('xpath=..').getByRole('img', { name: 'Pinned' }).waitFor();
  await button(meera, 'Back to the top').click();
  await expect.poll(() => meera.getByRole('article').first().textContent()).toContain('long ruler');
  // The new pin replaces the former one, so a count of 2 would mean that the old mark had stayed.
  await expect.poll(() => meera.getByRole('img', { name: 'Pinned' }).count()).toBe(1);

  // Leaders are followed, and members become leaders
  app.db.run('DELETE FROM leader_follows WHERE member_id <> (SELECT id FROM members WHERE email = ?)', [
    'meera@example.org',
  ]);
  // With everyone else's follows deleted, Fatima's followers come down to Meera alone. The '1
  // Follower' that Asha clicks further down depends on this.
  const fatima = meera.getByRole('listitem').filter({ hasText: 'Fatima' });
  await button(fatima, 'Unfollow').click();
  await meera.getByText('You no longer follow Fatima').waitFor();
  await button(fatima, 'Follow').click();
  await button(fatima, 'Unfollow').waitFor();
  // Checked before Meera is promoted, so that the 'edit' button awaited below can only come from
  // her new role.
  await expect.poll(() => button(meera, 'edit').count()).toBe(0);
  await button(asha, 'Zone Members').click();
  await asha.getByRole('searchbox').fill('Meera');
  await asha.getByRole('listitem').filter({ hasText: 'Meera' }).getByRole('button').last().click();
  await dialog(asha).getByRole('checkbox').last().check();
  await button(dialog(asha), 'OK').click();
  await button(meera, 'edit').waitFor();
  await meera.getByRole('listitem').filter({ hasText: 'You' }).waitFor();
  await goBack(asha);
  await button(asha.getByRole('listitem').filter({ hasText: 'Fatima' }), '1 Follower').click();
  await asha.getByRole('heading', { name: 'Viewing 1 Follower', exact: true }).waitFor();
  await goBack(asha);

  // The zone gets another #tag
  await button(asha, 'edit').click();
  // The keys are typed one by one, and the space at the end completes the tag.
  await asha.getByRole('textbox', { name: /^Work/i }).pressSequentially('rulers ');
  await button(asha, /^update$/i).click();
  await button(meera, '+8').click();
  // The mark of a new one isn't cut where it reaches over the edge.
  await tag(meera, 'rulers')
    .getByText('new')
    .hover({ position: { x: 14, y: 1 } });
});

it('members of a zone meet, and whoever leaves it is led out', async () => {
  const [asha, ben] = await Promise.all([app.member('asha@example.org'), app.member('ben@example.org')]);
  await openZone(ben, 'Design Circle');
  await button(ben, /members$/).click();
  await button(dialog(ben), /Asha Menon/).click();
  await button(dialog(ben), /Meera Nair/).click();
  // Listening starts before the click, since a popup that opens at once would be missed otherwise.
  const meeting = ben.waitForEvent('popup');
  await button(dialog(ben), 'Start').click();
  expect((await meeting).url()).toContain('/meet/');
  // A function, so that each poll filters the lines printed by then. Two members were picked, Asha
  // and Meera, hence two invitations.
  const mails = () => app.printed.filter(line => /invites you to the meeting/.test(line));
  await expect.poll(mails).toHaveLength(2);
  await expect.poll(() => button(asha, /^Chats, /).count()).toBe(1);

  await button(ben, 'More zone options').click();
  await button(dialog(ben), 'Exit zone').click();
  await ben.getByText('You have left Design Circle').waitFor();
  await button(ben, 'Ok').click();
  await ben.getByRole('tab', { name: 'ZONES', selected: true }).waitFor();
  // A count of zero also holds for a list that is still empty, which is why the ZONES tab is
  // awaited first.
  await expect.poll(() => button(ben, /Design Circle/).count()).toBe(0);
});

it('who was removed from a zone is told so on coming back to its page, and finds nothing there', async () => {
  const [asha, meera] = await Promise.all([app.member('asha@example.org'), app.member('meera@example.org')]);
  await openZone(meera, 'Design Circle');
  // Meera moves on to the comments, so the zone's page isn't in front when she is removed. The
  // textbox is awaited to be sure she has got there.
  await button(card(meera, 'How we do this'), /^Comments/).click();
  await meera.getByRole('textbox', { name: 'Comment here...' }).waitFor();

  await openZone(asha, 'Design Circle');
  await button(asha, 'Zone Members').click();
  await asha.getByRole('searchbox').fill('Meera');
  await asha.getByRole('checkbox', { name: 'Meera Nair' }).check();
  await button(asha, 'Remove Selected Members').click();
  await button(asha, /^ok$/i).click();
  // The removal has to be complete before Meera goes back, or she could still return as a member.
  await asha.getByText('Successfully removed members').waitFor();

  await goBack(meera);
  await meera.getByRole('alertdialog').getByText('You no longer belong to this zone').waitFor();
  await button(meera, 'OK').click();
  await expect.poll(() => meera.getByRole('article').or(meera.getByRole('heading')).count()).toBe(0);
});

it('two who lead a zone look after its members at the same time', async () => {
  const [asha, ravi] = await Promise.all([app.member('asha@example.org'), app.member('ravi@example.org')]);
  // Both have the list of members open before anyone is marked, so later changes must reach a page
  // already on show.
  for (const page of [asha, ravi]) {
    await openZone(page, 'Rooftop Dinner');
    await button(page, 'Zone Members').click();
  }
  const tick = (page: Page, name: string) => page.getByRole('checkbox', { name }).check();
  // Needs a marked member: the first button is disabled without one, and the click would wait in
  // vain.
  const remove = async (page: Page) => {
    await button(page, 'Remove Selected Members').click();
    await button(page, /^ok$/i).click();
    await page.getByText('Successfully removed members').waitFor();
  };

  // What one has marked is gone with the member whom the other removes.
  await tick(ravi, 'Noor');
  await tick(asha, 'Noor');
  await remove(asha);
  await ravi.getByRole('heading', { name: 'Edit/Remove Zone Members (7)' }).waitFor();
  // A mark left over from Noor would keep this button enabled. The headings count along: 7 once
  // Noor is gone, 6 after Tara.
  await expect.poll(() => button(ravi, 'Remove Selected Members').isDisabled()).toBe(true);
  await tick(ravi, 'Tara');
  await remove(ravi);
  await asha.getByRole('heading', { name: 'Edit/Remove Zone Members (6)' }).waitFor();

  await tick(asha, 'Ravi');
  await remove(asha);
  await ravi.getByRole('alertdialog').getByText('You no longer belong to this zone').waitFor();
  await button(ravi, 'OK').click();
  await expect.poll(() => ravi.getByRole('alertdialog').or(button(ravi, 'RETRY')).count()).toBe(0);
});

it('a zone’s page is right again after a gap in the connection, and with the mask on', async () => {
  const [asha, ben] = await Promise.all([app.member('asha@example.org'), app.member('ben@example.org')]);
  const line = await liveLine(asha);
  await Promise.all([openZone(asha, 'Sunday Riders'), openZone(ben, 'Sunday Riders')]);
  await asha.getByRole('article').first().waitFor();
  // The card is written and its dialog opened beforehand, so that just the sending falls into the
  // gap.
  await composer(ben).getByRole('textbox').first().fill('Flat tyre, start without me #cycling');
  await pressSend(ben);

  const mend = await line.cut();
  await button(dialog(ben), 'Send').click();
  await card(ben, 'Flat tyre').waitFor();
  // Ben's copy was awaited first, so the card exists by now and is missing from Asha's page
  // because her line is cut. After `mend()` it has to come without a click.
  await expect.poll(() => card(asha, 'Flat tyre').count()).toBe(0);
  mend();
  await card(asha, 'Flat tyre').waitFor();

  // What the server can't answer at once comes by itself, also what the zone is.
  await goBack(asha);
  app.allow(/ERR_INTERNET_DISCONNECTED|status of 503/);
  // Matches /zone/12 and /zone/12/timeline?x=1 but not /zone/12/status, so the zone and its cards
  // fail while other requests go through.
  const page = /\/zone\/\d+(\/timeline\?.*)?$/;
  await asha.route(page, route => route.fulfill({ status: 503, json: {} }));
  await button(asha, /^Sunday Riders/).click();
  await button(asha, 'OK').click();
  await button(asha, 'RETRY').waitFor();
  // From here on nobody presses RETRY; heading and cards must appear through the page's own new
  // attempt.
  await asha.unroute(page);
  await asha.getByRole('heading', { name: 'Sunday Riders', level: 1 }).waitFor();
  await card(asha, 'Flat tyre').waitFor();

  // Opened without a connection, it waits for one.
  await goBack(asha);
  // The list has to be there before the connection goes, or there would be no zone to click.
  await button(asha, /^Sunday Riders/).waitFor();
  await loseConnection(asha);
  await button(asha, 'RETRY').click();
  await button(asha, /^Sunday Riders/).click();
  await asha.getByRole('alertdialog').waitFor();
  await button(asha, 'OK').click();
  await asha.context().setOffline(false);
  await card(asha, 'Flat tyre').waitFor();

  // The mask finds the cards again, and hears of new ones.
  await button(composer(asha), 'My profile').click();
  await asha.getByRole('switch', { name: /^MASK/ }).click();
  // The switch is awaited in its new state, so that going back doesn't overtake the change.
  await asha.getByRole('switch', { name: 'MASK ON' }).waitFor();
  await goBack(asha);
  await card(asha, 'Flat tyre').waitFor();
  await publish(ben, 'Mended, on my way #cycling');
  await card(asha, 'on my way').waitFor();
});

it('a zone’s options wait until it is known where the member stands; its whole description is there on every screen', async () => {
  const asha = await app.member('asha@example.org');
  const lines = 'Twelve years on, and still planning the first reunion. '.repeat(3);
  app.db.run(`UPDATE zones SET description = ? WHERE name = 'Darkroom Club'`, [lines]);
  // The promise runs its function at once, so `answer` is set before anything calls it. The `!`
  // tells TypeScript so.
  let answer!: () => void;
  const answered = new Promise<void>(resolve => (answer = resolve));
  // Holds back the request for the member's status until `answer()` is called. It must be in place
  // before the zone is opened.
  await asha.route(/\/zone\/\d+\/status$/, route => answered.then(() => route.continue()));
  await openZone(asha, 'Darkroom Club');
  await button(asha, 'More zone options').click();
  await expect.poll(() => button(asha, 'Mute').isDisabled()).toBe(true);
  // One look is enough here, as the poll above has already seen the options in their waiting
  // state. Both checks have to come before `answer()`.
  expect(await button(asha, 'Exit zone').isDisabled()).toBe(true);
  answer();
  await button(asha, 'Edit Zone').waitFor();
  await button(asha, 'Unmute').click();
  await button(asha, 'Unmute').waitFor({ state: 'detached' });

  // On a wide screen, too, the 165 characters of the description must be offered in full.
  await asha.setViewportSize({ width: 1280, height: 800 });
  await button(asha, 'Read more >>').click();
  await button(asha, '<<Read less').waitFor();
});

it('cards of a zone are narrowed to a #tag, and go to other zones from there', async () => {
  const asha = await app.member('asha@example.org');
  await openZone(asha, 'Design Circle');
  // The description is opened out and CLOSE pressed before filtering. Both are looked at again
  // once the filter is gone.
  await button(asha, 'Read more >>').click();
  await button(asha, 'CLOSE').click();
  await button(card(asha, 'New bench'), '#furniture').click();
  await asha.getByText('FILTERING YOUR FEED BY').waitFor();
  await expect.poll(() => asha.getByRole('article').count()).toBe(1);
  await button(asha, 'CLOSE').click();
  await card(asha, 'How we do this').waitFor();
  // The page is as it was left.
  await button(asha, '<<Read less').waitFor();
  await expect.poll(() => button(asha, 'CLOSE').count()).toBe(0);

  await publish(asha, 'A ruler for every rider #cycling', 'Sunday Riders');
  await asha.getByRole('heading', { name: 'Sunday Riders', level: 1 }).waitFor();
  // Hidden elements don't count for `getByRole`, so cards of a page that is merely covered and
  // hidden don't disturb this.
  await expect.poll(() => card(asha, 'How we do this').count()).toBe(0);

  // A card that is shared again begins in the composer of the page.
  await button(card(asha, 'water tower'), /^Share/).click();
  await button(asha, /^Repost/).click();
  await composer(asha).getByText('water tower').waitFor();
  // It was for all members of the zone, and has no #tag to go by elsewhere.
  await composer(asha).getByRole('textbox', { name: 'Search / create a new #tag' }).pressSequentially('cycling ');
  await pressSend(asha);
  await button(dialog(asha), 'Send').click();
  // The original contains 'water tower' as well; the words 'Originally posted by' tell the repost
  // from it.
  await card(asha, 'Originally posted by').filter({ hasText: 'water tower' }).waitFor();

  await goBack(asha);
  await openZone(asha, 'Design Circle');
  await card(asha, 'How we do this').waitFor();
  // Checked after a card of Design Circle has shown, so the zero isn't that of an empty page.
  await expect.poll(() => card(asha, 'ruler for every rider').count()).toBe(0);
});
