import { connect } from 'node:net';
import { Worker } from 'node:worker_threads';
import { WebSocket } from 'ws';
import { toBase64 } from '../../src/text/encode.ts';
import { LONGEST } from '../../src/text/lengths.ts';
import { serve } from './measure.ts';
import type { Served } from './measure.ts';

const seconds = (time: number) => new Promise(done => setTimeout(done, 1000 * time));

/** Begins something, and returns how to end it. */
type Attack = (server: Served) => Promise<() => void>;

/** What somebody may do who means no good. */
export const attacks: Record<string, Attack> = {
  async 'one socket that never stops joining channels'({ url }) {
    const address = `${url.replace('http', 'ws')}/app/merrow`;
    const shouting = new Worker(new URL('shouting.ts', import.meta.url), { workerData: address });
    await seconds(5);
    return () => void shouting.terminate();
  },

  async 'a thousand requests that never end'({ url }) {
    const { hostname, port } = new URL(url);
    const head = `POST /user/invite/request HTTP/1.1\r\nHost: x\r\nContent-Length: 1000\r\n\r\n{`;
    const sockets = Array.from({ length: 1000 }, () => connect(Number(port), hostname).on('error', () => undefined));
    for (const socket of sockets) socket.write(head);
    const drip = setInterval(() => sockets.forEach(socket => socket.writable && socket.write(' ')), 1000);
    await seconds(2);
    return () => {
      clearInterval(drip);
      for (const socket of sockets) socket.destroy();
    };
  },

  async 'a member who listens on a thousand sockets'(server) {
    const { user_websocket_channel: channel } = await server.ask('ravi', '/me/profile');
    const sockets = Array.from({ length: 1000 }, () => {
      const socket = new WebSocket(`${server.url.replace('http', 'ws')}/app/merrow`).on('error', () => undefined);
      return socket.on('open', () => socket.send(JSON.stringify({ event: 'pusher:subscribe', data: { channel } })));
    });
    await seconds(5);
    return () => sockets.forEach(socket => socket.terminate());
  },

  async 'a feed full of the longest texts'(server) {
    const long = (n: number, length: number) => toBase64(`${n} and so on `.repeat(1000).slice(0, length));
    for (let n = 0; n < 10; n++) {
      const text = long(n, LONGEST.card);
      await server.ask('ravi', '/story/post/create', { title: text, description: text, hashtags: [] });
    }
    const { stories } = await server.ask('ravi', '/me/feed?page=1&page_size=10');
    for (const { feed } of stories) {
      for (let n = 0; n < 30; n++) {
        await server.ask('ravi', `/story/${feed.id}/update-comment`, { description: long(n, LONGEST.comment) });
      }
    }
    return () => undefined;
  },
};

/** How long the last of 20 members waits for the feed while somebody attacks a small server; for ever when it gives up. */
export async function slowestUnder(attack: Attack, dataDir: string): Promise<number> {
  const server = await serve(dataDir, { small: true });
  try {
    const end = await attack(server);
    const begin = performance.now();
    const members = Array.from({ length: 20 }, (_, n) => server.ask(`member${n + 1}`, '/me/feed?page=1&page_size=10'));
    const waited = Promise.all(members).then(() => performance.now() - begin);
    const slowest = await Promise.race([waited, seconds(20).then(() => Infinity)]);
    end();
    return slowest;
  } finally {
    await server.close();
  }
}
