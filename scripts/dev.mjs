// npm run dev: the app and its server, both renewed on every change. Reload the page to see it.
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { install } from './packages.mjs';
import { main, port, canOpen, root, runUntilEnd } from './workspace.mjs';

main(async () => {
  await canOpen();
  await install();
  const folder = join(root, 'dist/dev');
  const appDir = join(folder, 'browser');
  mkdirSync(appDir, { recursive: true });
  const codes = await Promise.all([
    runUntilEnd([
      'node_modules/@angular/cli/bin/ng.js',
      'build',
      '--watch',
      '--configuration=development',
      `--output-path=${folder}`,
    ]),
    runUntilEnd(['--watch', '--watch-preserve-output', 'server/main.ts'], { PORT: port, APP_DIR: appDir }),
  ]);
  return Math.max(...codes);
});
