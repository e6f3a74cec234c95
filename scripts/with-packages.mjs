// Runs a script that needs packages, and the project's own Node, also where nothing is installed yet.
import { install } from './packages.mjs';
import { main, runUntilEnd } from './workspace.mjs';

main(async () => {
  await install();
  return runUntilEnd(process.argv.slice(2));
});
