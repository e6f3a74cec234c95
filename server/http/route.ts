import type { Language } from '../../src/records/common.ts';
import type { Community } from '../community.ts';
import type { Asked } from '../community/addresses.ts';
import type { Session } from '../community/sessions.ts';
import type { Viewer } from '../community/viewer.ts';
import type { Database } from '../data/database.ts';
import type { Outbox } from '../realtime/outbox.ts';
import type { Read, Shape } from './fields.ts';
import type { Refusal } from './refusal.ts';

interface Options<B extends Shape, Q extends Shape> {
  body?: B;
  query?: Q;
  /** In bytes; 1 MB unless stated. */
  bodyLimit?: number;
  /** Stores nothing but that somebody has read. */
  reads?: boolean;
}

/** What a route gets. It runs in one transaction, so it answers at once and never waits. */
export interface OpenCall<B extends Shape = Shape, Q extends Shape = Shape> extends Asked {
  community: Community;
  db: Database;
  /** Events, push messages and e-mails: sent once the transaction is stored. */
  outbox: Outbox;
  params: Record<string, string>;
  query: Read<Q>;
  body: Read<B>;
  /** Open routes may have one too, also of a suspended member. */
  session?: Session;
  /** What the member reads: before sign-in as the account says, else as the app asks. */
  language: Language;
}

export interface Call<B extends Shape = Shape, Q extends Shape = Shape> extends OpenCall<B, Q> {
  viewer: Viewer;
}

export interface Route {
  method: 'GET' | 'POST';
  path: string;
  /** Answers without a session. */
  open: boolean;
  body: Shape;
  query: Shape;
  bodyLimit?: number;
  reads?: boolean;
  handle(call: Call): unknown;
}

/** An answer that doesn't stand in `data`. */
export class WholeAnswer {
  readonly content: object;
  constructor(content: object) {
    this.content = content;
  }
}

// A promise would outlive the transaction.
type Answer = (object & { then?: never }) | string | number | Refusal | void;

/** A GET of signed-in members. What `handle` returns is the answer's `data`. */
export function get<Q extends Shape>(
  path: string,
  options: Options<Shape, Q>,
  handle: (call: Call<Shape, Q>) => Answer,
): Route {
  return route('GET', path, false, options, handle);
}

export function post<B extends Shape, Q extends Shape>(
  path: string,
  options: Options<B, Q>,
  handle: (call: Call<B, Q>) => Answer,
): Route {
  return route('POST', path, false, options, handle);
}

/** A GET that anybody may send. */
export function openGet<Q extends Shape>(
  path: string,
  options: Options<Shape, Q>,
  handle: (call: OpenCall<Shape, Q>) => Answer,
): Route {
  return route('GET', path, true, options, handle);
}

export function openPost<B extends Shape, Q extends Shape>(
  path: string,
  options: Options<B, Q>,
  handle: (call: OpenCall<B, Q>) => Answer,
): Route {
  return route('POST', path, true, options, handle);
}

function route(
  method: Route['method'],
  path: string,
  open: boolean,
  options: Options<Shape, Shape>,
  handle: (call: never) => Answer,
): Route {
  return {
    method,
    path,
    open,
    body: options.body ?? {},
    query: options.query ?? {},
    bodyLimit: options.bodyLimit,
    reads: options.reads,
    handle: handle as Route['handle'],
  };
}
