/*
 * Follows the controls of many pages to where they lead and back again, and checks that the back
 * key takes away one layer at a time. The tables below hold regular expressions for button names,
 * each with the place that must appear. Keys of `controls` are page names, with a number if a page
 * can be opened in several ways; keys of `cards` are beginnings of titles. Pages are opened
 * directly through openPage with the ways that everyPage gives, so a page needs no path of taps
 * before its own controls are tried.
 */
import { beforeAll, expect, test } from 'vitest';
import { community } from './support/community.ts';
import { everyPage } from './support/every-page.ts';
import { closeAll, holdNavigation, openPage } from './support/open-page.ts';
import { askAs, pressBack } from './support/phone.ts';
import { button, chat, dialog, heading, type Place, tab, traveller, zone } from './support/ways.ts';

const app = community();
// Else the #tags tab asks for their categories first.
beforeAll(() => void app.db.run(`UPDATE hashtags SET category = 'LIFE' WHERE category = ''`));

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
  ViewbyHashTopicsPage: { '^Ravi Shenoy$': heading(/^Ravi Shenoy's profile/i) },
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
  'The footbridge is open': {
    '^@Fatima Sheikh': heading(/^Fatima Sheikh's profile/i),
    'Originally posted': heading(/^Ben Thomas's profile/i),
  },
  'Walks through the old city': {
    '^Slow Feet ?Markets': 'Markets before sunrise',
    '^Share Markets': dialog('Share via'),
  },
  'We are hiring two engineers': { '^Two engineers': 'Two engineers who like batteries more than slides' },
  'How to mend a tyre': { 'The Long Way Round': 'How to mend a tyre with a biscuit wrapper' },
};

/** The newest card whose title begins so. */
const cardNamed = (title: string) =>
  String(app.db.value('SELECT max(id) FROM cards WHERE title LIKE ?', [`${title}%`]));

test('every control leads to its page, and back to where the member was', async () => {
  // A link that was sent long ago is sent again.
  app.db.run(`INSERT INTO messages (chat_id, sender_id, message, link_preview, sent_at)
    SELECT chat_id, sender_id, message, link_preview, unixepoch() * 1000 FROM messages WHERE message LIKE 'Good talk by%'`);
  // One list, pages first and cards after them, so that the position alone can divide the work.
  const places = [...Object.entries(controls), ...Object.entries(cards)];
  // Takes every second place on a phone of its own: 'TabsPage' at index 0 falls to follow(0),
  // 'TabsPage 2' at index 1 to follow(1). Together the halves cover each place once.
  const follow = async (half: number) => {
    const phone = await app.member('asha@example.org', { reducedMotion: 'reduce' });
    const thereAndBack = await traveller(phone);
    const pages = await everyPage(await askAs(phone, app.url));
    for (const [place, ways] of places.filter((_, index) => index % 2 === half)) {
      // 'TabsPage 4' becomes name 'TabsPage' and number '4', hence index 3 of its ways;
      // 'PublicZonesPage' has no number and takes index 0. Pieces of a card's title are made here
      // too, but the branch for cards doesn't use them.
      const [name, number = '1'] = place.split(' ');
      if (place in cards) {
        await openPage(phone, 'TabsPage', { kind: 'push', params: { storyId: cardNamed(place) } });
      } else await openPage(phone, name, [pages[name]].flat()[Number(number) - 1]);
      // The page isn't opened anew between its controls: each trip has to end where it began, or
      // the next button isn't found.
      for (const [words, target] of Object.entries(ways)) {
        // 'Send Invites > EMAIL' becomes two locators. A locator looks for its button only when it
        // is used, so the second may belong to a dialog that the first tap opens.
        const [first, ...further] = words
          .split(' > ')
          .map(name => phone.getByRole('button', { name: new RegExp(name) }));
        // Several buttons can fit the first name, and the topmost in the document is taken. The
        // names after it are passed on without such a choice.
        await thereAndBack([first.first(), ...further], target).catch(error => {
          // One test covers all places, so the message has to say at which place and control it
          // stopped.
          throw new Error(`${place}, ${words}: ${error.message}`);
        });
      }
      // Else the next place would open on top of this one.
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
  // What counts as a layer: pages directly inside the navigation, popovers, modals and alerts.
  const layers = phone.locator('ion-nav > .ion-page, ion-popover, ion-modal, ion-alert');
  // A page to come back to. With the first page below it there are two layers; whatever is opened
  // next makes three, and one press has to bring back two. A count of one would mean that
  // AboutPage was closed as well.
  await openPage(phone, 'AboutPage', { kind: 'push' });
  for (const [name, ways] of Object.entries(pages)) {
    // These two open a question by themselves.
    if (/^Onboarding0[12]/.test(name)) continue;
    // A page has either one way or a list of them; wrapping and flattening makes a list of both.
    for (const way of [ways].flat()) {
      await openPage(phone, name, way);
      await pressBack(phone);
      // Closing may take a moment, so the count is asked for repeatedly. The name tells which page
      // failed.
      await expect.poll(() => layers.count(), { message: name }).toBe(2);
    }
  }
  // The count alone doesn't show which two layers are left.
  await heading('About Merrow')(phone).waitFor();
}, 120_000);
