/*
 * Runs a test server and sends it texts at the very edge of each limit, then enough heavy cards
 * and comments to strain the lists. The members, card, question, chat and zone made in `beforeAll`
 * are shared, and what one test stores stays for the next. The last test therefore goes last: it
 * floods the shared card and question, and its count of comments includes those the earlier tests
 * left behind.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { allCards, b64, openTestServer } from '../test-server.ts';
import type { Answer, Client } from '../test-server.ts';

let server: Awaited<ReturnType<typeof openTestServer>>;
let [tara, rahul]: Client[] = [];
let [rahulId, card, question, chat, zone]: string[] = [];

beforeAll(async () => {
  server = await openTestServer();
  [tara, rahul] = await Promise.all(['tara', 'rahul'].map(server.signIn));
  rahulId = (await rahul.get('/me/profile')).data.id;
  // The new card's id is read from the front of the member's own feed, not from the answer. So
  // calls must follow one another: two at once could both pick up the same card.
  const publish = async (path: string, more = {}) => {
    await tara.post(path, { title: b64('How long is long?'), hashtags: [], ...more });
    return (await tara.get('/me/feed')).data.stories[0].feed.id;
  };
  card = await publish('/story/post/create');
  question = await publish('/story/poll/create', { type: 'recommend' });
  chat = (await tara.post('/get/chat/user', { to_user: rahulId })).data.id;
  zone = (await tara.post('/zone/create', { name: b64('Short') })).data.zone.id;
});
afterAll(() => server.close());

/**
 * Spelled out here, so a change to the wording the member sees fails these tests.
 */
const tooLong = 'Oops, sorry! You exceeded the allowed text content limit';

// Each row holds a function because the table is built before `beforeAll` has run: `tara`, `card`
// and the others are read only when the request is sent. The comment and the message get a space
// at the end, which must not count: 10,000 letters and the space still pass. City and feedback go
// as plain text, not Base64.
test.each<[string, number, (text: string) => Promise<Answer>]>([
  ['a title', 3000, text => tara.post('/story/post/create', { title: b64(text) })],
  ['a description', 3000, text => tara.post('/story/post/create', { title: b64('x'), description: b64(text) })],
  ['an edited title', 3000, text => tara.post(`/story/${card}/edit`, { title: b64(text), description: '' })],
  ['an option', 200, text => tara.post('/story/poll/create', { title: b64('x'), type: 'poll', options: [b64(text)] })],
  ['an answer', 3000, text => rahul.post(`/story/poll/${question}/add/recommendation`, { recommendation: b64(text) })],
  ['a comment', 10_000, text => tara.post(`/story/${card}/update-comment`, { description: b64(text + ' ') })],
  ['a message', 10_000, text => tara.post(`/chat/${chat}/send/message`, { message: b64(text + ' ') })],
  ['a name', 200, text => tara.post('/user/profile/update', { name: b64(text) })],
  ['a place', 200, text => tara.post('/user/location/update', { city: text })],
  ['a zone’s name', 200, text => tara.post(`/zone/${zone}/update`, { name: b64(text) })],
  ['a zone’s description', 3000, text => tara.post(`/zone/${zone}/update`, { description: b64(text) })],
  ['feedback', 3000, text => tara.post('/user/feedback', { feedback_type: 'BUG', feature: 'home', feedback: text })],
])('%s of more than %i characters is refused in words', async (_what, longest, send) => {
  // This letter is one character but three bytes in UTF-8, so 3000 of them are 9000 bytes. A limit
  // counted in bytes would refuse them.
  expect((await send('क'.repeat(longest))).error).toBeUndefined();
  expect((await send('क'.repeat(longest + 1))).error?.message).toBe(tooLong);
});

test('a mention counts as the name that stands there, and more than twenty are too many', async () => {
  const mention = `@[${rahulId}] `;
  const name = '@Rahul Marathe ';
  const say = (text: string) => tara.post(`/story/${card}/update-comment`, { description: b64(text) });
  // The same member is mentioned each time, so mentions are counted one by one, not by different
  // members.
  expect((await say(mention.repeat(20))).status).toBe(1);
  expect((await say(mention.repeat(21))).error?.message).toContain('20 members');
  // `name` has 15 characters with its sign and space, so 9,986 letters follow the mention and
  // pass, while 9,987 are refused. The mention thus takes up 14 of the 10,000: the name and the
  // space, without the @ sign.
  expect((await say(mention + 'x'.repeat(10_000 - name.length + 1))).status).toBe(1);
  expect((await say(mention + 'x'.repeat(10_000 - name.length + 2))).error?.message).toBe(tooLong);
});

