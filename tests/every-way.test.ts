import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { FeedItem, Story } from '../src/records/card.ts';
import type { Notification, PushMessage } from '../src/records/notifications.ts';
import { community } from './support/community.ts';
import { askAs, everyPage } from './support/every-page.ts';
import { closeAll, holdNavigation, openPage, watch } from './support/open-page.ts';
import { putIntoShell } from './support/phone-shell.ts';
import { pressBack, signIn } from './support/phone.ts';

const app = community();

const heading = (name: string | RegExp) => (phone: Page) => phone.getByRole('heading', { level: 1, name, exact: true });
const zone = (phone: Page) => phone.getByRole('button', { name: 'More zone options' });
const chat = (phone: Page) => phone.getByRole('textbox', { name: 'Write message ...' });
const tab = (name: string) => (phone: Page) => phone.getByRole('tab', { name, selected: true });
const dialog = (name: string | RegExp) => (phone: Page) => phone.getByRole('dialog', { name });

type Ways = Record<string, (phone: Page) => Locator>;

/** Where the controls of a page lead, by the page and by the names of its controls. */
const controls: Record<string, Ways> = {
  TabsPage: {
    '^Notifications': heading('Notifications'),
    '^Chats': heading('Chats'),
    'Send Invites': dialog('INVITE NEW MEMBERS'),
    'My profile': heading('Your Profile'),
    '^Meera Nair$': heading(/^Meera Nair's profile/i),
    'Comments, 1': heading(/^The lake path/),
    '^Gurpreet Singh Slow': heading(/^The lake path/),
    'Tap to open': zone,
  },
  'TabsPage 2': {
    'Bengaluru Makers': zone,
    'VIEW ALL': heading('PUBLIC ZONES'),
    'Create Zone': heading('Create a Zone'),
  },
  'TabsPage 4': {
    '^Aarav Das': heading(/^Aarav Das's profile/i),
    'Chats, Aarav Das': chat,
  },
  PublicZonesPage: { 'Sunday Riders': zone },
  ZoneTimelinePage: {
    'Send Invites': dialog('INVITE NEW MEMBERS'),
    'Zone Members': heading(/Zone Members/),
    '^Chats': chat,
    'More zone options': dialog('More zone options'),
    '^Kavya Hegde .*whale': chat,
    'VIDEO CALL': dialog('Select contacts to call'),
    '^edit$': heading('Edit zone'),
    '^Esther Mathew Music': heading(/^Esther Mathew's profile/i),
    '8 Followers': heading('Viewing 8 Followers'),
  },
  AddMembersPage: { '^Aditi Bose': heading(/^Aditi Bose's profile/i) },
  ViewfollowersListPage: { '^Anand Gupta': heading(/^Anand Gupta's profile/i) },
  YourProfilePage: {
    'FOLLOW MORE TAGS': tab('TAGS'),
    'edit WORK': tab('TAGS'),
    'edit LIFE': tab('TAGS'),
    '\\+68 view all': heading('Follow #Tags'),
  },
  'YourProfilePage 2': { 'Chats, Meera Nair': chat, 'Design Circle': zone },
  ProfileUserPage: { 'Chats, Meera Nair': chat },
  ChatListPage: {
    '^Meera Nair': chat,
    '^Design Circle': chat,
    'New chat': tab('PEOPLE'),
  },
  MessagesPage: { '^Meera Nair$': heading(/^Meera Nair's profile/i), 'stream.m3u8': heading('Video player') },
  ChatStreamAllPage: {
    '^Design Circle$': zone,
    '^Kavya Hegde LEADER': heading(/^Kavya Hegde's profile/i),
  },
  CommentPage: {
    '^Gurpreet Singh$': heading(/^Gurpreet Singh's profile/i),
    '^Reply$': heading('Replies'),
    'My profile': heading('Your Profile'),
  },
  RepliesPage: { '^Gurpreet Singh$': heading(/^Gurpreet Singh's profile/i) },
  ViewbyHashTopicsPage: { '^Ravi Shankar$': heading(/^Ravi Shankar's profile/i) },
  ViewByTopicPage: { '^Chitra Rao': heading(/^Chitra Rao's profile/i), 'Chats, Chitra Rao': chat },
};

/** Answers a function that taps a control, sees what opens, and goes back to the same place of the same page. */
async function traveller(phone: Page) {
  await phone.getByRole('article').first().waitFor();
  await holdNavigation(phone);
  const settled = watch(phone);
  return async (control: Locator, target: Locator): Promise<void> => {
    // What the way down brings into sight may still push things about.
    await settled();
    await control.scrollIntoViewIfNeeded();
    await settled();
    const place = await control.boundingBox();
    await control.click();
    await target.last().waitFor();
    await pressBack(phone);
    await expect.poll(() => control.boundingBox()).toEqual(place);
  };
}

test('every control leads to its page, and back to where the member was', async () => {
  // Else the #tags tab asks for their categories first.
  app.db.run(`UPDATE hashtags SET category = 'LIFE' WHERE category = ''`);
  const phone = await app.member('asha@example.org');
  const thereAndBack = await traveller(phone);
  const pages = await everyPage(await askAs(phone, app.url));
  for (const [place, ways] of Object.entries(controls)) {
    const [name, number = '1'] = place.split(' ');
    await openPage(phone, name, [pages[name]].flat()[Number(number) - 1]);
    for (const [words, target] of Object.entries(ways)) {
      const control = phone.getByRole('button', { name: new RegExp(words) }).first();
      await thereAndBack(control, target(phone)).catch(error => {
        throw new Error(`${place}, ${words}: ${error.message}`);
      });
    }
    await closeAll(phone);
  }
}, 300_000);

test('every notification leads to what it tells of, and back to the list, and is read from then on', async () => {
  const phone = await app.member('asha@example.org');
  const thereAndBack = await traveller(phone);
  const ask = await askAs(phone, app.url);
  const { notifications } = await ask<{ notifications: Notification[] }>('/me/notification/list?page=1&page_size=50');
  await phone.getByRole('button', { name: /^Notifications/ }).click();
  const items = phone.getByRole('listitem').getByRole('button');
  await items.first().waitFor();

  // One of each kind: "… commented on your card", "… invited to a zone".
  const told = new Map(notifications.map((one, index) => [one.message[0].replace(/^.*? (?=[a-z])/, ''), index]));
  for (const index of told.values()) {
    const { data, notification_type } = notifications[index];
    const isZone = notification_type === 'zone_invite';
    const about = await ask<{ name: string } & FeedItem>(`/${isZone ? 'zone' : 'feed/story'}/${data.story_id}`);
    const words = isZone ? about.name : about?.feed.title.slice(0, 40);
    // The card may have been taken back meanwhile.
    const target = words ? phone.getByRole('heading', { name: words }) : phone.getByText('Oops, card not found');
    await thereAndBack(items.nth(index), target);
  }
  const stillUnread = notifications.filter(({ unread }, index) => unread && ![...told.values()].includes(index));
  await expect.poll(() => phone.getByRole('img', { name: 'Unread' }).count()).toBe(stillUnread.length);
});

test('every push message leads to what it tells of', async () => {
  const phone = await app.open();
  const shell = await putIntoShell(phone, {
    FirebaseMessaging: method => (method === 'getToken' ? { token: 'this phone' } : { receive: 'granted' }),
  });
  const feed = phone.waitForResponse(/\/me\/feed\?page=1&/);
  await signIn(phone, 'asha@example.org');
  const { id, title } = (await (await feed).json()).data.stories[2].feed as Story;
  const cards = phone.getByRole('article');
  await cards.nth(2).waitFor();
  const tap = (data: Omit<PushMessage, 'tap'>) =>
    shell.tell('FirebaseMessaging.notificationActionPerformed', { notification: { data } });

  const pages: [message: Parameters<typeof tap>[0], title: string][] = [
    [{ show_page: 'notification_stack' }, 'Notifications'],
    [{ show_page: 'zone_chat', data_story_id: '17' }, 'Design Circle'],
    [{ show_page: 'chat', data_story_id: '1', user_id: '8' }, 'Meera Nair'],
  ];
  for (const [message, title] of pages) {
    await tap(message);
    await heading(title)(phone).waitFor();
    await pressBack(phone);
    await cards.nth(2).waitFor();
  }
  // Asha's mask has chats of its own.
  const mask = -app.db.value<number>("SELECT member_id FROM identities WHERE name = 'Asha Menon'")!;
  const masks = app.db.insert('chats', { first_id: mask, second_id: 8, channel: 'masked' });
  await tap({ show_page: 'chat', data_story_id: String(masks), user_id: '8' });
  const reason = phone.getByRole('alertdialog', { name: /^This chat is your mask’s/ });
  await reason.getByRole('button', { name: 'OK' }).click();
  await reason.waitFor({ state: 'detached' });
  await tap({ show_page: 'story', data_story_id: id });
  await expect.poll(() => cards.count()).toBe(1);
  await phone.getByRole('heading', { name: title.slice(0, 40) }).waitFor();
});

test('every entry of the menu leads to its page, and back to the tab; addresses open beside the app', async () => {
  const phone = await app.member('asha@example.org');
  await phone.getByRole('tab', { name: 'ZONES' }).click();
  const choose = async (entry: string) => {
    await phone.getByRole('button', { name: 'Menu' }).click();
    await phone.getByRole('navigation').getByRole('button', { name: entry }).last().click();
  };
  const pages: Ways = {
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
    await tab('ZONES')(phone).waitFor();
  }
  for (const [entry, title] of [
    ['Privacy Policy', 'Privacy'],
    ['Terms of Use', 'Terms of use'],
  ]) {
    const opened = phone.waitForEvent('popup');
    await choose(entry);
    await (await opened).getByRole('heading', { name: title, exact: true }).waitFor();
    await tab('ZONES')(phone).waitFor();
  }
});
