import type { Readable } from 'node:stream';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { Community } from '../community.ts';
import { uploadsPath } from './pictures.ts';
import { oneOf, optional, text, withDefault } from '../http/fields.ts';
import { Refusal, refuse } from '../http/refusal.ts';
import { openPost } from '../http/route.ts';
import { discard, findUpload, finish, receive, receivedPictureType, reserve } from './receiving.ts';

export const signedUploadRoutes = [
  openPost(
    '/util/upload_url/create',
    { body: { content_type: withDefault(text, ''), file_type: optional(oneOf('file')) } },
    ({ community, body, origin }) => {
      const document = body.file_type === 'file';
      if (document && /image|audio|video/.test(body.content_type)) refuse('Invalid file format');
      const readable = /^[\w.+-]+\/[\w.+-]+(; ?charset=[\w-]+)?$/.test(body.content_type);
      const name = reserve(community, {
        content_type: readable ? body.content_type : 'application/octet-stream',
        as_download: document ? 1 : 0,
        path: null,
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
    const file = findUpload(community, request.params.name);
    if (file.expires_at === null || file.path) throw new Refusal('Sorry, this address has been used already', 403);
    try {
      await receive(community, file.name, request.body as Readable);
      if (!file.as_download) {
        const type = (await receivedPictureType(community, file.name)) ?? refuse('Invalid file format');
        community.db.run('UPDATE uploads SET content_type = ? WHERE name = ?', [`image/${type}`, file.name]);
      }
    } catch (error) {
      // Whoever tries again begins anew.
      discard(community, file.name);
      throw error;
    }
    finish(community, file.name);
    return { status: 1, data: {} };
  });
}
