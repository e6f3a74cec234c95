import fastifyStatic from '@fastify/static';
import type { FastifyInstance } from 'fastify';
import type { Community } from '../community.ts';
import { notFound } from '../http/refusal.ts';
import { serveCloudStore } from './cloud-store.ts';
import { uploadsPath } from './pictures.ts';
import { refuseLarger } from './limits.ts';
import { takeSignedUploads } from './signed-uploads.ts';

/** The routes that take whole files. Bodies stay streams here, so that a long video never lies in memory. */
export function takeUploads(app: FastifyInstance, community: Community): void {
  app.register(async files => {
    files.removeAllContentTypeParsers();
    files.addContentTypeParser('*', (_request, bytes, done) => done(null, bytes));
    files.addHook('onRequest', async request => refuseLarger(Number(request.headers['content-length'])));
    takeSignedUploads(files, community);
    serveCloudStore(files, community);
  });
}

/** Serves what members uploaded. Documents come as downloads: a page among them must not run beside the app. */
export function serveUploads(app: FastifyInstance, { db, uploadsFolder }: Community): void {
  app.register(fastifyStatic, { root: uploadsFolder, serve: false, decorateReply: true, contentType: false });
  app.get<{ Params: { name: string } }>(`${uploadsPath}:name`, (request, reply) => {
    const { name } = request.params;
    const file = db.one<{ content_type: string; as_download: 0 | 1; shown_name: string | null }>(
      'SELECT content_type, as_download, shown_name FROM uploads WHERE name = ? AND expires_at IS NULL',
      [name],
    );
    if (!file) notFound('file');
    reply.header('content-type', file.content_type);
    if (file.as_download)
      reply.header('content-disposition', `attachment; filename*=UTF-8''${encoded(file.shown_name ?? name)}`);
    return reply.sendFile(name, { maxAge: '365d', immutable: true });
  });
}

/** As headers take it: these four have a meaning there. */
function encoded(name: string): string {
  return encodeURIComponent(name.toWellFormed()).replace(/['()*]/g, sign => `%${sign.charCodeAt(0).toString(16)}`);
}
