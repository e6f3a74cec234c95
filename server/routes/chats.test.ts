/*
 * Exercises personal chats and zone chats over HTTP, including unread counts, masks, blocks and
 * push messages. Small helpers open a chat, send to it, read a page and find it in the list. The
 * tests share one server and build on each other's leftovers: Tara and Rahul keep the same chat
 * throughout, so unread counts are compared with a value taken beforehand. The first test needs
 * that chat still empty, and the last one suspends Rahul, so their places matter.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ChatHandle, ChatListItem, ChatMessage } from '../../src/records/chats.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
/**
 * Destructuring an empty array gives the variables their types at once; they are undefined until
 * beforeAll has run.
 */
let [asha, tara, rahul, noor]: Client[] = [];
let [ashaId, taraId, rahulId]: string[] = [];

beforeAll(async () => {
  server = await openTestServer();
  [asha, tara, rahul, noor] = await Promise.all(['asha', 'tara', 'rahul', 'noor'].map(server.signIn));
  [ashaId, taraId, rahulId] = await Promise.all(
    [asha, tara, rahul].map(async who => (await who.get('/me/profile')).data.id),
  );
});
afterAll(() => server.close());

const chat = async (who: Client, id: string) => (await who.post<ChatHandle>('/get/chat/user', { to_user: id })).data;
/**
 * A room is the path of a chat or a zone, as both offer send/message and messages below it.
 * Whatever is in more comes last and so replaces the empty attachments.
 */
const say = (who: Client, room: string, message: string, more = {}) =>
  who.post<ChatMessage>(`${room}/send/message`, { message: b64(message), attachments: [], ...more });
/**
 * Reading page 1 also marks the chat as read, so this helper changes the unread counts of whoever
 * calls it.
 */
const read = async (who: Client, room: string, page = 1) =>
  (await who.post<ChatMessage[]>(`${room}/messages`, { page, page_size: 20 })).data;
/**
 * The type is compared as well, because a zone and a personal chat could have the same id. The
 * result is undefined if the chat is not listed.
 */
const listed = async (who: Client, id: string, type = 'Personal') =>
  (await who.get<ChatListItem[]>('/chat/new/list')).data.find(item => item.type === type && item.chat.id === id);
const unread = async (who: Client) => (await who.get('/me/profile')).data.unread_messages_count;

/** A private zone of Tara with Rahul, and its chat. */
async function zoneChat(): Promise<{ id: string; room: string }> {
  // Each call makes a new zone, so its chat starts empty and its counts start at zero.
  const { data } = await tara.post('/zone/create', { name: b64('Night shift'), description: b64('x') });
  const { id } = data.zone;
  await tara.post(`/zone/${id}/invite`, { invite_members: { users: [rahulId], emails: [] } });
  return { id, room: `/zone/${id}` };
}

test('two members have one chat, whoever begins it, and nobody else reads it', async () => {
  const { id, chat_websocket_channel } = await chat(tara, rahulId);
  expect(await chat(rahul, taraId)).toEqual({ id, chat_websocket_channel });
  // Both members get the same channel name, made of 20 word characters.
  expect(chat_websocket_channel).toMatch(/^\w{20}$/);
  // A chat that was opened but has no message yet is not listed.
  expect(await listed(tara, id)).toBeUndefined();

  const before = await unread(rahul);
  await say(tara, `/chat/${id}`, 'Are you awake?');
  // A message of blanks is refused, which is why the count below rises by one and not by two.
  expect((await say(tara, `/chat/${id}`, ' ')).status).toBe(0);
  expect(await unread(rahul)).toBe(before + 1);
  expect(await listed(rahul, id)).toMatchObject({
    type: 'Personal',
    chat: { name: 'Tara Fernandes', last_message: { message: 'Are you awake?', from: { id: taraId } } },
    user: { unread: true, unread_count: 1 },
  });
  expect((await read(rahul, `/chat/${id}`)).map(({ message }) => message)).toEqual(['Are you awake?']);
  // Runs after the page was read above, so Rahul's total is back where it began and the chat shows
  // nothing unread.
  expect([await unread(rahul), (await listed(rahul, id))?.user]).toEqual([before, { unread: false, unread_count: 0 }]);

  for (const path of ['messages', 'send/message', 'messages/delete', 'unread/set']) {
    // One body serves all four paths: message is for sending, chat_messages for deleting. An
    // outsider gets 404 everywhere, as if there were no such chat.
    const answer = await noor.post(`/chat/${id}/${path}`, { message: b64('Hi'), chat_messages: ['1'] });
    expect(answer.httpStatus, path).toBe(404);
  }
});

