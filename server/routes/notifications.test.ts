/*
 * Follows notifications and push messages from what one member does to what another reads, with
 * Tara, Rahul and Esther on one test server. Lists are expected newest first, so a test often
 * looks at the first entry right after an action. The tests share the database, and those that
 * change a language, a block or a suspension set it back for the ones that follow. Push messages
 * are read from the lines that the server prints.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Notification } from '../../src/records/notifications.ts';
import { Afterwards } from '../realtime/afterwards.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let [tara, rahul, esther]: Client[] = [];

// Work that would wait until after the answer is started at once instead, so that a test can look
// for its effects as soon as a request returns.
beforeAll(async () => {
  // Nobody times the answers here.
  vi.spyOn(Afterwards.prototype, 'add').mockImplementation((_name, work) => work());
  server = await openTestServer({ appName: 'Kelmo' });
  [tara, rahul, esther] = await Promise.all(['tara', 'rahul', 'esther'].map(server.signIn));
});
afterAll(() => server.close());

const list = async (who: Client) =>
  (await who.get<{ notifications: Notification[] }>('/me/notification/list?page=1&page_size=50')).data.notifications;

/**
 * The id is found by searching for the title, and the first hit is taken. Each title should
 * therefore be unlike those of other cards.
 */
async function publish(who: Client, title: string, more = {}): Promise<string> {
  await who.post('/story/post/create', { title: b64(title), hashtags: [], ...more });
  return (await who.post('/story/search', { search_string: title })).data.stories[0].feed.id;
}

test('a notification says who did what on which card, and is read once', async () => {
  const card = await publish(tara, 'Lost umbrella');
  await rahul.post(`/story/${card}/comment`, { description: b64('Blue?') });
  await esther.post(`/story/${card}/like`);
  // The like came after the comment, so it stands first.
  const [like, comment] = await list(tara);
  expect(comment).toMatchObject({
    message: ['Rahul Marathe commented on your card', '', 'Lost umbrella'],
    unread: 1,
    notification_type: 'comment',
    data: { story_id: card },
  });
  // A like gives away neither the name nor the picture of who liked; the whole entry is searched,
  // not just its message.
  expect(JSON.stringify(like)).not.toMatch(/Esther|person-esther/);
  // Where nobody is named stands the sign of the app that the members have.
  const sign = await readFile(join(import.meta.dirname, '../../src/assets/editions/Kelmo/icon.png'));
  // The icon is fetched and compared byte by byte with the file of this edition, so a working link
  // to another edition's sign would fail.
  expect(sign.equals(await (await fetch(like.icon)).bytes())).toBe(true);

  // To Rahul, a notification of Tara's does not exist: he gets a 404 and it stays unread.
  expect((await rahul.post(`/notification/${comment.id}/read`)).httpStatus).toBe(404);
  expect((await tara.post(`/notification/${comment.id}/read`)).data).toEqual({ unread: 0 });
  expect((await list(tara)).find(({ id }) => id === comment.id)?.unread).toBe(0);
  await tara.get('/me/notification/new/clear');
  // Clearing what is new resets the counter alone. The like was never opened and is still unread.
  expect((await list(tara))[0].unread).toBe(1);
});

test('who commented too hears whose card it is, and a mask stays one', async () => {
  // The mask gets a client with a token of its own, so both identities of Tara can act side by
  // side in the loop below.
  const mask = server.client((await tara.post('/user/avatar/exists')).data.token);
  await mask.post('/user/profile/update', { name: b64('Silent Heron') });
  for (const [who, owner] of [
    [tara, 'Tara Fernandes’s'],
    [mask, 'Silent Heron’s'],
  ] as const) {
    const card = await publish(who, `A card of ${owner}`);
    await esther.post(`/story/${card}/comment`, { description: b64('First') });
    await rahul.post(`/story/${card}/comment`, { description: b64('Second') });
    // Esther hears of this because she commented before Rahul did. The owner is named as the
    // identity that published, so Tara's name must not show for the mask's card.
    expect((await list(esther))[0].message[0]).toBe(`Rahul Marathe also commented on ${owner} card`);
    await who.post(`/story/${card}/comment`, { description: b64('Third') });
    expect((await list(esther))[0].message[0]).toMatch(/^.+ commented on their own card$/);
    await esther.post('/user/set/language', { language: 'hindi' });
    // The same entry as before, now in Hindi: the words are chosen when the list is read, not when
    // the notification is stored.
    expect((await list(esther))[0].message[0]).toMatch(/अपने कार्ड पर/);
    await esther.post('/user/set/language', { language: 'english' });
  }
});

