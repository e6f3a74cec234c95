import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { Community } from '../community.ts';
import { day } from '../community/times.ts';
import { pictureType, uploadsPath } from './pictures.ts';
import { oneOf, optional, text, withDefault } from '../http/fields.ts';
import { notFound, refuse } from '../http/refusal.ts';
import { openPost } from '../http/route.ts';
import { largestPicture, wrongFormat } from './limits.ts';
import { discard, findUpload, finish, move, receive, reserve } from './stored-files.ts';

export const signedUploadRoutes = [
  openPost(
    '/util/upload_url/create',
    { body: { content_type: withDefault(text, ''), file_type: optional(oneOf('file')) } },
    ({ community, session, body, origin }) => {
      const document = body.file_type === 'file';
      if (document && /image|audio|video/.test(body.content_type)) refuse(wrongFormat);
      const readable = /^[\w.+-]+\/[\w.+-]+(; ?charset=[\w-]+)?$/.test(body.content_type);
      const name = reserve(community, {
        content_type: readable ? body.content_type : 'application/octet-stream',
        as_download: document ? 1 : 0,
        path: null,
        by_member: session ? 1 : 0,
      });
      const address = origin + uploadsPath + name;
      return { upload_url: address, download_url: address };
    },
  ),
];

/** Each address that was handed out takes one file. What isn't a document must be a picture. */
export function takeSignedUploads(app: FastifyInstance, community: Community): void {
  // The type was named before; an empty or odd one here says nothing about the bytes.
  const onRequest = async ({ raw }: FastifyRequest) => {
    raw.headers['content-type'] = 'application/octet-stream';
  };
  app.put<{ Params: { name: string } }>(`${uploadsPath}:name`, { onRequest }, async request => {
    const { name, content_type, as_download, expires_at, path, by_member } = findUpload(community, request.params.name);
    if (path) notFound('file');
    // It has arrived, and its sender perhaps didn't hear of it.
    if (expires_at === null) return { status: 1, data: {} };
    // Whoever sends a file again must not lose it when the first, broken line ends at last.
    const arriving = reserve(community, { content_type, as_download, path, by_member });
    // On a slow line a large one takes hours, while others send theirs.
    community.db.run('UPDATE uploads SET expires_at = ? WHERE name IN (?, ?)', [Date.now() + day, name, arriving]);
    try {
      const megabytes = as_download ? undefined : largestPicture;
      await receive(community, arriving, request.body as Readable, { megabytes, byMember: by_member === 1 });
      if (!as_download) {
        const type = pictureType(await readFile(join(community.uploadsFolder, arriving)));
        community.db.run('UPDATE uploads SET content_type = ? WHERE name = ?', [`image/${type}`, name]);
      }
      move(community, arriving, name);
    } catch (error) {
      discard(community, arriving);
      throw error;
    }
    finish(community, name);
    return { status: 1, data: {} };
  });
}
