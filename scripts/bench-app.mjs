// The app's part of npm run bench: how long members wait on a slow phone.
import { loadavg } from 'node:os';
import { join } from 'node:path';
import fastify from 'fastify';
import { serveApp } from '../server/http/app-files.ts';
import { coldStart } from '../tests/bench/cold-start.ts';
import { longChat } from '../tests/bench/long-chat.ts';
import { longFeed } from '../tests/bench/long-feed.ts';
import { searchPeople } from '../tests/bench/people.ts';
import { memoryGrowth } from '../tests/bench/visits.ts';
import { longZone, openZone } from '../tests/bench/zone.ts';
import prepare from '../tests/support/prepare.js';
import { openApp, signIn, startBrowser, startCommunity } from '../tests/support/phone.ts';
import { compress, main, root, tool, Trouble } from './workspace.mjs';

/**
 * An odd number, so that the median is a value that was really measured. The heading printed below
 * spells the number out.
 */
const RUNS = 5;
/**
 * `start`, `zone` and `tenCards` are multiples of the empty app's start, which evens out faster
 * and slower machines. `slowFrames` counts frames; `like` and `back` are milliseconds.
 */
const limits = { start: 2, zone: 3, tenCards: 4.5, kilobytes: 260, slowFrames: 12, like: 60, back: 400 };
/**
 * `open` is again a multiple of the empty app's start, `own` is in milliseconds.
 */
const chatLimits = { open: 2.5, own: 60, slowFrames: 3 };
const peopleLimits = { letter: 100, shown: 300 };
/**
 * A share: 0.1 allows a tenth more memory.
 */
const memoryLimit = 0.1;
const emptyApp = join(root, 'dist/empty-app');
// Whole: with the buttons that members came for.
const firstCard = 'article:has(action-row)';
const tenCards = 'card-feed:has(card-item:nth-child(10) action-row)';

