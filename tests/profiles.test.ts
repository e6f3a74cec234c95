import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { community } from './support/community.ts';
import { pressBack } from './support/phone.ts';

const app = community();

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).first();
const card = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title }).first();
const maskSwitch = (page: Page, state = '') => page.getByRole('switch', { name: `MASK ${state}` });

async function openProfile(page: Page): Promise<void> {
  await button(page, 'Menu').click();
  await button(page, 'My Profile').click();
  await maskSwitch(page).waitFor();
}

/** Asha has #tags without a category, and is asked about them wherever #tags stand. */
async function signInAsha(): Promise<Page> {
  const asha = await app.member('asha@example.org');
  await asha.addLocatorHandler(asha.getByRole('dialog', { name: /WORK tag/ }), () => pressBack(asha));
  return asha;
}

/** Everything that the app has sent as the mask. */
function sentMasked(page: Page): string[] {
  const sent: string[] = [];
  page.on('request', request => {
    if (request.method() === 'POST' && request.headers()['token']?.startsWith('mask.'))
      sent.push(new URL(request.url()).pathname);
  });
  return sent;
}

it('what was begun as the member never goes out as the mask', async () => {
  const asha = await signInAsha();
  const sent = sentMasked(asha);

  // A reply, and the mask before the reply has left
  await openProfile(asha);
  const own = card(asha, 'What did you learn far too late');
  await own.getByRole('textbox').fill('It is me, Asha');
  await asha.evaluate(() => {
    const page = document.querySelector('page-your-profile')!;
    page.querySelector<HTMLElement>('reply-box [aria-label=Send]')!.click();
    page.querySelector<HTMLElement>('[role=switch]')!.click();
  });
  await maskSwitch(asha, 'ON').waitFor();
  await asha.waitForTimeout(700);
  expect(sent.filter(path => /story/.test(path))).toEqual([]);

  await maskSwitch(asha).click();
  await maskSwitch(asha, 'OFF').waitFor();
  expect(await own.getByRole('textbox').inputValue()).toBe('It is me, Asha');

  // A card being edited, and the mask put on from a page above it
  await button(asha, 'edit').click();
  await asha.getByRole('textbox', { name: 'Designation' }).fill('Still Asha');
  await button(asha, 'edit WORK').click();
  await openProfile(asha);
  await maskSwitch(asha).click();
  await maskSwitch(asha, 'ON').waitFor();
  await button(asha, 'Back').click();
  await asha.getByRole('tab', { name: 'TAGS' }).waitFor();
  await pressBack(asha);
  await maskSwitch(asha, 'ON').waitFor();
  expect(await button(asha, 'Done').count()).toBe(0);

  // Her own photo, tapped while she is masked: it only shows
  await button(asha, 'Back').click();
  await card(asha, 'What did you learn far too late').getByRole('button', { name: 'Asha Menon' }).click();
  await button(asha, 'Picture').click();
  await asha.locator('.pswp__img').first().waitFor();
});

