import { once } from 'node:events';
import { connect } from 'node:net';
import Fastify from 'fastify';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { openTestServer } from '../test-server.ts';
import { Connections } from './connections.ts';

/** A connection on which a request has begun and doesn't end. */
async function begin(url: string, head: string) {
  const { hostname, port } = new URL(url);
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
  const unfinished = ['POST / HTTP/1.1\r\nHost: x\r\nContent-Length: 9\r\n\r\n{', 'POST / HT', ''];
  const silent = await Promise.all(Array.from({ length: 60 }, (_, n) => begin(url, unfinished[n % 3])));
  const ask = () => fetch(url, { method: 'POST', body: '{}', headers: { 'content-type': 'application/json' } });
  for (let n = 0; n < 3; n++) expect(await (await ask()).text()).toBe('heard');
  for (const socket of silent) socket.resume();
  await expect.poll(() => silent.filter(socket => !socket.closed).length).toBeLessThan(20);
  for (const socket of silent) socket.destroy();
  await app.close();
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
  await once(film, 'readable');
  await begin(server.url, 'POST /user/login HTTP/1.1\r\nHost: x\r\nContent-Length: 9\r\n\r\n{');
  const start = performance.now();
  await server.close();
  expect(performance.now() - start).toBeLessThan(1000);
});
