import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import fastifyStatic from '@fastify/static';
import type { FastifyInstance, FastifyReply } from 'fastify';
import type { Community } from '../community.ts';
import { meetingWithCode } from '../community/meetings.ts';
import { readConfig, readSetting } from '../community/settings.ts';
import { Outbox } from '../realtime/outbox.ts';
import { confirmationPage } from './confirmation.ts';
import { maskCount, maskPicture } from './masks.ts';
import { pageMarkup, pages } from './pages.ts';
import type { Page } from './pages.ts';

const editions = join(import.meta.dirname, '../../src/assets/editions');

/** Stands in for the services and web pages around a community: mask pictures, a meeting service, a stream, a site. */
export function serveSite(app: FastifyInstance, community: Community): void {
  const { db } = community;
  const send = (reply: FastifyReply, page: Page) => sendPage(reply, readConfig(db).company_name ?? '', page);

  for (const [name, page] of Object.entries(pages)) {
    for (const path of [`/site/${name}`, `/site/${name}/`]) {
      app.get(path, (_request, reply) => send(reply, { ...page, text: ownText(community, name) ?? page.text }));
    }
  }

  app.route<{ Params: { secret: string } }>({
    method: ['GET', 'POST'],
    url: '/confirm/:secret',
    // A form without fields sends nothing to be read, under a content type of its own.
    onRequest: async request => {
      request.raw.headers['content-type'] = 'application/json';
    },
    handler({ method, params }, reply) {
      const outbox = new Outbox(community);
      const page = db.transaction(() => confirmationPage({ db, outbox }, params.secret, method === 'POST'));
      outbox.send();
      return send(reply, page);
    },
  });

  app.get<{ Params: { id: string }; Querystring: { pwd?: string } }>('/meet/:id', ({ params, query }, reply) => {
    const meeting = meetingWithCode(db, params.id, query.pwd);
    if (!meeting) {
      return send(reply, { title: 'This meeting is over', text: ['Ask in your zone for a new link.'] });
    }
    return send(reply, {
      title: meeting.topic,
      text: [
        'This community has no video service yet: nobody sees or hears you here.',
        'Write to each other in the chat of your zone.',
      ],
    });
  });

  // The addresses end in .png for every client that goes by names; browsers go by the content type.
  app.get<{ Params: { number: string } }>('/masks/:number.png', ({ params }, reply) => {
    const number = /^\d\d$/.test(params.number) ? Number(params.number) : 0;
    if (number < 1 || number > maskCount) return reply.callNotFound() as unknown as FastifyReply;
    reply.header('cache-control', 'public, max-age=86400');
    return reply.type('image/svg+xml').send(maskPicture(number));
  });

  app.register(fastifyStatic, {
    // Beside what every community has, the pictures of the app that this one has.
    root: [join(import.meta.dirname, 'media'), join(editions, readSetting<string>(db, 'app_name') ?? '')],
    prefix: '/media/',
    maxAge: '1h',
    decorateReply: false,
  });
}

/** What a community has written in place of a sample. It lies beside the database, where no new version touches it. */
function ownText({ uploadsFolder }: Community, name: string): string[] | undefined {
  const file = join(uploadsFolder, '..', `${name}.txt`);
  if (!existsSync(file)) return undefined;
  const text = readFileSync(file, 'utf8');
  return text.trim().split(/\s*\n\s*/);
}

export function sendPage(reply: FastifyReply, from: string, page: Page): FastifyReply {
  reply.header('content-security-policy', "default-src 'none'; img-src 'self'; style-src 'unsafe-inline'");
  return reply.type('text/html; charset=utf-8').send(pageMarkup(from, page));
}
