import { inject, Injectable } from '@angular/core';
import { AppConfig } from '../../editions/app-config';
import { failureOf, SessionOver } from './failure';
import { FirstRequests } from './first-requests';
import { type Answer, Line, type Patience } from './line';

/** A request path whose inserted values are percent-encoded: path`/zone/${id}/timeline?page=${n}`. */
export function path(parts: TemplateStringsArray, ...values: (string | number)[]): string {
  return String.raw({ raw: parts }, ...values.map(value => encodeURIComponent(value)));
}

/** Completes an address of a setting: what begins with "/" belongs to the community's server. */
export function serverAddress(address: string): string {
  return address.startsWith('/') ? (AppConfig.serverUrl || location.origin) + address : address;
}

/** Which headers a request carries. An endpoint has one set, whoever calls it. */
type HeaderSet = 'auth' | 'alt' | 'config' | 'json' | 'lang' | 'type' | 'none';

const JSON_TYPE = 'application/json';

function headersOf(set: HeaderSet, token: string, hasBody: boolean): Record<string, string> {
  // Who isn't signed in is answered in the app's language, which need not be the browser's.
  const spoken = { 'Accept-Language': document.documentElement.lang || 'en' };
  // Left to itself, the browser would call a body plain text.
  if (set === 'none') return hasBody ? { 'Content-Type': JSON_TYPE, ...spoken } : spoken;
  const headers: Record<string, string> = { 'Content-Type': JSON_TYPE, ...spoken };
  if (set === 'auth' || set === 'json') headers['Accept'] = JSON_TYPE;
  if (set === 'alt' || set === 'config') headers['tenaAcceptnt'] = JSON_TYPE;
  if (set === 'auth' || set === 'alt' || set === 'lang') headers['token'] = token;
  return headers;
}

/** An answer that nobody has asked for by then would be old when somebody does. */
const KEPT_AHEAD_MS = 5000;

interface Options extends Patience {
  headers?: HeaderSet;
  signal?: AbortSignal;
  /** In place of the token in use. */
  token?: string;
}

/** How long somebody waits for an answer. */
export type Waiting = Pick<Options, 'signal' | 'timeout'>;

@Injectable({ providedIn: 'root' })
export class Api {
  /** The session token of the identity in use; written by SessionService alone. */
  token: string | null = null;
  /** Hears when the server no longer knows that token; set by SessionService alone. */
  sessionOver: (message: string) => void = () => undefined;
  private readonly first = inject(FirstRequests);
  private readonly line = inject(Line);
  private readonly ahead = new Map<string, Promise<unknown>>();
  private isAhead = false;

  /**
   * Sends at once what `ask` asks for, before there is anybody who needs it: whoever asks for the same next gets that answer.
   * One that fails is asked for anew.
   */
  askAhead<T>(ask: () => T): T {
    this.isAhead = true;
    try {
      return ask();
    } finally {
      this.isAhead = false;
    }
  }

  // `Line` sends once more what got no answer or broke off, so what a request does must come to the same when it is done twice: it
  // only reads, names a state, or bears a `request_id`, under which the server takes it once. All others are sent `onlyOnce`.

  /** The `data` of the answer. */
  async get<T>(path: string, options?: Options): Promise<T> {
    return (await this.request<{ data: T }>('GET', path, undefined, options)).data;
  }

  async post<T = unknown>(path: string, body: object = {}, options?: Options): Promise<T> {
    return (await this.request<{ data: T }>('POST', path, body, options)).data;
  }

  /** The whole answer, for the few requests whose value stands beside `data`. */
  request<T>(method: 'GET' | 'POST', path: string, body?: object, options: Options = {}): Promise<T> {
    const { headers = 'auth', token = this.token ?? '', signal } = options;
    const sent: RequestInit & { body?: string } = {
      method,
      headers: headersOf(headers, token, !!body),
      body: body && JSON.stringify(body),
      // A browser would hold it back for long while an equal one is under way.
      cache: 'no-store',
      signal,
    };
    const words = [method, path, token, sent.body].join(' ');
    const known = this.isAhead ? undefined : this.ahead.get(words);
    this.ahead.delete(words);
    if (known) return known as Promise<T>;
    // What only asks can be asked once more by the next start.
    const isHarmless = method === 'GET' || this.isAhead;
    if (isHarmless && token === (this.token ?? '')) this.first.note(words, AppConfig.serverUrl + path, sent, token);
    const answer = this.send<T>(AppConfig.serverUrl + path, sent, options, this.first.take(words, signal));
    // Whoever names a token asks about that one, or ends it.
    if (options.token === undefined) answer.catch(error => this.tellIfOver(error, token));
    if (this.isAhead) this.keep(words, answer);
    return answer;
  }

  private tellIfOver(error: unknown, token: string): void {
    // Somebody else may have signed in meanwhile.
    if (error instanceof SessionOver && token === this.token) this.sessionOver(error.message);
  }

  private keep(words: string, answer: Promise<unknown>): void {
    const drop = () => this.ahead.get(words) === answer && this.ahead.delete(words);
    this.ahead.set(words, answer);
    answer.then(() => setTimeout(drop, KEPT_AHEAD_MS), drop);
  }

  private async send<T>(address: string, sent: RequestInit, patience: Patience, early?: Promise<Answer>): Promise<T> {
    const answer = (early && (await early)) ?? (await this.line.send(address, sent, patience));
    if (answer?.isOk && answer.content && typeof answer.content === 'object') return answer.content as T;
    throw failureOf(answer);
  }
}