test('names and file names lose the characters that turn a line round', async () => {
  // Shown on a screen, the part after the turning character runs backwards, and the name reads as
  // holidayexe.jpg.
  const turned = 'holiday\u202egpj.exe';
  await tara.post('/user/profile/update', { name: b64('Tara \u2067\u202dFernandes') });
  expect((await tara.get('/me/profile')).data.name).toBe('Tara Fernandes');
  const attachments = [{ type: 'file', url: `${server.url}/demo/ride-plan.pdf`, name: turned }];
  const { data } = await tara.post(`/story/${card}/update-comment`, { attachments });
  expect(data.comment.attachments[0].name).toBe('holidaygpj.exe');
});

test('neither the heaviest cards of one member nor thousands of comments keep the others from their lists', async () => {
  // Writes 3000 comments in one statement, past the request handling, as posting them singly would
  // be slow. The `?` marks are filled in the order card, parent, author; a null parent puts them
  // directly under the question.
  const agree = (answered: string | null) =>
    server.rows(
      `WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 3000)
        INSERT INTO comments (card_id, parent_id, author_id, description, created_at) SELECT ?, ?, ?, '+1', n FROM numbers`,
      [question, answered, rahulId],
    );
  agree(null);
  agree((await tara.post(`/story/${question}/update-comment`, { description: b64('Say +1') })).data.comment.id);
  // Each comment repeats its own number, which later tells which one is last. They have 6,000
  // characters up to number 9 and 9,000 from 10 on, together 510,000.
  for (let n = 0; n < 60; n++) {
    await tara.post(`/story/${card}/update-comment`, { description: b64(`${n} `.repeat(3000).slice(0, 10_000)) });
  }
  await rahul.post('/user/hashtags/follow', { hashtags: [{ hashtag: b64('food') }] });
  const before = (await rahul.get('/util/hashtags/feed?hashtag=food')).data.stories.length;
  const text = 'क'.repeat(2900);
  const attachments = Array(20).fill({ type: 'file', url: `${server.url}/demo/ride-plan.pdf`, name: 'क'.repeat(200) });
  const hashtags = ['food', ...Array.from({ length: 29 }, (_, n) => `${n}${'क'.repeat(90)}`)].map(tag => ({
    hashtag: b64(tag),
  }));
  // One such card is already heavier than the 300,000 bytes allowed below: 17,400 for title and
  // description, 104,400 for twelve answers, 130,500 for five comments and 72,000 for the file
  // names.
  for (let n = 0; n < 12; n++) {
    const words = { title: b64(`Heavy ${n} ${text}`), description: b64(text), attachments, hashtags };
    await tara.post('/story/poll/create', { ...words, type: 'recommend' });
    const { id } = (await tara.get('/me/feed?page_size=1')).data.stories[0].feed;
    for (let answer = 0; answer < 12; answer++)
      await tara.post(`/story/poll/${id}/add/recommendation`, { recommendation: b64(`${answer} ${text}`) });
    for (let comment = 0; comment < 5; comment++)
      await tara.post(`/story/${id}/update-comment`, { description: b64(text.repeat(3)), attachments });
  }

  const weight = (data: unknown) => Buffer.byteLength(JSON.stringify(data));
  // What has no room isn't put together either: it would take as long as if it were shown.
  const written = vi.spyOn(JSON, 'stringify');
  // The spy still calls the real function and notes what it returns, which works because the
  // server runs in this same process. `stringify` may return undefined, hence the empty text in
  // the filter.
  await rahul.get('/util/hashtags/feed?hashtag=food');
  const longest = written.mock.results.filter(({ value }) => Buffer.byteLength(value ?? '') > 50_000);
  expect(longest.length).toBeLessThan(6);
  // Restored before `weight` is used, as that calls `stringify` too.
  written.mockRestore();
  expect(weight((await rahul.get('/me/feed?page_size=200')).data)).toBeLessThan(300_000);
  const food = (await rahul.get('/util/hashtags/feed?hashtag=food')).data;
  expect(weight(food)).toBeLessThan(300_000);
  expect(food.stories.length).toBeGreaterThanOrEqual(before);
  const cards = await allCards(rahul);
  // What a page has no room for must still be reachable: the twelve heavy cards turn up when the
  // feed is read through.
  expect(cards.filter(({ feed }) => feed.title.startsWith('Heavy')).length).toBe(12);

  const { feed } = cards.find(item => item.feed.id === card)!;
  // The loop wrote exactly 60, so going above that takes the comments of the earlier tests.
  expect(feed.comments.length).toBeGreaterThan(60);
  expect(feed.latest_comments.at(-1)!.description).toMatch(/^59 /);
  const { comments } = (await rahul.get(`/feed/story/${card}`)).data.feed;
  expect(comments.at(-1).description.length).toBeGreaterThan(5000);
});
