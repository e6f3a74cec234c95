import { demo } from '../demo/demo.ts';
import { startServer } from '../start.ts';

// A server in a process of its own, so that its memory and its time are its own, and it can be killed.
const [dataDir, port = '0'] = process.argv.slice(2);
const print = (line: string) => console.error(line);
const server = await startServer({ port: Number(port), dataDir, print, appDir: process.env.APP_DIR, demo });
process.on('message', () => process.send?.({ megabytes: process.resourceUsage().maxRSS / 1024 }));
process.on('disconnect', () => void server.close().then(() => process.exit(0)));
process.send?.({ url: server.url });
