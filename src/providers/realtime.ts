import { inject, Injectable } from '@angular/core';
import type Pusher from 'pusher-js';
import { AppConfig } from '../editions/app-config';
import { loadPart } from '../device/app-parts';
import { wait, whenIdle } from '../device/waiting';
import { serverAddress } from './api/api';
import { MemberState } from './member-state';
import { onReturning } from './on-returning';
import { untilAnswered } from './until-connected';

type RealtimeEvent = 'story_update' | 'chat_update' | 'auto';

/** Comes with the first subscription to a channel, and anew after every broken connection. */
const JOINED = 'pusher:subscription_succeeded';
/** What is read while a channel is being joined is still fresh when the events begin to come. */
const JOINING_TIMEOUT_MS = 1000;
/** A connection that says nothing for so long is asked whether it lives, and made anew when it doesn't answer. */
const SILENCE_MS = 30_000;
const ANSWER_MS = 5000;

/** The client library is a file of its own, which can't be loaded without a connection. */
async function loadClient(): Promise<typeof Pusher> {
  return (await untilAnswered(() => loadPart(() => import('pusher-js'))))!.default;
}

/** After a sleep, or in another network, nothing says that the connection has died. */
async function renewIfDead(client: Pusher): Promise<void> {
  const { connection } = client;
  let isAlive = false;
  const hear = () => (isAlive = true);
  connection.bind('message', hear);
  if (client.send_event('pusher:ping', {})) await wait(ANSWER_MS);
  connection.unbind('message', hear);
  // It may have been ended meanwhile.
  if (isAlive || connection.state === 'disconnected') return;
  client.disconnect();
  client.connect();
}

/**
 * One connection for the whole app. A channel is joined with its first listener and left with its last; the client library
 * is loaded with the first of all.
 */
@Injectable({ providedIn: 'root' })
export class Realtime {
  private client: Promise<Pusher> | undefined;
  private readonly listeners = new Map<string, number>();

  constructor() {
    inject(MemberState).onDrop(() => this.disconnect());
    onReturning(() => void this.client?.then(renewIfDead));
  }

  /**
   * Calls `heard` with every such event on the channel, until the returned function is called. `joined` runs when events begin
   * to come, and after each broken connection; it hears whether some may have been missed.
   */
  listen<T>(
    channel: string,
    event: RealtimeEvent,
    heard: (payload: T) => void,
    joined?: (missed: boolean) => void,
  ): () => void {
    const client = (this.client ??= this.connect());
    let stopped = false;
    let again = false;
    const asked = Date.now();
    const begun = () => {
      joined?.(again || Date.now() - asked > JOINING_TIMEOUT_MS);
      again = true;
    };
    this.listeners.set(channel, (this.listeners.get(channel) ?? 0) + 1);
    void client.then(pusher => {
      if (stopped || client !== this.client) return;
      const subscribed = pusher.subscribe(channel).bind(event, heard).bind(JOINED, begun);
      again = subscribed.subscribed;
    });
    return () => {
      if (stopped) return;
      stopped = true;
      // After a disconnect the channel may be somebody else's already.
      if (client !== this.client) return;
      const left = (this.listeners.get(channel) ?? 1) - 1;
      if (left) this.listeners.set(channel, left);
      else this.listeners.delete(channel);
      void client.then(pusher => {
        pusher.channel(channel)?.unbind(event, heard).unbind(JOINED, begun);
        if (!this.listeners.has(channel)) pusher.unsubscribe(channel);
      });
    };
  }

  private disconnect(): void {
    void this.client?.then(pusher => pusher.disconnect());
    this.client = undefined;
    this.listeners.clear();
  }

  private async connect(): Promise<Pusher> {
    await whenIdle();
    const Client = await loadClient();
    const patience = { activityTimeout: SILENCE_MS, pongTimeout: ANSWER_MS };
    if (!AppConfig.localServices) {
      return new Client(AppConfig.realtimeKey, { cluster: AppConfig.realtimeCluster, ...patience });
    }
    const { hostname, port, protocol } = new URL(serverAddress('/'));
    const secure = protocol === 'https:';
    return new Client(AppConfig.realtimeKey, {
      ...patience,
      cluster: AppConfig.realtimeCluster,
      wsHost: hostname,
      wsPort: Number(port) || 80,
      wssPort: Number(port) || 443,
      forceTLS: secure,
      // As secure as `forceTLS` says. Beside a plain connection that is slow, 'wss' would try a secure one that nobody answers.
      enabledTransports: ['ws'],
    });
  }
}
