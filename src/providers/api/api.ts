import { inject, Injectable } from '@angular/core';
import { Refusal } from '../../device/refusal';
import { AppConfig } from '../../editions/app-config';
import { INVALID_TOKEN, LOGIN_EXPIRED } from '../../records/refusals';
import { type Answer, FirstRequests } from './first-requests';
import { Line, type Patience } from './line';

/** A request that was refused or never arrived. `message` is written for the member; "" when nothing readable came back. */
export class Failure extends Error {
  override readonly name = 'Failure';
  readonly status: number | undefined;

  constructor(message: string, status?: number) {
    super(message);
    this.status = status;
  }
}

/** The server no longer knows the session. The sign-in page opens by itself, so nobody has to tell the member. */
export class SessionOver extends Failure {}

/** What the server says to whoever it no longer knows: whenever the feed is asked for anew, and otherwise. */
const SESSION_IS_OVER = [LOGIN_EXPIRED, INVALID_TOKEN];

/** What a request that brought nothing failed of. */
export function failureOf(answer: Answer): Failure {
  const { status, error } = (answer?.content ?? {}) as { status?: number; error?: { message?: unknown } };
  const message = typeof error?.message === 'string' ? error.message : '';
  return new (SESSION_IS_OVER.includes(message) ? SessionOver : Failure)(message, status);
}

/** What the server says to the member about a failed request; "" when there is nothing. */
export const messageOf = (error: unknown): string => (error instanceof Failure ? error.message : '');

/**
 * Trying again is useless: the server has understood the request and says no, or the app itself does. Without an answer, or after a
 * fault of its own, the server might say yes later.
 */
export const isRefusal = (error: unknown): boolean =>
  error instanceof Refusal || (error instanceof Failure && error.status === 0);

/** For what comes to the same when it is done twice: without an answer it is sent once more, since only that may have got lost. */
export async function insist<T>(send: () => Promise<T>): Promise<T> {
  try {
    return await send();
  } catch (error) {
    if (isRefusal(error)) throw error;
    return send();
  }
}

/**
 * For what is refused, or undone, when it is done twice: without an answer the app looks whether it was done, and sends again only
 * what wasn't. Undefined when nothing is known but that it was.
 */
export async function insistOnce<T>(send: () => Promise<T>, isDone: () => Promise<boolean>): Promise<T | undefined> {
  try {
    return await send();
  } catch (error) {
    if (isRefusal(error)) throw error;
    return (await isDone()) ? undefined : send();
  }
}

/** Whether the server says no to a question: what isn't there any more, or not for the member, can't be read. */
export async function isRefused(question: Promise<unknown>): Promise<boolean> {
  try {
    await question;
    return false;
  } catch (error) {
    if (isRefusal(error) && !(error instanceof SessionOver)) return true;
    throw error;
  }
}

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

/** How long somebody waits for an answer. */
export interface Waiting extends Pick<Patience, 'timeout'> {
  signal?: AbortSignal;
}

interface Options extends Patience, Waiting {
  headers?: HeaderSet;
  /** In place of the token in use. */
  token?: string;
}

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

  // A request without an answer gives up and is sent once more, so what it does must come to the same when it is done twice:
  // it only reads, names a state, or bears a `request_id`, under which the server takes it once. All others are sent `onlyOnce`.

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
