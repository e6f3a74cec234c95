// npm run bench: how fast the product is, and whether that is fast enough.
import { install, main, runUntilEnd } from './workspace.mjs';

main(async () => {
  await install();
  return runUntilEnd(['server/bench/main.ts']);
});
