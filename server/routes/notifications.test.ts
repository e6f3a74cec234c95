import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Notification } from '../../src/records/notifications.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let [tara, rahul, esther]: Client[] = [];

beforeAll(async () => {
  server = await openTestServer();
  [tara, rahul, esther] = await Promise.all(['tara', 'rahul', 'esther'].map(server.signIn));
});
afterAll(() => server.close());

const list = async (who: Client) =>
  (await who.get<{ notifications: Notification[] }>('/me/notification/list?page=1&page_size=50')).data.notifications;

async function publish(who: Client, title: string, more = {}): Promise<string> {
  await who.post('/story/post/create', { title: b64(title), hashtags: [], ...more });
  return (await who.post('/story/search', { search_string: title })).data.stories[0].feed.id;
}

test('a notification says who did what on which card, and is read once', async () => {
  const card = await publish(tara, 'Lost umbrella');
  await rahul.post(`/story/${card}/comment`, { description: b64('Blue?') });
  await esther.post(`/story/${card}/like`);
  const [like, comment] = await list(tara);
  expect(comment).toMatchObject({
    message: ['Rahul Marathe commented on your card', '', 'Lost umbrella'],
    unread: 1,
    notification_type: 'comment',
    data: { story_id: card },
  });
  expect(JSON.stringify(like)).not.toMatch(/Esther|person-esther/);
  expect((await fetch(like.icon)).status).toBe(200);

  expect((await rahul.post(`/notification/${comment.id}/read`)).httpStatus).toBe(404);
  expect((await tara.post(`/notification/${comment.id}/read`)).data).toEqual({ unread: 0 });
  expect((await list(tara)).find(({ id }) => id === comment.id)?.unread).toBe(0);
  await tara.get('/me/notification/new/clear');
  expect((await list(tara))[0].unread).toBe(1);
});

test('who commented too hears whose card it is, and a mask stays one', async () => {
  const mask = server.client((await tara.post('/user/avatar/exists')).data.token);
  await mask.post('/user/profile/update', { name: b64('Silent Heron') });
  for (const [who, owner] of [
    [tara, 'Tara Fernandes’s'],
    [mask, 'Silent Heron’s'],
  ] as const) {
    const card = await publish(who, `A card of ${owner}`);
    await esther.post(`/story/${card}/comment`, { description: b64('First') });
    await rahul.post(`/story/${card}/comment`, { description: b64('Second') });
    expect((await list(esther))[0].message[0]).toBe(`Rahul Marathe also commented on ${owner} card`);
    await who.post(`/story/${card}/comment`, { description: b64('Third') });
    expect((await list(esther))[0].message[0]).toMatch(/^.+ commented on their own card$/);
    await esther.post('/user/set/language', { language: 'hindi' });
    expect((await list(esther))[0].message[0]).toMatch(/अपने कार्ड पर/);
    await esther.post('/user/set/language', { language: 'english' });
  }
});

test('who has no name yet leaves no gap in what others read', async () => {
  const nameless = await server.signIn('member58');
  const { id } = (await nameless.get('/me/profile')).data;
  await tara.post('/story/post/create', { title: b64(`Thanks to @[${id}]`) });
  const card = (await tara.get('/me/feed')).data.stories[0].feed.id;
  await nameless.post(`/story/${card}/comment`, { description: b64('Welcome') });
  expect((await list(tara))[0].message).toEqual(['User commented on your card', '', 'Thanks to @User']);
  await tara.post('/user/set/language', { language: 'hindi' });
  expect((await list(tara))[0].message[0]).toMatch(/^यूज़र ने /);
  await tara.post('/user/set/language', { language: 'english' });
});

test('a card that is gone keeps its notification, without its title', async () => {
  const card = await publish(tara, 'Only for an hour');
  await rahul.post(`/story/${card}/comment`, { description: b64('Saw it') });
  await tara.post(`/story/${card}/delete`);
  expect((await list(tara))[0]).toMatchObject({
    message: [expect.stringContaining('Rahul'), '', ''],
    data: { story_id: card },
  });
});

test('who switched comments on own cards off still hears of mentions', async () => {
  const { notification_config } = (await tara.get('/me/profile')).data;
  expect(notification_config).toEqual({ all_cards_in_my_feed: true, my_cards_only: true });
  await tara.post('/user/set/notification-config', {
    notif_config: { all_cards_in_my_feed: false, my_cards_only: false, all_about_me: true },
  });
  const card = await publish(tara, 'Quiet please');
  const { id } = (await tara.get('/me/profile')).data;
  const before = (await list(tara)).length;
  await rahul.post(`/story/${card}/comment`, { description: b64('Sure') });
  expect(await list(tara)).toHaveLength(before);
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
  expect(earlier.message).not.toContain('Kites');
});
