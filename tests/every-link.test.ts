/*
 * Follows the ways through the app, from cards, notifications, push messages, the menu and outside
 * addresses, and checks where each one ends and that the member gets back. Places are given as
 * functions that take the page and return a locator, so one list of cases can name both the way
 * and its target. Tests that need a rare state write it into the database first, then open or
 * reload the page. The push tests sign in inside a staged phone shell, which lets them send a
 * tapped message at any moment.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { FeedItem } from '../src/records/card.ts';
import type { Notification, PushMessage } from '../src/records/notifications.ts';
import type { Zone } from '../src/records/zones.ts';
import { community } from './support/community.ts';
import { everyPage } from './support/every-page.ts';
import { openPage } from './support/open-page.ts';
import { putIntoShell } from './support/phone-shell.ts';
import { askAs, keepEnglish, pressBack, pressSend, signIn, welcome } from './support/phone.ts';
import { button, dialog, heading, seeBeside, tab, traveller } from './support/ways.ts';

const app = community();

test('what greets a member above the feed leads on', async () => {
  const phone = await app.newcomer('dev@example.org');
  // Makes today the member's birthday: on 5 March it writes 1992-03-05. As 1992 was a leap year,
  // 29 February gives a real date too.
  app.db.run(
    `UPDATE members SET dob = '1992' || strftime('-%m-%d', 'now', 'localtime') WHERE email = 'dev@example.org'`,
  );
  await phone.emulateMedia({ reducedMotion: 'reduce' });
  for (const [name, title] of [
    ['Programme', 'The annual gathering'],
    ['How to get there', 'How to get there'],
  ]) {
    // The card has done its work then, and comes again with the next start.
    await phone.reload();
    await seeBeside(phone, title, () => button(name)(phone).click());
    await button(name)(phone).waitFor({ state: 'detached' });
  }
  const thereAndBack = await traveller(phone);
  await thereAndBack([phone.getByRole('button', { name: 'See all' })], dialog('What would you like to read about?'));
  await thereAndBack([button('Invite')(phone)], dialog('INVITE NEW MEMBERS'));
  // Comes last and without thereAndBack, because the test ends on the profile page.
  await button('Not your birthday?')(phone).click();
  await heading('Your Profile')(phone).waitFor();
});

test('what opens on the way closes again, and the member goes on', async () => {
  // Emptied before the member's page opens, so that the app finds a #tag without a category and
  // has to ask.
  app.db.run(`UPDATE hashtags SET category = '' WHERE name = 'design'`);
  const phone = await app.member('asha@example.org');
  const thereAndBack = await traveller(phone);
  const pages = await everyPage(await askAs(phone, app.url));
  // An entry of pages may be one set of options or a list of them; wrapping and flattening yields
  // the first in either case. Given params replace the entry's own, and without them those stay.
  const open = (name: string, params?: object) =>
    openPage(phone, name, { ...[pages[name]].flat()[0], ...(params && { params }) });

  // Nobody has said yet what this #tag is about.
  await thereAndBack([phone.getByRole('tab', { name: 'TAGS' })], dialog('Is this a WORK tag or LIFE tag?'));

  // The photo of the message that is being answered.
  await open('MessagesPage');
  const photo = phone.getByRole('article').filter({ has: button('Picture 1')(phone) });
  // The arrow key begins an answer to that message, which puts its photo into the composer, where
  // the next step taps it.
  await photo.last().press('ArrowRight');
  await thereAndBack([phone.locator('thread-composer .photo')], dialog('Photos'));

  // A copy of the zone with room for one, so that inviting a single address already calls for a
  // justification. The original in pages stays unchanged.
  const zone = { ...(pages['AddMembersPage'] as { params: { zone: Zone } }).params.zone, member_limit: 1 };
  await open('EmailInvitationsPage', { zone });
  const address = phone.getByRole('textbox', { name: 'Email #1' });
  await address.fill('dev@example.org');
  await button('Okay')(phone).click();
  await phone.getByRole('textbox', { name: /justification/ }).waitFor();
  // One step back must lead only from the justification to the addresses, not out of the page.
  await pressBack(phone);
  await address.waitFor();

  // A mask's picture can't be changed here, only looked at.
  await open('YourProfilePage');
  await phone.getByRole('switch').click();
  await phone.getByText('MASK ON').waitFor();
  await thereAndBack([button('Picture')(phone)], dialog('Photos'));
});

test('every notification leads to what it tells of, and back to the list, and is read from then on', async () => {
  // The newest of each kind stands at the top.
  app.db.run(
    'UPDATE notifications SET created_at = ? WHERE id IN (SELECT max(id) FROM notifications GROUP BY member_id, cause)',
    [Date.now()],
  );
  const phone = await app.member('asha@example.org');
  const thereAndBack = await traveller(phone);
  const ask = await askAs(phone, app.url);
  // The test later taps items by their index in this answer, so the list on the screen must have
  // the same order, and the notifications must fit into these 50.
  const { notifications } = await ask<{ notifications: Notification[] }>('/me/notification/list?page=1&page_size=50');
  await phone.getByRole('button', { name: /^Notifications/ }).click();
  const items = phone.getByRole('listitem').getByRole('button');
  await items.first().waitFor();

  // One of each kind: "… commented on your card", "… invited to a zone".
  const told = new Map(notifications.map((one, index) => [one.message[0].replace(/^.*? (?=[a-z])/, ''), index]));
  // The pattern drops all up to the first space before a small letter: 'Ravi Shenoy commented on
  // your card' becomes 'commented on your card'. Where several share these words, the map keeps
  // the index of the last.
  for (const index of told.values()) {
    const { data, notification_type } = notifications[index];
    const isZone = notification_type === 'zone_invite';
    const about = await ask<{ name: string } & FeedItem>(`/${isZone ? 'zone' : 'feed/story'}/${data.story_id}`);
    // A card that is gone gives no title, and the page with the apology is expected instead. Forty
    // characters of a title are enough, because a heading is found by part of its name.
    const words = isZone ? about.name : about?.feed.title.slice(0, 40);
    // The card may have been taken back meanwhile.
    const target = words ? phone.getByRole('heading', { name: words }) : phone.getByText('Oops, card not found');
    await thereAndBack([items.nth(index)], () => target);
  }
  // Worked out from the list as it was before the first tap: what was unread then and was not
  // opened since. Reading one notification must not mark the others.
  const stillUnread = notifications.filter(({ unread }, index) => unread && ![...told.values()].includes(index));
  await expect.poll(() => phone.getByRole('img', { name: 'Unread' }).count()).toBe(stillUnread.length);
});

/** Signs in on a real phone, where the member taps a message in the list of notifications. */
async function tapsMessages(phone: Page, member: string) {
  // The shell is in place before signing in. It answers getToken with a token and any other call
  // to the messaging plugin with a granted permission.
  const shell = await putIntoShell(phone, {
    FirebaseMessaging: method => (method === 'getToken' ? { token: 'this phone' } : { receive: 'granted' }),
  });
  await signIn(phone, member);
  return (data: Omit<PushMessage, 'tap'>) =>
    shell.tell('FirebaseMessaging.notificationActionPerformed', { notification: { data } });
}

