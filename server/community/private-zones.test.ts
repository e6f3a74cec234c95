/*
 * Plays four members against a test server to check what leaves a private zone. The first test
 * fills a zone with a secret word, lets two outsiders send many requests and looks for that word
 * in the answers. The second tries to repost a zone's card as different members. Both use the
 * server and sign-ins from beforeAll, so what the first leaves behind is still there in the
 * second.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';
import { askEverything } from '../test-walk.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let [tara, rahul, chitra, noor]: Client[] = [];
let [taraId, rahulId, chitraId]: string[] = [];

beforeAll(async () => {
  server = await openTestServer();
  [tara, rahul, chitra, noor] = await Promise.all(['tara', 'rahul', 'chitra', 'noor'].map(server.signIn));
  [taraId, rahulId, chitraId] = await Promise.all(
    [tara, rahul, chitra].map(async who => (await who.get('/me/profile')).data.id),
  );
});
afterAll(() => server.close());

test('what is said in a private zone reaches no stranger, nor who was removed, and neither changes it', async () => {
  const secret = 'Xyzzy';
  const said = b64(secret);
  const tags = [{ hashtag: b64('design'), language: 'english' }];
  const body = { name: said, description: said, work_hashtags: tags };
  const zone_id: string = (await tara.post('/zone/create', body)).data.zone.id;
  await tara.post(`/zone/${zone_id}/invite`, { invite_members: { users: [rahulId, chitraId] } });

  // Returns the card as the first one in Tara's feed, so each call has to finish before the next
  // starts. Side by side, two calls could pick up the same card.
  const publish = async (kind: string, more = {}) => {
    await tara.post(`/story/${kind}/create`, { title: said, description: said, hashtags: tags, zone_id, ...more });
    return (await tara.get('/me/feed?page=1')).data.stories[0].feed;
  };
  const post = await publish('post');
  const poll = await publish('poll', { type: 'poll', options: [said] });
  const question = await publish('poll', { type: 'recommend' });
  const review = await publish('review');
  await chitra.post(`/story/${post.id}/comment`, { description: b64('I was here') });
  const { comment } = (await rahul.post(`/story/${post.id}/update-comment`, { description: said })).data;
  const { reply } = (await rahul.post(`/story/comment/${comment.id}/reply`, { description: said })).data;
  const answered = (await rahul.post(`/story/poll/${question.id}/add/recommendation`, { recommendation: said })).data;
  const message = (await tara.post(`/zone/${zone_id}/send/message`, { message: said })).data.id;
  const meeting = { user_ids: [rahulId], host_user_id: taraId, zone_id, topic: secret };
  const { start_url } = (await tara.post('/zone/create_meeting', meeting)).data;

  // Chitra is removed after she has commented on the post. The next comment carries the secret and
  // mentions her, so it concerns her twice, as an earlier commenter and by name, and still must
  // not reach her.
  await tara.post(`/zone/${zone_id}/remove/members`, { members: [chitraId] });
  await rahul.post(`/story/${post.id}/comment`, { description: b64(`${secret} @[${chitraId}]`) });
  const everything = async () => {
    const cards = [post, poll, question, review].map(({ id }) => tara.get(`/feed/story/${id}`));
    const about = [`/zone/${zone_id}`, `/zone/${zone_id}/mentors`].map(path => tara.get(path));
    return Promise.all([...cards, ...about, tara.post(`/zone/${zone_id}/messages`)]);
  };
  const before = await everything();
  const ids = [zone_id, post.id, poll.id, question.id, review.id, comment.id, reply.id, message, taraId];
  for (const outsider of [noor, chitra]) {
    const answers = await askEverything(outsider, ids, [
      [/influencers hashtag$/, b64('design')],
      [/ hashtag$/, 'design'],
      [/util\/search\/(people|hashtags) search_string$/, said],
      [/ (search_string\w*|s)$/, secret],
      [/ poll_option_id$/, answered.feed.options[0].id],
      [/ zone_id$/, zone_id],
      [/ (post_id|original_story_id)$/, post.id],
      [/ review_id$/, review.id],
      [/ percentage$/, 5],
      [/ start_url$/, start_url],
      [/ participants$/, [{ email: 'rahul@example.org' }]],
      [/ (users|members|user_ids)$/, [rahulId]],
      [/ member$/, rahulId],
      [/ invite_members$/, { users: [chitraId] }],
      [/ role$/, ['LEADER']],
      [/ chat_messages$/, [message]],
      [/ in_reply_to$/, message],
      [/ reaction$/, 'LIKE'],
      [/ channel$/, 'email'],
      [/hashtags$/, tags],
      [/ (title|description|message|recommendation)$/, b64('Let me in')],
      [/ page_size$/, 500],
      [/ group_type$/, 'WORK'],
      [/ filter_by$/, 'POPULAR'],
    ]);
    // Without this the next check could pass just because the requests were refused or malformed.
    // The JSON of an answer starts at its first brace, and more than 50 answers must have status
    // 1.
    expect(answers.filter(answer => JSON.parse(answer.slice(answer.indexOf('{'))).status === 1).length).toBeGreaterThan(
      50,
    );
    // The walk itself sends the secret in searches, so an answer that only repeats the search
    // counts as a leak too. Comparing with an empty list makes a failure show the answers
    // concerned.
    expect(answers.filter(answer => answer.includes(secret))).toEqual([]);
  }
  expect(await everything()).toEqual(before);
});

test('only who leads a private zone shares its cards with everybody, and not as a mask', async () => {
  const { id } = (await tara.post('/zone/create', { name: b64('Backstage') })).data.zone;
  await tara.post(`/zone/${id}/invite`, { invite_members: { users: [rahulId, chitraId] } });
  await tara.post(`/zone/${id}/update/member/role`, { member: rahulId, role: ['LEADER'] });
  await tara.post('/story/post/create', { title: b64('For us alone'), zone_id: id });
  const [{ feed }] = (await tara.get(`/zone/${id}/timeline`)).data;
  // Rahul's mask, by the same sign-in with another prefix on the token. He leads the zone, so the
  // mask is refused for being a mask and not for lacking the role.
  const mask = server.client(rahul.token.replace('member.', 'mask.'));

  const shares = { title: b64('For us alone'), original_story_id: feed.id };
  for (const [who, may] of [
    [chitra, false],
    [mask, false],
    [rahul, true],
    [tara, true],
  ] as const) {
    expect((await who.get(`/feed/story/${feed.id}`)).data.user.shareable).toBe(may);
    expect((await who.post('/story/post/create', shares)).httpStatus).toBe(may ? 200 : 403);
  }
  // What was shared may go on, but not what its author has written since for the zone.
  const title = b64('For us alone, at nine');
  await tara.post(`/story/${feed.id}/edit`, { title, description: '' });
  expect((await chitra.post('/story/post/create', { ...shares, title })).httpStatus).toBe(403);

  await tara.post(`/zone/${id}/update`, { content_sharable: false });
  // Leading the zone isn't enough: Tara could share this card a moment ago, but the zone's setting
  // now forbids it.
  expect((await tara.get(`/feed/story/${feed.id}`)).data.user.shareable).toBe(false);
  // These two are the copies by Rahul and Tara. The original stays in the zone, and the refused
  // attempts left nothing that Noor can find.
  expect((await noor.post('/story/search', { search_string: 'for us alone' })).data.stories).toHaveLength(2);
});
