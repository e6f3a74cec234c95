/*
 * Drives the app in a browser page from the sign-in form through the membership card to the home
 * tabs, checking what the member is told and what the server has stored. Tests begin either at
 * sign-in or, through `emptyCard`, at a card not yet filled in. Codes come from the lines in
 * `app.printed`, so one must be requested before it can be entered. What was saved is asked of the
 * server with the token the page holds. The tests share one community, so they sign in with
 * addresses and numbers of their own.
 */
import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { community } from './support/community.ts';
import { breakOff, keepEnglish, loseAnswer } from './support/phone.ts';
import { listenForEnglish } from './support/spoken.ts';

const app = community();

/**
 * A string matches any button whose name contains it, whatever the case, and the click fails if
 * two match.
 */
const tap = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();
const alert = (page: Page) => page.getByRole('alertdialog');

async function signInPage(): Promise<Page> {
  const page = await app.open();
  await keepEnglish(page);
  return page;
}

/** Enters who signs in; answers the code that was sent there. */
async function askForCode(page: Page, identifier: string): Promise<string> {
  await page.getByLabel('Enter Email Id / Phone Number').fill(identifier);
  // The wait has to begin before the tap, or a quick answer could pass unnoticed. The answer must
  // be in before the code is read, otherwise `lastCode` might still find the previous one.
  const sent = page.waitForResponse(/\/user\/invite\/request$/);
  await tap(page, 'Next');
  // Servers that go by the type read no name without it, and send no code.
  expect((await sent).request().headers()['content-type']).toBe('application/json');
  return lastCode();
}

/**
 * Takes the word characters at the end of the last printed line: one ending in "is k3x9ab" would
 * give "k3x9ab". With nothing printed it gives an empty string. Call it before the server prints
 * anything else.
 */
const lastCode = () => /\w+$/.exec(app.printed.at(-1) ?? '')?.[0] ?? '';

async function enterCode(page: Page, code: string): Promise<void> {
  await page.getByLabel('Enter your Invite code').fill(code);
  await tap(page, 'Next');
}

/** The membership card of a member who has never filled it in. */
async function emptyCard(name: string, role: string): Promise<Page> {
  const page = await app.member(name);
  await chooseRole(page, role);
  return page;
}

/**
 * Ends once the card's heading is there, so that callers can fill in fields at once. Which fields
 * there are depends on the role.
 */
async function chooseRole(page: Page, role: string): Promise<void> {
  await tap(page, 'I am');
  await page.getByRole('option', { name: role }).click();
  await tap(page, 'Done');
  await page.getByRole('heading', { name: 'Membership Card' }).waitFor();
}

async function enterPlace(page: Page, area: string): Promise<void> {
  await tap(page, 'Location');
  await tap(page, 'Enter manually');
  await page.getByLabel('Enter your area').fill(area);
}

/** What the server has stored of the member on this phone. */
async function storedProfile(page: Page) {
  const token = await tokenOf(page);
  return (await (await fetch(`${app.url}/me/profile`, { headers: { token } })).json()).data;
}

/**
 * The token is stored as JSON, quotes included, hence the parse. Without an entry the fallback
 * `'""'` parses to an empty string instead of failing.
 */
const tokenOf = (page: Page) => page.evaluate(() => JSON.parse(localStorage.getItem('qltkn') ?? '""') as string);

