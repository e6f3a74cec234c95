/*
 * Lets several members live against one running test server: they act through HTTP requests and
 * hear of each other through the Pusher client library. A phone keeps what it hears in a list, and
 * a test does something, waits until the matching event is in that list, then empties it before
 * the next step. The steps lean on what earlier ones stored, so their order matters. The server is
 * shared by the tests and its channel names are asked of it, never written down here.
 */
import library from 'pusher-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

// Its types put the constructor one level deeper than Node finds it.
const Pusher = library as unknown as typeof library.default;

/**
 * Set before the tests run. A phone reads its address on construction, so none can be made
 * earlier.
 */
let server: Awaited<ReturnType<typeof openTestServer>>;
/**
 * Phones enter themselves here, so that the end of the run can disconnect them whatever test made
 * them.
 */
const phones: Phone[] = [];

/** A member with the library that the app uses. What is heard on the channels is kept. */
class Phone {
  /**
   * In order of arrival, over all channels of this phone. It is emptied in place and never
   * replaced.
   */
  readonly heard: { channel: string; event: string; payload: any }[] = []; // eslint-disable-line @typescript-eslint/no-explicit-any
  readonly client: Client;
  readonly pusher: InstanceType<typeof Pusher>;

  constructor(client: Client) {
    const { hostname, port } = new URL(server.url);
    this.client = client;
    // The key ends up in the path, /app/merrow, and the server takes any path that begins with
    // /app/. Host and port override what the cluster would give, and plain `ws` is the one
    // transport left, so the library can't fall back to another.
    this.pusher = new Pusher('merrow', {
      cluster: 'mt1',
      wsHost: hostname,
      wsPort: Number(port),
      forceTLS: false,
      enabledTransports: ['ws'],
      enableStats: false,
    });
    phones.push(this);
  }

  /**
   * Returns once the server has confirmed the subscription. The server adds the socket to its
   * listeners before it answers, so whatever is sent after this wait reaches the phone. Listening
   * twice to one name would bind the handlers twice and double what is heard.
   */
  async listen(name: string): Promise<void> {
    const channel = this.pusher.subscribe(name);
    // Cards send `story_update`, zones and chats `chat_update`, members `auto`. They are bound
    // before the confirmation, because a recent event may follow right behind it.
    for (const event of ['story_update', 'chat_update', 'auto']) {
      channel.bind(event, (payload: unknown) => this.heard.push({ channel: name, event, payload }));
    }
    await expect.poll(() => channel.subscribed).toBe(true);
  }

  /** Waits for an event and forgets it, so that the next one is a new one. */
  async hears(channel: string, payload: object): Promise<void> {
    // The name of the event is left open, but the payload must match as a whole, save where a
    // matcher stands in it.
    const sought = expect.objectContaining({ channel, payload });
    await expect.poll(() => this.heard).toContainEqual(sought);
    // This drops events of other channels too. Two events of one request can't be awaited one
    // after the other if both may have arrived by the first wait.
    this.heard.length = 0;
  }
}

/**
 * Signs a member in and has the phone listen to their own channel. A second call for the same name
 * gives a second phone on that same channel.
 */
async function takeOut(name: string): Promise<Phone> {
  const phone = new Phone(await server.signIn(name));
  await phone.listen((await phone.client.get('/me/profile')).data.user_websocket_channel);
  return phone;
}

beforeAll(async () => {
  server = await openTestServer();
});
afterAll(async () => {
  // Phones go first: the library would try to connect again if the server closed under it.
  for (const { pusher } of phones) pusher.disconnect();
  await server.close();
});

