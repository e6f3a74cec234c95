/*
 * Answers the upload and download requests of the Firebase storage client from the server's own
 * uploads table and folder. A POST without an upload_id either takes a small file at once or
 * reserves a row and hands out an address; POSTs to that address add bytes until one says
 * finalize. The random name of the row is upload_id, file name on the disk and download token in
 * one, while the client's path is merely noted in the row. Bodies have to arrive as unread
 * streams, so these routes belong where the body parsers are switched off.
 */
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import type { Community } from '../community.ts';
import { hour } from '../community/times.ts';
import { optional, readShape, text, withDefault } from '../http/fields.ts';
import { malformed, notFound, Refusal, refuse, tooLarge } from '../http/refusal.ts';
import { originOf } from '../http/serve.ts';
import { wrongFormat } from './limits.ts';
import { findUpload, finish, receive, receivedSize, reserve } from './stored-files.ts';
import type { UploadRow } from './stored-files.ts';

type Upload = FastifyRequest<{ Params: { bucket: string } }>;
type Download = FastifyRequest<{ Params: { bucket: string; '*': string } }>;

// The client sends small files whole, in requests below this size.
const largestWhole = 2 ** 20;

/** The cloud file store as its client expects it of a local stand-in: videos and recordings, sent whole or in pieces. */
export function serveCloudStore(app: FastifyInstance, community: Community): void {
  app.post('/v0/b/:bucket/o', async (request: Upload, reply) => {
    const { upload_id, name: path } = readShape({ upload_id: optional(text), name: optional(text) }, request.query);
    // The address handed out below carries name as well as upload_id, so this is asked first:
    // otherwise each piece would begin a new upload.
    if (upload_id) return goOn(community, request, reply, upload_id);
    if (!path || path.length > 1000) malformed('The file needs a name');
    if (request.headers['x-goog-upload-protocol'] === 'multipart') return takeWhole(community, request, path);

    const content_type = playable(request.headers['x-goog-upload-header-content-type']);
    const name = reserve(community, { content_type, path, as_download: 0, by_member: 0 });
    const address = `${originOf(community, request)}/v0/b/${encodeURIComponent(request.params.bucket)}/o`;
    const query = new URLSearchParams({ name: path, upload_id: name });
    reply.headers({ 'x-goog-upload-status': 'active', 'x-goog-upload-url': `${address}?${query}` });
    return {};
  });

  app.get('/v0/b/:bucket/o/*', async (request: Download, reply) => {
    const { alt, token } = readShape({ alt: optional(text), token: withDefault(text, '') }, request.query);
    if (alt !== 'media') return describe(community, request.params.bucket, latestAt(community, request.params['*']));
    const file = findFilm(community, token);
    // findUpload also finds an upload that is still arriving, as long as its time isn't over.
    if (file.expires_at !== null) notFound('file');
    return reply.type(file.content_type).sendFile(file.name, { maxAge: '365d', immutable: true });
  });
}

/** Takes the next piece, ends the upload, or tells how much has arrived. */
async function goOn(community: Community, request: Upload, reply: FastifyReply, name: string) {
  const file = findFilm(community, name);
  const command = String(request.headers['x-goog-upload-command']);
  if (file.expires_at !== null && command.includes('upload')) {
    const offset = Number(request.headers['x-goog-upload-offset']);
    // After 400 bytes a piece may start at 400, or earlier to overwrite what came before; 900
    // would leave a gap. A missing header gives NaN and is refused too.
    const isNext = Number.isInteger(offset) && offset >= 0 && offset <= (await receivedSize(community, name));
    if (!isNext) malformed('A piece of this file is missing');
    await receive(community, name, request.body as Readable, { from: offset });
  }
  if (command.includes('finalize')) finish(community, name);
  // The row was read before finish, so its expires_at is still the old one and the command has to
  // be asked as well.
  const done = file.expires_at === null || command.includes('finalize');
  reply.headers({
    'x-goog-upload-status': done ? 'final' : 'active',
    'x-goog-upload-size-received': String(await receivedSize(community, name)),
  });
  return done ? describe(community, request.params.bucket, file) : {};
}

/** One body with two parts: a description, which adds nothing to path and type, and the bytes. */
async function takeWhole(community: Community, request: Upload, path: string) {
  // Turned round so that a missing length, which gives NaN, is refused too: the body is about to
  // be held in memory.
  if (!(Number(request.headers['content-length']) <= largestWhole)) {
    throw new Refusal(tooLarge(1), 413);
  }
  const body = await buffer(request.body as Readable);
  const boundary = /boundary=([^;\s]+)/.exec(request.headers['content-type'] ?? '')?.[1];
  // The first boundary opens the body without a line break before it, so this finds the second
  // one. The search for the blank line then starts inside that boundary line, since a part may
  // have no headers.
  const second = body.indexOf(`\r\n--${boundary}\r\n`);
  const start = body.indexOf('\r\n\r\n', second + 4) + 4;
  const end = body.lastIndexOf(`\r\n--${boundary}--`);
  // Without a closing boundary end is -1, and start is never below 3.
  if (!boundary || second < 0 || end < start) malformed('This file could not be read');
  const content_type = playable(/content-type: *([^\r]+)/i.exec(body.toString('latin1', second, start))?.[1]);
  const name = reserve(community, { content_type, path, as_download: 0, by_member: 0 });
  await receive(community, name, Readable.from([body.subarray(start, end)]));
  finish(community, name);
  return describe(community, request.params.bucket, findUpload(community, name));
}

function playable(contentType: string | string[] | undefined): string {
  // 'audio/webm;codecs=opus' becomes 'audio/webm'. A missing header becomes the text 'undefined'
  // and is refused.
  return /^(audio|video)\/[\w.+-]+/.exec(String(contentType))?.[0] ?? refuse(wrongFormat);
}

/** Films and recordings have a path. What was begun as a picture or document must not pass their checks by here. */
function findFilm(community: Community, name: string): UploadRow {
  const file = findUpload(community, name);
  return file.path ? file : notFound('file');
}

/** Its sender asks right after the upload. Later on nobody learns the address of a file by trying paths. */
function latestAt({ db }: Community, path: string): UploadRow {
  // Several uploads may share a path, and the newest counts. finish sets created_at anew, so the
  // hour runs from the end of the upload.
  const sql = `SELECT * FROM uploads WHERE path = ? AND expires_at IS NULL AND created_at > ?
    ORDER BY created_at DESC LIMIT 1`;
  return db.one<UploadRow>(sql, [path, Date.now() - hour]) ?? notFound('file');
}

async function describe(community: Community, bucket: string, file: UploadRow) {
  return {
    bucket,
    name: file.path,
    size: String(await receivedSize(community, file.name)),
    contentType: file.content_type,
    downloadTokens: file.name,
  };
}