test('every push message leads to what it tells of', async () => {
  const phone = await app.open();
  const tap = await tapsMessages(phone, 'asha@example.org');
  const cards = phone.getByRole('article');
  // Three cards mean the feed, as a page opened for a single card shows just one. The same wait
  // below proves the return to it.
  await cards.nth(2).waitFor();

  // Whatever lies open closes, and a chat that stands there already doesn't open again.
  const pages: [open: string, message: Omit<PushMessage, 'tap'>, title: string][] = [
    ['Card options', { show_page: 'notification_stack' }, 'Notifications'],
    ['Menu', { show_page: 'zone_chat', data_story_id: '17' }, 'Design Circle'],
    ['Share, 0', { show_page: 'chat', data_story_id: '1', user_id: '8' }, 'Meera Nair'],
  ];
  for (const [open, message, title] of pages) {
    await phone.getByRole('button', { name: open }).first().click();
    await phone.getByRole(open === 'Menu' ? 'navigation' : 'dialog').waitFor();
    await tap(message);
    await heading(title)(phone).waitFor();
    if (message.data_story_id) {
      // The second tap should change nothing, so there is nothing on the page to wait for. The
      // request for the profile serves as the sign that the app has dealt with it; after that a
      // single step back must reach the feed.
      const heard = phone.waitForResponse(/\/me\/profile$/);
      await tap(message);
      await heard;
    }
    await pressBack(phone);
    await cards.nth(2).waitFor();
  }
  // Asha's mask has chats of its own.
  const mask = -app.db.value<number>("SELECT member_id FROM identities WHERE name = 'Asha Menon'")!;
  const masks = app.db.insert('chats', { first_id: mask, second_id: 8, channel: 'masked' });
  await tap({ show_page: 'chat', data_story_id: String(masks), user_id: '8' });
  const reason = phone.getByRole('alertdialog', { name: /^You had this chat behind your mask/ });
  await reason.getByRole('button', { name: 'OK' }).click();
  await reason.waitFor({ state: 'detached' });
  // What was being written waits.
  await phone
    .getByRole('button', { name: /^Comments/ })
    .first()
    .click();
  const comment = phone.getByRole('textbox', { name: 'Comment here...' });
  await comment.fill('Half a thought');
  const tapCard = async (title: string) => {
    const id = app.db.value<number>('SELECT id FROM cards WHERE title LIKE ?', [`${title}%`]);
    await tap({ show_page: 'story', data_story_id: String(id) });
    await cards.getByText(title).first().waitFor();
    // One card left in view shows that the card's own page is in front and the page before it has
    // gone from sight.
    await expect.poll(() => cards.count()).toBe(1);
  };
  await tapCard('Small museums');
  // The next card takes its place.
  await tapCard('How to mend a tyre');
  const homes = phone.locator('page-tabs');
  // The second card has replaced the first, so there are still two of these pages; stacking them
  // would make three.
  await expect.poll(() => homes.count()).toBe(2);
  // Unless something was begun there.
  const reply = cards.getByRole('textbox').first();
  await reply.fill('And the other one');
  await tapCard('Small museums');
  // Going back uncovers the card with the begun reply, and going back once more the thread with
  // the half-written comment. Both texts must have survived the pages laid over them.
  await pressBack(phone);
  await cards.getByText('How to mend a tyre').first().waitFor();
  expect(await reply.inputValue()).toBe('And the other one');
  await pressBack(phone);
  await comment.waitFor();
  expect(await comment.inputValue()).toBe('Half a thought');
});

