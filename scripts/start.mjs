// npm start: installs what is missing, builds the app when its sources changed, and starts
// the community server with it. `npm start -- --fresh` begins a new demo community, with --empty one without members.
import { build, install, main, port, portIsFree, runUntilEnd, Trouble } from './workspace.mjs';

main(async () => {
  await portIsFree();
  await install();
  console.log('Building the app …');
  const { ok, output } = await build();
  if (!ok) throw new Trouble(`${output}\nThe app could not be built; the reasons stand above.`);
  return runUntilEnd(['server/main.ts', ...process.argv.slice(2)], { PORT: port });
});
