import { connectionBack, isOffline } from '../../device/network';
import { wait } from '../../device/waiting';
import { isRefusal } from '../../providers/api/failure';
import type { SentText } from '../../providers/api/card-api';
import { serverTime } from '../../providers/api/server-time';
import { onItsWay } from '../../providers/on-its-way';
import type { Id } from '../../records/common';
import type { Attachment } from '../../records/media';
import { splitMentions } from '../../text/mentions';
import { randomName } from '../../text/random-name';
import { type Entry, settled } from './entries';

/** Whoever stays without a connection for longer gets the text back. */
const RECONNECT_TIMEOUT_MS = 10_000;
/** A text without an answer is sent again after so long. */
const RETRY_DELAY_MS = 1000;
/** On a bad line a text that stands in its conversation already goes on trying before it comes back to the member. */
const PERSISTENCE_MS = 60_000;
/** Where the member waits under an indicator until the text is sent. */
export const WAITED_MS = 10_000;
/** What is older on the server was not the text just sent. Not every server tells its time. */
export const CLOCKS_DIFFER_MS = 5 * 60_000;

/** What is remembered of a text from the moment when it was first sent. */
export interface FirstTry {
  /** What stood there already. */
  readonly known: ReadonlySet<Id>;
  /** By the server's clock. */
  readonly time: number;
}

interface Tried extends FirstTry {
  readonly text: string;
  readonly request_id: string;
  /** No answer came: the server may have it. */
  isLost: boolean;
}

/** How one text reaches the server, and how to find out whether it has. */
export interface Delivery<Answer> {
  known: () => Iterable<Id>;
  /** The server stores nothing twice under one id. Whoever waits for something first has to `check` who sends it afterwards. */
  send: (request_id: string, check: () => void) => Promise<Answer>;
  /** Looks for the text on the server; it can't be older than `first`. */
  find: (first: FirstTry) => Promise<Answer | undefined>;
  /** In milliseconds: so long it is tried again by itself before the member has to do so. */
  persists?: number;
}

/** A list that shows a new text while it is on its way: comments, replies, messages. */
interface Conversation<T extends { id: Id }, Sent> {
  known: () => Iterable<Id>;
  change: (change: (entries: Entry<T>[]) => Entry<T>[]) => void;
  send: (sent: Sent & { request_id: string }, check: () => void) => Promise<T>;
  /** The latest entries, as the server has them. */
  read: (first: FirstTry) => Promise<readonly T[]>;
  /** The member has written the entry, with these very words and files. */
  isSame: (entry: T, sent: Sent) => boolean;
  /** As for any delivery; a minute unless it is said. */
  persists?: number;
}

let count = 0;

/**
 * Brings the texts of one box to the server, in their order and each of them once (idempotent), also when answers get lost. It
 * lives as long as the box: a text that came back there is known when it is sent again.
 */
export class Sending {
  /** The latest text, as long as it is on its way. */
  private last: Promise<unknown> | undefined;
  private tried: Tried | undefined;

  /** Until a text has arrived, it may come back to its box. */
  get isBusy(): boolean {
    return !!this.last;
  }

  /** Shows the text in its conversation at once. Throws when it has to go back to its box; then nothing is left of it here. */
  async post<T extends { id: Id }, Sent extends object>(
    sent: Sent,
    shown: T,
    { known, change, send, read, isSame, persists = PERSISTENCE_MS }: Conversation<T, Sent>,
  ): Promise<void> {
    const key = `sent ${++count}`;
    const before = [...known()];
    change(entries => [...entries, { ...shown, id: '', key }]);
    try {
      const stored = await this.deliver(sent, {
        known: () => [...before, ...known()],
        send: (request_id, check) => send({ ...sent, request_id }, check),
        find: async first => (await read(first)).find(entry => !first.known.has(entry.id) && isSame(entry, sent)),
        persists,
      });
      change(entries => settled(entries, key, stored));
    } catch (error) {
      change(entries => entries.filter(entry => entry.key !== key));
      throw error;
    }
  }

  /** Throws when the text was refused, or when no answer came and it isn't there either. */
  async deliver<Answer>(sent: object, delivery: Delivery<Answer>): Promise<Answer> {
    // What waits behind a text that didn't get through goes back with it.
    const turn = Promise.resolve(this.last).catch(error => {
      if (!isRefusal(error)) throw error;
    });
    const sending = onItsWay(check => turn.then(() => this.bring(JSON.stringify(sent), delivery, check)));
    this.last = sending;
    try {
      return await sending;
    } finally {
      if (this.last === sending) this.last = undefined;
    }
  }

  private async bring<Answer>(text: string, delivery: Delivery<Answer>, check: () => void): Promise<Answer> {
    if (this.tried?.text !== text) {
      const known = new Set(delivery.known());
      this.tried = { text, known, time: serverTime(), request_id: randomName(), isLost: false };
    }
    const { tried } = this;
    const answer = (tried.isLost && (await delivery.find(tried))) || (await attempt(tried, delivery, check));
    // The same words once more are another text.
    this.tried = undefined;
    return answer;
  }
}

async function attempt<Answer>(
  tried: Tried,
  { send, find, persists = 0 }: Delivery<Answer>,
  check: () => void,
): Promise<Answer> {
  const end = Date.now() + persists;
  const wasOffline = isOffline();
  for (;;) {
    // Also while the server was asked for a lost text.
    check();
    try {
      return await send(tried.request_id, check);
    } catch (error) {
      // What is sent without a connection never leaves the phone.
      if ((wasOffline && isOffline()) || isRefusal(error)) throw error;
      tried.isLost = true;
      if (isOffline()) await connectionBack(RECONNECT_TIMEOUT_MS);
      const arrived = await find(tried).catch(() => undefined);
      if (arrived) return arrived;
      if (Date.now() >= end) throw error;
      await wait(RETRY_DELAY_MS);
    }
  }
}

/** Whether a text that the server sends is the one that was sent to it. */
export function isSameText(text: string, attachments: readonly Attachment[], sent: SentText): boolean {
  const files = (list: readonly { url: string }[] = []) => list.map(({ url }) => url).join('\n');
  return words(text) === words(sent.text) && files(attachments) === files(sent.attachments);
}

/** With mentions in their sent form, whichever they had. */
function words(text: string): string {
  const parts = splitMentions(text).map(part => (typeof part === 'string' ? part : `@[${part.id}]`));
  return parts.join('').replace(/\s+/g, ' ').trim();
}
