/*
 * Sends one request to the community's server and returns its status with the parsed JSON, the
 * named header set deciding whether the token goes along.
 */
import { serverUrl } from '../../editions/server-url';

/** Which headers a request carries. An endpoint has one set, whoever calls it. */
export type HeaderSet = 'auth' | 'alt' | 'config' | 'json' | 'lang' | 'type' | 'none';

export interface Request {
  method: 'GET' | 'POST';
  /** Below the community's server. */
  path: string;
  body?: object;
  headers: HeaderSet;
  token: string;
  signal?: AbortSignal;
}

export interface Answer {
  ok: boolean;
  content: unknown;
}

const JSON_TYPE = 'application/json';

/**
 * A refusal such as 404 resolves with `ok` false; a broken line, an aborted signal or a body that
 * isn't JSON rejects.
 */
export async function send({ method, path, body, headers, token, signal }: Request): Promise<Answer> {
  const response = await fetch(serverUrl + path, {
    method,
    headers: headersOf(headers, token),
    body: body && JSON.stringify(body),
    signal,
  });
  return { ok: response.ok, content: await response.json() };
}

/**
 * The token is left out unless the set is 'auth', 'alt' or 'lang': 'json' yields Content-Type and
 * Accept alone, whatever token was passed.
 */
function headersOf(set: HeaderSet, token: string): Record<string, string> {
  if (set === 'none') return {};
  const headers: Record<string, string> = { 'Content-Type': JSON_TYPE };
  if (set === 'auth' || set === 'json') headers['Accept'] = JSON_TYPE;
  if (set === 'alt' || set === 'config') headers['tenaAcceptnt'] = JSON_TYPE;
  if (set === 'auth' || set === 'alt' || set === 'lang') headers['token'] = token;
  return headers;
}