test('a tapped push message closes a question only if nothing is lost with it', async () => {
  const phone = await app.open();
  const tap = await tapsMessages(phone, 'noor@example.org');
  const opened = heading('Notifications')(phone);

  const title = phone.getByRole('region', { name: 'New card' }).getByRole('textbox').first();
  await title.fill('Who lends me a good #design book?');
  await pressSend(phone);
  await tap({ show_page: 'notification_stack' });
  await opened.waitFor();
  // The question that followed sending has closed by itself, since the text is still in the card's
  // box, as the check after going back shows.
  expect(await phone.getByRole('dialog').count()).toBe(0);
  await pressBack(phone);
  expect(await title.inputValue()).toContain('Who lends me a good #design book?');

  const own = phone.getByRole('article').filter({ hasText: 'Nine Spoons of Salt' });
  await own.getByRole('button', { name: 'Card options' }).click();
  await button('Edit Card')(phone).click();
  const edited = dialog('Edit Card')(phone);
  const text = edited.getByRole('textbox', { name: 'Got more to share?' });
  await text.fill('Half a thought');
  const heard = phone.waitForResponse(/\/me\/profile$/);
  await tap({ show_page: 'notification_stack' });
  // Without this wait the next two checks could pass simply because the message had not been
  // handled yet.
  await heard;
  expect(await text.inputValue()).toBe('Half a thought');
  expect(await opened.count()).toBe(0);
  await edited.getByRole('button', { name: 'Update' }).click();
  // The message was only put off: once the edit is saved and its dialog closes, the notifications
  // open without another tap.
  await opened.waitFor();
});

test('every entry of the menu leads to its page, and back to the tab; addresses open beside the app', async () => {
  const phone = await app.member('asha@example.org');
  await phone.getByRole('tab', { name: 'ZONES' }).click();
  const choose = async (entry: string) => {
    await phone.getByRole('button', { name: 'Menu' }).click();
    // The text is matched in part and may be found more than once, so the last match is taken.
    await phone.getByRole('navigation').getByText(entry).last().click();
  };
  const pages: Record<string, (phone: Page) => Locator> = {
    'My Profile': heading('Your Profile'),
    'My Messages': heading('Chats'),
    'Send Invites': dialog('INVITE NEW MEMBERS'),
    'Notification Settings': heading('Notification Settings'),
    'Set Language': dialog('SET LANGUAGE'),
    About: heading('About Merrow'),
  };
  for (const [entry, target] of Object.entries(pages)) {
    await choose(entry);
    await target(phone).waitFor();
    await pressBack(phone);
    // The menu is opened from ZONES, not from the tab the app starts on, so that a return to the
    // start would be noticed.
    await tab('ZONES')(phone).waitFor();
  }
  for (const [entry, title] of [
    ['Privacy Policy', 'Privacy'],
    ['Terms of Use', 'Terms of use'],
    ['Merrow', 'A community in your pocket'],
  ]) {
    await seeBeside(phone, title, () => choose(entry));
    await tab('ZONES')(phone).waitFor();
  }
});

test('links from outside lead into the app, whoever follows them', async () => {
  // Browsers look for an icon of the community's web pages, which have none.
  app.allow(/favicon/);
  const phone = await app.open();
  // Runs through the same addresses twice: a stranger has to end at the welcome page, a signed-in
  // member at the first card.
  const arriveAt = async (place: Locator) => {
    for (const [path, title] of [
      ['/site/card/?id=17&campaign=whatsapp', 'Somebody shared a card with you'],
      ['/site/android', 'The app for Android'],
      ['/meet/1?pwd=old', 'This meeting is over'],
    ]) {
      await phone.goto(app.url + path);
      await heading(title)(phone).waitFor();
      await phone.getByRole('link', { name: 'Open the app' }).click();
      await place.waitFor();
    }
  };
  await arriveAt(welcome(phone));

  await keepEnglish(phone);
  await phone.getByRole('textbox', { name: /^Enter (your )?Email Id/ }).fill('asha@example.org');
  await button('Next')(phone).click();
  await seeBeside(phone, 'Privacy', () => button('Privacy Policy')(phone).click());
  await seeBeside(phone, 'Terms of use', () => button('Terms of Use')(phone).click());
  // Starts afresh, as the address typed above was only needed to reach the two links. The
  // parameter is Ionic's switch for turning animations off.
  await phone.goto(`${app.url}/?ionic:animated=false`);
  await signIn(phone, 'asha@example.org');
  await arriveAt(phone.getByRole('article').first());
});
