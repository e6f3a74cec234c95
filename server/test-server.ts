import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { FeedItem } from '../src/records/card.ts';
import { toBase64 } from '../src/text/encode.ts';
import { Database } from './data/database.ts';
import type { Values } from './data/database.ts';
import { demoCode } from './demo/accounts.ts';
import { demo } from './demo/demo.ts';
import { startServer } from './start.ts';

// eslint-disable-next-line @typescript-eslint/no-explicit-any
export interface Answer<T = any> {
  httpStatus: number;
  status: number;
  data: T;
  error?: { message: string };
}

/** A member's app, as the server knows it: a token and requests. */
export interface Client {
  token: string;
  get<T = any>(path: string): Promise<Answer<T>>; // eslint-disable-line @typescript-eslint/no-explicit-any
  post<T = any>(path: string, body?: object): Promise<Answer<T>>; // eslint-disable-line @typescript-eslint/no-explicit-any
}

interface Options {
  /** A community that outlives the server; the test removes it. */
  folder?: string;
  /** Begins without the demo community. */
  empty?: boolean;
  /** A built app to serve. */
  appDir?: string;
  /** The edition's name for itself. */
  appName?: string;
  /** Where members reach it. */
  address?: string;
}

/** A server of a test's own, with the demo community and a free port. */
export async function openTestServer({ folder, empty = false, address, ...app }: Options = {}) {
  const dataDir = folder ?? (await mkdtemp(join(tmpdir(), 'merrow-')));
  const printed: string[] = [];
  const print = (line: string) => printed.push(line);
  const server = await startServer({ port: 0, dataDir, print, demo: empty ? undefined : demo, address, ...app });

  async function ask(method: string, path: string, headers: Record<string, string>, body?: object): Promise<Answer> {
    const response = await fetch(server.url + path, {
      method,
      headers: { 'content-type': 'application/json', ...headers },
      body: body && JSON.stringify(body),
    });
    return { httpStatus: response.status, ...((await response.json()) as Omit<Answer, 'httpStatus'>) };
  }

  const client = (token = '', proxy: Record<string, string> = {}): Client => {
    const headers = { ...proxy, ...(token && { token }) };
    return {
      token,
      get: path => ask('GET', path, headers),
      post: (path, body = {}) => ask('POST', path, headers, body),
    };
  };

  return {
    url: server.url,
    dataDir,
    /** Everything that the server has sent outside: codes, e-mails, push messages, faults. */
    printed,
    /** Without a session, or with the token given; through a proxy that adds headers. */
    client,
    /** Reads or changes the database beside the server, where no request could. */
    rows(sql: string, values?: Values): Record<string, unknown>[] {
      const db = new Database(dataDir);
      try {
        return db.all(sql, values);
      } finally {
        db.close();
      }
    },
    /** Signs in a member of the demo community: "asha", "ben", … */
    async signIn(name: string): Promise<Client> {
      const { data } = await client().post('/user/login', {
        user_name: name.includes('@') ? name : `${name}@example.org`,
        code: demoCode,
      });
      return client(data.token);
    },
    /** Signs in any address or number with the code that is sent to it. */
    async join(user_name: string): Promise<Client> {
      await client().post('/user/invite/request', { user_name });
      const code = printed.findLast(line => line.includes(user_name))!.match(/\w{6}$/)![0];
      const { data } = await client().post('/user/login', { user_name, code });
      return client(data.token);
    },
    async close() {
      await server.close();
      if (!folder) await rm(dataDir, { recursive: true, force: true });
    },
  };
}

export const b64 = toBase64;

/** All cards of a feed, a zone or a member, page by page as the app reads them. */
export async function allCards(who: Client, list = '/me/feed'): Promise<FeedItem[]> {
  const cards: FeedItem[] = [];
  for (let page = 1; ; page++) {
    const { data } = await who.get(`${list}?page=${page}&page_size=20&after=${cards.at(-1)?.id ?? ''}`);
    const next: FeedItem[] = data.stories ?? data;
    if (!next.length) return cards;
    cards.push(...next);
  }
}
