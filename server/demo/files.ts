/*
 * Adds routes below /demo/: faces are drawn when asked for, and other files come from the media
 * folder.
 */
import { join } from 'node:path';
import fastifyStatic from '@fastify/static';
import type { FastifyInstance, FastifyReply } from 'fastify';
import { serveArticles } from './articles.ts';
import { facePicture } from './faces.ts';
import { neighbours } from './neighbours.ts';

/** Pictures, clips, documents and web pages of the demo community. */
export function serveDemoFiles(app: FastifyInstance): void {
  serveArticles(app);
  app.get<{ Params: { number: string } }>('/demo/faces/:number.svg', ({ params }, reply) => {
    // Anything but one to three digits becomes the first number that is too high, so that one test
    // turns both kinds away. With 120 neighbours, "119" is drawn, while "120" and "x" are not
    // found.
    const number = /^\d{1,3}$/.test(params.number) ? Number(params.number) : neighbours.length;
    if (number >= neighbours.length) return reply.callNotFound() as unknown as FastifyReply;
    return reply.header('cache-control', 'public, max-age=3600').type('image/svg+xml').send(facePicture(number));
  });
  app.register(fastifyStatic, {
    root: join(import.meta.dirname, 'media'),
    prefix: '/demo/',
    maxAge: '1h',
    decorateReply: false,
    // PDF documents are downloaded instead of opening in the browser.
    setHeaders: (reply, file) => {
      if (file.endsWith('.pdf')) reply.header('content-disposition', 'attachment');
    },
  });
}
