import fastifyStatic from '@fastify/static';
import type { FastifyInstance } from 'fastify';

// The build puts a hash into the names of its bundles: another content has another name.
const named = /-[\w-]{8}\.(js|css)(\.\w+)?$/;

/** Serves the built app, in the smaller forms that the build has put beside its files. */
export function serveApp(app: FastifyInstance, folder: string): void {
  app.register(fastifyStatic, {
    root: folder,
    preCompressed: true,
    decorateReply: false,
    cacheControl: false,
    setHeaders(reply, file) {
      reply.header('cache-control', named.test(file) ? 'public, max-age=31536000, immutable' : 'no-cache');
    },
  });
}