test('comments renew the one notification of their card until it is read, and old ones go', async () => {
  const card = await publish(tara, 'Who has a ladder?');
  // Narrows the list to this one card, since the earlier tests left notifications of their own.
  const about = async () => (await list(tara)).filter(({ data }) => data.story_id === card);
  const comment = (who: Client) => who.post(`/story/${card}/comment`, { description: b64('Me') });
  const counted = async () => (await tara.get('/me/profile')).data.new_notification_count;
  await tara.get('/me/notification/new/clear');
  // Four comments by two people leave one entry, which names the last of them, and raise the
  // counter by one rather than four.
  for (const who of [rahul, esther, rahul, esther]) await comment(who);
  const [latest, ...others] = await about();
  expect([latest.message[0], others]).toEqual(['Esther Mathew commented on your card', []]);
  expect(await counted()).toBe(1);
  await tara.get('/me/notification/new/clear');
  await comment(rahul);
  // After the counter was cleared, a further comment makes it 1 again, yet still renews the same
  // unread entry.
  expect([await counted(), (await about()).length]).toEqual([1, 1]);

  // A notification that was read is closed: the next comment opens a second one, which gives the
  // unread marks 1 and 0.
  await tara.post(`/notification/${latest.id}/read`);
  await comment(esther);
  expect((await about()).map(({ unread }) => unread)).toEqual([1, 0]);
  // Makes both entries 184 days older. The like then triggers the clearing: the read comment
  // disappears, while the unread one stays in spite of its age.
  server.rows('UPDATE notifications SET created_at = created_at - 184 * 86400000 WHERE card_id = ?', [card]);
  await esther.post(`/story/${card}/like`);
  expect((await about()).map(({ notification_type, unread }) => [notification_type, unread])).toEqual([
    ['like', 1],
    ['comment', 1],
  ]);
});

test('whoever is blocked causes neither notifications nor push messages', async () => {
  const [taraId, rahulId] = await Promise.all([tara, rahul].map(async who => (await who.get('/me/profile')).data.id));
  const { id: zone } = (await tara.post('/zone/create', { name: b64('Ladders') })).data.zone;
  // Rahul has to be in the zone, since he writes in it below.
  await tara.post(`/zone/${zone}/invite`, { invite_members: { users: [rahulId] } });
  const card = await publish(tara, 'A quiet evening');
  // Without a registered device no push message would be printed, and the test would prove
  // nothing.
  await tara.post('/me/device/register', { device_id: 'phone of tara' });
  // Takes the list and the printed push messages together, so one comparison covers both.
  const told = async () => [await list(tara), server.printed.filter(line => line.startsWith('Push message'))];
  const before = await told();
  await tara.get(`/user/${rahulId}/block`);
  // Three ways to reach Tara are tried while he is blocked: a comment that mentions her, a card
  // that does, and a message in a zone they share.
  await rahul.post(`/story/${card}/comment`, { description: b64(`Is it, @[${taraId}]?`) });
  await rahul.post('/story/post/create', { title: b64(`Has anybody seen @[${taraId}]?`) });
  await rahul.post(`/zone/${zone}/send/message`, { message: b64('Hello?') });
  expect(await told()).toEqual(before);
  await tara.get(`/user/${rahulId}/unblock`);
  await rahul.post(`/zone/${zone}/send/message`, { message: b64('Hello!') });
  // Shows that the silence came from the block: the same kind of message gets through once it is
  // lifted.
  expect((await told())[1].at(-1)).toContain('Rahul Marathe wrote in Ladders');
});

test('push messages come in the language of the member, and none to who is suspended', async () => {
  const ids = await Promise.all([tara, rahul].map(async who => (await who.get('/me/profile')).data.id));
  const chat = (await rahul.post('/get/chat/user', { to_user: ids[0] })).data.id;
  const card = await publish(tara, 'Kites again');
  const { id: zone } = (await rahul.post('/zone/create', { name: b64('Wind') })).data.zone;
  await rahul.post(`/zone/${zone}/invite`, { invite_members: { users: [ids[0]] } });
  await tara.post('/me/device/register', { device_id: 'phone of tara' });
  await tara.post('/user/set/language', { language: 'hindi' });
  await rahul.post(`/chat/${chat}/send/message`, { message: b64('Hello') });
  await rahul.post(`/story/${card}/comment`, { description: b64('Hello') });
  const messages = () => server.printed.filter(line => line.startsWith(`Push message to member ${ids[0]}: `));
  // The last two lines belong to the chat message and the comment, in the order in which they were
  // sent.
  const latest = messages().slice(-2);
  expect(latest[0]).toContain('Rahul Marathe ने आपको मैसेज भेजा');
  expect(latest[1]).toContain('Rahul Marathe ने आपके कार्ड पर कमेंट किया');

  // Set directly in the table, so that Tara's sign-in stays as it is and can be used again
  // afterwards.
  server.rows("UPDATE members SET status = 'suspended' WHERE id = ?", [ids[0]]);
  await rahul.post(`/story/${card}/comment`, { description: b64('Are you there?') });
  await rahul.post(`/zone/${zone}/send/message`, { message: b64('Are you there?') });
  server.rows("UPDATE members SET status = 'active' WHERE id = ?", [ids[0]]);
  // The comment and the message sent meanwhile added no line, so the last two are still the
  // earlier ones.
  expect(messages().slice(-2)).toEqual(latest);
  await tara.post('/user/set/language', { language: 'english' });
});