test('a day in the community, lived through requests and channels alone', async () => {
  const [tara, rahul, esther] = await Promise.all(['tara', 'rahul', 'esther'].map(takeOut));
  // Read anew at each call, since the unread count in it changes during the day.
  const profile = async (phone: Phone) => (await phone.client.get('/me/profile')).data;
  const [taraId, rahulId, estherId] = await Promise.all(
    [tara, rahul, esther].map(async phone => (await profile(phone)).id),
  );
  const ownChannel = async (phone: Phone) => (await profile(phone)).user_websocket_channel;
  // What a member's channel carries when there is no toast, and what a latecomer gets in place of
  // one.
  const counted = { meta: { action: 'COUNT' }, data: { message: '' } };

  // Morning: a poll, read by somebody else, answered, and heard of by its author.
  await tara.client.post('/story/poll/create', {
    title: b64('Swim at seven?'),
    options: [b64('Yes'), b64('Never')],
    type: 'poll',
    hashtags: [],
  });
  const { feed } = (await rahul.client.get('/me/feed?page=1&page_size=10')).data.stories[0];
  expect(feed.title).toBe('Swim at seven?');
  // The event carries the id alone, as a string. The new state has to be read by a request.
  const cardChanged = { data: { story_id: feed.id } };
  await Promise.all([tara.listen(feed.websocket_channel), rahul.listen(feed.websocket_channel)]);
  await rahul.client.post('/story/poll/response/create', { poll_option_id: feed.options[1].id, poll_type: 'poll' });
  await tara.hears(feed.websocket_channel, cardChanged);
  // Whoever comes a moment too late hears of it too.
  await esther.listen(feed.websocket_channel);
  // The vote came before she joined. The server keeps the latest event of a channel for thirty
  // seconds and tells it after confirming the subscription.
  await esther.hears(feed.websocket_channel, cardChanged);
  expect((await tara.client.get(`/feed/story/${feed.id}`)).data.feed.options[1].response_count).toBe(1);
  await rahul.client.post(`/story/${feed.id}/comment`, { description: b64('The water is cold') });
  await tara.hears(await ownChannel(tara), counted);
  const [comment] = (await tara.client.get(`/story/${feed.id}/get-comment`)).data.comments;
  // His own vote and comment changed this card too. Left in the list, those events would satisfy
  // the wait below before the reply does.
  rahul.heard.length = 0;
  await tara.client.post(`/story/comment/${comment.id}/reply`, { description: b64('That is the point') });
  await rahul.hears(feed.websocket_channel, cardChanged);
  const told = (await rahul.client.get('/me/notification/list')).data.notifications[0];
  expect(told).toMatchObject({ notification_type: 'reply', data: { story_id: feed.id } });

  // Noon: a zone, an invitation that shows on the other phone, and a joined one.
  const { zone } = (await tara.client.post('/zone/create', { name: b64('Cold water'), description: b64('Brr') })).data;
  await tara.client.post(`/zone/${zone.id}/invite`, { invite_members: { users: [estherId], emails: [] } });
  await esther.hears(await ownChannel(esther), {
    meta: { action: 'TOAST' },
    data: { message: expect.stringMatching(/\w/) },
  });
  // After a gap in the line she reads the counts anew, not the words.
  const again = await takeOut('esther');
  await again.hears(await ownChannel(esther), counted);
  // No step accepts the invitation: being invited is enough to read the zone and write in its
  // chat.
  const { zone_websocket_channel: zoneChannel } = (await esther.client.get(`/zone/${zone.id}`)).data;
  await Promise.all([tara.listen(zoneChannel), esther.listen(zoneChannel)]);
  const open = (await rahul.client.post('/zone/all/public', { s: 'Open Mic' })).data[0];
  expect((await rahul.client.post(`/zone/${open.zone.id}/join`)).status).toBe(1);

  // Afternoon: a word in the zone's chat, and one between two.
  await esther.client.post(`/zone/${zone.id}/send/message`, { message: b64('Is there tea after?') });
  // A zone's chat has no channel of its own: its events come on the zone's, with the zone's id as
  // `chat_id`.
  await tara.hears(zoneChannel, { data: { chat_id: zone.id } });
  expect((await tara.client.post(`/zone/${zone.id}/messages`, { page: 1, page_size: 20 })).data[0].message).toBe(
    'Is there tea after?',
  );
  const chat = (await rahul.client.post('/get/chat/user', { to_user: taraId })).data;
  // Whichever of the two asks, they get the same chat.
  expect((await tara.client.post('/get/chat/user', { to_user: rahulId })).data).toEqual(chat);
  await tara.listen(chat.chat_websocket_channel);
  // A starting point to compare with, so it doesn't matter what else she has left unread.
  const unread = (await profile(tara)).unread_messages_count;
  tara.heard.length = 0;
  await rahul.client.post(`/chat/${chat.id}/send/message`, { message: b64('I voted wrongly') });
  await tara.hears(chat.chat_websocket_channel, { data: { chat_id: chat.id } });
  expect((await profile(tara)).unread_messages_count).toBe(unread + 1);
  // Fetching the messages is what marks them as read, so her count falls back and her own channel
  // tells her phones.
  await tara.client.post(`/chat/${chat.id}/messages`, { page: 1, page_size: 20 });
  await tara.hears(await ownChannel(tara), counted);
  expect((await profile(tara)).unread_messages_count).toBe(unread);
  // A slip that is deleted before she has read it no longer counts.
  const slip = (await rahul.client.post(`/chat/${chat.id}/send/message`, { message: b64('Not for you') })).data;
  await tara.hears(await ownChannel(tara), counted);
  await rahul.client.post(`/chat/${chat.id}/messages/delete`, { chat_messages: [slip.id] });
  await tara.hears(await ownChannel(tara), counted);

  // Night: whoever has left a zone reads no more of it, and a deleted card goes without a word.
  await tara.client.post(`/zone/${zone.id}/send/message`, { message: b64('Yes, with ginger') });
  await esther.hears(await ownChannel(esther), counted);
  // Her own message has just been told on the zone's channel, and the wait below is for Esther's
  // leaving.
  tara.heard.length = 0;
  await esther.client.post(`/zone/${zone.id}/leave`);
  await tara.hears(zoneChannel, { data: { chat_id: zone.id } });
  await esther.hears(await ownChannel(esther), counted);
  expect((await esther.client.post(`/zone/${zone.id}/messages`)).httpStatus).toBe(404);
  // Esther still knows the old name, so the zone has taken a new one, which those who remain get
  // by asking.
  const { zone_websocket_channel: renewed } = (await tara.client.get(`/zone/${zone.id}`)).data;
  await tara.listen(renewed);
  esther.heard.length = 0;
  await tara.client.post(`/zone/${zone.id}/send/message`, { message: b64('Just us now') });
  // Once Tara has heard the message it has been sent, so an empty list on Esther's phone means
  // something.
  await tara.hears(renewed, { data: { chat_id: zone.id } });
  expect(esther.heard).toEqual([]);
  rahul.heard.length = 0;
  await tara.client.post(`/story/${feed.id}/delete`);
  // An unrelated request, whose round trip gives a stray event of the deletion time to arrive.
  await rahul.client.post('/story/post/create', { title: b64('Good night'), hashtags: [] });
  expect(rahul.heard).toEqual([]);
  expect(server.printed.filter(line => line.includes(' failed: '))).toEqual([]);
});

