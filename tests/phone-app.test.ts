/*
 * Runs the app in a simulated phone shell and follows one phone through sign-in, restart,
 * reinstallation, pushed messages, the back button and a change of member. `shell.calls` tells
 * what the app asked of the phone, `shell.keychain` holds what it stored there, and `shell.tell`
 * reports a tapped message to it. The steps build on each other: the message tapped at the end as
 * Ben is the one pushed for Asha earlier.
 */
import { expect, test } from 'vitest';
import { community } from './support/community.ts';
import { putIntoShell } from './support/phone-shell.ts';
import { pressBack, signIn, welcome } from './support/phone.ts';

const app = community();

test('on a phone the app starts, keeps the session in the keychain and opens what a tapped message is about', async () => {
  const phone = await app.open();
  const shell = await putIntoShell(phone, {
    // Each function answers for one plugin by the method called. Here anything but `getInfo` gets
    // `false`; the two below give their second answer to whatever else is called.
    App: method => method === 'getInfo' && { version: '5.8.0' },
    Device: method =>
      method === 'getId'
        ? { identifier: 'a1b2' }
        : { model: 'Pixel 9', manufacturer: 'Google', osVersion: '16', webViewVersion: '143.0' },
    FirebaseMessaging: method => (method === 'getToken' ? { token: 'this phone' } : { receive: 'granted' }),
  });
  const tap = (data: object) => shell.tell('FirebaseMessaging.notificationActionPerformed', { notification: { data } });
  await expect.poll(() => shell.calls).toContain('SplashScreen.hide');

  const registered = phone.waitForRequest(/\/me\/device\/register$/);
  await signIn(phone, 'asha@example.org');
  await phone.getByRole('article').first().waitFor();
  // The whole body is compared, so an added key fails as well. The names differ from the plugin's:
  // `webViewVersion` goes out as `device`, `osVersion` as `version`, `identifier` as `uuid`.
  expect((await registered).postDataJSON()).toEqual({
    platform: 'android',
    device_id: 'this phone',
    device: '143.0',
    model: 'Pixel 9',
    uuid: 'a1b2',
    version: '16',
    manifacturer: 'Google',
    app_version: '5.8.0',
  });
  expect(await phone.evaluate(() => Object.keys(localStorage))).not.toContain('qltkn');

  const store = phone.waitForEvent('popup');
  await phone.getByRole('button', { name: 'Update now' }).click();
  await (await store).getByRole('heading', { name: 'The app for Android' }).waitFor();
  await (await store).close();

  await phone.reload();
  await phone.getByRole('article').first().waitFor();
  // What deleting the app and installing it anew leaves on an iPhone.
  const session = [...shell.keychain];
  const stored = await phone.evaluate(() => JSON.stringify(localStorage));
  // Between two pages: the one that closes may still be writing.
  await phone.evaluate(() => sessionStorage.setItem('deleted', 'yes'));
  // Runs ahead of the app's code at each load. The mark in `sessionStorage` outlives the reload
  // and is removed at once, so the storage is emptied a single time and later loads keep theirs.
  await phone.addInitScript(() => {
    if (sessionStorage.getItem('deleted')) localStorage.clear();
    sessionStorage.removeItem('deleted');
  });
  await phone.reload();
  await welcome(phone).waitFor();
  // A keychain entry without the storage that went with it counts as a leftover: the app drops it
  // and asks for sign-in. Put back together, the two restore the session.
  expect([...shell.keychain]).toEqual([]);
  session.forEach(([key, value]) => shell.keychain.set(key, value));
  await phone.evaluate(text => Object.assign(localStorage, JSON.parse(text)), stored);

  await phone.reload();
  await phone.getByRole('article').first().waitFor();
  await tap({ show_page: 'notification_stack' });
  await phone.getByRole('heading', { name: 'Notifications' }).waitFor();
  await pressBack(phone);

  // A chat that nobody had opened yet says with whom it is, and goes on live.
  const ravi = await app.member('ravi@example.org');
  const say = async (text: string) => {
    await ravi.getByRole('textbox', { name: 'Write message ...' }).fill(text);
    await ravi.getByRole('button', { name: 'Send' }).click();
  };
  await ravi.getByRole('button', { name: /^Chats/ }).click();
  await ravi
    .getByRole('listitem')
    .getByRole('button', { name: /^Asha Menon/ })
    .click();
  await say('Pushed');
  const pushed = () =>
    app.printed.find(line => line.startsWith('Push message') && line.includes('Ravi Shenoy wrote to you'));
  await expect.poll(pushed).toBeTruthy();
  // The printed line ends in the message's data as JSON, cut out here from the first brace on.
  const message = JSON.parse(/{.*}$/.exec(pushed()!)![0]);
  await tap(message);
  await phone.getByRole('heading', { name: 'Ravi Shenoy' }).waitFor();
  await say('Live');
  await phone.getByRole('article').filter({ hasText: 'Live' }).waitFor();
  await pressBack(phone);
  await phone.getByRole('tab', { name: 'HOME' }).waitFor();
  // The first back leaves the chat for the tabs; the app may be minimised by the second.
  expect(shell.calls).not.toContain('App.minimizeApp');
  await pressBack(phone);
  await expect.poll(() => shell.calls).toContain('App.minimizeApp');

  await phone.getByRole('button', { name: 'Menu' }).click();
  await phone.getByRole('button', { name: 'Logout' }).click();
  const signInPage = welcome(phone);
  await signInPage.waitFor();
  expect([...shell.keychain]).toEqual([]);
  await tap({ show_page: 'notification_stack' });
  await tap({ show_page: 'story', data_story_id: '1' });
  // Nothing should happen, so there is no event to wait for; a short pause gives a wrong page the
  // time to open.
  await phone.waitForTimeout(300);
  expect(await signInPage.isVisible()).toBe(true);

  // What lies in the phone's list may be for the member who was here before.
  await signIn(phone, 'ben@example.org');
  await phone.getByRole('article').first().waitFor();
  const asked: string[] = [];
  phone.on('request', request => asked.push(request.url()));
  await tap(message);
  // Opening this list serves as the end mark: by then the tap before it, on the message for Asha,
  // must have passed without a request for the chat.
  await tap({ show_page: 'notification_stack' });
  await phone.getByRole('heading', { name: 'Notifications' }).waitFor();
  expect(asked.filter(url => url.includes('/chat/'))).toEqual([]);
});
