import { Injectable } from '@angular/core';
import { onReturn } from '../../device/network';
import { fetchFirst, freePictures } from '../../device/pending-pictures';
import { noteServerTime } from './server-time';

/** So long the whole answer may take; beyond it, most often, the line has died without a word. */
const ANSWER_TIMEOUT_MS = 15_000;
/** Right behind a request that got no answer, the next one finds out soon whether the line lives. */
const SILENT_TIMEOUT_MS = 5000;
const SILENCE_MS = 10_000;
/** The slowest line on which anything can be sent: 10 kB a second. */
const SLOWEST_BYTES_PER_MS = 10;
/** What came while the phone slept is heard first. */
const WAKING_MS = 500;
const OLD_MS = 5000;

/** What came back from the server; null when nothing did. */
export type Answer = { isOk: boolean; content: unknown } | null;

export interface Patience {
  /** Done twice, it would do something else or be refused: it isn't sent again by itself. */
  onlyOnce?: boolean;
  /** In milliseconds, in place of the usual limit. */
  timeout?: number;
}

interface Pending {
  since: number;
  giveUp: () => void;
}

/**
 * The way to the server. After a change of networks it may swallow requests, neither answered nor closed, and a browser has
 * only six connections: so each request gives up some time. What got no answer, or broke off, is sent once more.
 */
@Injectable({ providedIn: 'root' })
export class Line {
  private readonly pending = new Set<Pending>();
  private silentSince = 0;

  constructor() {
    onReturn(() => this.renew());
  }

  /** Null when no answer came. Throws only what the signal of `sent` ended. */
  async send(
    address: string,
    sent: RequestInit,
    { onlyOnce = false, timeout = ANSWER_TIMEOUT_MS }: Patience = {},
  ): Promise<Answer> {
    const wasSilent = this.isSilent();
    const { silentSince } = this;
    const first = await this.ask(address, sent, wasSilent && !onlyOnce ? SILENT_TIMEOUT_MS : timeout);
    if (first) return first;
    const isStillSilent = first === undefined && wasSilent && this.silentSince === silentSince;
    if (onlyOnce || isStillSilent) return null;
    return (await this.ask(address, sent, this.isSilent() ? SILENT_TIMEOUT_MS : timeout)) ?? null;
  }

  /** Undefined when it gave up, null when the line broke off. */
  private async ask(address: string, sent: RequestInit, timeout: number): Promise<Answer | undefined> {
    const limit = new AbortController();
    const giveUp = () => limit.abort();
    const fallSilent = () => {
      if (timeout > SILENT_TIMEOUT_MS) this.silentSince = Date.now();
      giveUp();
      freePictures();
    };
    const timer = setTimeout(fallSilent, timeout + sizeOf(sent.body) / SLOWEST_BYTES_PER_MS);
    const request = { since: Date.now(), giveUp };
    this.pending.add(request);
    sent.signal?.addEventListener('abort', giveUp);
    try {
      const response = await fetchFirst(address, { ...sent, signal: limit.signal });
      this.silentSince = 0;
      noteServerTime(response);
      return { isOk: response.ok, content: await contentOf(response) };
    } catch (error) {
      if (sent.signal?.aborted) throw error;
      return limit.signal.aborted ? undefined : null;
    } finally {
      clearTimeout(timer);
      this.pending.delete(request);
      sent.signal?.removeEventListener('abort', giveUp);
    }
  }

  private isSilent(): boolean {
    return Date.now() - this.silentSince < SILENCE_MS;
  }

  /** The phone has woken, or found another network: what was asked before that gets no answer any more. */
  private renew(): void {
    setTimeout(() => {
      this.silentSince = 0;
      const old = [...this.pending].filter(({ since }) => Date.now() - since > OLD_MS);
      for (const { giveUp } of old) giveUp();
      if (old.length) freePictures();
    }, WAKING_MS);
  }
}

const sizeOf = (body: RequestInit['body']): number =>
  typeof body === 'string' ? body.length : body instanceof Blob ? body.size : 0;

/** Undefined when the server's words are none for the app. */
async function contentOf(response: Response): Promise<unknown> {
  try {
    return await response.json();
  } catch (error) {
    if (error instanceof SyntaxError) return undefined;
    throw error;
  }
}
