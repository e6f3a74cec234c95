// Every npm command begins here, on whatever Node the machine has, so it is written for any of them:
// `node scripts/run.cjs start.mjs --fresh`.
const { join } = require('path');
const { pathToFileURL } = require('url');

const [script, ...words] = process.argv.slice(2);
if (Number(process.versions.node.split('.')[0]) < 18) {
  console.error(`\nThis is Node ${process.versions.node}; 18 or later is needed. Newer ones are at https://nodejs.org`);
  process.exit(1);
}
const file = join(__dirname, script);
process.argv = [process.argv[0], file, ...words];
import(pathToFileURL(file).href);
