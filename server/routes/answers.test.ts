/*
 * Checks through requests who may vote, answer and rate, and how often. Ben publishes most cards,
 * and Asha acts both under her name and behind a mask, which must count as one member. The helpers
 * send one request apiece, save for publishing, which reads the new card back from the feed. Tests
 * share the server but make their own cards, so none needs the votes of another.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { FeedItem } from '../../src/records/card.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let asha: Client;
/**
 * The same member as `asha`, under her other identity.
 */
let ashaMasked: Client;
let ben: Client;
let chitra: Client;

beforeAll(async () => {
  server = await openTestServer();
  [asha, ben, chitra] = await Promise.all(['asha', 'ben', 'chitra'].map(server.signIn));
  // The two tokens differ in their prefix alone, so no second sign-in is needed.
  ashaMasked = server.client(asha.token.replace('member.', 'mask.'));
});
afterAll(() => server.close());

/**
 * Takes the first card of the author's feed for the new one. Two cards published at once by the
 * same member could be mixed up, so calls must wait for each other.
 */
async function publish(as: Client, kind: string, body: object): Promise<FeedItem['feed']> {
  await as.post(`/story/${kind}/create`, { title: b64('What do you think?'), ...body });
  return (await as.get('/me/feed?page=1')).data.stories[0].feed;
}
const read = async (as: Client, id: string) => (await as.get<FeedItem>(`/feed/story/${id}`)).data;
const vote = (as: Client, id?: string) => as.post('/story/poll/response/create', { poll_option_id: id });
const answer = (as: Client, card: string, text: string) =>
  as.post<FeedItem>(`/story/poll/${card}/add/recommendation`, { recommendation: b64(text) });
/**
 * The rating is spread last, so a description in it replaces the empty one.
 */
const rate = (as: Client, card: string, rating: object) =>
  as.post<FeedItem>('/story/review/response/create', { description: '', review_id: card, ...rating });

test('a poll takes one vote per member, whichever identity votes', async () => {
  const poll = await publish(ben, 'poll', { type: 'poll', options: [b64('Yes'), b64('No')] });
  const [yes, no] = poll.options!.map(option => option.id);
  expect((await vote(asha, yes)).data.poll_response.id).toBe(yes);
  expect((await vote(ashaMasked, no)).error?.message).toBe('Sorry, your vote is already in.');
  const { feed, user } = await read(asha, poll.id);
  // The refused vote behind the mask has left no trace in the counts.
  expect(feed.options?.map(option => option.response_count)).toEqual([1, 0]);
  expect(user).toMatchObject({ is_answered: 1, user_responses: [yes] });
  expect((await read(ben, poll.id)).user).toMatchObject({ is_answered: 0, user_responses: [] });
  // Adding an answer is for questions; a poll keeps the options it was published with.
  expect((await answer(asha, poll.id, 'Maybe')).httpStatus).toBe(400);
});

test('a question takes answers once each, and votes for those of others', async () => {
  const question = await publish(ben, 'poll', { type: 'recommend' });
  const { data } = await answer(ashaMasked, question.id, 'Idli ');
  // The space at the end is gone, the answer counts as its writer's first vote, and others see the
  // name of the mask.
  expect(data.feed.options).toMatchObject([{ name: 'Idli', response_count: 1, user: { name: 'Night Owl' } }]);
  const [idli] = data.feed.options!;
  // In turn: the same word in capitals, a blank, Asha's vote under her own name for what she wrote
  // behind the mask, and an option that doesn't exist.
  const refused = [
    await answer(ben, question.id, 'IDLI'),
    await answer(ben, question.id, '  '),
    await vote(asha, idli.id),
    await vote(chitra, '999999'),
  ];
  expect(refused.map(({ httpStatus }) => httpStatus)).toEqual([400, 400, 400, 404]);
  expect(refused[2].error?.message).toBe('Sorry, you cannot vote up your own answer!');
  const vada = (await answer(chitra, question.id, 'व\u095Cा')).data.feed.options![1];
  // The same word: its second letter has two codings that look alike.
  expect((await answer(ben, question.id, 'व\u0921\u093Cा')).httpStatus).toBe(400);
  // Having written an answer doesn't keep Chitra from voting for another's: Idli goes from 1 to 2,
  // and her second try is refused.
  expect((await vote(chitra, idli.id)).status).toBe(1);
  expect((await vote(chitra, idli.id)).httpStatus).toBe(400);
  const counts = (await read(chitra, question.id)).feed.options!.map(option => [option.name, option.response_count]);
  expect(counts).toEqual([
    ['Idli', 2],
    [vada.name, 1],
  ]);
});

