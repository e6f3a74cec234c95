/*
 * Binds each Route to Fastify and gives its answers their JSON form. A request first gets a JSON
 * content type and, for POST, a time limit; then one database transaction finds the session,
 * chooses the language, checks access, reads query and body and runs the handler. The outbox is
 * sent once that transaction has returned. Refusals, returned or thrown, end in sendRefusal, and
 * other errors go on to the handler that answerFailures installs. The remaining functions prepare
 * an app with cross-origin headers and a JSON parser, or answer requests that reach no route.
 */
import type { IncomingMessage } from 'node:http';
import type { Socket } from 'node:net';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import type { Community } from '../community.ts';
import type { Asked } from '../community/addresses.ts';
import { findSession } from '../community/sessions.ts';
import type { Session } from '../community/sessions.ts';
import { languageOfAccount } from '../community/sign-in.ts';
import { Outbox } from '../realtime/outbox.ts';
import { readShape } from './fields.ts';
import { inEnglish, invalidToken, Refusal, sessionExpired, tooLarge, wordsIn } from './refusal.ts';
import { WholeAnswer } from './route.ts';
import type { Route } from './route.ts';
import type { Language } from '../../src/records/common.ts';

export function serveRoute(app: FastifyInstance, community: Community, route: Route): void {
  app.route({
    method: route.method,
    url: route.path,
    bodyLimit: route.bodyLimit,
    // Bodies are JSON whatever their content type says, and some name none that can be read.
    onRequest: async request => {
      // Fastify picks the parser by this header after the onRequest hooks, so it has to be set
      // here. readJsonBodies leaves only a parser for this type.
      request.raw.headers['content-type'] = 'application/json';
      if (route.method === 'POST') endLate(request.raw, route);
    },
    handler: (request, reply) => answer(community, route, request, reply),
  });
}

/** A body that never ends would keep its connection for ever. Photos from a slow phone take their time. */
function endLate(request: IncomingMessage, { bodyLimit = 2 ** 20 }: Route): void {
  // Twenty seconds for each MiB allowed, but never less than a minute: the default of 1 MiB gives
  // 60 s, a limit of 10 MiB gives 200 s. The timer is cleared on close, else it would outlive the
  // request.
  const late = setTimeout(() => request.destroy(), Math.max(60_000, (bodyLimit / 2 ** 20) * 20_000));
  request.once('close', () => clearTimeout(late));
}

/**
 * The handler's result is used without awaiting it, so a route has to finish its work
 * synchronously, inside the transaction.
 */
function answer(community: Community, route: Route, request: FastifyRequest, reply: FastifyReply): FastifyReply {
  const { db } = community;
  const outbox = new Outbox(community);
  // Kept outside the transaction so that the catch below can read it. What is refused before the
  // next assignment is told in English.
  let language: Language = 'english';
  reply.header('cache-control', 'no-store');
  try {
    const result = db.transaction(() => {
      const session = sessionOf(community, request);
      // Set before access and fields are checked, so that those refusals are already in the right
      // language. The body is still unchecked when languageOfAccount gets it.
      language = session?.viewer.language ?? languageOfAccount(db, request.body) ?? languageAsked(request);
      // A suspended session counts as none here, while an open route still receives it.
      if (!route.open && (!session || session.suspended)) throw noSession(request);
      return route.handle({
        community,
        db,
        outbox,
        ...askedBy(community, request),
        session,
        language,
        // Open routes are typed without a viewer.
        viewer: session?.viewer as NonNullable<typeof session>['viewer'],
        params: request.params as Record<string, string>,
        query: readShape(route.query, request.query),
        body: readShape(route.body, request.body ?? {}),
      });
    }, route);
    // Skipped when the transaction throws. A Refusal that is returned rather than thrown does come
    // past here, so what its handler put in the outbox is still sent.
    outbox.send();
    if (result instanceof Refusal) return sendRefusal(reply, result, language);
    // A handler that returns nothing gives an empty object as data. A WholeAnswer goes out without
    // the envelope.
    return reply.send(result instanceof WholeAnswer ? result.content : { status: 1, data: result ?? {} });
  } catch (error) {
    if (error instanceof Refusal) return sendRefusal(reply, error, language);
    throw error;
  }
}

function sessionOf(community: Community, request: FastifyRequest): Session | undefined {
  return findSession(community.db, request.headers.token as string | undefined, askedBy(community, request));
}

function askedBy(community: Community, request: FastifyRequest): Asked {
  return { origin: originOf(community, request), host: request.host };
}

function noSession(request: FastifyRequest): Refusal {
  // The query is still raw text here, hence the comparison with 'true'. Only a refresh of the feed
  // is told that the session expired.
  const refreshed =
    request.routeOptions.url === '/me/feed' && (request.query as Record<string, string>).refresh === 'true';
  return new Refusal(refreshed ? sessionExpired : invalidToken, 401);
}

function sendRefusal(reply: FastifyReply, refusal: Refusal, language: Language): FastifyReply {
  // A file that is gone was announced under its own type.
  reply.type('application/json; charset=utf-8');
  return reply.code(refusal.httpStatus).send({ status: 0, error: { message: refusal.in(language) } });
}

/** What the addresses in an answer begin with. */
export function originOf({ address, isNamed }: Community, request: FastifyRequest): string {
  // Without a name of its own the community is addressed as this request reached it, so links keep
  // working for whoever asked.
  return isNamed ? address : `${request.protocol}://${request.host}`;
}

