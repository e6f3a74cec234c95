import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { FastifyInstance } from 'fastify';

// Shorter answers fit into one packet anyway.
const worthIt = 1400;

/** Long answers travel compressed: feeds and tables of labels shrink to a quarter. */
export function compressAnswers(app: FastifyInstance): void {
  app.addHook('onSend', async (request, reply, payload) => {
    const accepts = /\bgzip\b/.test(String(request.headers['accept-encoding'] ?? ''));
    if (!accepts || typeof payload !== 'string' || payload.length < worthIt || reply.hasHeader('content-encoding'))
      return payload;
    reply.header('content-encoding', 'gzip');
    reply.header('vary', 'accept-encoding');
    return promisify(gzip)(payload);
  });
}
