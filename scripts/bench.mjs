// npm run bench: how fast the product is, and whether that is fast enough.
// `npm run bench -- app` and `npm run bench -- server` measure one half.
import { install } from './packages.mjs';
import { main, runUntilEnd } from './workspace.mjs';

const halves = { server: 'server/bench/main.ts', app: 'scripts/bench-app.mjs' };

main(async () => {
  await install();
  const wanted = halves[process.argv[2]];
  const codes = [];
  for (const half of wanted ? [wanted] : Object.values(halves)) codes.push(await runUntilEnd([half]));
  return Math.max(...codes);
});