test('a flood of long messages stays out of the list of chats, where one is looked for by its text all the same', async () => {
  const { id } = await chat(tara, rahulId);
  // The mention stands behind 480 letters so that it lies close to where the list cuts a long
  // text.
  const long = `${'a'.repeat(480)} @[${taraId}] ${'b'.repeat(9000)}`;
  const first = (await say(rahul, `/chat/${id}`, long)).data;
  const { message } = (await say(rahul, `/chat/${id}`, long, { in_reply_to: first.id })).data;
  // In the answer the mention is written out with id and name. The id is in both forms, so only
  // the rest counts: 36 characters replace the 3 of '@[]', which makes the message 33 longer.
  expect(message).toHaveLength(long.length + '{"id": "", "name": "Tara Fernandes"}'.length - '@[]'.length);
  // The list leaves out what a last message quotes, although this one is a reply. Its text is
  // still whole here, because the list is short of long messages so far.
  expect((await listed(rahul, id))?.chat.last_message).toMatchObject({ message, in_reply_to: null });
  const seen = async () => (await listed(tara, id))?.chat.last_message?.message;
  expect(await seen()).toBe(message);
  // The newest message comes first on a page, and there the quoted text is complete.
  expect((await read(tara, `/chat/${id}`))[0].in_reply_to?.message).toBe(message);

  const attachments = ['sea', 'food'].map(name => ({ type: 'image', url: `${server.url}/demo/scene-${name}.svg` }));
  for (let n = 0; n < 20; n++) await say(rahul, `/chat/${id}`, long, { attachments });
  // However many are asked for.
  expect((await tara.post(`/chat/${id}/messages`, { page_size: 200 })).data).toHaveLength(20);
  // Twelve more zones, each with a long last message, make Tara's list heavy enough for its texts
  // to be shortened.
  for (let n = 0; n < 12; n++) await say(rahul, (await zoneChat()).room, long);
  // Each of the last messages was sent with two pictures; the shortened entry keeps one.
  expect((await listed(tara, id))?.chat.last_message?.attachments).toHaveLength(1);
  // The cut spares the mention, which stays complete, and leaves one to five of the 9000 letters
  // that follow it.
  expect(await seen()).toMatch(/^a{480} \{"id": "\d+", "name": "Tara Fernandes"\} b{1,5}$/);
});

test('whoever has left no longer counts among what is unread, and gets no answer', async () => {
  // A member made for this test alone, so that the others remain usable in the tests after it.
  const leaving = await server.join('leaving@example.org');
  const { data } = await leaving.get('/me/profile');
  const { id } = await chat(leaving, rahulId);
  const before = await unread(rahul);
  await say(leaving, `/chat/${id}`, 'Farewell');
  expect(await unread(rahul)).toBe(before + 1);
  server.rows("UPDATE members SET status = 'deleted' WHERE id = ? RETURNING id", [data.id]);
  // The unread message itself was not touched. It drops out of the count because its writer is no
  // longer active.
  expect(await unread(rahul)).toBe(before);
  // It would be written into nowhere.
  expect((await say(rahul, `/chat/${id}`, 'Wait')).error?.message).toBe('User no longer active');
});