describe('signing in', () => {
  it('leads a new member from an address to the tabs', async () => {
    app.allow(/geocode|user\/login/);
    const page = await signInPage();
    // Neither an address nor a number, yet the request goes out, or `askForCode` would wait in
    // vain for an answer. What it returns isn't used here.
    await askForCode(page, 'nina');
    await tap(page, 'OK');
    await expect.poll(() => page.getByRole('alert').textContent()).toBe('Please enter valid email id or phone number');

    const code = await askForCode(page, 'nina@example.org ');
    await enterCode(page, code);
    expect(await alert(page).textContent()).toContain('Please agree to the terms');
    await tap(page, 'OK');
    await page.getByRole('checkbox').check();
    await enterCode(page, 'wrong1');
    expect(await alert(page).textContent()).toContain('not valid');
    await tap(page, 'OK');
    await tap(page, 'No Invite Code?');
    expect(await alert(page).textContent()).toContain('new invite code');
    await tap(page, 'OK');
    // The answer gets lost, though the server has taken the code.
    await loseAnswer(page, '**/user/login', 2);
    // A new code was asked for above, so `lastCode()` is read again instead of using `code`.
    // Capitals must be accepted as well.
    await enterCode(page, lastCode().toUpperCase());
    expect(await alert(page).textContent()).toContain('Connection dropped');
    await tap(page, 'OK');
    // The field still holds the code, so this sends the same one again. The server has to accept
    // it a second time.
    await tap(page, 'Next');

    await chooseRole(page, 'Staff');
    const done = page.getByRole('button', { name: 'Done' });
    await page.getByLabel('Name').fill('  ');
    await page.getByLabel('Work').fill('Librarian');
    await page.getByLabel('Office').fill('Main library');
    await page.getByLabel('Mobile number').fill('90000');
    expect(await page.getByRole('alert').textContent()).toContain('10 digit');
    await page.getByLabel('Mobile number').fill('9000000001');
    expect(await done.isDisabled()).toBe(true);
    await page.getByLabel('Name').fill('Nina Rao');
    await enterPlace(page, 'koth');
    await page.getByRole('button', { name: /^Kothrud/ }).waitFor();
    await breakOff(page, '**/geocode?*');
    await tap(page, 'Done');
    expect(await alert(page).textContent()).toContain('Connection dropped');
    await tap(page, 'OK');
    await tap(page, 'Done');
    await tap(page, /^Date of birth/);
    await tap(page, 'OK');
    // Two dialogs with an OK follow each other. Cancel belongs to the second, so waiting for it
    // keeps the next tap from landing on the first. No date is picked, so the stored 2002-12-31 is
    // the one the dialog offered.
    await page.getByRole('button', { name: 'Cancel' }).waitFor();
    await tap(page, 'OK');
    await done.click();
    await tap(page, "Let's start");
    await page.getByRole('tab', { name: 'HOME' }).waitFor();

    expect(await storedProfile(page)).toMatchObject({
      name: 'Nina Rao',
      membership_role: 'staff',
      designation: 'Librarian',
      attribute_2: 'Main library',
      mobile_number: '+91-9000000001',
      display_location: 'Kothrud, Pune ...',
      city: 'Pune',
      dob: '2002-12-31T00:00:00',
    });
    await page.reload();
    await page.getByRole('tab', { name: 'HOME' }).waitFor();
  });

  it('lets a new member choose a role though the roles came late', async () => {
    app.allow(/onboarding\/labels/);
    const page = await app.open();
    await page.route('**/onboarding/labels/**', route => route.abort());
    await page.reload();
    await keepEnglish(page);
    const code = await askForCode(page, 'late@example.org');
    await page.getByRole('checkbox').check();
    await enterCode(page, code);
    await page.getByRole('status', { name: 'Loading' }).waitFor();
    await page.unroute('**/onboarding/labels/**');
    // The block has to be lifted first, since this event is what makes the page ask for the roles
    // again without a tap.
    await page.evaluate(() => dispatchEvent(new Event('online')));
    // Whoever doesn't want to choose now can leave, and finds the same question later.
    await page.getByRole('button', { name: 'I am' }).waitFor();
    await page.goBack();
    // The blank page is what the tab showed before the app, so going back from the question must
    // leave the app rather than return to the code.
    await expect.poll(() => page.url()).toBe('about:blank');
    await page.goForward();
    await chooseRole(page, 'Alumni');
    await page.getByLabel('Name').waitFor();
  });

  it('speaks Hindi with whoever has chosen it', async () => {
    const page = await app.open();
    const englishTexts = listenForEnglish(page);
    await page.getByRole('radio', { name: 'हिंदी' }).click();
    await page.getByRole('textbox', { name: 'ईमेल' }).fill('neha@example.org');
    await tap(page, 'आगे');
    // `askForCode` looks for English labels, so its steps are done by hand. The checkbox comes
    // with the page for the code; once it can be ticked, the code has been printed.
    await page.getByRole('checkbox').check();
    await page.getByLabel('इनवाइट कोड').fill(lastCode());
    await tap(page, 'आगे');

    await tap(page, 'मैं हूँ');
    await page.getByRole('option', { name: 'पूर्व छात्र' }).waitFor();
    expect(await englishTexts()).toEqual([]);
    await page.getByRole('option', { name: 'पूर्व छात्र' }).click();
    await tap(page, 'हो गया');
    await page.getByLabel('नाम').fill('Neha');
    expect(await englishTexts()).toEqual([]);
    await page.evaluate(
      async token => {
        // Saves the card past the form, with just a name and a role, each in Base64:
        // `btoa('Neha')` is "TmVoYQ==". The token comes in as an argument because the function
        // runs in the page, where the test's own variables don't exist.
        const card = { name: btoa('Neha'), membership_role: btoa('alumni') };
        const headers = { token, 'content-type': 'application/json' };
        await fetch('/user/membership/update', { method: 'POST', headers, body: JSON.stringify(card) });
      },
      await tokenOf(page),
    );
    await page.reload();
    await page.getByRole('region', { name: 'पढ़ना चाहेंगे' }).waitFor();
    expect(await englishTexts()).toEqual([]);
  });

  it('takes a phone number, however it is written', async () => {
    const page = await signInPage();
    await askForCode(page, '90000 00002');
    await page.getByRole('button', { name: 'No Invite Code?' }).waitFor();
    await tap(page, /90000 00002/);
    // Brackets, blank and dot are dropped: (987) 654.3210 becomes 9876543210, the number of
    // somebody who is a member already. Hence Resend instead of No Invite Code?, the terms ticked
    // beforehand, and no question for the role.
    const code = await askForCode(page, '(987) 654.3210');
    await page.getByRole('button', { name: /Resend/ }).waitFor();
    expect(await page.getByRole('checkbox').isChecked()).toBe(true);
    await enterCode(page, code);
    await page.getByRole('tab', { name: 'HOME' }).waitFor();
    expect(await storedProfile(page)).toMatchObject({ mobile_number: '+91-9876543210' });
  });
});

