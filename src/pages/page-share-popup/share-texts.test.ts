/*
 * Pins invitations and card links to the character, spaces and line breaks included, without
 * stubs, because both functions work from their arguments alone.
 */
import { expect, it } from 'vitest';
import type { MemberProfile } from '../../records/members';
import { cardLink, CHANNELS, invitation } from './share-texts';

const me = { name: 'Asha', master_invite_code: 'A1' } as MemberProfile;
const community = { name: 'Merrow', shareMessage: 'Come in', iosUrl: 'ios', androidUrl: 'android' };
const message = 'You have been invited by Asha into Merrow - Come in';
const stores = '\nApple: ios\nAndroid:android';

// One row for each branch; Facebook and Twitter take the same one as WhatsApp.
it.each([
  ['email', `${message} \n\nInvitation: A1${stores}`],
  ['whatsapp', `Your invite code: A1\n\n${message}\n${stores}`],
  ['instagram', `${message} ${stores}`],
])('an invitation by %s', (way, text) => {
  const channel = CHANNELS.find(channel => channel.way === way)!;
  expect(invitation(me, community, channel)).toBe(text);
});

// No query, a query already there, and a question mark that stands only in the fragment and so
// must not count as one.
it.each([
  ['https://a.bc/card/', 'https://a.bc/card/?id=17&campaign=gmail'],
  ['https://a.bc/?page=card', 'https://a.bc/?page=card&id=17&campaign=gmail'],
  ['https://a.bc/museums#keys?', 'https://a.bc/museums?id=17&campaign=gmail#keys?'],
])('a card by e-mail: %s', (permalink, link) => {
  expect(cardLink(permalink, '17', CHANNELS[0])).toBe(link);
});
