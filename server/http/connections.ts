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

  constructor(most = openFiles() / 2) {
    this.#most = most;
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
