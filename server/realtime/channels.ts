import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import type { WebSocket } from 'ws';

const activityTimeout = 120;

/** The realtime channels. Whoever knows a channel's name may listen to it; names are random for that reason. */
export class Channels {
  #sockets = new WebSocketServer({ noServer: true, maxPayload: 10_000 });
  #listeners = new Map<string, Set<WebSocket>>();
  #alive = new WeakSet<WebSocket>();
  #heartbeat = setInterval(() => this.#dropSilent(), activityTimeout * 1000);
  #connections = 0;
  #watcher?: (channel: string) => void;

  constructor() {
    this.#heartbeat.unref();
    this.#sockets.on('connection', socket => this.#welcome(socket));
  }

  attach(server: Server): void {
    server.on('upgrade', (request: IncomingMessage, stream: Duplex, head: Buffer) => {
      stream.on('error', () => stream.destroy());
      if (!request.url?.startsWith('/app/')) {
        stream.end('HTTP/1.1 404 Not Found\r\nConnection: close\r\n\r\n');
        return;
      }
      this.#sockets.handleUpgrade(request, stream, head, socket => this.#sockets.emit('connection', socket, request));
    });
  }

  /** Tells the server itself on which channels something happens, whether a phone listens or not. */
  watch(watcher: (channel: string) => void): void {
    this.#watcher = watcher;
  }

  send(channel: string, event: string, data: object): void {
    this.#watcher?.(channel);
    const listeners = this.#listeners.get(channel);
    if (!listeners) return;
    const frame = JSON.stringify({ event, channel, data: JSON.stringify(data) });
    for (const socket of listeners) socket.send(frame);
  }

  close(): void {
    clearInterval(this.#heartbeat);
    for (const socket of this.#sockets.clients) socket.terminate();
    this.#sockets.close();
  }

  #welcome(socket: WebSocket): void {
    this.#alive.add(socket);
    const subscribed = new Set<string>();
    const leave = (channel: string) => {
      subscribed.delete(channel);
      const listeners = this.#listeners.get(channel);
      listeners?.delete(socket);
      if (listeners?.size === 0) this.#listeners.delete(channel);
    };
    socket.on('error', () => socket.terminate());
    socket.on('pong', () => this.#alive.add(socket));
    socket.on('close', () => subscribed.forEach(leave));
    socket.on('message', raw => {
      this.#alive.add(socket);
      const { event, channel } = readFrame(String(raw));
      if (event === 'pusher:ping') {
        socket.send(JSON.stringify({ event: 'pusher:pong', data: '{}' }));
      } else if (event === 'pusher:subscribe' && channel) {
        subscribed.add(channel);
        const listeners = this.#listeners.get(channel) ?? new Set();
        this.#listeners.set(channel, listeners.add(socket));
        socket.send(JSON.stringify({ event: 'pusher_internal:subscription_succeeded', channel, data: '{}' }));
      } else if (event === 'pusher:unsubscribe' && channel) {
        leave(channel);
      }
    });
    const hello = { socket_id: `1.${++this.#connections}`, activity_timeout: activityTimeout };
    socket.send(JSON.stringify({ event: 'pusher:connection_established', data: JSON.stringify(hello) }));
  }

  #dropSilent(): void {
    for (const socket of this.#sockets.clients) {
      if (!this.#alive.delete(socket)) socket.terminate();
      else socket.ping();
    }
  }
}

function readFrame(frame: string): { event?: string; channel?: string } {
  try {
    const { event, data } = JSON.parse(frame);
    return { event, channel: typeof data?.channel === 'string' ? data.channel : undefined };
  } catch {
    return {};
  }
}