export function refuseAddress(reply: FastifyReply): void {
  sendRefusal(reply, new Refusal(inEnglish('Sorry, this address could not be read')), 'english');
}

/** The same for what comes on a connection and can't be read as a request at all. */
export function refuseConnection(error: NodeJS.ErrnoException, socket: Socket): void {
  // After a reset nobody is left to read an answer, so the socket is only destroyed.
  if (socket.writable && error.code !== 'ECONNRESET') {
    const [status, message] =
      error.code === 'HPE_HEADER_OVERFLOW'
        ? ['431 Request Header Fields Too Large', 'Sorry, this address is too long']
        : ['400 Bad Request', 'Sorry, this request could not be read'];
    const body = JSON.stringify({ status: 0, error: { message } });
    // Written by hand, as there is no reply object for such a connection. The length counts
    // characters, which equals bytes as long as both messages stay ASCII.
    socket.write(
      `HTTP/1.1 ${status}\r\nContent-Type: application/json\r\nContent-Length: ${body.length}\r\nConnection: close\r\n\r\n${body}`,
    );
  }
  socket.destroy();
}

/** What fails outside a route, or by a fault of the server, is told in the same form. */
export function answerFailures(app: FastifyInstance, community: Community): void {
  app.setNotFoundHandler((_request, reply) =>
    sendRefusal(reply, new Refusal(inEnglish('Sorry, there is nothing at this address'), 404), 'english'),
  );
  app.setErrorHandler((error: Error & { statusCode?: number; code?: string }, request, reply) => {
    // Phones lose their connection every day; that is no fault of the server.
    const status = error.code === 'ECONNRESET' ? 400 : (error.statusCode ?? 500);
    const language = languageOf(community, request);
    // Refusals from the JSON parser arrive here and keep their own status.
    if (error instanceof Refusal) return sendRefusal(reply, error, language);
    if (status === 413) {
      // Told in whole MiB: a limit of 5 * 2 ** 20 is given as 5.
      const limit = Math.floor((request.routeOptions.bodyLimit ?? 0) / 2 ** 20);
      return sendRefusal(reply, new Refusal(tooLarge(limit), 413), language);
    }
    if (status < 500)
      return sendRefusal(reply, new Refusal(inEnglish('Sorry, this request could not be read'), status), language);
    const [fault, ...calls] = (error.stack ?? error.message).split('\n');
    community.print(`${request.method} ${request.routeOptions.url ?? ''} failed: ${fault}`);
    for (const call of calls) community.print(`    ${call.trim()}`);
    // The details stay in the printed lines; the client gets a general text, with the HTTP status
    // in place of the usual 0.
    return reply.code(status).send({ status, error: { message: wordsIn(failed, language) } });
  });
}

const failed = {
  english: 'Sorry, something went wrong. Please try again',
  hindi: 'माफ़ कीजिए, कुछ गड़बड़ हो गई। कृपया फिर कोशिश करें',
};

function languageOf(community: Community, request: FastifyRequest): Language {
  try {
    return sessionOf(community, request)?.viewer.language ?? languageAsked(request);
  } catch {
    // The database may be what has failed.
    return languageAsked(request);
  }
}

function languageAsked({ headers }: FastifyRequest): Language {
  // Only the first language counts: "hi-IN,en" is Hindi, "en,hi" is English.
  return /^hi\b/.test(headers['accept-language'] ?? '') ? 'hindi' : 'english';
}

/**
 * A browser blocks a cross-origin request with a header of its own that this list lacks.
 */
const allowedHeaders = [
  'Content-Type',
  'Accept',
  'tenaAcceptnt',
  'token',
  'Authorization',
  'X-Goog-Upload-Protocol',
  'X-Goog-Upload-Command',
  'X-Goog-Upload-Offset',
  'X-Goog-Upload-Header-Content-Length',
  'X-Goog-Upload-Header-Content-Type',
  'X-Firebase-Storage-Version',
  'X-Firebase-GMPID',
  'X-Firebase-AppCheck',
].join(', ');

/** The phone apps and editions on other hosts use the server too. */
export function allowOtherOrigins(app: FastifyInstance): void {
  app.addHook('onRequest', async (request, reply) => {
    reply.header('access-control-allow-origin', '*');
    reply.header(
      'access-control-expose-headers',
      'Date, X-Goog-Upload-Status, X-Goog-Upload-URL, X-Goog-Upload-Size-Received',
    );
    reply.header('x-content-type-options', 'nosniff');
    reply.header('referrer-policy', 'no-referrer');
    // Other methods go on to their route with the headers set so far. A preflight carries no
    // token, so it is answered here, before any session is asked for.
    if (request.method !== 'OPTIONS') return;
    reply.header('access-control-allow-methods', 'GET, POST, PUT');
    reply.header('access-control-allow-headers', allowedHeaders);
    reply.header('access-control-max-age', '7200');
    return reply.code(204).send();
  });
}

/** No body at all is an empty object. */
export function readJsonBodies(app: FastifyInstance): void {
  // Fastify's own JSON parser refuses an empty body, which has to pass here.
  app.removeAllContentTypeParsers();
  app.addContentTypeParser('application/json', { parseAs: 'string' }, (_request, body, done) => {
    try {
      done(null, body.length ? JSON.parse(body as string) : {});
    } catch {
      done(new Refusal(inEnglish('Sorry, this request is not valid JSON')));
    }
  });
}
