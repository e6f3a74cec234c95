import { Injectable } from '@angular/core';
import { AppConfig } from '../../editions/app-config';
import { takeEarly } from './early-answers';
import { type Answer, type HeaderSet, type Request, send } from './send';

/** A request that was refused or never arrived. `message` is written for the member; "" when nothing readable came back. */
export class Failure extends Error {
  override readonly name = 'Failure';
  readonly status: number | undefined;

  constructor(message: string, status?: number) {
    super(message);
    this.status = status;
  }
}

/** What the server says to the member about a failed request; "" when there is nothing. */
export const messageOf = (error: unknown): string => (error instanceof Failure ? error.message : '');

/** A request path whose inserted values are percent-encoded: path`/zone/${id}/timeline?page=${n}`. */
export function path(parts: TemplateStringsArray, ...values: (string | number)[]): string {
  return String.raw({ raw: parts }, ...values.map(value => encodeURIComponent(value)));
}

/** Completes an address of a setting: what begins with "/" belongs to the community's server. */
export function serverAddress(address: string): string {
  return address.startsWith('/') ? (AppConfig.serverUrl || location.origin) + address : address;
}

interface Options {
  headers?: HeaderSet;
  /** In place of the token in use. */
  token?: string;
  signal?: AbortSignal;
}

@Injectable({ providedIn: 'root' })
export class Api {
  /** The session token of the identity in use; written by SessionService alone. */
  token: string | null = null;

  // No request gives up by itself: one that the server is still working on would then be sent twice.

  /** The `data` of the answer. */
  async get<T>(path: string, options?: Options): Promise<T> {
    return (await this.request<{ data: T }>('GET', path, undefined, options)).data;
  }

  async post<T = unknown>(path: string, body: object = {}, options?: Options): Promise<T> {
    return (await this.request<{ data: T }>('POST', path, body, options)).data;
  }

  /** The whole answer, for the few requests whose value stands beside `data`. */
  async request<T>(method: 'GET' | 'POST', path: string, body?: object, options: Options = {}): Promise<T> {
    const { headers = 'auth', token = this.token ?? '', signal } = options;
    const request: Request = { method, path, body, headers, token, signal };
    const { ok, content } = await (takeEarly(request) ?? send(request)).catch((error): Answer => {
      if (signal?.aborted) throw error;
      return { ok: false, content: null };
    });
    if (ok && content && typeof content === 'object') return content as T;
    const { status, error } = (content ?? {}) as { status?: number; error?: { message?: unknown } };
    throw new Failure(typeof error?.message === 'string' ? error.message : '', status);
  }
}