// Signs in once and hands the stored state to the measurements that follow. They run one after
// another, since side by side they would slow each other down.
main(async () => {
  const [remove] = await Promise.all([prepare(), buildEmptyApp()]);
  const [community, browser, empty] = await Promise.all([
    startCommunity(() => undefined),
    // As it comes: the limits were found with it.
    startBrowser({ light: false }),
    serveEmptyApp(),
  ]);
  try {
    console.log('\nOn a phone four times slower than this machine, medians of five runs:');
    const kept = await signedIn(browser, community.url);
    const starts = [];
    // Six rounds, 0 to 5, of which round 0 is measured but not kept. The empty app and the real
    // one take turns, so a machine that slows down halfway weighs on both sides of the ratio.
    for (let run = 0; run <= RUNS; run++) {
      const least = await coldStart(browser, empty.url, ['ion-content p']);
      const { times, kilobytes } = await coldStart(browser, community.url, [firstCard, tenCards], kept);
      // The first one warms up the servers.
      const zone = await openZone(browser, community.url, firstCard, kept);
      if (run) starts.push({ least: least.times[0], first: times[0], ten: times[1], kilobytes, zone });
    }
    const least = median(starts, 'least');
    // Judges the unrounded ratio: with 800 ms for the empty app, 1,632 ms is 2.04 times as long,
    // prints as 2.0 and still misses a limit of 2.
    const asTimes = (name, what, limit) => {
      const time = median(starts, what);
      return [name, `${time.toFixed()} ms, ${(time / least).toFixed(1)} times an empty app`, time / least <= limit];
    };
    const kilobytes = median(starts, 'kilobytes');
    const readings = await longFeed(browser, community.url, kept, RUNS);
    // These results are bare numbers, and `median` reads a named field, so each is wrapped first.
    const zoneFrames = median(
      (await longZone(browser, community.url, kept, RUNS)).map(frames => ({ frames })),
      'frames',
    );
    const [slowFrames, like, back] = ['slowFrames', 'like', 'back'].map(what => median(readings, what));
    const talks = [];
    for (let run = 0; run < RUNS; run++) talks.push(await longChat(browser, community.url, kept));
    const [opening, own, slowChat] = ['open', 'own', 'slowFrames'].map(what => median(talks, what));
    // The largest value, not the median: a single run in which the text jumps is enough to fail.
    const moved = Math.max(...talks.map(talk => talk.moved));
    const searches = [];
    for (let run = 0; run < RUNS; run++) searches.push(await searchPeople(browser, community.url, kept));
    const [letter, shown, slowPeople] = ['letter', 'shown', 'slowFrames'].map(what => median(searches, what));
    const memory = await memoryGrowth(browser, community.url, kept);

    // Each row holds a name, the text to print and whether the limit was kept. The last one
    // decides both the tick and the exit code.
    const results = [
      asTimes('start to the first card', 'first', limits.start),
      asTimes('start to ten cards', 'ten', limits.tenCards),
      asTimes('tile to the zone’s first card', 'zone', limits.zone),
      ['transferred until then', `${kilobytes.toFixed()} kB without pictures`, kilobytes <= limits.kilobytes],
      ['scrolling 36,000 px', `${slowFrames} frames of more than 50 ms`, slowFrames <= limits.slowFrames],
      ['the same in a zone', `${zoneFrames} frames of more than 50 ms`, zoneFrames <= limits.slowFrames],
      ['a like among 500 cards', `${like.toFixed()} ms`, like < limits.like],
      ['back to 500 cards', `${back.toFixed()} ms`, back < limits.back],
      [
        'a chat of 3,000 messages',
        `${opening.toFixed()} ms until the newest is there, ${(opening / least).toFixed(1)} times an empty app`,
        opening / least <= chatLimits.open,
      ],
      ['older messages above', `the text moves by ${moved} px`, moved === 0],
      ['the same in the chat', `${slowChat} frames of more than 50 ms`, slowChat <= chatLimits.slowFrames],
      ['an own message in it', `${own.toFixed()} ms`, own <= chatLimits.own],
      ['who was found of 20,000', `${shown.toFixed()} ms after the server’s answer`, shown <= peopleLimits.shown],
      ['letters typed meanwhile', `${letter.toFixed()} ms at most`, letter <= peopleLimits.letter],
      ['scrolling through people', `${slowPeople} frames of more than 50 ms`, slowPeople <= limits.slowFrames],
      ['memory at the 60th visit', `${(memory * 100).toFixed()} % above that at the tenth`, memory <= memoryLimit],
    ];
    for (const [name, value, good] of results) console.log(`${good ? '✓' : '✗'} ${name.padEnd(26)} ${value}`);
    console.log(`  Other programs disturb this; the machine's load was ${loadavg()[0].toFixed(1)}.`);
    // One missed limit turns the whole result into 1.
    return results.every(([, , good]) => good) ? 0 : 1;
  } finally {
    // Also runs when a measurement throws. What `prepare` returned is called last, after the
    // browser and both servers have closed.
    await browser.close();
    await Promise.all([community.close(), empty.close()]);
    remove();
  }
});

/**
 * `map` makes a new list, so sorting leaves the runs in their order. The comparison is needed
 * because `sort` alone compares as text and puts 100 before 60. Of five values it takes index 2,
 * of an even number the upper of the middle two.
 */
function median(runs, what) {
  return runs.map(run => run[what]).sort((a, b) => a - b)[Math.floor(runs.length / 2)];
}

/** One line of text with the same framework: no app can start sooner. */
async function buildEmptyApp() {
  const args = ['build', '--progress=false', `--output-path=${emptyApp}`];
  const { ok, output } = await tool('@angular/cli/bin/ng.js', args, { cwd: join(root, 'tests/bench/empty-app') });
  if (!ok) throw new Trouble(output);
  await compress(join(emptyApp, 'browser'));
}

async function serveEmptyApp() {
  const server = fastify();
  serveApp(server, join(emptyApp, 'browser'));
  // Port 0 lets the system choose a free one, so the address is known only once `listen` has
  // answered.
  return { url: await server.listen({ port: 0 }), close: () => server.close() };
}

/** What the phone of a member keeps who has signed in and opened the app since. */
async function signedIn(browser, url) {
  const phone = await openApp(browser, url);
  await signIn(phone, 'asha@example.org');
  // Two passes: the first waits for the feed after signing in and reloads, the second waits again
  // and stops. The state is read only when the network has gone quiet, so that it includes what
  // the reload stored.
  for (const again of [true, false]) {
    await phone.getByRole('article').first().waitFor();
    await phone.waitForLoadState('networkidle');
    if (again) await phone.reload();
  }
  const kept = await phone.context().storageState();
  await phone.context().close();
  return kept;
}
