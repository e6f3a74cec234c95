/*
 * Tries out comments, replies and reactions with two members on one card, the first in asha's
 * feed. The tests share that card and its thread, so they look at its end or search by id and do
 * not expect it to be empty. The last test fills the thread and therefore has to stay last.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Comment, Reply } from '../../src/records/comments.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let asha: Client;
let ravi: Client;
let card: string;

beforeAll(async () => {
  server = await openTestServer();
  // Two members are needed to tell an author's rights from those of others.
  [asha, ravi] = await Promise.all([server.signIn('asha'), server.signIn('ravi')]);
  const feed = await asha.get('/me/feed?page=1&page_size=10');
  card = feed.data.stories[0].feed.id;
});
afterAll(() => server.close());

/**
 * Writes to the shared card and gives back the new comment, whose id the tests go on with.
 */
const say = async (who: Client, text: string) =>
  (await who.post<{ comment: Comment }>(`/story/${card}/update-comment`, { description: b64(text) })).data.comment;
const thread = async (who: Client) =>
  (await who.get<{ comments: Comment[] }>(`/story/${card}/get-comment`)).data.comments;

test('a comment and its replies reach everybody in the order they were written', async () => {
  const first = await say(asha, 'First ');
  const second = await say(ravi, 'Second ');
  const answer = await ravi.post<{ reply: Reply }>(`/story/comment/${first.id}/reply`, { description: b64('Yes ') });
  const all = await thread(ravi);
  // Only the last two are compared, since the thread may hold older comments.
  expect(all.slice(-2).map(({ id }) => id)).toEqual([first.id, second.id]);
  expect(all.at(-2)?.replies.map(({ description }) => description.trim())).toEqual(['Yes']);
  const replies = await asha.get<{ replies: Reply[] }>(`/story/comment/${first.id}/get-reply`);
  // The separate request for replies must give the same reply as the thread does.
  expect(replies.data.replies.map(({ id }) => id)).toEqual([answer.data.reply.id]);
});

test('a member has one reaction to a comment, and the later one counts', async () => {
  const { id } = await say(asha, 'Tea? ');
  await ravi.post(`/comment/${id}/react`, { reaction: 'LIKE' });
  // The same reaction twice must count once; the dislike below then replaces it, which leaves 0
  // likes and 1 dislike.
  await ravi.post(`/comment/${id}/react`, { reaction: 'LIKE' });
  const { data } = await ravi.post(`/comment/${id}/react`, { reaction: 'DISLIKE' });
  expect(data.user.comment_reactions[id]).toBe('DISLIKE');
  expect(data.feed.comments.at(-1)).toMatchObject({ id, likes: 0, dislikes: 1 });
});

test('only the author deletes, and the replies go along', async () => {
  const comment = await say(asha, 'Oops ');
  const { data } = await ravi.post(`/story/comment/${comment.id}/reply`, { description: b64('What? ') });
  expect((await ravi.post(`/comment/${comment.id}/delete`)).httpStatus).toBe(403);
  // Asha wrote the comment but not the reply, and owning the comment gives no right over what
  // others wrote under it.
  expect((await asha.post(`/comment/reply/${data.reply.id}/delete`)).httpStatus).toBe(403);
  // A reply is no comment, whoever asks.
  expect((await ravi.post(`/comment/${data.reply.id}/delete`)).httpStatus).toBe(404);
  expect((await asha.post(`/comment/${comment.id}/delete`)).status).toBe(1);
  expect((await thread(ravi)).some(({ id }) => id === comment.id)).toBe(false);
  // Ravi's reply went with the comment, so even its own author finds nothing to react to.
  expect((await ravi.post(`/comment/reply/${data.reply.id}/react`, { reaction: 'LIKE' })).httpStatus).toBe(404);
});

test('an answer to a comment that is gone meanwhile lands under no other one', async () => {
  const gone = await say(asha, 'Too fast ');
  await asha.post(`/comment/${gone.id}/delete`);
  // This comment is the newest after the deletion. If the old id were given out again, the late
  // reply would land here.
  await say(ravi, 'Something else ');
  const late = await ravi.post(`/story/comment/${gone.id}/reply`, { description: b64('What do you mean? ') });
  expect(late.httpStatus).toBe(404);
  expect((await thread(asha)).at(-1)).toMatchObject({ description: 'Something else ', replies: [] });
});

test('a comment needs a text or an attachment', async () => {
  // Blanks alone are no text.
  const empty = await asha.post(`/story/${card}/update-comment`, { description: b64(' ') });
  expect(empty).toMatchObject({ httpStatus: 400, status: 0 });
  const attachments = [{ type: 'image', url: `${server.url}/demo/scene-sea.svg`, name: 'name_image' }];
  const { data } = await asha.post(`/story/${card}/update-comment`, { description: b64(' '), attachments });
  // The kind is sent as type and comes back as attachment_type.
  expect(data.comment.attachments).toEqual([{ attachment_type: 'image', url: attachments[0].url, name: 'name_image' }]);
});

test('one member fills no thread so far that others wait for it', async () => {
  // The same member under the second identity, to show that both draw on one allowance.
  const mask = server.client(asha.token.replace('member.', 'mask.'));
  const long = 'ऋ'.repeat(10_000);
  const write = (who: Client, text = long) => who.post(`/story/${card}/update-comment`, { description: b64(text) });
  // The two identities take turns with 17 comments each. Together these 34 make 340,000
  // characters, which still fit.
  for (let n = 0; n < 34; n++) expect((await write(n % 2 ? asha : mask)).status).toBe(1);
  // Another 10,000 characters are too many, whichever identity sends them.
  for (const who of [asha, mask]) expect((await write(who)).error?.message).toContain('no room for more');
  // The limit is the member's and not the thread's, so Ravi can still write.
  expect(await say(ravi, long)).toMatchObject({ description: long });

  const { id } = (await thread(asha)).find(({ description }) => description === long)!;
  // Deleting gives the room back, and a comment of the same length fits again.
  await asha.post(`/comment/${id}/delete`);
  expect(await say(asha, long)).toMatchObject({ description: long });

  // What reads longer than it is stored counts as it reads.
  const links = `${server.url}/ `.repeat(800);
  // These answers are not checked, as the room may run out on the way; only the request after them
  // has to be refused.
  for (let n = 0; n < 40; n++) await write(ravi, links);
  expect((await write(ravi, links)).error?.message).toContain('no room for more');
});
