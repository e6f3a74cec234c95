import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import { extname, join, normalize, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
};
const compressible = /\.(html|js|css|json|svg|txt|webmanifest)$/;
// The build puts a hash into the names of its bundles: another content has another name.
const named = /-[A-Z0-9]{8}\.(js|css)$/;

interface AppFile {
  changed: number;
  tag: string;
  bytes: Buffer;
  br?: Buffer;
  gzip?: Buffer;
}

/** Serves the built app. Each file is read and compressed once and then kept in memory. */
export function serveApp(app: FastifyInstance, folder: string): void {
  const files = new Map<string, Promise<AppFile>>();

  async function find(path: string): Promise<AppFile | undefined> {
    const file = normalize(join(folder, path));
    if (!file.startsWith(folder + sep)) return undefined;
    const found = await stat(file).catch(() => undefined);
    if (!found?.isFile()) return undefined;
    const kept = await files.get(file)?.catch(() => undefined);
    if (kept?.changed === found.mtimeMs) return kept;
    const reading = read(file, found.mtimeMs);
    files.set(file, reading);
    return reading;
  }

  async function send(path: string, request: FastifyRequest, reply: FastifyReply): Promise<FastifyReply> {
    const file = await find(path);
    if (!file) return reply.callNotFound() as unknown as FastifyReply;
    reply.header('content-type', types[extname(path)] ?? 'application/octet-stream');
    reply.header('cache-control', named.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache');
    reply.header('etag', file.tag);
    reply.header('vary', 'accept-encoding');
    if (request.headers['if-none-match'] === file.tag) return reply.code(304).send();
    const accepted = String(request.headers['accept-encoding'] ?? '');
    const encoding =
      /\bbr\b/.test(accepted) && file.br ? 'br' : /\bgzip\b/.test(accepted) && file.gzip ? 'gzip' : undefined;
    if (encoding) reply.header('content-encoding', encoding);
    return reply.send(encoding ? file[encoding] : file.bytes);
  }

  app.get('/', (request, reply) => send('index.html', request, reply));
  app.get('/*', (request, reply) => send((request.params as { '*': string })['*'], request, reply));
}

async function read(file: string, changed: number): Promise<AppFile> {
  const bytes = await readFile(file);
  const tag = `"${createHash('sha256').update(bytes).digest('base64url').slice(0, 22)}"`;
  if (!compressible.test(file)) return { changed, tag, bytes };
  const [br, zipped] = await Promise.all([squeeze(bytes, 5), promisify(gzip)(bytes)]);
  const found: AppFile = { changed, tag, bytes, br, gzip: zipped };
  // A tighter form takes a moment longer: nobody waits for it, and whoever comes later gets it.
  void squeeze(bytes, 10).then(tighter => (found.br = tighter));
  return found;
}

function squeeze(bytes: Buffer, quality: number): Promise<Buffer> {
  return promisify(brotliCompress)(bytes, { params: { [constants.BROTLI_PARAM_QUALITY]: quality } });
}
