import { connect } from 'node:net';
import { WebSocket } from 'ws';
import { toBase64 } from '../../src/text/encode.ts';
import { LONGEST } from '../../src/text/lengths.ts';
import type { Served } from './measure.ts';

const seconds = (time: number) => new Promise(done => setTimeout(done, 1000 * time));

/** What somebody may do who means no good, each begun before a member opens the app. Answers how to end it. */
export const attacks: Record<string, (server: Served) => Promise<() => void>> = {
  async 'one socket that listens to everything and reads nothing'({ url }) {
    const socket = new WebSocket(`${url.replace('http', 'ws')}/app/merrow`);
    await new Promise(open => socket.once('open', open));
    socket.pause();
    socket.on('error', () => undefined);
    const end = performance.now() + 5000;
    for (let n = 0; performance.now() < end && socket.readyState === WebSocket.OPEN; n++) {
      const channel = `${n}`.padEnd(9800, 'x');
      socket.send(JSON.stringify({ event: 'pusher:subscribe', data: { channel } }));
      if (n % 100 === 0) await seconds(0.001);
    }
    return () => socket.terminate();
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
