/*
 * Opens real sockets against small servers to see who is cut off when connections or unread
 * answers become too many. The limits given to Connections are low, so a few dozen sockets
 * suffice. The last test uses the whole test server and checks that it can close while others
 * still hold on to it.
 */
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Fastify from 'fastify';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { addMember } from '../community/new-member.ts';
import { Database } from '../data/database.ts';
import { Channels } from '../realtime/channels.ts';
import { openTestServer } from '../test-server.ts';
import { Connections } from './connections.ts';

/** A connection on which a request has begun and doesn't end. */
async function begin(url: string, head: string) {
  const { hostname, port } = new URL(url);
  // The server may cut this socket; without a listener for the error the whole test run would
  // fail.
  const socket = connect(Number(port), hostname).on('error', () => undefined);
  await once(socket, 'connect');
  socket.write(head);
  return socket;
}

test('whoever says nothing makes room for the others', async () => {
  const app = Fastify();
  new Connections(20).watch(app);
  app.post('/', async () => 'heard');
  const url = await app.listen({ port: 0, host: '127.0.0.1' });
  // A body that stops after one of nine bytes, a request line that breaks off, and nothing at all.
  // Sixty sockets make twenty of each.
  const unfinished = ['POST / HTTP/1.1\r\nHost: x\r\nContent-Length: 9\r\n\r\n{', 'POST / HT', ''];
  const silent = await Promise.all(Array.from({ length: 60 }, (_, n) => begin(url, unfinished[n % 3])));
  const ask = () => fetch(url, { method: 'POST', body: '{}', headers: { 'content-type': 'application/json' } });
  for (let n = 0; n < 3; n++) expect(await (await ask()).text()).toBe('heard');
  // A paused socket doesn't notice its end until it is read, so closed would stay false.
  for (const socket of silent) socket.resume();
  await expect.poll(() => silent.filter(socket => !socket.closed).length).toBeLessThan(20);
  for (const socket of silent) socket.destroy();
  await app.close();
});

test('answers that nobody reads make room for those that are read', async () => {
  const app = Fastify();
  const most = 20 * 2 ** 20;
  new Connections(100, most).watch(app);
  app.get('/', async () => 'x'.repeat(most / 4));
  const url = await app.listen({ port: 0, host: '127.0.0.1' });
  const deaf = await Promise.all(Array.from({ length: 12 }, () => begin(url, 'GET / HTTP/1.1\r\nHost: x\r\n\r\n')));
  const read = await fetch(url);
  expect((await read.text()).length).toBe(most / 4);
  const open = () => new Promise<number>((done, fail) => app.server.getConnections((e, n) => (e ? fail(e) : done(n))));
  // Four answers of 5 MiB fill the 20 MiB exactly and a fifth pushes out the oldest. The
  // connection of the fetch may still be open, which makes five at most.
  await expect.poll(open).toBeLessThan(6);
  for (const socket of deaf) socket.destroy();
  await app.close();
});

test('nobody keeps the others out by listening with hundreds of sockets', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'merrow-'));
  const db = new Database(folder);
  const channels = ['one', 'other'].map(name => {
    const id = addMember(db, { email: `${name}@example.org`, created_at: 0 });
    return db.value<string>('SELECT channel FROM members WHERE id = ?', [id])!;
  });
  const app = Fastify();
  const connections = new Connections(10);
  connections.watch(app);
  const realtime = new Channels(db);
  const url = await app.listen({ port: 0, host: '127.0.0.1' });
  realtime.attach(app.server, connections);
  // The server speaks first on a new socket; the second message answers the subscription. Waiting
  // for both keeps the order of arrival fixed.
  const listen = async (channel: string) => {
    const phone = new WebSocket(`${url.replace('http', 'ws')}/app/merrow`).on('error', () => undefined);
    await once(phone, 'message');
    phone.send(JSON.stringify({ event: 'pusher:subscribe', data: { channel } }));
    await once(phone, 'message');
    return phone;
  };
  const phone = await listen(channels[0]);
  const crowd: WebSocket[] = [];
  for (let n = 0; n < 60; n++) crowd.push(await listen(channels[1]));
  const open = () => crowd.filter(socket => socket.readyState === WebSocket.OPEN).length;
  // More stay than the ten that Connections allows, because listening sockets no longer count as
  // waiting.
  await expect.poll(open).toBe(30);
  // Whoever leaves the own channel again has no better place than the others.
  for (const socket of crowd) {
    if (socket.readyState === WebSocket.OPEN) {
      socket.send(JSON.stringify({ event: 'pusher:unsubscribe', data: { channel: channels[1] } }));
    }
  }
  // Without a channel they wait again, so the limit of ten holds for them.
  await expect.poll(open).toBe(10);
  // The member on the other channel has come first and would be the oldest, yet keeps the place.
  expect(phone.readyState).toBe(WebSocket.OPEN);
  realtime.close();
  await app.close();
  db.close();
  await rm(folder, { recursive: true });
});

test('the server ends at once, though apps are open, a film plays and a request hangs', async () => {
  const server = await openTestServer();
  const asha = await server.signIn('asha');
  const phone = new WebSocket(`${server.url.replace('http', 'ws')}/app/merrow`);
  await once(phone, 'message');
  const channel = (await asha.get('/me/profile')).data.user_websocket_channel;
  phone.send(JSON.stringify({ event: 'pusher:subscribe', data: { channel } }));
  await once(phone, 'message');
  const film = await begin(server.url, 'GET /demo/clip-hills.mp4 HTTP/1.1\r\nHost: x\r\n\r\n');
  // Once the first bytes are there the film is under way; nobody reads further.
  await once(film, 'readable');
  await begin(server.url, 'POST /user/login HTTP/1.1\r\nHost: x\r\nContent-Length: 9\r\n\r\n{');
  // Each of them could go on for longer than this test may take.
  await server.close();
});
