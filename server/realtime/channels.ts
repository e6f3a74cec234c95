import type { IncomingMessage, Server } from 'node:http';
import type { Socket } from 'node:net';
import { WebSocketServer } from 'ws';
import type { WebSocket } from 'ws';
import type { Database } from '../data/database.ts';
import type { Connections } from '../http/connections.ts';
import { Telling } from './telling.ts';

/** In seconds. Whoever stands between phones and the server cuts lines on which nobody speaks for a minute. */
const activityTimeout = 30;
/** So many phones hear of something at once; in a crowd each waits for its turn. */
const few = 10;
/** So long after an event whoever joins its channel still hears of it: it may have happened while they were joining. */
const freshMs = 30_000;

/** A home timeline listens to a channel for each card in it. */
const mostChannels = 2000;
/** Phones of one member that are never cut off for others. */
const mostPhones = 20;
/** Frames that a phone may send in one breath. */
const breath = 500;
/** What a phone may leave unread, in bytes. */
const mostWaiting = 2 ** 20;

/** The realtime channels. Whoever knows a channel's name may listen to it; names are random for that reason. */
export class Channels {
  #db: Database;
  #sockets = new WebSocketServer({ noServer: true, maxPayload: 10_000 });
  #listeners = new Map<string, Set<WebSocket>>();
  #telling = new Telling(say);
  #latest = new Map<string, { event: string; data: object; time: number }>();
  #alive = new WeakSet<WebSocket>();
  #heartbeat = setInterval(() => this.#lookAround(), activityTimeout * 1000);
  #connections = 0;
  #watcher?: (channel: string) => void;

  constructor(db: Database) {
    this.#db = db;
    this.#heartbeat.unref();
  }

  attach(server: Server, connections: Connections): void {
    server.on('upgrade', (request: IncomingMessage, stream: Socket, head: Buffer) => {
      stream.on('error', () => stream.destroy());
      if (!request.url?.startsWith('/app/')) {
        stream.end('HTTP/1.1 404 Not Found\r\nConnection: close\r\n\r\n');
        return;
      }
      this.#sockets.handleUpgrade(request, stream, head, socket => this.#welcome(socket, stream, connections));
    });
  }

  /** Tells the server itself on which channels something happens, whether a phone listens or not. */
  watch(watcher: (channel: string) => void): void {
    this.#watcher = watcher;
  }

  /** `again` is what those hear who join one of the channels a little later, and perhaps have heard it already. */
  send(channels: string[], event: string, data: object, again = data): void {
    const listened = channels.filter(channel => this.#listeners.has(channel));
    const isCrowd = listened.reduce((count, channel) => count + this.#listeners.get(channel)!.size, 0) > few;
    for (const channel of listened) {
      const frame = frameOf(channel, event, data);
      for (const phone of this.#listeners.get(channel)!) {
        if (isCrowd) this.#telling.tell(phone, frame);
        else say(phone, frame);
      }
    }
    const latest = { event, data: again, time: Date.now() };
    for (const channel of channels) {
      this.#latest.set(channel, latest);
      this.#watcher?.(channel);
    }
  }

  close(): void {
    clearInterval(this.#heartbeat);
    this.#telling.close();
    for (const socket of this.#sockets.clients) socket.terminate();
    this.#sockets.close();
  }

  #welcome(socket: WebSocket, stream: Socket, connections: Connections): void {
    this.#alive.add(socket);
    const subscribed = new Set<string>();
    /** The channel of a member, which only their own phones know: without it a socket may be one of a thousand. */
    let own = '';
    const leave = (channel: string) => {
      subscribed.delete(channel);
      if (channel === own && !stream.destroyed) {
        own = '';
        connections.wait(stream);
      }
      const listeners = this.#listeners.get(channel);
      listeners?.delete(socket);
      if (listeners?.size === 0) this.#listeners.delete(channel);
    };
    const join = (channel: string, table: string) => {
      subscribed.add(channel);
      const listeners = (this.#listeners.get(channel) ?? new Set()).add(socket);
      this.#listeners.set(channel, listeners);
      if (table === 'members' && !own && listeners.size <= mostPhones) {
        own = channel;
        connections.heard(stream);
      }
    };
    socket.on('error', () => socket.terminate());
    socket.on('pong', () => this.#alive.add(socket));
    socket.on('close', () => {
      subscribed.forEach(leave);
      this.#telling.forget(socket);
    });
    letBreathe(socket);
    socket.on('message', raw => {
      // What a paused phone has said is read later, perhaps after the server has ended.
      if (socket.readyState !== socket.OPEN) return;
      this.#alive.add(socket);
      const { event, channel } = readFrame(String(raw));
      if (event === 'pusher:ping') {
        say(socket, JSON.stringify({ event: 'pusher:pong', data: '{}' }));
      } else if (event === 'pusher:subscribe' && channel) {
        const full = subscribed.size >= mostChannels;
        // Names that nothing has, made up or given up, are answered and forgotten.
        const table = full ? undefined : this.#tableOf(channel);
        if (table) join(channel, table);
        const answer = full ? 'pusher:subscription_error' : 'pusher_internal:subscription_succeeded';
        say(socket, JSON.stringify({ event: answer, channel, data: '{}' }));
        // Also under a name that a zone has given up since the phone read it.
        const latest = this.#latest.get(channel);
        if (latest && Date.now() - latest.time < freshMs) {
          this.#telling.tell(socket, frameOf(channel, latest.event, latest.data));
        }
      } else if (event === 'pusher:unsubscribe' && channel) {
        leave(channel);
      }
    });
    const hello = { socket_id: `1.${++this.#connections}`, activity_timeout: activityTimeout };
    say(socket, JSON.stringify({ event: 'pusher:connection_established', data: JSON.stringify(hello) }));
  }

  #tableOf(channel: string): string | undefined {
    const known = ['cards', 'zones', 'chats', 'members'].map(
      table => `SELECT '${table}' FROM ${table} WHERE channel = :channel`,
    );
    return this.#db.value<string>(known.join(' UNION ALL '), { channel });
  }

  #lookAround(): void {
    for (const [channel, { time }] of this.#latest) if (Date.now() - time > freshMs) this.#latest.delete(channel);
    for (const socket of this.#sockets.clients) {
      if (!this.#alive.delete(socket)) socket.terminate();
      else socket.ping();
    }
  }
}

/** Whoever talks without a pause gets one, so that the others are heard too. */
function letBreathe(socket: WebSocket): void {
  let said = 0;
  let pause: NodeJS.Timeout | undefined;
  socket.on('message', () => {
    if (++said % breath) return;
    socket.pause();
    clearTimeout(pause);
    pause = setTimeout(() => socket.resume(), 250).unref();
  });
}

/** A phone that doesn't read what it gets would fill the server's memory. */
function say(socket: WebSocket, frame: string): void {
  if (socket.bufferedAmount > mostWaiting) socket.terminate();
  else socket.send(frame);
}

function frameOf(channel: string, event: string, data: object): string {
  return JSON.stringify({ event, channel, data: JSON.stringify(data) });
}

function readFrame(frame: string): { event?: string; channel?: string } {
  try {
    const { event, data } = JSON.parse(frame);
    return { event, channel: typeof data?.channel === 'string' ? data.channel : undefined };
  } catch {
    return {};
  }
}
