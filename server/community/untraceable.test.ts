/*
 * Sends the same requests to test servers while the wearer of a mask, or the person beside it,
 * varies, and expects equal results. The first test gathers texts: what noor hears, what the
 * server prints and what requests answer, in a fixed order, since two runs are compared by
 * position. The second gathers work: it logs database statements, row counts, channels and printed
 * lines for single requests. A mask is the member's own token with another prefix.
 */
import { expect, test, vi } from 'vitest';
import { Database } from '../data/database.ts';
import type { Values } from '../data/database.ts';
import { Afterwards } from '../realtime/afterwards.ts';
import { Channels } from '../realtime/channels.ts';
import { b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';
import { askEverything, listen, withoutChance } from '../test-walk.ts';

type Server = Awaited<ReturnType<typeof openTestServer>>;

/*
 * Two members are alike in what a mask shows and different in everything else. The same day is lived twice, under a
 * mask that belongs first to one of them and then to the other. Whatever somebody else can ask, hear or count has to
 * be the same both times: else it would tell whose mask it is.
 */
test.each([
  ['while both are members', undefined],
  ['once one of them is suspended', 'suspended'],
  ['once one of them has left', 'deleted'],
  ['once one of them was taken out of the zone', 'outside'],
])('nothing tells whose mask it is %s', async (_when, status) => {
  const [first, second] = await Promise.all([0, 1].map(owner => dayUnderMask(owner, status)));
  // An empty walk would make the comparison pass without testing anything; the name has to turn up
  // often, too, or the mask was hardly asked about.
  expect(first.length).toBeGreaterThan(500);
  expect(first.filter(answer => answer.includes('Paper Lantern')).length).toBeGreaterThan(50);
  first.forEach((answer, n) => expect(second[n]).toBe(answer));
});

const tags = [{ hashtag: b64('lanterns'), hashtag_type: 'life', language: 'english' }];

/**
 * Lives one day and returns the texts to compare. The owner is 0 for wanda or 1 for zelda.
 * Members, cards and messages are made one after another, so that they get the same numbers in
 * both runs.
 */
async function dayUnderMask(owner: number, status?: string): Promise<string[]> {
  const server = await openTestServer();
  const noor = await server.signIn('noor');
  const wanda = await addMember(server, 'wanda');
  // Stands between the two in every order that follows from their numbers.
  const yara = await addMember(server, 'yara');
  const both = [wanda, await addMember(server, 'zelda')];
  const idOf = async (who: Client): Promise<string> => (await who.get('/me/profile')).data.id;
  const ids = await Promise.all([noor, ...both].map(idOf));
  const leader = await idOf(yara);
  const mask = server.client(both[owner].token.replace('member.', 'mask.'));
  await mask.post('/user/profile/update', { name: b64('Paper Lantern'), profile_image: `${server.url}/masks/07.png` });

  const zone_id = (await noor.post('/zone/create', { name: b64('Lanterns'), work_hashtags: tags })).data.zone.id;
  await noor.post(`/zone/${zone_id}/invite`, { invite_members: { users: [...ids.slice(1), leader] } });
  // Wanda leads the zone and is followed by noor, zelda neither: two more differences that must
  // not show through the mask.
  for (const member of [ids[1], leader]) {
    await noor.post(`/zone/${zone_id}/update/member/role`, { member, role: ['LEADER'] });
  }
  await noor.post(`/zone/${zone_id}/${ids[1]}/follow`);
  // Creates a card and returns its id as noor's search finds it under the title. The extra fields
  // come last and replace the usual ones, as the hashtags of Glow do.
  const publish = async (as: Client, kind: string, title: string, more: object = {}) => {
    expect((await as.post(`/story/${kind}/create`, { title: b64(title), hashtags: tags, ...more })).status).toBe(1);
    return (await noor.post('/story/search', { search_string: title })).data.stories[0].feed.id as string;
  };
  for (const who of both) await publish(who, 'post', 'In my own name', { zone_id });
  for (const title of ['Wick', 'Wax']) await publish(yara, 'post', title);
  const [lamp, question, rating] = [
    await publish(noor, 'post', 'Lamp'),
    await publish(noor, 'poll', 'Which oil?', { type: 'recommend' }),
    await publish(noor, 'review', 'How bright?'),
  ];
  const glow = await publish(mask, 'post', 'Glow', { zone_id, hashtags: [...tags, { hashtag: b64('allfollowers') }] });
  // Noor's three cards stand first and the mask's from index 3 on; the slice further down relies
  // on it.
  const cards = [
    ...[lamp, question, rating, glow],
    await publish(mask, 'poll', 'Red or gold?', { type: 'poll', options: [b64('Red'), b64('Gold')], zone_id }),
    await publish(mask, 'review', 'My lantern', { type: 'give_feedback', percentage: 9 }),
    await publish(mask, 'post', 'Lamp', { original_story_id: lamp }),
  ];
  const { id: chat } = (await mask.post('/get/chat/user', { to_user: ids[0] })).data;

  // What the mask showed when it was saved stays when one of the two changes.
  await wanda.post('/user/location/update', { country: 'Portugal', city: 'Lisboa' });
  await wanda.post('/user/profile/update', { gender: b64('male') });
  await noor.post('/user/hashtags/follow', { hashtags: tags });

  const phone = await listen(server.url, noor, cards, zone_id);
  const { comment } = (await mask.post(`/story/${lamp}/update-comment`, { description: b64('Hello') })).data;
  const { reply } = (await mask.post(`/story/comment/${comment.id}/reply`, { description: b64('Again') })).data;
  await mask.post(`/story/poll/${question}/add/recommendation`, { recommendation: b64('Sesame') });
  await mask.post('/story/review/response/create', { review_id: rating, percentage: 3, description: b64('Dim') });
  await mask.post(`/story/${lamp}/like`);
  await mask.post('/user/hashtags/follow', { hashtags: tags });
  await mask.post(`/zone/${zone_id}/${leader}/follow`);
  await mask.post(`/chat/${chat}/send/message`, { message: b64('Boo') });
  await mask.post(`/zone/${zone_id}/send/message`, { message: b64('Who has matches?') });
  // The owner changes in the own name what the mask has written.
  await both[owner].post(`/story/${glow}/edit`, { title: b64(`Glow for @[${ids[0]}]`), description: b64('') });
  const heard = await phone.end();

  // Strikes wanda in both runs: in the first she wears the mask, in the second she is only the
  // other one. Listening is over by then, so the change itself isn't among what was heard.
  if (status === 'outside') await noor.post(`/zone/${zone_id}/remove/members`, { members: [ids[1]] });
  else if (status) server.rows('UPDATE members SET status = ? WHERE id = ?', [status, ids[1]]);
  // Somebody else under a mask, too.
  const other = server.client(yara.token.replace('member.', 'mask.'));
  const maskId = (await noor.get(`/feed/story/${glow}`)).data.feed.user.id;
  const named = [...cards.slice(3), comment.id, reply.id, zone_id, chat, maskId, ...ids.slice(1), leader];
  // Whoever is named twice in a text hears of it once.
  for (const id of ids) {
    // Each round names noor, the mask and one of noor, wanda and zelda. With wanda as the owner
    // the second round names mask and owner together, with zelda the third; what noor gets to see
    // must be the same.
    await yara.post(`/story/${lamp}/comment`, { description: b64(`@[${ids[0]}] @[${maskId}] @[${id}]`) });
  }
  const { id: talk } = (await other.post('/get/chat/user', { to_user: maskId })).data;
  await other.post(`/chat/${talk}/send/message`, { message: b64('Paper Lantern?') });
  // Asked as yara's mask, so that another mask's view is compared too. The requests run together,
  // but Promise.all keeps the order of the paths.
  const read = ['/chat/new/list', `/feed/story/${glow}`, `/user/${maskId}/info`].map(path => other.get(path));
  const seen = (await Promise.all(read)).map(answer => JSON.stringify(answer));
  // Wherever a field can name somebody it names the mask, so that the answers deal with it. A text
  // ending in influencers hashtag fits the first two patterns; the narrower one stands first.
  const answers = await askEverything(noor, named, [
    [/influencers hashtag$/, b64('lanterns')],
    [/ hashtag$/, 'lanterns'],
    [/ (to_user|member)$/, maskId],
    [/ (members|users|user_ids)$/, [maskId]],
    [/ invite_members$/, { users: [maskId] }],
    [/ zone_id$/, zone_id],
    [/ (post_id|review_id)$/, glow],
    [/ reaction$/, 'LIKE'],
    [/ role$/, ['LEADER']],
    [/hashtags$/, tags],
    [/ (title|description|message|recommendation|name)$/, b64(`Dear @[${maskId}]`)],
    [/ page_size$/, 200],
    [/ group_type$/, 'LIFE'],
    [/ filter_by$/, 'POPULAR'],
  ]);
  await server.close();
  return withoutChance(server.url, [
    ...server.printed.filter(line => /Lantern/.test(line)),
    ...heard,
    ...seen,
    ...answers,
  ]);
}

/*
 * Time tells as well: whoever sends the same request often enough sees whether the server had one more member to tell. So for an
 * answer it has to do the same, whoever wears the mask.
 */
test('no answer takes longer because of who wears a mask', async () => {
  const waiting: (() => void)[] = [];
  // Holds back work meant for after the answer, so that it doesn't mix with what is measured for a
  // request. The method is replaced on the prototype before the server opens.
  const afterwards = vi.spyOn(Afterwards.prototype, 'add').mockImplementation((_name, work) => void waiting.push(work));
  const server = await openTestServer();
  const noor = await server.signIn('noor');
  const both = [await addMember(server, 'wanda'), await addMember(server, 'zelda')];
  const ids = await Promise.all(both.map(async who => (await who.get('/me/profile')).data.id));
  const mask = server.client(both[0].token.replace('member.', 'mask.'));
  await mask.post('/user/profile/update', { name: b64('Paper Lantern'), profile_image: `${server.url}/masks/07.png` });
  for (const title of ['Glow', 'Gleam']) await mask.post('/story/post/create', { title: b64(title), hashtags: [] });
  // The feed has the newest card first: Gleam, published after Glow, is at index 0.
  const [gleam, glow] = (await noor.get('/me/feed')).data.stories.map((item: any) => item.feed); // eslint-disable-line @typescript-eslint/no-explicit-any
  const maskId = glow.user.id;
  const chat = (await noor.post('/get/chat/user', { to_user: maskId })).data.id;
  for (const who of both) await who.post('/me/device/register', { device_id: who.token });

  /** All that the server does for a request, without the values. */
  const workOf = async (request: Promise<{ status: number }>) => {
    // The request is already under way when this runs. No await may stand before the spies, or its
    // first statements could slip by unseen. Requests are measured one at a time, as the spies
    // catch other requests' work as well.
    const work: unknown[] = [];
    const spies = (['all', 'one', 'run'] as const).map(way => {
      // Taken before the spy replaces it, or the replacement would call itself without end.
      const original = Database.prototype[way] as (sql: string, values?: Values) => unknown;
      return vi.spyOn(Database.prototype, way).mockImplementation(function (this: Database, sql, values) {
        const result = original.call(this, sql, values);
        // A list of three rows is logged as 3, an update by the number of rows it changed. Values
        // stay out: ids can differ between the requests compared, and that is no difference in
        // work.
        work.push([sql, Array.isArray(result) ? result.length : (result as { changes?: number } | undefined)?.changes]);
        return result as never;
      });
    });
    const sent = vi.spyOn(Channels.prototype, 'send');
    const printed = server.printed.length;
    expect((await request).status).toBe(1);
    work.push(
      sent.mock.calls.map(([channels]) => channels.length),
      server.printed.length - printed,
    );
    for (const spy of [...spies, sent]) spy.mockRestore();
    return work;
  };
  const cardIn = async (members: string[]) => {
    const zone_id = (await noor.post('/zone/create', { name: b64('Lamps') })).data.zone.id;
    await noor.post(`/zone/${zone_id}/invite`, { invite_members: { users: members } });
    await noor.post('/story/post/create', { title: b64('Lamp'), zone_id });
    return (await noor.get(`/zone/${zone_id}/timeline`)).data[0].feed.id;
  };
  // Two zones alike but for the member beside noor: wanda, who wears the mask, or zelda.
  const [withWearer, withOther] = [await cardIn([ids[0]]), await cardIn([ids[1]])];
  const edit = (card: string, title: string) =>
    noor.post(`/story/${card}/edit`, { title: b64(title), description: b64('') });
  const publish = (title: string) => noor.post('/story/post/create', { title: b64(title), hashtags: [] });
  const comment = (card: string, text: string) => noor.post(`/story/${card}/comment`, { description: b64(text) });
  // Both texts name two identities. In the first they belong to one member, in the second to two,
  // yet the work has to be equal.
  const [toWearer, toOther] = ids.map(id => `@[${maskId}] @[${id}]`);

  // Whether the one behind the mask has a phone.
  const message = () => noor.post(`/chat/${chat}/send/message`, { message: b64('Hello') });
  await message();
  const before = await workOf(message());
  server.rows('DELETE FROM devices');
  expect(await workOf(message())).toEqual(before);

  // What the mask has blocked isn't blocked by its owner.
  await mask.get(`/user/${(await noor.get('/me/profile')).data.id}/block`);
  // Only in the first zone is the owner of the named mask a member.
  expect(await workOf(edit(withWearer, `@[${maskId}]`))).toEqual(await workOf(edit(withOther, `@[${maskId}]`)));
  expect(await workOf(publish(toWearer))).toEqual(await workOf(publish(toOther)));
  // Also once the mask was told of the same before.
  for (const { id } of [glow, gleam]) await comment(id, `@[${maskId}]`);
  // Runs what was put off until now, so that the mask has been told of both cards. The splice
  // empties the list first; work added meanwhile keeps waiting.
  for (const tell of waiting.splice(0)) tell();
  expect(await workOf(comment(glow.id, toWearer))).toEqual(await workOf(comment(gleam.id, toOther)));

  await server.close();
  afterwards.mockRestore();
});

/**
 * Joins a member and fills the membership card. Wanda gets a picture and birth date of her own;
 * all others share theirs. Designation, attribute_2 and city follow from the name, as in wandapur.
 */
async function addMember(server: Server, name: string): Promise<Client> {
  const member = await server.join(`${name}@example.com`);
  const saved = await member.post('/user/membership/update', {
    name: b64(name),
    gender: b64('female'),
    membership_role: b64('alumni'),
    designation: b64(`Work of ${name}`),
    attribute_2: b64(`${name} & Sons`),
    profile_image: `${server.url}/demo/scene-${name === 'wanda' ? 'sea' : 'food'}.svg`,
    dob: name === 'wanda' ? '1970-01-01' : '1999-01-01',
  });
  expect(saved.status).toBe(1);
  await member.post('/user/location/update', { country: 'India', city: `${name}pur` });
  return member;
}