test('a member adds twenty answers to a question, whichever identity writes them', async () => {
  const question = await publish(ben, 'poll', { type: 'recommend' });
  // Even numbers are written behind the mask, odd ones under her name. That makes ten for each
  // identity, so the limit is reached just by their sum.
  for (let n = 0; n < 20; n++)
    expect((await answer(n % 2 ? asha : ashaMasked, question.id, `Tea ${n}`)).status).toBe(1);
  const refused = await Promise.all([asha, ashaMasked].map(who => answer(who, question.id, 'Coffee')));
  expect(refused.map(({ error }) => error?.message)).toEqual(
    Array(2).fill('Sorry, you cannot add more answers to this card'),
  );
  // The limit is the member's, not the card's: Chitra adds the twenty-first. The refused tries
  // haven't taken the word either.
  expect((await answer(chitra, question.id, 'Coffee')).data.feed.options).toHaveLength(21);
});

test('a rating counts once, shows nobody’s name, and "not sure" has no value', async () => {
  const card = await publish(ben, 'review', { type: 'get_feedback' });
  const before = await publish(ben, 'review', { type: 'give_feedback', percentage: 7 });
  // Whoever gives feedback rates with the card itself, so it starts with one vote.
  expect(before).toMatchObject({ votes: 1, average: 7 });
  expect((await rate(ben, card.id, { percentage: 10 })).httpStatus).toBe(400);
  // No value, one above ten, and one that isn't a number.
  for (const rating of [{}, { percentage: 11 }, { percentage: 'a lot' }]) {
    expect((await rate(asha, card.id, rating)).httpStatus).toBe(400);
  }
  // Zero is a rating, not a missing one: it counts as a vote with an average of 0. The words sent
  // with it become a comment.
  expect((await rate(asha, card.id, { percentage: 0, description: b64('Not for me') })).data).toMatchObject({
    feed: { votes: 1, average: 0, responses: [{ percentage: 0 }], comments: [{ description: 'Not for me' }] },
    user: { is_answered: 1 },
  });
  expect((await rate(ashaMasked, card.id, { percentage: 9 })).httpStatus).toBe(400);
  const { data } = await rate(chitra, card.id, { not_sure: true });
  // She counts as having answered, yet the votes stay at Asha's one, and Asha's rating isn't among
  // the responses she gets.
  expect(data).toMatchObject({ feed: { votes: 1, responses: [] }, user: { is_answered: 1 } });
});

test('votes and ratings on a hidden card find nothing', async () => {
  const { data } = await asha.post('/user/zones/grouped', { s: 'Design Circle' });
  const zone_id = data[0].id;
  const poll = await publish(asha, 'poll', { type: 'poll', options: [b64('Yes')], zone_id });
  const review = await publish(asha, 'review', { type: 'get_feedback', zone_id });
  // Chitra gets the same 404 as for an option that doesn't exist, so the answer doesn't tell her
  // that there is a card.
  expect((await vote(chitra, poll.options![0].id)).httpStatus).toBe(404);
  expect((await rate(chitra, review.id, { percentage: 5 })).httpStatus).toBe(404);
});