test('a zone that two members leave in quick succession reaches who joins its channel in between', async () => {
  const [tara, esther, rahul] = await Promise.all(['tara', 'esther', 'rahul'].map(takeOut));
  const { id } = (await tara.client.post('/zone/create', { name: b64('Tea'), description: b64('Hot') })).data.zone;
  const users = await Promise.all(
    [esther, rahul].map(async ({ client }) => (await client.get('/me/profile')).data.id as string),
  );
  await tara.client.post(`/zone/${id}/invite`, { invite_members: { users, emails: [] } });
  const channel = async () => (await tara.client.get(`/zone/${id}`)).data.zone_websocket_channel;
  const remove = (member: string) => tara.client.post(`/zone/${id}/remove/members`, { members: [member] });
  await remove(users[0]);
  // The zone bears this name just between the two removals.
  const between = await channel();
  await remove(users[1]);
  const renewed = await channel();
  // By now no zone has this name, so the server confirms it without adding a listener. She hears
  // of the second removal because the latest event is still kept under the name that was read when
  // it was recorded.
  await tara.listen(between);
  await tara.hears(between, { data: { chat_id: id } });
  // Sent again, it takes nobody out, and the others keep the channel.
  await remove(users[1]);
  expect(await channel()).toBe(renewed);
});

test('a card that loses its pin to another one tells the phones that show it', async () => {
  // She doesn't listen to her own channel, so her list holds nothing but events of the card.
  const tara = new Phone(await server.signIn('tara'));
  const { id: zone_id } = (await tara.client.post('/zone/create', { name: b64('Notice board') })).data.zone;
  const pin = (id: string) => tara.client.post(`/story/${id}/pincard/toggle`, { zone_id });
  for (const title of ['Old notice', 'New notice']) {
    await tara.client.post('/story/post/create', { title: b64(title), hashtags: [], zone_id });
  }
  const [later, first] = (await tara.client.get(`/zone/${zone_id}/timeline`)).data;
  const { id, websocket_channel: channel } = first.feed;
  await tara.listen(channel);
  await pin(id);
  await tara.hears(channel, { data: { story_id: id } });
  await pin(later.feed.id);
  // The request named the other card. The list was emptied after the first pin, so this is a
  // second event for the card that lost it.
  await tara.hears(channel, { data: { story_id: id } });
});
