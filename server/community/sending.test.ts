/*
 * Checks over HTTP that a request sent again with the same request_id is stored once and answered
 * alike, and that the request_id decides this, not the words. The preparations let Tara publish
 * the cards that Rahul then answers, and give him a chat and a zone to write to. Their ids are
 * kept in variables that the tests share.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let [tara, rahul]: Client[] = [];
let [card, question, rating, chat, zone, comment]: string[] = [];

beforeAll(async () => {
  server = await openTestServer();
  [tara, rahul] = await Promise.all(['tara', 'rahul'].map(server.signIn));
  // The id is read from the top of the feed, so the cards have to be published one after the
  // other: side by side, one call could pick up the card of another.
  const publish = async (kind: string, more = {}) => {
    await tara.post(`/story/${kind}/create`, { title: b64('Did you get this?'), hashtags: [], ...more });
    return (await tara.get('/me/feed')).data.stories[0].feed.id;
  };
  [card, question, rating] = [
    await publish('post'),
    await publish('poll', { type: 'recommend' }),
    await publish('review'),
  ];
  const rahulId = (await rahul.get('/me/profile')).data.id;
  chat = (await tara.post('/get/chat/user', { to_user: rahulId })).data.id;
  zone = (await rahul.post('/zone/create', { name: b64('Echo') })).data.zone.id;
  comment = (await rahul.post(`/story/${card}/update-comment`, { description: b64('Hello') })).data.comment.id;
});
afterAll(() => server.close());

// The requests are functions because this table is built before beforeAll has filled in the ids.
// The second column names the table whose rows are counted: for a poll and a rating card it is the
// one with their extra rows, which must not double either.
test.each<[string, string, () => [path: string, body: object]]>([
  ['a card', 'cards', () => ['/story/post/create', { title: b64('Once') }]],
  ['a poll', 'poll_options', () => ['/story/poll/create', { title: b64('x'), type: 'poll', options: [b64('Yes')] }]],
  [
    'a rating card',
    'ratings',
    () => ['/story/review/create', { title: b64('x'), type: 'give_feedback', percentage: 5 }],
  ],
  ['a comment', 'comments', () => [`/story/${card}/update-comment`, { description: b64('Once') }]],
  ['a response', 'comments', () => ['/story/post/response/create', { post_id: card, description: b64('Once') }]],
  ['a reply', 'comments', () => [`/story/comment/${comment}/reply`, { description: b64('Once') }]],
  ['an answer', 'poll_options', () => [`/story/poll/${question}/add/recommendation`, { recommendation: b64('Once') }]],
  [
    'a rating',
    'comments',
    () => ['/story/review/response/create', { review_id: rating, percentage: 3, description: b64('Once') }],
  ],
  ['a message', 'messages', () => [`/chat/${chat}/send/message`, { message: b64('Once') }]],
  ['a zone', 'zones', () => ['/zone/create', { name: b64('Once') }]],
  ['a message to a zone', 'messages', () => [`/zone/${zone}/send/message`, { message: b64('Once') }]],
])('%s that is sent again is answered as the first time, and stored once', async (what, table, request) => {
  const [path, body] = request();
  const count = () => server.rows(`SELECT count(*) AS count FROM ${table}`)[0].count as number;
  const before = count();
  // The name of the case serves as request_id, so no case meets the stored id of another.
  const send = (request_id?: string) => rahul.post(path, { ...body, request_id });
  // Two at once, as a line does that doubles what passes, and one much later.
  const answers = await Promise.all([send(what), send(what)]);
  answers.push(await send(what));
  for (const answer of answers) expect(answer).toEqual(answers[0]);
  // Three equal refusals would pass the comparison above, so success is checked too.
  expect(answers[0].status).toBe(1);
  expect(count()).toBe(before + 1);
});

test('the same words are sent twice by who means it, and what was deleted stays so', async () => {
  const say = async (request_id: string) =>
    tara.post(`/story/${card}/update-comment`, { description: b64('Again!'), request_id });
  const [first, second] = [await say('1'), await say('2')];
  expect(second.data.comment.id).not.toBe(first.data.comment.id);
  // The id kept for request "1" outlives its comment. Sending it again therefore writes no new
  // comment but leads to the deleted one, hence 404.
  await tara.post(`/comment/${first.data.comment.id}/delete`);
  expect((await say('1')).httpStatus).toBe(404);
});
