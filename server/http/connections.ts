import type { ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import type { FastifyInstance } from 'fastify';

/**
 * The connections on which the server waits for somebody: for a request, for the rest of one, or for a phone to name the
 * channel of its member. When they become too many, the one that has waited longest makes room for the next, so that
 * nobody keeps the others out by saying nothing.
 */
export class Connections {
  #silent = new Set<Socket>();
  #most: number;
  /** Answers that their readers haven't taken yet, each with its bytes. */
  #untaken = new Map<ServerResponse, number>();
  #untakenBytes = 0;
  #mostUntaken: number;

  constructor(most = openFiles() / 2, mostUntaken = 64 * 2 ** 20) {
    this.#most = most;
    this.#mostUntaken = mostUntaken;
  }

  watch(app: FastifyInstance): void {
    app.server.on('connection', socket => {
      this.wait(socket);
      socket.once('close', () => this.#silent.delete(socket));
    });
    app.addHook('preHandler', (request, _reply, done) => {
      if (request.raw.complete) this.heard(request.raw.socket);
      done();
    });
    app.addHook('onSend', (_request, reply, payload, done) => {
      if (typeof payload === 'string' || Buffer.isBuffer(payload)) this.#answer(reply.raw, Buffer.byteLength(payload));
      done();
    });
    app.addHook('onResponse', (request, _reply, done) => {
      if (!request.raw.socket.destroyed) this.wait(request.raw.socket);
      done();
    });
  }

  wait(socket: Socket): void {
    this.#silent.delete(socket);
    this.#silent.add(socket);
    const [oldest] = this.#silent;
    if (this.#silent.size <= this.#most) return;
    // It closes a little later, when many others may have come already.
    this.#silent.delete(oldest);
    oldest.destroy();
  }

  /** Answers lie in memory until they are taken. When they become too many, the one that has lain longest goes. */
  #answer(response: ServerResponse, bytes: number): void {
    this.#untaken.set(response, bytes);
    this.#untakenBytes += bytes;
    response.once('close', () => this.#forget(response));
    for (const [oldest] of this.#untaken) {
      if (this.#untakenBytes <= this.#mostUntaken || oldest === response) return;
      this.#forget(oldest);
      oldest.destroy();
    }
  }

  #forget(response: ServerResponse): void {
    this.#untakenBytes -= this.#untaken.get(response) ?? 0;
    this.#untaken.delete(response);
  }

  heard(socket: Socket): void {
    this.#silent.delete(socket);
  }
}

/** How many files and connections this process may have open. */
function openFiles(): number {
  // Without this a report looks up the names of all who are connected.
  Object.assign(process.report, { excludeNetwork: true });
  const { userLimits } = process.report.getReport() as { userLimits?: { open_files: { soft: number | string } } };
  return Number(userLimits?.open_files.soft) || 10_000;
}
