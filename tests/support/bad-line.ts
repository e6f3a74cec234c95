import type { Page, Route, WebSocketRoute } from 'playwright-core';

/** The same numbers each time, between 0 and 1. */
export function dice(seed: number): () => number {
  let state = (seed % 2_147_483_646) + 1;
  return () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
}

export const wait = (time: number) => new Promise(resolve => setTimeout(resolve, time));

/** What lies between a phone and the server: while it is bad, a part of everything gets lost on the way, or comes late or twice. */
export class BadLine {
  isBad = false;
  #roll: () => number;
  #sockets = new Set<WebSocketRoute>();
  #files = new Map<string, { contentType: string; body: Buffer }>();

  constructor(roll: () => number) {
    this.#roll = roll;
  }

  async lay(phone: Page): Promise<void> {
    await phone.route(
      ({ pathname }) => !/\.\w+$|^\/$/.test(pathname),
      route => this.#carry(route).catch(() => undefined),
    );
    await phone.route(/\.js$/, route => this.#keep(route).catch(() => route.abort('connectionreset')));
    await phone.routeWebSocket(/\/app\//, socket => {
      socket.connectToServer();
      this.#sockets.add(socket);
    });
  }

  /** The live line breaks. */
  async cut(): Promise<void> {
    const sockets = [...this.#sockets];
    this.#sockets.clear();
    await Promise.all(sockets.map(socket => socket.close().catch(() => undefined)));
  }

  /** A phone asks for each file of the app once. Playwright takes the cache away from a browser whose line it watches. */
  async #keep(route: Route): Promise<void> {
    const address = route.request().url();
    if (!this.#files.has(address)) {
      const response = await route.fetch();
      if (!response.ok()) return route.fulfill({ response });
      this.#files.set(address, { contentType: response.headers()['content-type'], body: await response.body() });
    }
    return route.fulfill(this.#files.get(address));
  }

  async #carry(route: Route): Promise<void> {
    const [luck, time] = [this.#roll(), this.#roll()];
    if (!this.isBad || luck > 0.4) return route.continue();
    // Late
    if (luck > 0.2) await wait(2000 * time);
    // Lost on the way there
    else if (luck > 0.13) return route.abort('connectionreset');
    // Lost on the way back
    else if (luck > 0.06) {
      await route.fetch();
      return route.abort('connectionreset');
    }
    // Twice
    else if (luck > 0.02) {
      const [response] = await Promise.all([route.fetch(), route.fetch()]);
      return route.fulfill({ response });
    }
    // Neither answered nor closed: the app has to give it up.
    else return void (time > 0.5 && (await route.fetch()));
    return route.continue();
  }
}
