// npm start: installs what is missing, builds the app when its sources changed, and starts
// the community server with it. `npm start -- --fresh` begins with a new demo community.
import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { constants } from 'node:os';
import { appDir, build, install, main, node, root, Trouble } from './workspace.mjs';

const port = Number(process.env.PORT || 8100);

main(async () => {
  await portIsFree();
  await install();
  console.log('Building the app …');
  const { ok, output } = await build();
  if (!ok) throw new Trouble(`${output}\nThe app could not be built; the reasons stand above.`);
  return serve();
});

/** Told before anybody waits for packages and a build. */
function portIsFree() {
  return new Promise((free, taken) => {
    const probe = createServer();
    probe.once('error', error => taken(new Trouble(error.code === 'EADDRINUSE'
      ? `Port ${port} is taken by another program, perhaps by an earlier start.\nEnd that one, or choose another port: PORT=${port + 1} npm start`
      : `Port ${port} can't be used: ${error.message}`)));
    probe.listen(port, () => probe.close(free));
  });
}

function serve() {
  const server = spawn(node(), ['server/main.ts', ...process.argv.slice(2)], {
    cwd: root, stdio: 'inherit', env: { ...process.env, PORT: String(port), APP_DIR: appDir },
  });
  // Ctrl-C reaches the server by itself; a signal sent to this process alone is passed on.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'])
    process.on(signal, () => setTimeout(() => server.kill(signal), 300).unref());
  return new Promise((ended, failed) => {
    server.on('error', failed);
    server.on('exit', (code, signal) => ended(code ?? 128 + constants.signals[signal]));
  });
}
