/*
 * Checks from both sides what a mask does: that onlookers can't tell who wears it, and how the app
 * behaves where the owner is known anyway. For the former, dayUnderMask plays the same day on a
 * server of its own for each wearer and returns what two onlookers received, which is then
 * compared entry by entry. For the latter, one masked member walks through a private zone, a
 * contact form and a zone that shows real names. All phones share one browser.
 */
import type { Browser, Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { b64, type Client, openTestServer } from '../server/test-server.ts';
import { askEverything, listen, withoutChance } from '../server/test-walk.ts';
import { goBack, openApp, pressBack, pressSend, signIn, startBrowser } from './support/phone.ts';

let browser: Browser;
beforeAll(async () => void (browser = await startBrowser()));
afterAll(() => browser?.close());

/**
 * Strings match as a part of the name, whatever the case, and the first match in the document
 * wins. Where several pages are stacked, callers therefore pass a locator to search in.
 */
const button = (page: Page | Locator, name: string | RegExp) => page.getByRole('button', { name }).first();
const card = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title }).first();

/**
 * Returns once the switch for the mask is there, so callers can use it right away.
 */
async function openProfile(page: Page): Promise<void> {
  await button(page, 'Menu').click();
  // Behind the menu, the home page has a button of this name as well.
  await button(page.getByRole('navigation', { name: 'menu' }), 'My Profile').click();
  await page.getByRole('switch').waitFor();
}

/*
 * Tara and Esther are alike in what a mask shows, and different in everything else. The same day is lived twice, and the mask is
 * worn first by one of them and then by the other. Two others look on, one of them masked as well: whatever they receive has to be
 * the same both times, or it would tell whose mask it is.
 */
it('nothing in the app tells who wears a mask', async () => {
  const [first, second] = await Promise.all([dayUnderMask('tara'), dayUnderMask('esther')]);
  // Two empty days would be equal too. These lower bounds make sure that there was plenty to
  // compare and that the mask turned up in it.
  expect(first.length).toBeGreaterThan(500);
  expect(first.filter(answer => answer.includes('Paper Lantern')).length).toBeGreaterThan(20);
  // Entries are paired by position, so both days have to yield them in the same order.
  first.forEach((answer, n) => expect(second[n]).toBe(answer));
}, 180_000);

it('a mask keeps to itself where its owner is known: in private zones, among the members of a zone, in a form', async () => {
  const server = await openTestServer({ appDir: process.env.APP_DIR });
  const noor = await server.signIn('noor');
  const asha = await openApp(browser, server.url);
  await signIn(asha, 'asha@example.org');
  await openProfile(asha);
  await asha.getByRole('switch').click();
  await asha.getByText('MASK ON').waitFor();
  await button(asha, 'Back').click();

  // The card of a private zone opens among those of its zone.
  const { id } = (await (await server.signIn('asha')).get('/me/profile')).data;
  const { id: zone_id } = (await noor.post('/zone/create', { name: b64('Two of us') })).data.zone;
  await noor.post(`/zone/${zone_id}/invite`, { invite_members: { users: [id] } });
  // The `@[id]` in the title is what mentions her, and so brings about the notification that she
  // taps below.
  await noor.post('/story/post/create', {
    title: b64(`What do you think, @[${id}]?`),
    hashtags: [{ hashtag: b64('design') }],
    zone_id,
  });
  // Holds the card's answer back until the test lets it go, which leaves time to walk away while
  // the page is still loading.
  const answer = Promise.withResolvers<void>();
  await asha.route('**/feed/story/*', route => answer.promise.then(() => route.continue()));
  await button(asha, /^Notifications/).click();
  await button(asha, /^Noor.*mentioned you/).click();
  // Also if she doesn't wait for it and looks at something else.
  await asha.getByText('#NOTIFICATION ALERT').waitFor();
  await asha.getByText('Loading').waitFor();
  await pressBack(asha);
  await button(asha.locator('page-tabs').last(), /^Chats/).click();
  await asha.getByRole('heading', { name: 'Chats' }).waitFor();
  // The wait for the response is set up before the answer is released, or it could be over
  // already.
  await Promise.all([asha.waitForResponse('**/feed/story/*'), answer.resolve()]);
  await goBack(asha);
  // The answer came while she was looking at the chats, and still the zone has to be what she
  // returns to.
  await asha.getByRole('heading', { name: 'Two of us', level: 1 }).waitFor();
  await button(card(asha, 'What do you think'), '#design').click();
  await asha.getByRole('heading', { name: '#design' }).waitFor();
  await card(asha, 'What do you think').waitFor();
  await button(asha.locator('page-zone-timeline'), 'Back').click();
  // Going back from the zone leads to the notifications, where she came from, and not to the page
  // that was loading.
  await asha.getByRole('heading', { name: 'Notifications' }).waitFor();
  await button(asha.locator('page-notificationList'), 'Back').click();

  await asha.getByRole('tab', { name: 'ZONES' }).click();
  await button(asha, 'Design Circle').click();
  await button(asha.locator('page-zone-timeline'), 'Send Invites').click();
  await button(asha, 'LARGER GROUP? CONTACT US').click();
  await asha.getByRole('textbox', { name: 'Specific Requirements:' }).fill('Three hundred guests');
  const form = asha.locator('page-large-group-contact');
  // The mask's name has to be there with no @ anywhere after it, line breaks included: 'Night Owl'
  // followed by a phone number passes, followed by an e-mail address it fails.
  expect(await form.innerText()).toMatch(/Night Owl(?![^]*@)/);
  const [request] = await Promise.all([asha.waitForRequest('**/large_group/contact'), button(asha, 'SUBMIT').click()]);
  // What the form shows is one thing and what it sends another, so the body of the request is
  // checked as well.
  expect(request.postData()).not.toContain('asha@example.org');
  await button(asha, 'OK').click();
  await form.waitFor({ state: 'detached' });
  await button(asha.locator('page-zone-timeline'), 'Back').click();

  await button(asha, 'City Circles').click();
  await button(asha, 'Corner Chess').click();
  // In this zone a mask wouldn't hide her, so she has to be told beforehand.
  await asha.getByText('Members will see your own name').waitFor();
  await server.close();
});

