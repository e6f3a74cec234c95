// npm start: installs what is missing, builds the app when its sources changed, and starts
// the community server with it.
//
//   npm start -- vosk             another edition of the app
//   npm start -- --fresh          begins the demo community anew
//   npm start -- --empty          opens a community without members, and goes on with it the next time
import { join } from 'node:path';
import { install } from './packages.mjs';
import { buildOrStop, main, nameOf, port, canOpen, readArguments, root, runUntilEnd } from './workspace.mjs';

main(async () => {
  const words = process.argv.slice(2);
  const options = words.filter(word => word.startsWith('--'));
  const { edition } = readArguments(words.filter(word => !options.includes(word)));
  await canOpen();
  await install();
  console.log('Building the app …');
  const into = join(root, edition === 'merrow' ? 'dist/app' : `dist/editions/${edition}`);
  await buildOrStop({ edition, into });
  return runUntilEnd(['server/main.ts', ...options], { PORT: port, APP_DIR: into, APP_NAME: nameOf(edition) });
});
