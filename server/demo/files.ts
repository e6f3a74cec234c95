import { join } from 'node:path';
import fastifyStatic from '@fastify/static';
import type { FastifyInstance } from 'fastify';
import { serveArticles } from './articles.ts';

/** Pictures, clips, documents and web pages of the demo community. */
export function serveDemoFiles(app: FastifyInstance): void {
  serveArticles(app);
  app.register(fastifyStatic, {
    root: join(import.meta.dirname, 'media'),
    prefix: '/demo/',
    maxAge: '1h',
    decorateReply: false,
    setHeaders: (reply, file) => {
      if (file.endsWith('.pdf')) reply.header('content-disposition', 'attachment');
    },
  });
}
