import type { Locator, Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import type { FeedItem } from '../src/records/card.ts';
import type { Notification, PushMessage } from '../src/records/notifications.ts';
import type { Zone } from '../src/records/zones.ts';
import { community } from './support/community.ts';
import { askAs, everyPage } from './support/every-page.ts';
import { closeAll, holdNavigation, openPage, watch } from './support/open-page.ts';
import { putIntoShell } from './support/phone-shell.ts';
import { keepEnglish, pressBack, signIn } from './support/phone.ts';

const app = community();
// Else the #tags tab asks for their categories first.
beforeAll(() => void app.db.run(`UPDATE hashtags SET category = 'LIFE' WHERE category = ''`));

const heading = (name: string | RegExp) => (phone: Page) => phone.getByRole('heading', { level: 1, name, exact: true });
const zone = (phone: Page) => phone.getByRole('button', { name: 'More zone options' });
const chat = (phone: Page) => phone.getByRole('textbox', { name: 'Write message ...' });
const tab = (name: string) => (phone: Page) => phone.getByRole('tab', { name, selected: true });
const button = (name: string) => (phone: Page) => phone.getByRole('button', { name, exact: true });
const dialog = (name: string | RegExp) => (phone: Page) => phone.getByRole('dialog', { name });

/** What stands on the screen then, or the title of the web page that opens beside the app. */
type Place = string | ((phone: Page) => Locator);
/** By the names of the controls that lead there, one tapped after the other. */
type Ways = Record<string, Place>;

/** Where the controls of a page lead. */
const controls: Record<string, Ways> = {
  TabsPage: {
    '^Notifications': heading('Notifications'),
    '^Chats': heading('Chats'),
    'Send Invites': dialog('INVITE NEW MEMBERS'),
    'Send Invites > EMAIL': heading('Invite Members via email'),
    '^Close$': dialog(/^Don.t show this again/),
    '^Invite$': dialog('INVITE NEW MEMBERS'),
    'My profile': heading('Your Profile'),
    '^Meera Nair$': heading(/^Meera Nair's profile/i),
    'Card options > Show related cards': heading('Related Cards'),
    'Comments, 1': heading(/^The lake path/),
    'Share, 0 > Share Externally': dialog('Share via'),
    '^Gurpreet Singh Slow': heading(/^The lake path/),
    'Tap to open': zone,
  },
  'TabsPage 2': {
    'Bengaluru Makers': zone,
    '^First Job': dialog('First Job, First Year'),
    'City Circles': heading('PUBLIC ZONES'),
    'VIEW ALL': heading('PUBLIC ZONES'),
    'Create Zone': heading('Create a Zone'),
  },
  'TabsPage 4': {
    '^Aarav Das': heading(/^Aarav Das's profile/i),
    'Chats, Aarav Das': chat,
  },
  PublicZonesPage: { 'Sunday Riders': zone, '^First Job': dialog('First Job, First Year') },
  ZoneTimelinePage: {
    'Send Invites': dialog('INVITE NEW MEMBERS'),
    'Send Invites > EMAIL': heading('Invite Members via email'),
    'Send Invites > EXISTING USERS': heading('INVITE MEMBERS'),
    'Send Invites > LARGER GROUP': heading('Large group - Contact us'),
    'Zone Members': heading(/Zone Members/),
    '^Chats': chat,
    'More zone options': dialog('More zone options'),
    'More zone options > Edit Zone': heading('Edit zone'),
    '^Kavya Hegde .*whale': chat,
    'VIDEO CALL': dialog('Select contacts to call'),
    '^edit$': heading('Edit zone'),
    '^Esther Mathew Music': heading(/^Esther Mathew's profile/i),
    '8 Followers': heading('Viewing 8 Followers'),
  },
  AddMembersPage: { '^Aditi Bose': heading(/^Aditi Bose's profile/i), '^MEMBER$': dialog('Select Role') },
  ViewfollowersListPage: { '^Anand Gupta': heading(/^Anand Gupta's profile/i) },
  YourProfilePage: {
    '^Picture$': dialog('Photos'),
    'FOLLOW MORE TAGS': tab('TAGS'),
    'edit WORK': tab('TAGS'),
    'edit LIFE': tab('TAGS'),
    '\\+68 view all': heading('Follow #Tags'),
    'Card options > Edit Card': dialog('Edit Card'),
  },
  'YourProfilePage 2': { '^Picture$': dialog('Photos'), 'Chats, Meera Nair': chat, 'Design Circle': zone },
  ProfileUserPage: { '^Picture$': dialog('Photos'), 'Chats, Meera Nair': chat },
  FollowHashTagsPage: { 'Grow your Network': dialog('Grow your Network') },
  ChatListPage: {
    '^Meera Nair': chat,
    '^Design Circle': chat,
    'New chat': tab('PEOPLE'),
  },
  MessagesPage: {
    '^Meera Nair$': heading(/^Meera Nair's profile/i),
    'stream.m3u8': heading('Video player'),
    '^http.*read/off': 'An app for boats',
    'Picture 1': dialog('Photos'),
  },
  ChatStreamAllPage: {
    '^Design Circle$': zone,
    '^Kavya Hegde LEADER': heading(/^Kavya Hegde's profile/i),
  },
  CommentPage: {
    '^Ben Thomas$': heading(/^Ben Thomas's profile/i),
    '^Fatima Sheikh$': heading(/^Fatima Sheikh's profile/i),
    '^Fatima Sheikh Three metres': heading('Replies'),
    '^Reply$': heading('Replies'),
    'The school that drinks': 'The school that drinks the rain',
    'My profile': heading('Your Profile'),
  },
  RepliesPage: { '^Fatima Sheikh$': heading(/^Fatima Sheikh's profile/i) },
  ViewbyHashTopicsPage: { '^Ravi Shankar$': heading(/^Ravi Shankar's profile/i) },
  ViewByTopicPage: { '^Chitra Rao': heading(/^Chitra Rao's profile/i), 'Chats, Chitra Rao': chat },
  InvitePopupPage: { 'SOCIAL MEDIA': dialog('Share via') },
  BroadcastInvitePersonalPage: { 'SHARE INVITE': dialog('Share via') },
  PopupSendApprovalPage: { '^Until': button('OK') },
  IdentityCoicePopupPage: { 'Please select': dialog('I am') },
  Onboarding03Page: {
    '^Location': dialog('Your locality'),
    '^Year of passing': dialog('Year of passing'),
    '^Gender': dialog('Gender'),
    '^Date of birth': dialog('Date of birth'),
  },
};

/** The same for a card alone, by the beginning of its title. */
const cards: Record<string, Ways> = {
  'Finished: a courtyard school': { 'Picture 2': dialog('Photos') },
  'The foot bridge is open': {
    '^@Fatima Sheikh': heading(/^Fatima Sheikh's profile/i),
    'Originally posted': heading(/^Ben Thomas's profile/i),
  },
  'Walks through the old city': {
    '^Slow Feet ?Markets': 'Markets before sunrise',
    '^Share Markets': dialog('Share via'),
  },
  'We are hiring two engineers': { '^Two engineers': 'Two engineers who like batteries more than slides' },
  'How to mend a tyre': { 'The Long Way Round': 'How to mend a tyre with a banknote' },
};

/** The newest card whose title begins so. */
const cardNamed = (title: string) =>
  String(app.db.value('SELECT max(id) FROM cards WHERE title LIKE ?', [`${title}%`]));

/** Sees a web page open beside the app, and closes it: behind another window the app draws nothing. */
async function seeBeside(phone: Page, title: string, tap: () => Promise<void>): Promise<void> {
  const [opened] = await Promise.all([phone.waitForEvent('popup'), tap()]);
  await opened.getByRole('heading', { name: title, exact: true }).waitFor();
  await opened.close();
}

/** Answers a function that taps one control after the other, sees what opens, and goes back to the same place of the same page. */
async function traveller(phone: Page) {
  await phone.getByRole('article').first().waitFor();
  await holdNavigation(phone);
  const settled = watch(phone);
  const overlays = phone.locator('ion-popover, ion-modal');
  return async ([control, ...further]: Locator[], target: Place): Promise<void> => {
    // What the way down brings into sight may still push things about.
    await settled();
    await control.scrollIntoViewIfNeeded();
    await settled();
    const before = [await control.boundingBox(), await overlays.count()];
    const tap = async () => {
      for (const one of [control, ...further]) await one.click();
    };
    if (typeof target === 'string') {
      await seeBeside(phone, target, tap);
    } else {
      await tap();
      await target(phone).last().waitFor();
      await pressBack(phone);
    }
    await expect.poll(async () => [await control.boundingBox(), await overlays.count()]).toEqual(before);
  };
}

test('every control leads to its page, and back to where the member was', async () => {
  // A link that was sent long ago is sent again.
  app.db.run(`INSERT INTO messages (chat_id, sender_id, message, link_preview, sent_at)
    SELECT chat_id, sender_id, message, link_preview, unixepoch() * 1000 FROM messages WHERE message LIKE 'Good talk by%'`);
  const places = [...Object.entries(controls), ...Object.entries(cards)];
  const follow = async (half: number) => {
    const phone = await app.member('asha@example.org', { reducedMotion: 'reduce' });
    const thereAndBack = await traveller(phone);
    const pages = await everyPage(await askAs(phone, app.url));
    for (const [place, ways] of places.filter((_, index) => index % 2 === half)) {
      const [name, number = '1'] = place.split(' ');
      if (place in cards) {
        await openPage(phone, 'TabsPage', { kind: 'push', params: { storyId: cardNamed(place) } });
      } else await openPage(phone, name, [pages[name]].flat()[Number(number) - 1]);
      for (const [words, target] of Object.entries(ways)) {
        const [first, ...further] = words
          .split(' > ')
          .map(name => phone.getByRole('button', { name: new RegExp(name) }));
        await thereAndBack([first.first(), ...further], target).catch(error => {
          throw new Error(`${place}, ${words}: ${error.message}`);
        });
      }
      await closeAll(phone);
    }
  };
  await Promise.all([follow(0), follow(1)]);
}, 300_000);

test('the back key closes every page and popover, and nothing below', async () => {
  const phone = await app.member('asha@example.org');
  await phone.getByRole('article').first().waitFor();
  await holdNavigation(phone);
  const pages = await everyPage(await askAs(phone, app.url));
  const layers = phone.locator('ion-nav > .ion-page, ion-popover, ion-modal, ion-alert');
  await openPage(phone, 'AboutPage', { kind: 'push' });
  for (const [name, ways] of Object.entries(pages)) {
    // These two open a question by themselves.
    if (/^Onboarding0[12]/.test(name)) continue;
    for (const way of [ways].flat()) {
      await openPage(phone, name, way);
      await pressBack(phone);
      await expect.poll(() => layers.count(), { message: name }).toBe(2);
    }
  }
  await heading('About Merrow')(phone).waitFor();
}, 120_000);

test('what greets a member above the feed leads on', async () => {
  const phone = await app.newcomer('dev@example.org');
  app.db.run(
    `UPDATE members SET dob = '1991' || strftime('-%m-%d', 'now', 'localtime') WHERE email = 'dev@example.org'`,
  );
  await phone.emulateMedia({ reducedMotion: 'reduce' });
  for (const [name, title] of [
    ['Programme', 'The annual gathering'],
    ['The way there', 'The way there'],
  ]) {
    // The card has done its work then, and comes again with the next start.
    await phone.reload();
    await seeBeside(phone, title, () => button(name)(phone).click());
    await button(name)(phone).waitFor({ state: 'detached' });
  }
  const thereAndBack = await traveller(phone);
  await thereAndBack([phone.getByRole('button', { name: 'See all' })], dialog('What would you like to read about?'));
  await button('Not your birthday?')(phone).click();
  await heading('Your Profile')(phone).waitFor();
});

test('what opens on the way closes again, and the member goes on', async () => {
  app.db.run(`UPDATE hashtags SET category = '' WHERE name = 'design'`);
  const phone = await app.member('asha@example.org');
  const thereAndBack = await traveller(phone);
  const pages = await everyPage(await askAs(phone, app.url));
  const open = (name: string, params?: object) =>
    openPage(phone, name, { ...[pages[name]].flat()[0], ...(params && { params }) });

  // Nobody has said yet what this #tag is about.
  await thereAndBack([phone.getByRole('tab', { name: 'TAGS' })], dialog('Is this a WORK tag or LIFE tag?'));

  // The photo of the message that is being answered.
  await open('MessagesPage');
  const photo = phone.getByRole('article').filter({ has: button('Picture 1')(phone) });
  await photo.last().press('ArrowRight');
  await thereAndBack([phone.locator('thread-composer .photo')], dialog('Photos'));

  const zone = { ...(pages['AddMembersPage'] as { params: { zone: Zone } }).params.zone, member_limit: 1 };
  await open('EmailInvitationsPage', { zone });
  const address = phone.getByRole('textbox', { name: 'Email #1' });
  await address.fill('dev@example.org');
  await button('Okay')(phone).click();
  await phone.getByRole('textbox', { name: /justification/ }).waitFor();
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
    await thereAndBack([items.nth(index)], () => target);
  }
  const stillUnread = notifications.filter(({ unread }, index) => unread && ![...told.values()].includes(index));
  await expect.poll(() => phone.getByRole('img', { name: 'Unread' }).count()).toBe(stillUnread.length);
});

test('every push message leads to what it tells of', async () => {
  const phone = await app.open();
  const shell = await putIntoShell(phone, {
    FirebaseMessaging: method => (method === 'getToken' ? { token: 'this phone' } : { receive: 'granted' }),
  });
  await signIn(phone, 'asha@example.org');
  const cards = phone.getByRole('article');
  await cards.nth(2).waitFor();
  const tap = (data: Omit<PushMessage, 'tap'>) =>
    shell.tell('FirebaseMessaging.notificationActionPerformed', { notification: { data } });

  // Whatever lies open closes, and a chat that stands there already doesn't open again.
  const pages: [open: string, message: Parameters<typeof tap>[0], title: string][] = [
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
  const reason = phone.getByRole('alertdialog', { name: /^This chat is your mask’s/ });
  await reason.getByRole('button', { name: 'OK' }).click();
  await reason.waitFor({ state: 'detached' });
  // What was being written waits.
  await phone
    .getByRole('button', { name: /^Comments/ })
    .first()
    .click();
  const comment = phone.getByRole('textbox', { name: 'Comment here...' });
  await comment.fill('Half a thought');
  await tap({ show_page: 'story', data_story_id: cardNamed('How to mend a tyre') });
  await cards.getByText('How to mend a tyre').first().waitFor();
  await expect.poll(() => cards.count()).toBe(1);
  await pressBack(phone);
  await comment.waitFor();
  expect(await comment.inputValue()).toBe('Half a thought');
});

test('every entry of the menu leads to its page, and back to the tab; addresses open beside the app', async () => {
  const phone = await app.member('asha@example.org');
  await phone.getByRole('tab', { name: 'ZONES' }).click();
  const choose = async (entry: string) => {
    await phone.getByRole('button', { name: 'Menu' }).click();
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
    await tab('ZONES')(phone).waitFor();
  }
  for (const [entry, title] of [
    ['Privacy Policy', 'Privacy'],
    ['Terms of Use', 'Terms of use'],
    ['site/product', 'A community in your pocket'],
  ]) {
    await seeBeside(phone, title, () => choose(entry));
    await tab('ZONES')(phone).waitFor();
  }
});

test('links from outside lead into the app, whoever follows them', async () => {
  // Browsers look for an icon of the community's web pages, which have none.
  app.allow(/favicon/);
  const phone = await app.open();
  const arriveAt = async (place: Locator) => {
    for (const [path, title] of [
      ['/site/card/?id=17&campaign=whatsapp', 'Somebody shared a card with you'],
      ['/meet/1?pwd=old', 'This meeting is over'],
    ]) {
      await phone.goto(app.url + path);
      await heading(title)(phone).waitFor();
      await phone.getByRole('link', { name: 'Open the app' }).click();
      await place.waitFor();
    }
  };
  await arriveAt(phone.getByRole('heading', { name: 'Welcome' }));

  await keepEnglish(phone);
  await phone.getByRole('textbox', { name: /^Enter (your )?Email Id/ }).fill('asha@example.org');
  await button('Next')(phone).click();
  await seeBeside(phone, 'Privacy', () => button('Privacy Policy')(phone).click());
  await seeBeside(phone, 'Terms of use', () => button('Terms of Use')(phone).click());
  await phone.goto(`${app.url}/?ionic:animated=false`);
  await signIn(phone, 'asha@example.org');
  await arriveAt(phone.getByRole('article').first());
});