test('an answer quotes one message, and a deleted one stays without its words', async () => {
  const { id } = await chat(tara, rahulId);
  const room = `/chat/${id}`;
  const picture = { type: 'image', url: `${server.url}/demo/scene-sea.svg`, name: 'name_image' };
  const first = (await say(tara, room, 'See https://tides.example.org/today', { attachments: [picture] })).data;
  expect(first).toMatchObject({
    attachments: [{ attachment_type: 'image', url: picture.url }],
    link_preview: { title: 'Today' },
  });
  const second = (await say(rahul, room, 'Lovely', { in_reply_to: first.id })).data;
  const third = (await say(tara, room, 'Indeed', { in_reply_to: second.id })).data;
  expect(second.in_reply_to).toMatchObject({ id: first.id, message: first.message });
  // Quotes go one level deep: the third message shows the second, but not the first one that the
  // second quotes.
  expect(third.in_reply_to).toMatchObject({ id: second.id, in_reply_to: null });

  // One message of somebody else is enough to refuse the whole request. Rahul's own message in the
  // same list keeps its words, as the last check of this test shows.
  expect((await rahul.post(`${room}/messages/delete`, { chat_messages: [second.id, first.id] })).httpStatus).toBe(403);
  expect((await tara.post(`${room}/messages/delete`, { chat_messages: [first.id] })).data.message).toBeTruthy();
  const messages = await read(rahul, room);
  const gone = { message: '', attachments: [], link_preview: null, deleted_at: expect.any(String) };
  expect(messages.find(message => message.id === first.id)).toMatchObject(gone);
  // The reply survives, but the quote inside it is emptied along with the deleted message.
  expect(messages.find(message => message.id === second.id)).toMatchObject({ message: 'Lovely', in_reply_to: gone });
});

test('a message of another chat can be neither quoted nor deleted', async () => {
  const own = await chat(tara, rahulId);
  const other = await chat(tara, ashaId);
  const message = (await say(tara, `/chat/${other.id}`, 'Only for you')).data;
  // Rahul belongs to the first chat only, so quoting would show him words from a chat between Tara
  // and Asha.
  expect((await say(rahul, `/chat/${own.id}`, 'Ha', { in_reply_to: message.id })).httpStatus).toBe(404);
  // Tara wrote the message and belongs to both chats, yet it is not found, because messages are
  // looked up within the chat named in the path.
  expect((await tara.post(`/chat/${own.id}/messages/delete`, { chat_messages: [message.id] })).httpStatus).toBe(404);
});

test('chats belong to the identity, and a block to exactly the two', async () => {
  const mask = server.client(asha.token.replace('member.', 'mask.'));
  const { id } = await chat(mask, rahulId);
  await say(mask, `/chat/${id}`, 'Guess who');
  const item = (await listed(rahul, id))!;
  expect(item.chat).toMatchObject({ name: 'Night Owl', users: [{ deleted_at: 'None' }, { deleted_at: 'None' }] });
  // Searches the whole entry as text, so the real name may not turn up in any field of it.
  expect(JSON.stringify(item)).not.toMatch(/Asha|asha/);
  const owl = item.chat.last_message!.from.id;
  // The public id of a mask is an underscore and 20 word characters, so it does not contain the
  // member's own id.
  expect(owl).toMatch(/^_\w{20}$/);
  expect(await chat(rahul, owl)).toMatchObject({ id });
  // Asha's open identity cannot read the chat of her mask. She is told that it belongs to the
  // mask, while Tara, who has nothing to do with it, gets the general answer below.
  const { httpStatus, error } = await asha.post(`/chat/${id}/messages`);
  expect([httpStatus, error?.message, await listed(asha, id)]).toEqual([
    404,
    expect.stringMatching(/your mask/),
    undefined,
  ]);
  expect((await tara.post(`/chat/${id}/messages`)).error?.message).toBe('Sorry, this chat is not available');

  // The block holds for one direction and one identity: the mask can no longer write to Rahul, but
  // Asha's open identity can, and Rahul can still write to the mask.
  await rahul.get(`/user/${owl}/block`);
  expect((await say(mask, `/chat/${id}`, 'Hello?')).httpStatus).toBe(403);
  const open = await chat(asha, rahulId);
  expect((await say(asha, `/chat/${open.id}`, 'Hello')).status).toBe(1);
  expect((await say(rahul, `/chat/${id}`, 'Bye')).status).toBe(1);
  await rahul.get(`/user/${owl}/unblock`);
  expect((await say(mask, `/chat/${id}`, 'Back')).status).toBe(1);
  // Neither identity can open a chat with oneself, whether named by the plain id or by the one
  // with _mask.
  for (const self of [ashaId, `${ashaId}_mask`]) {
    expect((await asha.post('/get/chat/user', { to_user: self })).status).toBe(0);
  }
});

