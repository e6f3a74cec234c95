/*
 * Browser tests of what surrounds the pages of the app: start, language, the end of a session,
 * lost connections, notification settings, logging out and going back. Pages come from one shared
 * community; failures are made with routes, promises that hold a request, a clock moved by hand or
 * a session ended from outside. The results are read from the screen, from localStorage and in
 * places from the server or its database. Order matters throughout: routes and listeners are set
 * before the step that needs them, and a held request is let go after the state it causes has been
 * seen.
 */
import type { Locator, Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { community } from './support/community.ts';
import { breakOff, goBack, keepEnglish, loseAnswer, pressBack, signIn, untilQuiet, welcome } from './support/phone.ts';

const app = community();

const home = (phone: Page) => phone.getByRole('tab', { name: 'HOME' });
/**
 * A copy of the entries at that moment. Call it again to see what has changed since.
 */
const stored = (phone: Page) => phone.evaluate(() => ({ ...localStorage }));

async function openMenu(phone: Page): Promise<void> {
  await phone.getByRole('button', { name: 'Menu' }).click();
  await phone.getByRole('navigation', { name: 'menu' }).waitFor();
}

/** From the tabs to the chat of a zone. */
async function openChat(phone: Page): Promise<void> {
  await phone.getByRole('button', { name: /^Chats/ }).click();
  await phone
    .getByRole('listitem')
    .getByRole('button', { name: /^Bengaluru Makers/ })
    .click();
}

/** Somebody signs out with the same session elsewhere. */
async function endSession(phone: Page): Promise<void> {
  // The entry holds JSON, so it is parsed before use. Somebody has to be signed in: without the
  // entry the parsing throws. The request goes out from the test and not from the page, so the app
  // learns nothing of it until its own next request is refused.
  const token = JSON.parse((await stored(phone))['qltkn']!);
  await fetch(`${app.url}/user/logout`, { method: 'POST', headers: { token }, body: '{}' });
}

/** Opens the app again with this request held back, and with a clock that the test moves. */
async function reopenWithout(phone: Page, request: string): Promise<void> {
  // A handler that neither answers nor passes the request on leaves it pending. The clock has to
  // be there before the page loads again, so that the timers of the new start run on it.
  await phone.route(request, () => undefined);
  await phone.clock.install();
  await phone.reload();
}

test('a new phone comes to sign-in and speaks the chosen language from then on', async () => {
  const phone = await app.open();
  await phone.getByRole('radio', { name: 'हिंदी' }).click();
  await phone.getByRole('heading', { name: 'स्वागत है' }).waitFor();
  await phone.reload();
  // The question for the language may open again over it.
  await phone.getByRole('heading', { name: 'स्वागत है', includeHidden: true }).waitFor();
});

test('a start asks for each thing once and for everything at once, from the second on before the app has come', async () => {
  const phone = await app.member('asha@example.org');
  await home(phone).waitFor();
  // Pieces of addresses, looked for anywhere in the address of a request.
  const needed = ['/get/labels/', '/token/validate', '/me/profile', '/me/feed?page=1&', '/flash_cards/', '/qcard/'];
  for (const isFirst of [true, false]) {
    // In a new tab: the old one may still be asking.
    const start = await phone.context().newPage();
    // Once live news can come, the app asks what has changed until then.
    await start.routeWebSocket(/\/app\//, () => undefined);
    // Filled in the order of sending, so a position in this list tells what was asked before what.
    // The listener is there before the page is opened and misses nothing.
    const asked: string[] = [];
    start.on('request', request => asked.push(request.url()));
    const isAllAsked = () => needed.every(name => asked.some(url => url.includes(name)));
    // Lets the main script through after all the needed requests have been seen. On the second
    // start they must therefore come from something that runs before that script; if they waited
    // for it, the poll would give up.
    const hold = async (route: Route) => {
      await expect.poll(isAllAsked).toBe(true);
      await route.continue();
    };
    if (!isFirst) await start.route('**/main-*.js', hold);
    await start.goto(phone.url());
    await start.getByRole('article').first().waitFor();
    // This request may not have been sent yet. Then the index is -1, and the comparison of the
    // order below is left out.
    const next = asked.findIndex(url => url.includes('/pending_actions/'));
    for (const name of needed) {
      // Collects the positions at which this piece occurs: if the second and fifth requests
      // contain it, the result is [1, 4] and the length check fails. A request that is missing
      // gives an empty list and fails as well.
      const times = asked.flatMap((url, time) => (url.includes(name) ? [time] : []));
      expect(times, name).toHaveLength(1);
      if (next >= 0) expect(times[0], name).toBeLessThan(next);
    }
    // What the next start needs is kept, but nothing that signs somebody in.
    const kept = () => start.evaluate(() => localStorage.getItem('firstRequests') ?? '');
    await expect.poll(kept).toContain('/me/feed');
    expect(await kept()).not.toContain(JSON.parse((await stored(start))['qltkn']!));
    await start.close();
  }
});

test('a session that has ended elsewhere leads to sign-in', async () => {
  const phone = await app.member('ben@example.org');
  await home(phone).waitFor();
  await endSession(phone);
  await phone.reload();
  await keepEnglish(phone);
  await welcome(phone).waitFor();
  // Reaching sign-in isn't enough: the profile must have gone from the storage too.
  expect(Object.keys(await stored(phone))).not.toContain('userProfile');
});

test('a member who is suspended comes to sign-in, where another language can be chosen', async () => {
  const phone = await app.member('ben@example.org');
  await home(phone).waitFor();
  // The answer comes with HTTP status 200, so the app has to tell from the body that this member
  // can't go on.
  const suspended = { status: 1, data: { user: 0 } };
  await phone.route('**/user/token/validate', route => route.fulfill({ json: suspended }));
  const told: string[] = [];
  // Listens from before the reload, so that the start as well as the choice of the language is
  // covered. Nobody is signed in by the time of the choice, so there is no member for whom the
  // server could keep it.
  phone.on('request', request => told.push(request.url()));
  await phone.reload();
  await phone.getByRole('radio', { name: 'हिंदी' }).click();
  await phone.getByRole('radio').first().waitFor({ state: 'detached' });
  await phone.getByRole('heading', { name: 'स्वागत है' }).waitFor();
  expect(told.join()).not.toContain('/user/set/language');
});

test('a session that ends while the member reads leads to sign-in once', async () => {
  const phone = await app.member('ben@example.org');
  await phone.reload();
  await phone.getByRole('article').first().waitFor();
  // Requests of the start that are still under way would otherwise meet the ended session, and the
  // scrolling wouldn't be what finds it out.
  await untilQuiet(phone);
  await endSession(phone);
  const refused: string[] = [];
  phone.on('response', answer => answer.status() === 401 && refused.push(answer.url()));
  // The sign-in page takes its time, and the member scrolls on.
  await phone.route(/chunk-.*\.js/, route => setTimeout(() => void route.continue(), 1500));
  await phone.mouse.move(195, 400);
  const question = phone.getByRole('heading', { name: 'SET LANGUAGE' });
  // Goes on scrolling until the question is there. At 50 ms a turn, the 1500 ms for which the
  // scripts are held leave room for up to thirty turns, each of which could ask for more of the
  // feed.
  while (!(await question.count())) {
    await phone.mouse.wheel(0, 700);
    await phone.waitForTimeout(50);
  }
  // One refusal has to be enough: none would mean that the feed wasn't asked for at all, two that
  // it was asked again after the session was known to have ended.
  expect(refused.filter(url => url.includes('/me/feed'))).toHaveLength(1);
  await phone.getByRole('button', { name: 'CANCEL' }).click();
  // A second question beneath the first would still be there after one CANCEL and fail the test
  // here.
  await question.waitFor({ state: 'detached' });
});

test('whatever a member does with an ended session leads to sign-in, without a word about tokens', async () => {
  const ways: ((phone: Page) => Promise<void>)[] = [
    phone => phone.getByRole('button', { name: /^Like/ }).first().click(),
    phone => phone.getByRole('tab', { name: 'PEOPLE' }).click(),
    phone => phone.getByRole('button', { name: /^Chats/ }).click(),
    async phone => {
      await phone.getByRole('article').getByRole('textbox').first().fill('Is anybody there?');
      await phone.getByRole('article').getByRole('button', { name: 'Send' }).first().click();
    },
  ];
  const lead = async (act: (phone: Page) => Promise<void>) => {
    const phone = await app.member('ben@example.org');
    await phone.getByRole('article').first().waitFor();
    // The start has asked for everything by then, so that it's the member who meets the ended session.
    await phone.reload();
    await untilQuiet(phone);
    await phone.getByRole('article').first().waitFor();
    await endSession(phone);
    await act(phone);
    await keepEnglish(phone);
    await welcome(phone).waitFor();
    // This reads what is there at the moment without waiting, so it comes after sign-in has
    // appeared, when a message about the refusal would have had its chance.
    expect(await phone.locator('ion-alert, ion-toast').allInnerTexts()).toEqual([]);
    await phone.locator('ion-loading').waitFor({ state: 'detached' });
  };
  // The ways run side by side, each with a sign-in and an ended session of its own.
  await Promise.all(ways.map(lead));
});

test('a silent server is told after twelve seconds, and asked again', async () => {
  const phone = await app.member('asha@example.org');
  await home(phone).waitFor();
  // From the next start on, the app finds its question under way.
  await phone.reload();
  await expect.poll(async () => (await stored(phone))['firstRequests']).toContain('/user/token/validate');
  await reopenWithout(phone, '**/user/token/validate');
  await phone.getByText('Validating...').waitFor();

  // fastForward jumps and runs timers that have come due; runFor then goes through the time step
  // by step. Together they make 8.5 seconds, still short of twelve. The 4 seconds after that lead
  // to 12.5, past the limit.
  await phone.clock.fastForward(8_000);
  await phone.clock.runFor(500);
  expect(await phone.getByRole('alertdialog').count()).toBe(0);
  await phone.clock.fastForward(4_000);
  await phone.getByRole('alertdialog', { name: 'No internet?' }).waitFor();

  // The route has to go before RETRY is tapped, or the new question would stay without an answer
  // as well.
  await phone.unroute('**/user/token/validate');
  await phone.getByRole('button', { name: 'RETRY' }).click();
  await home(phone).waitFor();
});

test('a phone without connection waits for one and then goes on by itself, with everything', async () => {
  const phone = await app.newcomer('dev@example.org');
  await home(phone).waitFor();
  app.allow(/ERR_FAILED/);
  // Runs before the scripts of the page at every load. The property stays false to the end of the
  // test, even after comeBack, so it is the online event from which the app has to learn that the
  // connection is back.
  await phone.addInitScript(() => Object.defineProperty(navigator, 'onLine', { get: () => false }));
  const requests = /\/(flash_cards|me|qcard|user)\//;
  const cancel = () => phone.getByRole('button', { name: 'Cancel' }).click();
  // The requests are freed before the event is sent, since the app may ask again as soon as it
  // hears it.
  const comeBack = async () => {
    await phone.unroute(requests);
    await phone.evaluate(() => window.dispatchEvent(new Event('online')));
  };
  // It may also be back while the member still reads that it is missing.
  for (const steps of [
    [cancel, comeBack],
    [comeBack, cancel],
  ]) {
    await phone.route(requests, route => route.abort());
    await phone.reload();
    await phone.getByRole('alertdialog').waitFor();
    await phone.getByText('Validating...').waitFor();
    for (const step of steps) await step();
    await phone.getByRole('article').first().waitFor();
    await phone.locator('flash-cards section').first().waitFor();
    await expect.poll(() => phone.getByRole('alertdialog').count()).toBe(0);
  }
});

test('a lost connection is told once', async () => {
  const phone = await app.member('asha@example.org');
  await home(phone).waitFor();
  // In a browser the alert itself is loaded, a moment after the first page, and so are the menu and the other tabs.
  await phone.waitForFunction(() => customElements.get('ion-alert'));
  await untilQuiet(phone);
  app.allow(/ERR_INTERNET_DISCONNECTED/);
  for (const offline of [true, false, true]) {
    // Not awaited here: the promise is fulfilled by the event that setOffline brings about, so
    // waiting at this point would never end.
    const heard = phone.evaluate(
      event => new Promise(resolve => window.addEventListener(event, () => resolve(true), { once: true })),
      offline ? 'offline' : 'online',
    );
    await phone.context().setOffline(offline);
    await heard;
  }
  // The connection was lost twice by now. Were there an alert for each time, two buttons would
  // match and the click would fail, since a locator has to find exactly one.
  await phone.getByRole('button', { name: 'RETRY' }).click();
  await phone.getByRole('alertdialog').waitFor({ state: 'detached' });
  await home(phone).waitFor();
});

test('another language changes the open page, the next start and what the server writes', async () => {
  const phone = await app.member('chitra@example.org');
  await openMenu(phone);
  await phone.getByRole('button', { name: 'Set Language' }).click();
  await phone.getByRole('radio', { name: 'हिंदी' }).click();
  await phone.getByRole('tab', { name: 'होम' }).waitFor();
  // What only screen readers say, too.
  await phone.getByRole('button', { name: 'मेन्यू', includeHidden: true }).waitFor();

  // The popover closes once the server knows.
  await phone.getByRole('radio', { name: 'हिंदी' }).waitFor({ state: 'detached' });
  // This token is used again at the end, after the same member has signed in on another phone, so
  // that sign-in must leave the first session alive.
  const token = JSON.parse((await stored(phone))['qltkn']!);
  // Asks the server itself, past the page, for the first message in the list, so the result shows
  // the language in which the server writes and not how the app translates.
  const latest = async (): Promise<string> => {
    const list = await fetch(`${app.url}/me/notification/list?page=1`, { headers: { token } });
    return (await list.json()).data.notifications[0].message[0];
  };
  // One Devanagari letter is enough here, since names and the like may stay in Latin script. The
  // check for English further down wants the whole message in printable ASCII.
  expect(await latest()).toMatch(/[\u0900-\u097f]/);

  await phone.reload();
  await phone.getByRole('tab', { name: 'होम' }).waitFor();

  // The phone on which the member signs in next speaks English, and so does the server from then on.
  await app.member('chitra@example.org');
  await expect.poll(latest).toMatch(/^[\x20-\x7e]+$/);
});

test('English stands in for labels that the server cannot give', async () => {
  const phone = await app.open();
  // The first page may have its labels already. The reload makes the app ask anew, now with the
  // route in place.
  await phone.route('**/util/get/labels/*', route => route.fulfill({ status: 404, body: '' }));
  await phone.reload();
  await keepEnglish(phone);
  await welcome(phone).waitFor();
});

test('the choice of notifications is kept', async () => {
  app.allow(/notification-config/);
  const phone = await app.member('asha@example.org');
  const open = async () => {
    await openMenu(phone);
    await phone.getByRole('button', { name: 'Notification Settings' }).click();
  };
  // Waits for the box to exist but not for its state to change, hence the polls wherever a change
  // takes a moment.
  const isOn = (name: string) => phone.getByRole('checkbox', { name }).isChecked();
  // What couldn't be saved isn't shown as if it were.
  await open();
  await breakOff(phone, /notification-config$/);
  await phone.getByRole('checkbox', { name: 'On my cards only' }).uncheck();
  await phone.getByRole('alertdialog').getByText('Connection dropped').waitFor();
  await phone.getByRole('alertdialog').getByRole('button').click();
  // The box was unticked by the tap, and has to be ticked again once saving has failed.
  await expect.poll(() => isOn('On my cards only')).toBe(true);
  await pressBack(phone);

  // Nobody chooses anything before the former choice is there: when the mask has just been put on, the profile is on its way.
  const profile = Promise.withResolvers<void>();
  // Holds the profile until the promise is resolved further down. Requests after that pass at
  // once, because the promise stays fulfilled.
  await phone.route(/me\/profile$/, route => profile.promise.then(() => route.continue()));
  await openMenu(phone);
  await phone.getByRole('navigation', { name: 'menu' }).getByRole('button', { name: 'My Profile' }).first().click();
  await phone.getByRole('switch').click();
  const switching = phone.getByText('Switching Mode');
  await switching.waitFor();
  await pressBack(phone);
  // While it closes, the key does nothing else.
  await switching.waitFor({ state: 'detached' });
  await pressBack(phone);
  await open();
  expect(await phone.getByRole('checkbox', { name: 'On my cards only' }).isDisabled()).toBe(true);
  profile.resolve();
  await expect.poll(() => isOn('On my cards only')).toBe(true);

  // The boxes depend on each other: ticking this one ticks the feed as well, and unticking the
  // feed takes the tick from this one again.
  await phone.getByRole('checkbox', { name: 'Notify me on all activities' }).check();
  await expect.poll(() => isOn('On all cards in my feed')).toBe(true);
  const saved = phone.waitForResponse(/notification-config$/);
  await phone.getByRole('checkbox', { name: 'On all cards in my feed' }).uncheck();
  await expect.poll(() => isOn('Notify me on all activities')).toBe(false);
  await saved;

  // Waits until the stored profile has the choice, written as 0 or as false, before the page is
  // loaded again.
  await expect.poll(async () => (await stored(phone))['userProfile']).toMatch(/"all_cards_in_my_feed":(0|false)/);
  await phone.reload();
  await open();
  expect(await isOn('On all cards in my feed')).toBe(false);
  expect(await isOn('On my cards only')).toBe(true);

  // On a slow line, whoever comes back before the answer finds their choice, and the next one keeps it.
  let answer = () => undefined as void;
  const slow = new Promise<void>(resolve => (answer = resolve));
  // Both changes below are held by the same promise, so the settings are closed, opened and
  // changed again while the first answer is still missing.
  await phone.route(/notification-config$/, async route => {
    await slow;
    await route.continue();
  });
  await phone.getByRole('checkbox', { name: 'On my cards only' }).uncheck();
  await pressBack(phone);
  await open();
  expect(await isOn('On my cards only')).toBe(false);
  await phone.getByRole('checkbox', { name: 'On all cards in my feed' }).check();
  answer();
  const choice = async () => JSON.parse((await stored(phone))['userProfile']!).notification_config;
  // The second change was made on top of the first. Had it started from the old settings,
  // my_cards_only would be true again.
  await expect.poll(choice).toMatchObject({ all_cards_in_my_feed: true, my_cards_only: false });
});

test('a menu that is lost on the way leaves what is being written', async () => {
  app.allow(/ERR_FAILED/, /dynamically imported module/, /Deferred|defer/i);
  const phone = await app.member('asha@example.org');
  await home(phone).waitFor();
  // Scripts loaded before would still be at hand, so the reload comes after the route: the page
  // starts without the parts that are fetched later.
  await phone.route(/chunk-.*\.js/, route => route.abort());
  await phone.reload();
  const title = phone.getByRole('textbox', { name: 'What say you?' }).first();
  await title.fill('Half a thought');
  await phone.getByRole('button', { name: 'Menu' }).click();
  const word = phone.locator('lost-part').getByText('Connection dropped');
  await word.waitFor();
  await phone.getByRole('button', { name: 'Close' }).last().click();
  await word.waitFor({ state: 'detached' });
  // It comes by itself with the connection.
  await phone.getByRole('button', { name: 'Menu' }).click();
  await word.waitFor();
  await phone.unroute(/chunk-.*\.js/);
  await phone.getByRole('navigation').getByRole('button', { name: 'Logout' }).waitFor();
  await phone.keyboard.press('Escape');
  // The text would be gone if the app had got its menu by loading the whole page again.
  expect(await title.inputValue()).toBe('Half a thought');
});

test('logging out leaves nothing of the member but the language', async () => {
  const phone = await app.member('asha@example.org');
  await home(phone).waitFor();
  // Locators and not elements: the same two find the boxes of the next member after the sign-in
  // below.
  const boxes = [
    phone.getByRole('region', { name: 'New card' }).getByRole('textbox').first(),
    phone.getByRole('article').first().getByRole('textbox'),
  ];
  for (const box of boxes) await box.fill('Between you and me');
  // One walk for two purposes: it fills the boxes for the first member and later checks that the
  // second finds them empty. It begins and ends at the tabs; the chat needs two steps back, as it
  // was reached through the list of chats.
  const conversations = async (look: (box: Locator) => Promise<unknown>) => {
    const lake = phone.getByRole('article').filter({ hasText: 'The lake path is open again' }).first();
    await lake.getByRole('button', { name: /^Comments/ }).click();
    await look(phone.getByRole('textbox', { name: 'Comment here...' }));
    await goBack(phone);
    await openChat(phone);
    await look(phone.getByRole('textbox', { name: 'Write message ...' }));
    await goBack(phone);
    await goBack(phone);
  };
  await conversations(box => box.fill('Nor is this'));

  const told = phone.waitForEvent('dialog');
  await phone.route('**/user/logout', route => route.fulfill({ status: 500, body: '' }));
  app.allow(/status of 500|ERR_CONNECTION_RESET/);
  await openMenu(phone);
  // Not awaited yet: a dialog of the browser stops the page until it is accepted, and the click
  // may not end before that. Awaiting it here could block the test for good.
  const tapped = phone.getByRole('button', { name: 'Logout' }).click();
  const dialog = await told;
  expect(dialog.message()).toBe('Sorry, logout failed. Please try again.');
  await dialog.accept();
  await tapped;
  // After a failed logout the member has to be still signed in, or there would be nothing to try
  // again with.
  expect(Object.keys(await stored(phone))).toContain('qltkn');

  // Only the answer gets lost: that is no failure
  const failures: string[] = [];
  phone.on('dialog', dialog => {
    failures.push(dialog.message());
    void dialog.accept();
  });
  await phone.unroute('**/user/logout');
  await loseAnswer(phone, '**/user/logout');
  await openMenu(phone);
  await phone.getByRole('button', { name: 'Logout' }).click();
  await welcome(phone).waitFor();
  expect(failures).toEqual([]);
  // The realtime client remembers by itself which kind of connection worked.
  const kept = Object.keys(await stored(phone)).filter(key => key !== 'language' && !key.startsWith('pusher'));
  expect(kept).toEqual([]);
  // The name is looked for in the whole document, so a page kept in the background would be found
  // as well.
  await expect.poll(() => phone.getByText('Asha').count()).toBe(0);

  await signIn(phone, 'ben@example.org');
  for (const box of boxes) expect(await box.inputValue()).toBe('');
  await conversations(async box => expect(await box.inputValue()).toBe(''));
});

test('logging out waits for what was just written, and says so when it can’t be sent', async () => {
  const phone = await app.member('asha@example.org');
  const logOut = async () => {
    await openMenu(phone);
    await phone.getByRole('button', { name: 'Logout' }).click();
  };
  await openChat(phone);
  // Sends a message whose request stays held, and returns once it is on its way. The caller later
  // resolves with a function that decides about the route: pass it on or answer with a refusal.
  const sendLate = async (text: string) => {
    const answer = Promise.withResolvers<(route: Route) => Promise<void>>();
    await phone.route('**/send/message', route => answer.promise.then(go => go(route)), { times: 1 });
    const asked = phone.waitForRequest('**/send/message');
    await phone.getByRole('textbox', { name: 'Write message ...' }).fill(text);
    await phone.getByRole('button', { name: 'Send', exact: true }).click();
    await asked;
    // The object with the resolver is returned and not its promise. An async function would wait
    // for a returned promise, which nobody could then resolve.
    return answer;
  };
  const refused = await sendLate('Not today');
  await goBack(phone);
  await goBack(phone);
  await logOut();
  await phone.getByText('Logging out').waitFor();
  refused.resolve(route => route.fulfill({ status: 400, json: { status: 0, error: { message: 'Not now' } } }));
  // The refusal has to end the logout with this alert. The member stays signed in, which the next
  // openChat relies on.
  const told = phone.getByRole('alertdialog').filter({ hasText: 'is not sent yet' });
  await told.getByRole('button').click();
  await told.waitFor({ state: 'detached' });

  // Whoever turns back meanwhile stays signed in.
  await openChat(phone);
  const late = await sendLate('Or rather stay');
  await goBack(phone);
  await goBack(phone);
  await logOut();
  await phone.getByText('Logging out').waitFor();
  await pressBack(phone);
  await phone.getByText('Logging out').waitFor({ state: 'detached' });
  const isKnown = phone.waitForResponse('**/send/message');
  late.resolve(route => route.continue());
  await isKnown;
  // Once the message has arrived, nothing more stands in the way of the logout that was given up.
  // Opening the chat afterwards shows that it didn't happen after all.
  await untilQuiet(phone);

  await openChat(phone);
  const slow = await sendLate('See you on Monday');
  await goBack(phone);
  await goBack(phone);
  await logOut();
  await phone.getByText('Logging out').waitFor();
  slow.resolve(route => route.continue());
  await welcome(phone).waitFor();
  // Exactly one: 0 would be a message lost by logging out, 2 one that was sent twice. The % allows
  // for more text after these words.
  expect(app.db.value("SELECT count(*) FROM messages WHERE message LIKE 'See you on Monday%'")).toBe(1);
});

test('a like still counts when its member logs out before it has arrived', async () => {
  const phone = await app.member('asha@example.org');
  const likes = () => app.db.value<number>('SELECT count(*) FROM card_reactions');
  const before = likes()!;
  const late = Promise.withResolvers<void>();
  // The like is held until the logout is seen waiting. Without this it could arrive before the
  // menu is even open, and the test would show nothing.
  await phone.route('**/story/*/like', route => late.promise.then(() => route.continue()));
  await phone.getByRole('article').first().getByRole('button', { name: /^Like/ }).click();
  await openMenu(phone);
  await phone.getByRole('button', { name: 'Logout' }).click();
  await phone.getByText('Logging out').waitFor();
  late.resolve();
  await welcome(phone).waitFor();
  expect(likes()).toBe(before + 1);
});

test('the back key closes what lies on top, then the menu, then the page', async () => {
  const phone = await app.member('asha@example.org');
  await phone.getByRole('tab', { name: 'PEOPLE' }).click();
  await openMenu(phone);
  await phone.getByRole('button', { name: /^About/ }).click();
  await phone.getByRole('heading', { name: /^About/ }).waitFor();
  await pressBack(phone);
  // Back has to lead to the tab from which the menu was opened, not to the first one.
  await phone.getByRole('tab', { name: 'PEOPLE', selected: true }).waitFor();
  await openMenu(phone);
  await pressBack(phone);
  await phone.getByRole('button', { name: 'Logout' }).waitFor({ state: 'hidden' });
  await openMenu(phone);
  await phone.getByRole('button', { name: 'Set Language' }).click();
  await phone.getByRole('radio', { name: 'English' }).waitFor();
  await pressBack(phone);
  await phone.getByRole('radio', { name: 'English' }).waitFor({ state: 'detached' });
  await home(phone).waitFor();

  // What goes by itself takes nothing from the key, not even in its last moment.
  await phone.getByRole('tab', { name: 'HOME' }).click();
  // The answer is held until the loading message is on the screen. A fast server could otherwise
  // answer before there is anything to close.
  await phone.route('**/user/*/info', async route => {
    await phone.getByText('Getting user').waitFor();
    await route.continue();
  });
  // Presses the key from inside the page at the very moment the first overlay begins to close,
  // which no call from the test could hit reliably. The listener is in place before the tap, and
  // goes after one use.
  await phone.evaluate(() => {
    const press = () => document.dispatchEvent(new Event('backbutton'));
    document.addEventListener('willDismiss', press, { once: true });
  });
  const known = phone.waitForResponse('**/user/*/info');
  await phone.getByRole('button', { name: 'Meera Nair' }).first().click();
  await known;
  // The press must reach the profile page and close it. Had the vanishing message swallowed it,
  // the page would stay open.
  await phone.locator('page-profile-user').waitFor({ state: 'detached' });
});

test('in a browser, Back closes what lies on top, then the page, and on the first page it leaves', async () => {
  const phone = await app.member('asha@example.org');
  const comments = phone.getByRole('button', { name: /^Comments/ }).first();
  const commentBox = phone.getByRole('textbox', { name: 'Comment here...' });
  await comments.click();
  await commentBox.waitFor();
  await phone.goBack();
  await commentBox.waitFor({ state: 'detached' });

  // Closed by its own button, a page leaves nothing for Back to do.
  await comments.click();
  await phone.getByRole('button', { name: 'Back', exact: true }).click();
  await commentBox.waitFor({ state: 'detached' });
  await openMenu(phone);
  await phone.getByRole('button', { name: /^About/ }).click();
  await phone.getByRole('heading', { name: /^About/ }).waitFor();
  // A reload starts the app anew but keeps the history of the tab. Back must still close what is
  // opened afterwards.
  await phone.reload();
  await phone.getByRole('button', { name: 'Card options' }).first().click();
  const options = phone.getByRole('dialog', { name: 'More card options' });
  await options.waitFor();
  await phone.goBack();
  await options.waitFor({ state: 'detached' });

  // What the back key closes a moment before takes nothing from Back.
  await phone.getByRole('button', { name: 'Card options' }).first().click();
  await options.waitFor();
  await pressBack(phone);
  await options.waitFor({ state: 'detached' });
  await comments.click();
  await commentBox.waitFor();
  await phone.goBack();
  await commentBox.waitFor({ state: 'detached' });
  await openMenu(phone);
  await phone.goBack();
  await phone.getByRole('button', { name: 'Logout' }).waitFor({ state: 'hidden' });

  // Stepping back in the history takes a moment, hence the poll. Without a state the app is on its
  // first entry again, and one more Back must leave for the blank page on which the tab began. A
  // leftover entry would keep it in the app.
  await expect.poll(() => phone.evaluate(() => history.state)).toBe(null);
  await phone.goBack();
  await expect.poll(() => phone.url()).toBe('about:blank');
});

test('a browser that takes long to step back stays in the app', async () => {
  const phone = await app.member('asha@example.org');
  const options = phone.getByRole('dialog', { name: 'More card options' });
  await phone.getByRole('button', { name: 'Card options' }).first().click();
  await options.waitFor();
  // Puts off each step through the history by 4 seconds. The original is bound because the browser
  // refuses it when called without its history object. Two steps in a row would take 8 seconds,
  // which the wait of 8.5 below covers.
  await phone.evaluate(() => {
    const go = history.go.bind(history);
    history.go = steps => void setTimeout(go, 4000, steps);
  });
  await phone.keyboard.press('Escape');
  await options.waitFor({ state: 'detached' });
  // Long enough for a second step.
  await phone.waitForTimeout(8500);
  expect(phone.url()).toContain(app.url);
  expect(await phone.evaluate(() => history.state)).toBe(null);
});

test('what opens while the page is already being loaded again leads nobody out of the app', async () => {
  const phone = await app.member('asha@example.org');
  const comments = phone.getByRole('button', { name: /^Comments/ }).first();
  await phone.route(phone.url(), route => setTimeout(() => void route.continue(), 1000));
  // The document is held for 1000 ms, during which the old page lives on. Its button is clicked
  // about 100 ms after the reload begins, so the comments open in a page that is about to go.
  await comments.evaluate((button: HTMLElement) => {
    window.addEventListener('beforeunload', () => setTimeout(() => button.click(), 100));
  });
  await phone.reload();
  await comments.waitFor();
  // Long enough for a step back.
  await phone.waitForTimeout(1000);
  expect(phone.url()).toContain(app.url);

  // Afterwards the history has to be in balance: a page opened and closed leaves no state behind,
  // and a single Back leaves the app.
  await comments.click();
  await phone.getByRole('button', { name: 'Back', exact: true }).click();
  await expect.poll(() => phone.evaluate(() => history.state)).toBe(null);
  await phone.goBack();
  await expect.poll(() => phone.url()).toBe('about:blank');
});
