/*
 * Checks what holds for requests as a whole: a refusal undoes what was stored, an event follows
 * its change, bad bodies are answered in words, and uploads are judged by their content. The tests
 * share one server and its data, so they compare with a state read just before instead of fixed
 * ids or counts.
 */
import { once } from 'node:events';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { b64, openTestServer } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
beforeAll(async () => {
  server = await openTestServer();
});
afterAll(() => server.close());

test('a refused request leaves nothing behind', async () => {
  const asha = await server.signIn('asha');
  const before = (await asha.get('/me/feed')).data.stories[0].id;
  // The card and its first tag are stored before the second tag turns out to be too long.
  const hashtags = ['halfway', 'x'.repeat(101)].map(name => ({ hashtag: b64(name) }));
  // The refusal has to come in the middle of storing; one made while the fields are read would
  // prove nothing about undoing.
  const refused = await asha.post('/story/post/create', { title: b64('Half a card'), hashtags });
  expect(refused).toMatchObject({ httpStatus: 400, status: 0 });
  expect((await asha.get('/me/feed')).data.stories[0].id).toBe(before);
  // The first tag was fine by itself, so finding it here would mean that only the card was undone.
  expect((await asha.post('/util/hashtags/similar/new', { query: 'halfway' })).data).toEqual([]);
});

test('an event comes after the change, so that reading on it shows the new state', async () => {
  const asha = await server.signIn('asha');
  const ben = await server.signIn('ben');
  const { feed } = (await asha.get('/me/feed')).data.stories[0];
  const socket = new WebSocket(`${server.url.replace('http', 'ws')}/app/merrow`);
  // Hears only messages that arrive after it is called, so it must be waiting before anything can
  // be sent.
  const next = async () => JSON.parse(String((await once(socket, 'message'))[0]));
  expect((await next()).event).toBe('pusher:connection_established');
  socket.send(JSON.stringify({ event: 'pusher:subscribe', data: { channel: feed.websocket_channel } }));
  expect(await next()).toMatchObject({
    event: 'pusher_internal:subscription_succeeded',
    channel: feed.websocket_channel,
  });

  // Started before the like and awaited after it, since the event may arrive before the request
  // has been answered.
  const event = next();
  await ben.post(`/story/${feed.id}/like`);
  // `data` is JSON inside JSON and holds just the card's id; the new number of likes has to be
  // read separately.
  expect(await event).toEqual({
    event: 'story_update',
    channel: feed.websocket_channel,
    data: JSON.stringify({ data: { story_id: feed.id } }),
  });
  expect((await asha.get(`/feed/story/${feed.id}`)).data.feed.likes).toBe(feed.likes + 1);
  socket.close();
});

// The first and third rows show that the body is read as JSON whatever its content type says. In
// the last, the letters alone fill 2 ** 20 bytes, and the 17 around them go over.
test.each([
  ['no JSON', 'text/plain', '{"user_name"', 400, 'Sorry, this request is not valid JSON'],
  ['a list', 'application/json', '[]', 400, 'The request must be a JSON object'],
  [
    'a strange content type',
    'nonsense',
    '{"user_name": "nobody"}',
    400,
    'Please enter a valid e-mail address or phone number',
  ],
  [
    'more than it takes',
    'application/json',
    `{"user_name": "${'x'.repeat(2 ** 20)}"}`,
    413,
    'Sorry, this is larger than 1 MB',
  ],
])('a body of %s is refused in words', async (_what, type, body, status, message) => {
  // Plain `fetch` sends the body exactly as written, broken JSON included.
  const response = await fetch(`${server.url}/user/invite/request`, {
    method: 'POST',
    headers: { 'content-type': type },
    body,
  });
  expect([response.status, await response.json()]).toEqual([status, { status: 0, error: { message } }]);
});

test('only pictures are taken as pictures, and they are served by the address that was asked', async () => {
  const png = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
  // The type is given as PNG for both uploads, so the refusal of the second must come from its
  // bytes.
  const upload = (data: string) =>
    server.client().post('/util/upload/images', { image_data: [{ data, mimetype: 'image/png' }] });
  const [address] = (await upload(png)).data.uploaded_urls;
  expect(address.startsWith(server.url)).toBe(true);
  const picture = await fetch(address);
  expect(picture.headers.get('content-type')).toBe('image/png');
  expect(Buffer.from(await picture.arrayBuffer()).toString('base64')).toBe(png);
  expect((await upload(b64('<script>alert(1)</script>'))).error?.message).toBe('Invalid file format');
});