/**
 * The wearer must be the one difference between two runs. Whatever is added here has to happen in
 * the same order and with the same words for both, or the comparison fails for a reason that has
 * nothing to do with the mask.
 */
async function dayUnderMask(wearer: 'tara' | 'esther'): Promise<string[]> {
  const server = await openTestServer({ appDir: process.env.APP_DIR });
  const [ravi, noor] = [await server.signIn('ravi'), await server.signIn('noor')];
  // The same member under her mask: the token differs in its prefix alone, so 'member.x' becomes
  // 'mask.x'.
  const masked = server.client(noor.token.replace('member.', 'mask.'));
  const hashtags = [{ hashtag: b64('bengaluru'), language: 'english' }];
  const publish = async (kind: string, title: string, more: object = {}): Promise<string> => {
    await ravi.post(`/story/${kind}/create`, { title: b64(title), hashtags, ...more });
    // The id is looked up by title, so the titles used in a day have to be distinct.
    return cardNamed(ravi, title);
  };
  const cards = [await publish('post', 'New lamps'), await publish('poll', 'Which oil?', { type: 'recommend' })];

  const phones = { tara: await openApp(browser, server.url), esther: await openApp(browser, server.url) };
  const ids: string[] = [];
  // Both members are prepared one after the other and in the same order on either day, whoever is
  // going to wear the mask.
  for (const [name, phone] of Object.entries(phones)) {
    const member = await server.signIn(name);
    await member.post('/user/hashtags/follow', { hashtags });
    ids.push((await member.get('/me/profile')).data.id);
    await signIn(phone, `${name}@example.org`);
    await editCard(phone, name);
  }
  // Listening begins before the mask is set up, so that its first appearance is heard too.
  const heard = await Promise.all([listen(server.url, ravi, cards), listen(server.url, masked, cards)]);

  const phone = phones[wearer];
  await openProfile(phone);
  const maskSwitch = phone.getByRole('switch');
  // There is no mask yet, so this first attempt ends in a message. The mask is made in the
  // profile, and the second click puts it on.
  await maskSwitch.click();
  await phone.getByText(/You don’t have an avatar setup|have an avatar setup/).waitFor();
  await button(phone, 'OK').click();
  await button(phone, 'edit').click();
  await button(phone, 'Add Mask').click();
  await phone.getByRole('textbox', { name: 'Pick your masked name' }).fill('Paper Lantern');
  // The `$` keeps a longer number such as 70 from matching.
  await button(phone, /^Pick your mask, 7$/).click();
  await button(phone, 'Done').click();
  await button(phone, 'Done').click();
  await openProfile(phone);
  await maskSwitch.click();
  await phone.getByText('MASK ON').waitFor();
  await button(phone, 'Back').click();

  const composer = phone.getByRole('region', { name: 'New card' });
  await composer.getByRole('textbox').first().fill('Glow');
  // Typed key by key, unlike with fill, so the field gets the key events of each letter and of the
  // final space.
  await composer.getByRole('textbox', { name: 'Search / create a new #tag' }).pressSequentially('bengaluru ');
  await composer.getByRole('button', { name: 'Attach' }).first().click();
  await choosePhoto(phone, 'Photo');
  await composer.getByRole('button', { name: 'Remove picture' }).waitFor();
  await pressSend(phone);
  await button(phone, 'All #Tag Followers').click();
  await phone.getByRole('button', { name: 'Send', exact: true }).click();
  await card(phone, 'Glow').getByText('Paper Lantern').first().waitFor();

  // From here on the mask leaves its traces in different ways: a like, a reply, an answer to a
  // poll, a comment in the thread and a chat message. Texts that show up are mostly awaited, which
  // keeps the order of events the same on both days.
  await card(phone, 'New lamps').getByRole('button', { name: /^Like/ }).click();
  await card(phone, 'New lamps').getByRole('textbox').fill('Bright');
  await card(phone, 'New lamps').getByRole('button', { name: 'Send' }).click();
  await card(phone, 'New lamps').getByText('Bright').waitFor();

  await card(phone, 'Which oil?').getByRole('textbox').fill('Sesame');
  await card(phone, 'Which oil?').getByRole('button', { name: 'Send' }).click();
  await button(phone, 'Post as answer').click();
  await card(phone, 'New lamps')
    .getByRole('button', { name: /^Comments/ })
    .click();
  const thread = phone.locator('page-comment');
  await thread.getByRole('textbox').fill('And warm');
  await thread.getByRole('button', { name: 'Send' }).click();
  await thread.getByText('And warm').waitFor();
  await thread.getByRole('button', { name: 'Back', exact: true }).click();

  await card(phone, 'New lamps').getByRole('button', { name: 'Ravi Shenoy' }).click();
  await button(phone, /^Chats, Ravi/).click();
  const chat = phone.locator('page-messages');
  await chat.getByRole('textbox').fill('Boo');
  await chat.getByRole('button', { name: 'Send' }).click();
  await chat.getByText('Boo').waitFor();
  // Looked for within the chat, as the profile beneath has a Back button of its own.
  await chat.getByRole('button', { name: 'Back', exact: true }).click();
  await phone.locator('page-profile-user').getByRole('button', { name: 'Back', exact: true }).click();

  await openProfile(phone);
  // Taking the mask off is part of the day: if the onlookers hear of it, that has to be the same
  // for both wearers as well.
  await maskSwitch.click();
  await phone.getByText('MASK OFF').waitFor();

  // The phones leave before the listening ends, so whatever their leaving sends to the onlookers
  // is still recorded.
  await Promise.all(Object.values(phones).map(phone => phone.context().close()));
  const frames = await Promise.all(heard.map(ear => ear.end()));
  const glow = await cardNamed(ravi, 'Glow');
  // The author's id as another member sees it on the masked card, which is the mask's own.
  const maskId = (await ravi.get(`/feed/story/${glow}`)).data.feed.user.id;
  const answers = [];
  for (const other of [ravi, masked]) {
    // The ids of both members are asked about in the same order on either day, so a difference in
    // the answers about one of them would show who wears the mask.
    answers.push(
      ...(await askEverything(
        other,
        [...cards, glow, maskId, ...ids],
        [
          [/ page_size$/, 200],
          [/ to_user$/, maskId],
          [/ hashtag$/, 'bengaluru'],
        ],
      )),
    );
  }
  await server.close();
  // Of what the server printed, just the lines with the mask's name are compared. The three parts
  // stay in this order, as the test pairs them by position.
  return withoutChance(server.url, [
    ...server.printed.filter(line => /Lantern/.test(line)),
    ...frames.flat(),
    ...answers,
  ]);
}

async function cardNamed(as: Client, title: string): Promise<string> {
  return (await as.post('/story/search', { search_string: title })).data.stories[0].feed.id;
}

async function choosePhoto(phone: Page, way: string): Promise<void> {
  const chooser = phone.waitForEvent('filechooser');
  await phone.getByRole('button', { name: way, exact: true }).click();
  await (await chooser).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: await phone.screenshot() });
}

/**
 * Gives each member details and a picture of their own, such as 'Hobbies of tara' against 'Hobbies
 * of esther', so that a leak would make the two days differ.
 */
async function editCard(phone: Page, name: string): Promise<void> {
  await openProfile(phone);
  await button(phone, 'edit').click();
  for (const field of ['Designation', 'Company', 'Hobbies'])
    await phone.getByRole('textbox', { name: field }).fill(`${field} of ${name}`);
  await choosePhoto(phone, 'Change Pic');
  await button(phone, 'Confirm').click();
  // An address under /uploads/ means that the server has the picture; leaving before that could
  // lose it.
  await phone.locator('member-card img[src*="/uploads/"]').waitFor();
  await button(phone, 'Done').click();
  await phone.getByRole('tab', { name: 'HOME' }).waitFor();
}