it('a member changes everything on the card, and nothing typed gets lost on the way', async () => {
  app.allow(/ERR_FAILED/);
  const [tara, ravi] = await Promise.all([app.member('tara@example.org'), app.member('ravi@example.org')]);
  const field = (name: string) => tara.getByRole('textbox', { name });
  await openProfile(tara);
  await button(tara, 'edit').click();

  await button(tara, 'Edit: User Name').click();
  await tara.keyboard.type(' Pinto');
  await button(tara, 'Edit: Update your email id').click();
  await field('Update your email id').fill('tara');
  await tara.getByText('Invalid email address').waitFor();
  await field('Update your email id').fill('tara@example.com');
  await field('Mobile number').fill('0982220000');
  await tara.getByText('Please enter valid phone number').waitFor();
  await field('Mobile number').fill('09822200001');
  await button(tara, /^Select gender/).click();
  await tara.getByRole('option', { name: 'Other' }).click();
  await button(tara, /^Select Dob/).click();
  await button(tara, 'OK').click();
  await button(tara, /^search/).click();
  await button(tara, 'Enter manually').click();
  await tara.getByRole('searchbox').fill('koth');
  await button(tara, /^Kothrud/).click();
  await button(tara, 'Done').click();
  await button(tara, /^search: Kothrud/).waitFor();
  for (const name of ['Designation', 'Company', 'Hobbies']) await field(name).fill(`New ${name}`);
  await button(tara, /^Year of passing/).click();
  await button(tara, 'OK').click();

  const photo = { name: 'me.png', mimeType: 'image/png', buffer: await ravi.screenshot() };
  const chooser = tara.waitForEvent('filechooser');
  await button(tara, 'Change Pic').click();
  await (await chooser).setFiles(photo);
  await button(tara, 'Confirm').click();
  await tara.locator('page-your-profile img[src*="/uploads/"]').first().waitFor();

  // A look at the #tags in between
  await button(tara, 'edit WORK').click();
  await tara.getByRole('tab', { name: 'TAGS' }).waitFor();
  await pressBack(tara);
  expect(await field('Hobbies').inputValue()).toBe('New Hobbies');

  // Refused, then without an answer, and at last with a double tap
  const refusal = { status: 400, json: { status: 0, error: { message: 'Sorry, not on a Friday' } } };
  await tara.route('**/user/profile/update', route => route.fulfill(refusal), { times: 1 });
  await button(tara, 'Done').click();
  await tara.getByText('Sorry, not on a Friday').waitFor();
  await button(tara, 'OK').click();
  await tara.route('**/user/profile/update', route => route.abort(), { times: 1 });
  await button(tara, 'Done').click();
  await tara.getByRole('alertdialog').waitFor();
  await button(tara, 'OK').click();
  expect(await field('Designation').inputValue()).toBe('New Designation');
  await button(tara, 'Done').dblclick();
  await tara.getByRole('tab', { name: 'HOME' }).waitFor();

  await ravi.getByRole('tab', { name: 'PEOPLE' }).click();
  await ravi.getByRole('searchbox').fill('Pinto');
  await button(ravi, /^Tara Fernandes Pinto/).click();
  await ravi.getByRole('heading', { name: "Tara Fernandes Pinto'S Profile" }).waitFor();
  const seen = await ravi.locator('member-card').innerText();
  for (const text of ['Other', 'Kothrud', 'New Designation', 'New Company']) expect(seen).toContain(text);
  expect(seen).not.toContain('98222');
  await ravi.locator('member-card img[src*="/uploads/"]').waitFor();
});

it('others show what both share and what they wrote, can be blocked, and are gone once they have left', async () => {
  const ravi = await app.member('ravi@example.org');
  const profile = ravi.locator('page-profile-user');
  const MEERA = "Meera Nair's Profile";
  await button(ravi, 'Meera Nair').click();
  await ravi.getByRole('heading', { name: MEERA }).waitFor();
  await ravi.getByRole('heading', { name: 'WORK (1 matches with you)' }).waitFor();

  // Her cards with one #tag, and back to all of them
  const cards = profile.getByRole('article');
  await expect.poll(() => cards.count()).toBeGreaterThan(1);
  const all = await cards.count();
  await card(ravi, 'The lake path').getByRole('button', { name: '#bengaluru' }).click();
  await ravi.getByRole('heading', { name: '#bengaluru' }).waitFor();
  await expect.poll(() => cards.count()).toBe(1);
  await button(ravi, 'CLOSE').last().click();
  await expect.poll(() => cards.count()).toBe(all);

  // A refusal brings the button back; what was stored stays
  await ravi.route('**/block', route => route.fulfill({ status: 400, json: {} }), { times: 1 });
  await button(ravi, 'Block').click();
  await button(ravi, 'Block').waitFor();
  await button(ravi, 'Block').click();
  await button(ravi, 'Unblock').waitFor();
  await button(ravi, 'Back').click();
  await button(ravi, 'Meera Nair').click();
  await button(ravi, 'Unblock').click();
  await button(ravi, 'Chats, Meera Nair').click();
  await ravi.locator('page-messages').getByRole('button', { name: 'Back' }).click();
  await profile.getByRole('button', { name: 'Back' }).click();

  await button(ravi, 'Search').click();
  await ravi.getByRole('searchbox').fill('The tax form');
  await ravi.keyboard.press('Enter');
  await card(ravi, 'The tax form').getByRole('button', { name: 'Farid Khan' }).click();
  await ravi.getByText('This user is inactive').waitFor();
  await profile.waitFor({ state: 'detached' });
});

it('a #tag picked among all of a profile shows its cards, and closing them leads back to the others', async () => {
  const asha = await signInAsha();
  const profile = asha.locator('page-your-profile');
  await openProfile(asha);
  await button(asha, /view all/).click();
  await asha.getByRole('searchbox').fill('letterpress');
  await button(asha, /letterpress/).click();
  await profile.getByRole('heading', { name: '#letterpress' }).waitFor();
  await expect.poll(() => profile.getByRole('article').count()).toBeGreaterThan(0);
  await button(asha, 'CLOSE').click();
  await button(asha, 'Back').click();
  await maskSwitch(asha).waitFor();
  await expect.poll(() => profile.getByRole('article').count()).toBeGreaterThan(4);
});
