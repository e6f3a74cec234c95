// npm run build: the app for a web server, in dist/editions/merrow.
//
//   npm run build -- vosk                               another edition
//   npm run build -- vosk --server=https://example.org  its server, unless that serves the app itself
//   npm run build -- all                                every edition, to see that each still builds
import { join } from 'node:path';
import { install } from './packages.mjs';
import { buildOrStop, editions, main, readArguments, root } from './workspace.mjs';

main(async () => {
  const { edition, server } = readArguments(process.argv.slice(2), [...editions, 'all']);
  await install();
  for (const name of edition === 'all' ? editions : [edition]) {
    const folder = join(root, 'dist/editions', name);
    await buildOrStop({ edition: name, server, into: folder });
    console.log(folder);
  }
});
