import { mkdirSync } from 'node:fs';
import { networkInterfaces } from 'node:os';
import { join, resolve } from 'node:path';
import type { AddressInfo } from 'node:net';
import Fastify from 'fastify';
import type { FastifyInstance, FastifyReply } from 'fastify';
import type { Community } from './community.ts';
import { beginCommunity } from './community/beginning.ts';
import { writeSetting } from './community/settings.ts';
import { oneLine } from './console.ts';
import { Database } from './data/database.ts';
import { emptyFolder, openFolder } from './data/folder.ts';
import { serveApp } from './http/app-files.ts';
import { compressAnswers } from './http/compress.ts';
import { Connections } from './http/connections.ts';
import {
  allowOtherOrigins,
  answerFailures,
  readJsonBodies,
  refuseAddress,
  refuseConnection,
  serveRoute,
} from './http/serve.ts';
import { Turns } from './http/turns.ts';
import { preparePlaces } from './places/gazetteer.ts';
import { Afterwards } from './realtime/afterwards.ts';
import { Channels } from './realtime/channels.ts';
import { routes } from './routes/index.ts';
import { serveSite } from './site/serve.ts';
import { serveUploads, takeUploads } from './uploads/serve.ts';
import { tidyUploads } from './uploads/unused-files.ts';

interface ServerOptions {
  /** 0 takes a free one. */
  port: number;
  /** This machine alone, unless stated. */
  host?: string;
  /** Where members reach it, when a proxy stands before it. Otherwise answers use the address that was asked. */
  address?: string;
  /** Holds the database and the uploads. */
  dataDir: string;
  /** Begins a new community in place of the one that is there. */
  fresh?: boolean;
  /** Gets what the server sends outside: codes, e-mails, push messages, and its faults. */
  print(line: string): void;
  /** The built app. */
  appDir?: string;
  /** What the app calls itself, and with it a community that has no name of its own. */
  appName?: string;
  /** Members and cards to begin with. Without it a new community is empty. */
  demo?(app: FastifyInstance, community: Community): void;
}

interface RunningServer {
  url: string;
  close(): Promise<void>;
}

export async function startServer(options: ServerOptions): Promise<RunningServer> {
  const { port, host = '127.0.0.1', address, dataDir, fresh, print, appDir, appName = 'Merrow', demo } = options;
  const leaveFolder = openFolder(dataDir);
  if (fresh) emptyFolder(dataDir);
  const app = httpServer();
  const db = new Database(dataDir);
  const community: Community = {
    db,
    print: line => print(oneLine(line)),
    channels: new Channels(db),
    afterwards: new Afterwards(),
    uploadsFolder: join(resolve(dataDir), 'uploads'),
    address: address ?? '',
    isNamed: address !== undefined,
  };
  mkdirSync(community.uploadsFolder, { recursive: true });
  const connections = new Connections();
  // The server only closes once nobody is connected any more.
  app.addHook('preClose', async () => community.channels.close());
  app.addHook('onClose', async () => {
    community.afterwards.finish();
    db.close();
    leaveFolder();
  });
  try {
    void preparePlaces();
    demo?.(app, community);
    beginCommunity(db);
    writeSetting(db, 'app_name', appName);
    allowOtherOrigins(app);
    compressAnswers(app);
    // It weighs answers as they leave.
    connections.watch(app);
    new Turns().watch(app);
    answerFailures(app, community);
    readJsonBodies(app);
    for (const route of routes) serveRoute(app, community, route);
    serveUploads(app, community);
    takeUploads(app, community);
    tidyUploads(app, community);
    serveSite(app, community);
    if (appDir) serveApp(app, resolve(appDir));
    await app.listen({ port, host });
  } catch (error) {
    await app.close();
    throw error;
  }
  community.channels.attach(app.server, connections);
  const url = addressOf(host, app.server.address() as AddressInfo);
  community.address ||= url;
  return { url, close: () => app.close() };
}

function httpServer(): FastifyInstance {
  return Fastify({
    bodyLimit: 2 ** 20,
    forceCloseConnections: true,
    // Nobody needs a connection on which nothing moves for so long, neither way.
    connectionTimeout: 60_000,
    clientErrorHandler: refuseConnection,
    exposeHeadRoutes: false,
    // A proxy on this machine says by which address and scheme it was asked itself.
    trustProxy: 'loopback',
    routerOptions: { maxParamLength: 1000 },
    frameworkErrors: (_error, _request, reply) => refuseAddress(reply as unknown as FastifyReply),
  });
}

/** At which phones reach the server, when it lets them in, and else this machine. */
function addressOf(host: string, { port }: AddressInfo): string {
  const name = host === '0.0.0.0' || host === '::' ? networkAddress() : host;
  return `http://${name.includes(':') ? `[${name}]` : name}:${port}`;
}

function networkAddress(): string {
  const all = Object.values(networkInterfaces()).flatMap(addresses => addresses ?? []);
  return all.find(({ family, internal }) => family === 'IPv4' && !internal)?.address ?? 'localhost';
}