test("a zone's chat is its members' own, with leaders marked and masks unmarked", async () => {
  const { id, room } = await zoneChat();
  const before = await unread(rahul);
  await tara.post(`${room}/update/member/role`, { member: rahulId, role: ['LEADER'] });
  const masked = server.client(rahul.token.replace('member.', 'mask.'));
  const open = (await say(rahul, room, `Coffee, @[${taraId}]?`)).data;
  const hidden = (await say(masked, room, 'Tea!')).data;
  // Rahul leads the zone, but a mark on the mask's message would narrow down who is behind it.
  expect([open.is_leader, hidden.is_leader]).toEqual([1, 0]);
  expect(open).toMatchObject({
    message: `Coffee, {"id": "${taraId}", "name": "Tara Fernandes"}?`,
    from: { gender: 'male' },
  });
  expect(open.from.color).toMatch(/^#/);
  expect(await listed(tara, id, 'Group')).toMatchObject({
    type: 'Group',
    chat: { name: 'Night shift', users: [] },
    user: { unread_count: 2 },
  });
  // Rahul wrote both messages, one of them as his mask, so neither is unread for him.
  expect(await unread(rahul)).toBe(before);

  await read(tara, room);
  expect((await listed(tara, id, 'Group'))?.user.unread).toBe(false);
  // Tara founded the zone and still cannot delete what Rahul wrote. Rahul's open identity can
  // delete the message of his own mask along with his other one.
  expect((await tara.post(`${room}/chat/delete`, { chat_messages: [open.id] })).httpStatus).toBe(403);
  expect((await rahul.post(`${room}/chat/delete`, { chat_messages: [open.id, hidden.id] })).status).toBe(1);
  for (const path of ['messages', 'send/message', 'chat/delete']) {
    expect((await noor.post(`${room}/${path}`, { message: b64('Hi'), chat_messages: [] })).httpStatus, path).toBe(404);
  }
});

test('phones ring for what their member wants to hear, name only the identity that wrote, and tell nothing of the chat', async () => {
  const { room } = await zoneChat();
  await rahul.post('/me/device/register', { platform: 'ios', device_id: 'rahuls phone' });
  const rung = () => server.printed.filter(line => line.startsWith('Push message'));
  // Earlier tests may have printed push messages too, so only those after this point are compared.
  const before = rung().length;
  await say(tara, room, 'Wake up');
  // Muting concerns this zone only: the next message in it stays silent, while those in the
  // personal chats still ring.
  await rahul.get(`${room}/mute`);
  await say(tara, room, 'Still there?');
  const { id } = await chat(tara, rahulId);
  await say(tara, `/chat/${id}`, 'And here?');
  const mask = server.client(asha.token.replace('member.', 'mask.'));
  await say(mask, `/chat/${(await chat(mask, rahulId)).id}`, 'Whoo');
  server.rows("UPDATE members SET status = 'suspended' WHERE id = ?", [rahulId]);
  await rahul.get(`${room}/unmute`);
  await say(tara, room, 'Not for Rahul any more');
  // Of five messages three ring. The one in the muted zone and the one sent after the suspension
  // are missing, and the mask's message carries the mask's id.
  expect(rung().slice(before)).toEqual([
    expect.stringMatching(/Tara Fernandes wrote in Night shift .*"zone_chat"/),
    expect.stringContaining(`"show_page":"chat","data_story_id":"${id}","user_id":"${taraId}"`),
    expect.stringMatching(/Night Owl wrote to you .*"user_id":"_\w{20}"/),
  ]);
  // Whoever reads the console may not be meant.
  expect(server.printed.join()).not.toMatch(/Wake up|And here|Whoo/);
});