describe('the membership card', () => {
  it('says what keeps the member on it, keeps every answer, and leads to sign-in once that has ended', async () => {
    app.allow(/status of 500/);
    const page = await emptyCard('dev@example.org', 'Staff');
    await page.getByLabel('Name').fill('Dev Patel');
    await page.getByLabel('Work').fill('Cook');
    await page.getByLabel('Office').fill('Canteen');
    await enterPlace(page, 'koth');
    await page.getByRole('button', { name: /^Kothrud/ }).waitFor();
    await tap(page, 'Done');
    // The picker and the card both have a Done, so the picker must be gone before the next one is
    // tapped.
    await page.getByLabel('Enter your area').waitFor({ state: 'detached' });
    await page.getByLabel('Mobile number').fill('9876543210');
    // Used up by the first validation; the one after the second Done reaches the server. The
    // message inside the 500 must be what the member reads.
    await page.route(
      '**/user/profile/validate',
      route => route.fulfill({ status: 500, json: { status: 500, error: { message: 'We are counting votes' } } }),
      { times: 1 },
    );
    await tap(page, 'Done');
    expect(await alert(page).textContent()).toContain('We are counting votes');
    await tap(page, 'OK');
    await tap(page, 'Done');
    await tap(page, "Let's start");
    expect(await alert(page).textContent()).toContain('belongs to another member');
    await tap(page, 'OK');
    expect(await page.getByLabel('Work').inputValue()).toBe('Cook');
    // Ends the session behind the page's back. The page learns of it from the answer to the next
    // Done and has to show sign-in.
    await fetch(`${app.url}/user/logout`, { method: 'POST', headers: { token: await tokenOf(page) } });
    await tap(page, 'Done');
    await page.getByLabel('Enter Email Id / Phone Number').waitFor();
  });

  it('asks the member to stand by the data, tells of a denied position, and finds places by name', async () => {
    app.allow(/location\/suggestions/);
    const page = await app.open({ permissions: [] });
    // Where newcomers aren't asked for their role, those without one are asked all the same: their card depends on it.
    const changed = { welcome_note: 0, languages: ['english'], multiple_memberships_enabled: 0 };
    // Fetches the real settings and overlays three of them, leaving the rest as the server sent
    // them. The reload below makes the app read them anew.
    await page.route('**/util/get-config/merrow', async route => {
      const settings = await (await route.fetch()).json();
      await route.fulfill({ json: { ...settings, data: { ...settings.data, ...changed } } });
    });
    await page.reload();
    const code = await askForCode(page, 'omar@example.org');
    await page.getByRole('checkbox').check();
    await enterCode(page, code);
    await chooseRole(page, 'Professor');
    await page.getByLabel('Name').fill('Omar Sayed');
    await page.getByLabel('Position').fill('Lecturer');
    await tap(page, 'Gender');
    // Without `exact`, "Male" would match "Female" too, and the click would fail.
    await page.getByRole('option', { name: 'Male', exact: true }).click();

    await tap(page, 'Location');
    await tap(page, 'Detect automatically');
    expect(await alert(page).textContent()).toContain('allow this app to use your location');
    await tap(page, 'OK');
    await tap(page, 'Enter manually');
    const area = page.getByLabel('Enter your area');
    await area.fill('Emley Moor Side');
    await page.getByRole('button', { name: 'Emley Moor Side' }).waitFor();
    await area.fill('');
    await expect.poll(() => page.getByRole('button', { name: 'Done' }).isDisabled()).toBe(true);
    // The answer gets lost on the way.
    await breakOff(page, '**/location/suggestions');
    await area.fill('goa');
    await page.getByRole('button', { name: 'Goa, India', exact: true }).click();
    await tap(page, 'Done');
    await page.getByRole('button', { name: 'Location: Goa, India' }).waitFor();

    await tap(page, 'Done');
    await tap(page, 'Cancel');
    expect((await storedProfile(page)).is_profile_complete).toBe(0);
    await tap(page, 'Done');
    await tap(page, 'Confirm');
    await page.getByRole('tab', { name: 'HOME' }).waitFor();
    expect(await storedProfile(page)).toMatchObject({
      gender: 'male',
      display_location: 'Goa, India',
      country: 'India',
      attribute_2: 'Voski',
    });
  });

  it('changes the picture only when the new one has arrived', async () => {
    app.allow(/status of 500/);
    const page = await emptyCard('esha@example.org', 'Alumni');
    const picture = page.getByRole('button', { name: /PIC/ }).locator('img');
    const choose = async (name: string, mimeType: string, buffer: Buffer) => {
      // Both are started together, because the chooser opens during the click and a wait begun
      // afterwards would miss the event.
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), tap(page, /PIC/)]);
      await chooser.setFiles({ name, mimeType, buffer });
    };
    const photo = await page.screenshot();

    // Name and type claim a PNG, but the bytes are plain text, so the file has to be judged by its
    // content.
    await choose('notes.png', 'image/png', Buffer.from('no picture at all'));
    expect(await alert(page).textContent()).toContain('Invalid file format');
    await tap(page, 'OK');

    await page.route('**/util/upload/images', route =>
      route.fulfill({ status: 500, json: { status: 500, error: { message: 'The disk is full' } } }),
    );
    await choose('me.png', 'image/png', photo);
    await tap(page, 'Confirm');
    expect(await alert(page).textContent()).toContain('The disk is full');
    await tap(page, 'OK');
    expect(await picture.getAttribute('src')).toContain('person.svg');

    await page.unroute('**/util/upload/images');
    await choose('me.png', 'image/png', photo);
    await tap(page, 'Confirm');
    expect(await alert(page).textContent()).toContain('uploaded successfully');
    await tap(page, 'OK');
    const { url } = (await storedProfile(page)).profile_image;
    expect(await picture.getAttribute('src')).toBe(url);
  });
});
