import { Refusal } from '../../device/refusal';
import { INVALID_TOKEN, LOGIN_EXPIRED } from '../../records/refusals';
import type { Answer } from './line';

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
