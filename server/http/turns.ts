import type { FastifyInstance } from 'fastify';

/**
 * Requests are answered one after the other. Whoever sends a hundred at once doesn't keep the others waiting for all of them: each
 * session has one answered, and then it's the turn of the next.
 */
export class Turns {
  #waiting = new Map<string, (() => void)[]>();

  watch(app: FastifyInstance): void {
    // Before its body is read: those that wait would fill the memory.
    app.addHook('onRequest', async ({ headers }) => {
      // The member and the mask of a session share its secret.
      const [, session] = String(headers.token ?? '').split('.');
      if (session) await this.#turnOf(session);
    });
    // Their phones are cut off by then.
    app.addHook('onClose', async () => this.#waiting.clear());
  }

  #turnOf(session: string): Promise<void> {
    return new Promise(begin => {
      if (!this.#waiting.size) setImmediate(() => this.#goRound());
      const before = this.#waiting.get(session);
      if (before) before.push(begin);
      else this.#waiting.set(session, [begin]);
    });
  }

  #goRound(): void {
    for (const [session, requests] of this.#waiting) {
      requests.shift()!();
      if (!requests.length) this.#waiting.delete(session);
    }
    if (this.#waiting.size) setImmediate(() => this.#goRound());
  }
}
