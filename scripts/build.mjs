// npm run build: the app for a web server, in dist/editions/merrow.
//
//   npm run build -- vosk                               another edition
//   npm run build -- vosk --server=https://example.org  its server, unless that serves the app itself
//   npm run build -- all                                every edition, to see that each still builds
import { readdirSync, readFileSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { buildApp, install, main, root, Trouble } from './workspace.mjs';

const settings = JSON.parse(readFileSync(join(root, 'angular.json'), 'utf8'));
const configurations = settings.projects.app.architect.build.configurations;
/** An edition is a configuration that puts its own settings in place. */
export const editions = Object.keys(configurations).filter(name => configurations[name].fileReplacements);

/** Reads the edition and the server's address from a command line. */
export function readArguments(words, known = editions) {
  const option = words.find(word => word.startsWith('--server='));
  const [edition = 'merrow', ...others] = words.filter(word => word !== option).map(word => word.toLowerCase());
  if (!known.includes(edition) || others.length) throw new Trouble(`Name one edition: ${known.join(', ')}.`);
  const server = option?.slice('--server='.length).replace(/\/+$/, '') ?? '';
  if (option && !/^https?:\/\/[^/?#\s]+$/.test(server))
    throw new Trouble('A server is named as in --server=https://example.org');
  return { edition, server };
}

/** Builds one edition and answers the folder that holds it. */
export async function buildEdition(edition, server) {
  const folder = join(root, 'dist/editions', edition);
  const aside = `${folder}.${process.pid}`;
  try {
    const { ok, output } = await buildApp(
      aside,
      `--configuration=production,${edition}`,
      `--define=SERVER_URL=${JSON.stringify(server)}`,
    );
    if (!ok) throw new Trouble(`${output}\nThe edition ${edition} could not be built.`);
    rmSync(folder, { recursive: true, force: true });
    renameSync(join(aside, 'browser'), folder);
  } finally {
    rmSync(aside, { recursive: true, force: true });
  }
  const pictures = readdirSync(join(folder, 'assets/editions'));
  if (pictures.join().toLowerCase() !== edition)
    throw new Trouble(`${edition} was built with the pictures of ${pictures.join(' and ')}.`);
  return folder;
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href)
  main(async () => {
    const { edition, server } = readArguments(process.argv.slice(2), [...editions, 'all']);
    await install();
    for (const name of edition === 'all' ? editions : [edition]) console.log(await buildEdition(name, server));
  });
