import type { FastifyInstance } from 'fastify';
import type { Community } from '../community.ts';
import { serveFileStore } from './file-store.ts';
import { takeSignedUploads } from './signed-uploads.ts';

/** The routes that take whole files. Bodies stay streams here, so that a long video never lies in memory. */
export function takeUploads(app: FastifyInstance, community: Community): void {
  app.register(async files => {
    files.removeAllContentTypeParsers();
    files.addContentTypeParser('*', (_request, bytes, done) => done(null, bytes));
    takeSignedUploads(files, community);
    serveFileStore(files, community);
  });
}
