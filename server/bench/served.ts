import { demo } from '../demo/demo.ts';
import { startServer } from '../start.ts';

// A server in a process of its own, so that its memory and its time are its own.
const server = await startServer({ port: 0, dataDir: process.argv[2], print: line => console.error(line), demo });
process.on('message', () => process.send?.({ megabytes: process.resourceUsage().maxRSS / 1024 }));
process.on('disconnect', () => void server.close().then(() => process.exit(0)));
process.send?.({ url: server.url });