test('who has no name yet leaves no gap in what others read', async () => {
  // This member has not entered a name, which leaves the server to find a word for them.
  const nameless = await server.signIn('member58');
  const { id } = (await nameless.get('/me/profile')).data;
  await tara.post('/story/post/create', { title: b64(`Thanks to @[${id}]`) });
  const card = (await tara.get('/me/feed')).data.stories[0].feed.id;
  await nameless.post(`/story/${card}/comment`, { description: b64('Welcome') });
  // The word stands in both places where a name would: before the verb and for the mention inside
  // the title.
  expect((await list(tara))[0].message).toEqual(['User commented on your card', '', 'Thanks to @User']);
  await tara.post('/user/set/language', { language: 'hindi' });
  // The replacement follows the reader's language just as the sentence around it does.
  expect((await list(tara))[0].message[0]).toMatch(/^यूज़र ने /);
  await tara.post('/user/set/language', { language: 'english' });
});

test('a card that is gone keeps its notification, without its title', async () => {
  const card = await publish(tara, 'Only for an hour');
  await rahul.post(`/story/${card}/comment`, { description: b64('Saw it') });
  await tara.post(`/story/${card}/delete`);
  // The title goes with the card, but who commented and the card's id remain.
  expect((await list(tara))[0]).toMatchObject({
    message: [expect.stringContaining('Rahul'), '', ''],
    data: { story_id: card },
  });
});

test('who switched comments off hears of none, and still of mentions', async () => {
  const discussed = await publish(rahul, 'Any news?');
  // Tara takes part in Rahul's card while comments are still switched on, so his card would
  // normally bring her news of later ones.
  await tara.post(`/story/${discussed}/comment`, { description: b64('None') });

  const { notification_config } = (await tara.get('/me/profile')).data;
  expect(notification_config).toEqual({ all_cards_in_my_feed: true, my_cards_only: true });
  // Both kinds are switched off: comments on her own cards and on those of others.
  await tara.post('/user/set/notification-config', {
    notif_config: { all_cards_in_my_feed: false, my_cards_only: false, all_about_me: true },
  });
  const card = await publish(tara, 'Quiet please');
  const { id } = (await tara.get('/me/profile')).data;
  const before = (await list(tara)).length;
  await rahul.post(`/story/${card}/comment`, { description: b64('Sure') });
  await esther.post(`/story/${discussed}/comment`, { description: b64('Some') });
  // One comment on her own card and one on the card she had joined leave the list as long as it
  // was.
  expect(await list(tara)).toHaveLength(before);
  // The same card and the same writer as before; the mention alone makes the difference.
  await rahul.post(`/story/${card}/comment`, { description: b64(`Sure, @[${id}]`) });
  expect((await list(tara))[0].notification_type).toBe('mention');
});

test('an invitation names the zone and nobody', async () => {
  const { data } = await rahul.post('/zone/create', { name: b64('Kites'), description: b64('x') });
  const members = [(await esther.get('/me/profile')).data.id];
  // Whoever is taken out and put in again finds it once.
  for (let n = 0; n < 3; n++) {
    await rahul.post(`/zone/${data.zone.id}/remove/members`, { members });
    await rahul.post(`/zone/${data.zone.id}/invite`, { invite_members: { emails: ['esther@example.org'] } });
  }
  const [invitation, earlier] = await list(esther);
  expect(invitation).toMatchObject({
    message: [expect.any(String), 'Kites', ''],
    notification_type: 'zone_invite',
    data: { story_id: data.zone.id },
  });
  expect(JSON.stringify(invitation)).not.toContain('Rahul');
  // The entry below is about something else, so the three invitations left a single one.
  expect(earlier.message).not.toContain('Kites');
});
