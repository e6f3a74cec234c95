/*
 * Checks whether the server stays fast with a large community and under load, and prints a line
 * with a mark for each measurement. It first compares a small and a large community request by
 * request, then tries attacks on small servers, a card watched by many phones and a crowd of
 * readers and writers. The last two use the same large server, whose memory is read at the end.
 * Each result goes through `report`, which counts the misses that decide the exit code.
 */
import { constants } from 'node:fs';
import { cp, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { toBase64 } from '../../src/text/encode.ts';
import { crowd } from './crowd.ts';
import { largeCommunity } from './large-community.ts';
import { lovedCard } from './loved-card.ts';
import { percentile95, serve } from './measure.ts';
import type { Served } from './measure.ts';
import { attacks, slowestUnder } from './strangers.ts';

/**
 * `ratio` and `crowded` say how many times longer a wait may become; `attacked` and `news` are
 * milliseconds.
 */
const limits = { ratio: 3, megabytes: 400, attacked: 2000, crowded: 5, news: 8000 };
/**
 * Lies outside the temporary folder, so the filled community survives the cleanup and serves the
 * next run.
 */
const kept = join(import.meta.dirname, '../../.bench');

const readers = ['asha', 'ben', 'chitra', 'meera', 'noor'];
const searches = [
  'bengaluru',
  'the',
  'asha',
  'Lakshmi Iyer',
  'tortoise',
  'a cup of',
  '#cycling',
  'पुस्तकालय',
  'kawasaki',
  'on',
];
const tagLists = ['FOLLOWED', 'POPULAR', 'NEW', 'RECOMMENDED'];

/**
 * Functions instead of promises, so that nothing is sent until the measurement calls them.
 */
type Requests = (() => Promise<unknown>)[];

/** What members wait for, each with the requests that stand for it. */
const waits: Record<string, (server: Served) => Requests | Promise<Requests>> = {
  'first feed page': server => readers.map(name => () => server.ask(name, '/me/feed?page=1&page_size=10')),
  "a zone's page": async server => {
    const zones: { id: string }[] = await server.ask('asha', '/user/zones/grouped', { s: '' });
    return zones
      .filter(zone => zone.id)
      .map(zone => () => server.ask('asha', `/zone/${zone.id}/timeline?page=1&page_size=10`));
  },
  'a search': server =>
    searches.map(search_string => () => server.ask('asha', '/story/search', { page: 1, page_size: 7, search_string })),
  'a chat page': async server => {
    const chats: { type: string; chat: { id: string } }[] = await server.ask('asha', '/chat/new/list');
    // Without a personal chat this throws, and the loop below reports the measurement as missed.
    const { id } = chats.find(({ type }) => type === 'Personal')!.chat;
    return [() => server.ask('asha', `/chat/${id}/messages`, { page: 1, page_size: 20 })];
  },
  'a search for people': server =>
    ['', 'asha', 'bengaluru', 'kumar'].map(text => () => {
      const body = { search_string: toBase64(text), page: 1, page_size: 50, people_type: 'my_network' };
      return server.ask('asha', '/util/search/people', body);
    }),
  'the zones tab': server => [() => server.ask('asha', '/zone/all/overview', { s: '', sort_by: 'position' })],
  'the list of chats': server => [() => server.ask('asha', '/chat/new/list')],
  'a list of tags': server => {
    const body = { search_string: '', page: 1, page_size: 50, group_type: 'WORK' };
    return tagLists.map(filter_by => () => server.ask('asha', '/util/search/hashtags', { ...body, filter_by }));
  },
};

/**
 * Shared by all calls of `report` and read once at the end.
 */
let missed = 0;
function report(name: string, value: string, good: boolean): void {
  if (!good) missed++;
  console.log(`${good ? '✓' : '✗'} ${name.padEnd(26)} ${value}`);
}

console.log('Filling a community of 20,000 members, if there is none yet (some minutes) …');
const filled = largeCommunity(kept, line => console.log(line));
const folder = await mkdtemp(join(tmpdir(), 'bench-'));
try {
  // The copy is written to; the filled one stays as it is.
  await cp(filled, join(folder, 'large'), { recursive: true, mode: constants.COPYFILE_FICLONE });
  const [small, large] = [await serve(join(folder, 'demo')), await serve(join(folder, 'large'))];

  console.log('\nThe slowest 5 of 100 requests wait this long, among 160 members and among 20,000:');
  for (const [name, prepare] of Object.entries(waits)) {
    try {
      // The small server is measured to the end before the large one, so the two don't compete.
      // With 4 ms and 10 ms the ratio is 2.5 and passes; with 4 ms and 13 ms it is 3.25 and misses
      // the limit of 3.
      const [few, many] = [await percentile95(await prepare(small), 30), await percentile95(await prepare(large), 30)];
      report(
        name,
        `${few.toFixed(1)} ms and ${many.toFixed(1)} ms: ${(many / few).toFixed(1)} times`,
        many / few <= limits.ratio,
      );
    } catch (error) {
      // An error counts as a miss and lets the other measurements go on.
      report(name, String(error), false);
    }
  }

  console.log('\nA small server is under attack, and 20 members open the app:');
  for (const [name, attack] of Object.entries(attacks)) {
    // Each attack gets a new folder, so that what one leaves behind can't slow the next. A failure
    // becomes `Infinity`, which is printed as `no answer` and is over the limit.
    const slowest = await slowestUnder(attack, await mkdtemp(join(folder, 'small-'))).catch(() => Infinity);
    report(name, Number.isFinite(slowest) ? `${slowest.toFixed()} ms` : 'no answer', slowest < limits.attacked);
  }

  console.log('\nPhones show a card that others like and comment on, three times a second for 10 seconds:');
  try {
    // The run with 10 phones gives the measure for the one with 1,000, so they go one after the
    // other.
    const [few, many] = [await lovedCard(large, 10), await lovedCard(large, 1000)];
    const waits = `${few.feed.toFixed(1)} ms with 10 phones and ${many.feed.toFixed(1)} ms with 1,000`;
    report('the feed meanwhile', waits, many.feed / few.feed <= limits.crowded);
    report('the last comment on all', `${(many.news / 1000).toFixed(1)} s`, many.news < limits.news);
  } catch (error) {
    report('1,000 phones', String(error), false);
  }

  console.log('\n50 members read and write for 30 seconds:');
  const members = Array.from({ length: 50 }, (_, n) => `member${n + 1}`);
  const { requests, errors } = await crowd(large, members, 30);
  // Read while the server is still running and after all its load, so it includes what the earlier
  // measurements left in memory.
  const megabytes = await large.megabytes();
  // The first error, if there is one, is printed as a hint to the cause.
  report('requests without an error', `${requests - errors.length} of ${requests} ${errors[0] ?? ''}`, !errors.length);
  report('memory of the server', `${Math.round(megabytes)} MB`, megabytes < limits.megabytes);
  await Promise.all([small.close(), large.close()]);
} finally {
  // Also runs when something above throws, and takes the copy and the small communities with it.
  await rm(folder, { recursive: true, force: true });
}
// A single miss makes the command fail, so a script that calls it can notice.
process.exitCode = missed ? 1 : 0;
