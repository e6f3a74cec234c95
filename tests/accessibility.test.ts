/*
 * Drives a signed-in member through the app in a browser and checks what people rely on who use a
 * keyboard or a screen reader: no faults in what opens, and a focus that lands somewhere sensible.
 * The tests share the one `app` made here, and each asks it for a page of its own. Pages and
 * dialogs take time to open, so most steps first wait for something the step before should bring,
 * and focus is mostly polled, not read once.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';
import { faultsOf } from './support/faults.ts';
import { loseConnection, pressBack, untilQuiet } from './support/phone.ts';

const app = community();

const tapOn = (page: Page) => (name: string | RegExp) => page.getByRole('button', { name }).first().click();

it.each(['light', 'dark'] as const)('holds what opens within a page, too: %s', async colorScheme => {
  // Some colours are the community's own; members who ask for more contrast get it. What passes by is cut on its way.
  const asha = await app.member('asha@example.org', { colorScheme, contrast: 'more', reducedMotion: 'reduce' });
  const tap = tapOn(asha);
  // Faults are gathered by place and compared only at the end, so one run names every place that
  // has some.
  const found: Record<string, string[]> = {};

  await asha.getByRole('textbox', { name: 'What say you?' }).first().focus();
  await asha.getByRole('button', { name: 'PREV' }).waitFor();
  found['new card'] = await faultsOf(asha);
  await tap('PREV');
  await asha.getByRole('tab', { name: 'ZONES' }).click();
  await tap('Design Circle');
  await tap(/members$/);
  await asha.getByRole('dialog', { name: 'Select contacts to call' }).waitFor();
  await tap('Ben Thomas');
  await asha.getByRole('button', { name: 'Start' }).waitFor();
  found['whom to call'] = await faultsOf(asha);
  await pressBack(asha);
  await tap('Back');
  await tap('Menu');
  await asha.getByRole('button', { name: 'Logout' }).waitFor();
  found['side menu'] = await faultsOf(asha);
  await asha.getByRole('navigation').getByRole('button', { name: 'My Profile' }).first().click();
  await asha.getByRole('switch').waitFor();
  await tap('edit');
  await asha.getByRole('button', { name: 'Change Pic' }).waitFor();
  found['own profile, edited'] = await faultsOf(asha);

  expect(Object.fromEntries(Object.entries(found).filter(([, faults]) => faults.length))).toEqual({});
});

it('goes on where it was when the keyboard makes a control disappear', async () => {
  // More than one prompt
  app.db.run('DELETE FROM removed_flash_cards');
  const asha = await app.member('asha@example.org');
  // Focus and Enter stand in for a click, since the test is about the keyboard. Focusing alone
  // doesn't wait until a control is visible, hence the wait before it.
  const press = async (name: string | RegExp, place: Page | Locator = asha) => {
    const control = place.getByRole('button', { name }).first();
    await control.waitFor();
    // A dialog takes the focus as soon as it stands.
    await asha.locator('.opening').waitFor({ state: 'detached' });
    await control.focus();
    await asha.keyboard.press('Enter');
  };
  const focused = () => asha.locator(':focus');
  const [first, second] = [0, 1].map(place => asha.getByRole('article').nth(place));

  // The pressed button gives way to the topics, so the focus must move to one of them, and back
  // again on "See less".
  await press(/1 Topic$/);
  await expect.poll(() => focused().textContent()).toMatch(/^#/);
  await press(/See less$/);
  await expect.poll(() => focused().textContent()).toContain('1 Topic');

  await first.getByRole('textbox').fill('By keyboard');
  await press('Send', first);
  await first.getByText('By keyboard').first().waitFor();
  expect(await focused().getAttribute('aria-label')).toBe('What say you? Meera Nair');

  // Read before the first card goes: `second` is looked up anew at each use and would then mean
  // the card after.
  const next = await second.getByRole('heading').first().textContent();
  await press('Card options', first);
  await press('Remove from my feed');
  await press(/^ok$/i);
  await expect.poll(() => focused().getByRole('heading').first().textContent()).toBe(next);

  const prompts = asha.locator('flash-cards');
  // Back is no answer: both prompts stay.
  await press('Close', prompts);
  await asha.locator('page-popup-flashcard').waitFor();
  await pressBack(asha);
  await asha.locator('page-popup-flashcard').waitFor({ state: 'detached' });
  await press('Close', prompts);
  await press(/^ok$/i);
  // One prompt is answered and gone; the focus must have moved to something in those that remain.
  await expect.poll(() => prompts.locator(':focus').count()).toBe(1);

  await press('Search');
  await asha.getByRole('searchbox').fill('coffee');
  await asha.keyboard.press('Enter');
  await expect.poll(() => focused().textContent()).toBe('coffee');
  await press('CLOSE');
  await expect.poll(() => focused().getAttribute('aria-label')).toBe('Search');

  const composer = asha.getByRole('region', { name: 'New card' });
  // Gives back an unfinished expectation: nothing is checked until the caller adds `toBe(true)`
  // and awaits it.
  const isFocused = (place: Locator) => expect.poll(() => place.evaluate(one => one === document.activeElement));
  await composer.getByRole('textbox').first().focus();
  const tags = composer.getByRole('textbox', { name: 'Search / create a new #tag' });
  // Typed key by key, so that each comma arrives by itself. Given the whole text at once,
  // `committedTags` would cut at the first comma and return only `books`.
  await tags.pressSequentially('books,chess,');
  await press('Remove #books');
  // The focus goes to the tag that is left, then to the field when none is, and to the composer
  // itself once that is closed.
  await isFocused(composer.getByRole('button', { name: 'Remove #chess' })).toBe(true);
  await press('Remove #chess');
  await isFocused(tags).toBe(true);
  await press('PREV');
  await isFocused(composer).toBe(true);

  await press(/^Comments/);
  await asha.getByRole('textbox', { name: 'Comment here...' }).fill('To be deleted');
  await asha.keyboard.press('Control+Enter');
  const comments = asha.getByRole('article');
  await press('Delete', comments.last());
  await press('Remove');
  await comments.filter({ hasText: 'To be deleted' }).waitFor({ state: 'detached' });
  // `last()` is looked up again here, so it now means the comment before the deleted one.
  await isFocused(comments.last()).toBe(true);
});

it('goes round with the Tab key in what is open, and shows whole what the key comes to', async () => {
  const asha = await app.member('asha@example.org');
  const control = (name: string | RegExp) => asha.getByRole('button', { name }).first();
  const tabFrom = async (start: Locator) => {
    await start.focus();
    await asha.keyboard.press('Tab');
  };
  const isFocused = (place: Locator) =>
    expect.poll(() => place.evaluate(one => one === document.activeElement)).toBe(true);

  await tabFrom(control('Picture 1'));
  await isFocused(control('Picture 2'));
  // The second picture may start partly beyond the right edge. Focus must bring it in, and polling
  // leaves time for the scrolling.
  const isWhole = () =>
    control('Picture 2').evaluate(photo => photo.getBoundingClientRect().right <= document.documentElement.clientWidth);
  await expect.poll(isWhole).toBe(true);

  await control('Menu').focus();
  await asha.keyboard.press('Enter');
  const menu = asha.getByRole('navigation');
  await isFocused(menu);
  // Tab on the menu's last control must come round to its first, not leave for the page behind.
  await tabFrom(menu.getByRole('link', { name: 'Merrow' }));
  await isFocused(menu.getByRole('button', { name: 'My Profile' }).first());
  await asha.keyboard.press('Enter');

  await control('edit').click();
  await control('Apr 12, 1991').click();
  await asha.locator('.opening').waitFor({ state: 'detached' });
  // The same round in the date dialog: after OK comes the calendar again. It must have finished
  // opening, or the focus could still be moved.
  await tabFrom(control('OK'));
  await isFocused(asha.locator('ion-datetime'));
});

it('tells screen readers of the page again when two dialogs have closed at once', async () => {
  const asha = await app.member('asha@example.org');
  // Closing takes its time, as on a phone.
  await asha.goto(`${app.url}/?ionic:hardwareBackButton=true`);
  await tapOn(asha)('Send Invites');
  await tapOn(asha)('SOCIAL MEDIA');
  await asha.getByRole('dialog', { name: 'Share via' }).getByRole('button').first().waitFor();
  await expect.poll(() => asha.locator('ion-popover.opening').count()).toBe(0);
  // The second Back doesn't wait for the first dialog to go, so that both are closing at the same
  // time.
  await pressBack(asha);
  await pressBack(asha);
  await asha.locator('ion-popover').first().waitFor({ state: 'detached' });
  // A search by role passes over what is hidden from screen readers, so finding the tab proves
  // that the page is open to them again.
  await asha.getByRole('tab', { name: 'HOME' }).waitFor();
});

it('lets an alert be answered by the keyboard though photos fill the screen', async () => {
  app.allow(/ERR_INTERNET_DISCONNECTED/);
  const asha = await app.member('asha@example.org');
  // What the home page still asks for would fail with an alert of its own.
  await untilQuiet(asha);
  await tapOn(asha)('Picture 1');
  await asha.locator('.pswp__img').first().waitFor();
  await loseConnection(asha);
  const retry = asha.getByRole('button', { name: 'RETRY' });
  await retry.waitFor();
  // The alert lies over the open photos, which listen to the keyboard too. Tab must reach the
  // alert's button all the same.
  await asha.keyboard.press('Tab');
  await expect.poll(() => retry.evaluate(button => button === document.activeElement)).toBe(true);
  await asha.keyboard.press('Enter');
  // Only when the alert is gone can Escape be meant for the photos; the home page's tab can then
  // be found again.
  await retry.waitFor({ state: 'detached' });
  await asha.keyboard.press('Escape');
  await asha.getByRole('tab', { name: 'HOME' }).waitFor();
});
