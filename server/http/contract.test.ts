/*
 * Sends one valid request to each route and compares the answer with an agreed form. The setup
 * signs in several members and creates what the requests need, keeping the ids in a shared record.
 * Only then can the table of examples be built, because it reads those ids and the server's
 * address. The examples run in the order in which they are written, all on one server, so an
 * example may rely on what those before it have done and must leave alone what later ones need.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { routes } from '../routes/index.ts';
import { allCards, b64, openTestServer } from '../test-server.ts';
import type { Client } from '../test-server.ts';
import * as wire from '../test-shapes.ts';
import type { Shape } from '../test-shapes.ts';

/** One good request per endpoint, and the form of its answer. */
interface Example {
  /** What stands in the path: the sample of this name, unless the path says it. */
  of?: string;
  /**
   * It is put behind the question mark as it stands, so special characters must already be encoded
   * here.
   */
  query?: string;
  /**
   * Only a POST sends it; with a GET it would be ignored.
   */
  body?: object;
  /** Of `data`. */
  answer: Shape;
  /**
   * The key of the client that asks. Without it the request comes from asha, who also created the
   * zone, the cards and the chat of the setup.
   */
  as?: string;
  /** The whole answer, where it has a form of its own. */
  whole?: Shape;
}

let server: Awaited<ReturnType<typeof openTestServer>>;
/**
 * One client per signed-in member, and "nobody" for requests without a token. The keys are what an
 * example names in its `as`.
 */
const clients: Record<string, Client> = {};
/** Ids that requests need. */
const sample: Record<string, string> = {};

/**
 * The forms used most often get short names; the rarer ones are reached through wire.
 */
const { record, list, text, id, flag, count, done, told } = wire;
/**
 * Finds a story by its title and takes the first hit. The search takes the title as plain text,
 * although the requests that create a story send it in Base64. If nothing is found the result is
 * undefined, and the setup fails as soon as it asks for an id.
 */
const card = async (title: string) =>
  (await clients.asha.post('/story/search', { search_string: title })).data.stories[0];
/**
 * The answer to the creating request is not used: the card is fetched by a search, in the form in
 * which the app would see it. What stands in `more` comes last, so it can replace the empty list
 * of hashtags or add fields such as the zone.
 */
const publish = async (path: string, title: string, more = {}) => {
  await clients.asha.post(path, { title: b64(title), hashtags: [], ...more });
  return card(title);
};

/**
 * The zone and the first card carry this hashtag, and the examples for the hashtag's feed and its
 * influencers ask for it later.
 */
const designTag = [{ hashtag: b64('design'), language: 'english' }];

// The steps build on each other and therefore run one by one. The zone comes before its card, the
// card before its comment, the comment before its reply. If a step yields nothing, the next one
// usually throws on a missing field, and the tests don't start with half a sample.
beforeAll(async () => {
  server = await openTestServer();
  clients.nobody = server.client();
  for (const name of ['asha', 'ben', 'noor', 'dev']) clients[name] = await server.signIn(name);
  const { asha, ben, noor, dev } = clients;
  // These ids stand in paths and bodies later. The member dev is needed only as a client, for the
  // quiz cards, and so has no id here.
  for (const name of ['asha', 'ben', 'noor']) sample[name] = (await clients[name].get('/me/profile')).data.id;
  const { data } = await asha.post('/zone/create', {
    name: b64('Forms'),
    description: b64('x'),
    work_hashtags: designTag,
  });
  sample.zone = data.zone.id;
  // The zone needs others in it: ben is made a leader in the next step, so that he can be
  // followed, and noor is removed by an example near the end of the zone requests.
  await asha.post(`/zone/${sample.zone}/invite`, { invite_members: { users: [sample.ben, sample.noor] } });
  await asha.post(`/zone/${sample.zone}/update/member/role`, { member: sample.ben, role: ['LEADER'] });
  const open = (await asha.post('/zone/all/public', { s: '' })).data;
  // A public zone that asha hasn't joined, since the examples let her join it and then leave it
  // again. Her own zone wouldn't do, because the requests that come later still need her in it.
  sample.open = open.find((tile: { is_member: boolean }) => !tile.is_member).zone.id;

  const post = await publish('/story/post/create', 'A form', { hashtags: designTag });
  // A card has two ids. The one inside `feed` belongs to the story and stands in the paths under
  // /story; the outer one belongs to the entry in the feed, which is what /feed/:entry/delete
  // expects. Mixing them up would address something else.
  [sample.card, sample.entry] = [post.feed.id, post.id];
  // Pinning is asked for together with a zone, so it needs a card that was published in that zone.
  sample.inZone = (await publish('/story/post/create', 'A form in a zone', { zone_id: sample.zone })).feed.id;
  // This one exists to be deleted. Were the example to delete the first card instead, the hashtag
  // list that is asked of it further down would have no story left.
  sample.lost = (await publish('/story/post/create', 'A lost form')).feed.id;
  const poll = await publish('/story/poll/create', 'Which form?', {
    options: [b64('This'), b64('That')],
    type: 'poll',
  });
  // A vote names the option and not the poll, so one option is enough.
  sample.option = poll.feed.options[0].id;
  // A question without options of its own: the examples answer it with a comment and add a
  // recommendation to it.
  sample.question = (await publish('/story/poll/create', 'What form?', { type: 'recommend' })).feed.id;
  // Asha publishes the rating and ben answers it, which is why that example runs as ben.
  sample.rating = (await publish('/story/review/create', 'How is the form?')).feed.id;
  const feed = await allCards(asha);
  // Discovery cards come from the demo data and can't be published here, so one is taken from the
  // feed. If the feed had none, the setup would stop at this line.
  sample.discovery = feed.find(({ feed }) => feed.type === 'Story.Discover')!.feed.id;
  const showcase = feed.find(({ feed }) => feed.type === 'Story.Article')!;
  // If the card is itself a copy, the id of its original is kept, as the request sends it under
  // the name original_story_id. Otherwise the card's own id serves. The title goes with it because
  // that request repeats it.
  [sample.showcase, sample.showcaseTitle] = [showcase.feed.original_story_id ?? showcase.feed.id, showcase.feed.title];
  // Comments and replies take the same body and differ only in where they are sent, so one helper
  // serves both. It returns the data of the answer, from which the caller takes the comment or the
  // reply.
  const say = async (to: string) => (await asha.post(to, { description: b64('Yes') })).data;
  sample.comment = (await say(`/story/${sample.card}/update-comment`)).comment.id;
  sample.reply = (await say(`/story/comment/${sample.comment}/reply`)).reply.id;

  sample.chat = (await asha.post('/get/chat/user', { to_user: sample.ben })).data.id;
  // This message and the one in the zone are first answered with in_reply_to and deleted
  // afterwards. The other way round the reply would refer to something that is gone.
  sample.message = (await asha.post(`/chat/${sample.chat}/send/message`, { message: b64('Hi') })).data.id;
  sample.zoneMessage = (await asha.post(`/zone/${sample.zone}/send/message`, { message: b64('Hi') })).data.id;
  const meeting = { user_ids: [sample.ben], host_user_id: sample.asha, zone_id: sample.zone };
  // The address that the meeting returns is sent on as start_url when the mail is asked for. A
  // made-up address would test less, since this one has the shape that the server itself hands
  // out.
  sample.link = (await asha.post('/zone/create_meeting', meeting)).data.join_url;
  // What the steps above and the demo data have left for asha. An empty list would fail right
  // here, at the first entry.
  sample.notification = (await asha.get('/me/notification/list')).data.notifications[0].id;
  sample.flashCard = (await asha.post('/flash_cards/list')).data[0].cards[0].id;
  // Asked as dev, because the examples also list and answer the quiz cards as dev. The id must be
  // one that this member is shown.
  sample.quizCard = (await dev.post('/qcard/list')).data.qcards[0].id;
  await ben.post(`/zone/${sample.open}/join`);
  await noor.get(`/zone/${sample.zone}`);
});
afterAll(() => server.close());

const tags = [{ hashtag: b64('forms'), language: 'english' }];
/**
 * The smallest full card, as the app sends it: the empty description is an encoded empty text, and
 * target_values is an empty text where everyone is addressed. Polls and reviews spread it and add
 * their own fields.
 */
const newCard = {
  title: b64('New'),
  description: b64(''),
  target_method: 'everyone',
  attachments: [],
  hashtags: tags,
  target_values: '',
};
/**
 * The same body does for comments, replies and answers to a story.
 */
const remark = { attachments: [], description: b64('So it is') };
const tagLists = record({ work_tags: list(wire.tag), life_tags: list(wire.tag) });
const untitled = record({ uncategoriesed_tags: list(wire.tag) });
/**
 * A reaction to a comment and one to a reply are answered alike, with all the comments of the
 * story and the state of the viewer, so both share this form.
 */
const reacted = record({ feed: record({ comments: list(wire.comment) }), user: wire.viewerState });
/**
 * The search sorts its hits by the field in which they were found, with one list for each.
 */
const directory = {
  users: list(wire.person),
  name: list(wire.person),
  company_name: list(wire.person),
  designation: list(wire.person),
  location: list(wire.person),
};
/**
 * Built from the keys above, so that the search inside a zone has exactly the same lists and only
 * the form of the people differs: `name: list(wire.person)` becomes `name: list(wire.guest)`. A
 * list added to the directory is then expected in both answers.
 */
const guests = Object.fromEntries(Object.keys(directory).map(name => [name, list(wire.guest)]));
/**
 * The search within a zone gets this text as it is. The example for the general search replaces it
 * with the same word in Base64, so the two cover both ways of writing it.
 */
const people = { search_string: 'harbour', page: 1 };
const two = { search_string_1: 'b', search_string_2: 'a', page: 1 };
/**
 * Some parts are null on purpose: a place doesn't always have a state or a sublocality, and the
 * request has to be accepted without them.
 */
const place = { country: 'India', state: null, city: 'Pune', sublocality: null, name: 'Pune', components: {} };
/**
 * The picture travels as bare Base64, with its type in a field beside it and not in front of the
 * data.
 */
const photo = {
  data: 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  mimetype: 'image/png',
};

/**
 * A function and not a constant, because the samples and the server are set only in beforeAll; a
 * table built while the module loads would fail at server.url. The order of the entries is the
 * order of the requests. A member is blocked and then unblocked, a reply goes before the comment
 * it belongs to, followers are listed between follow and unfollow, and the logout stands last,
 * since after it asha's token would no longer serve the others.
 */
const examples = (): Record<string, Example> => ({
  'GET /util/get-config/merrow': {
    as: 'nobody',
    answer: record({
      company_name: text,
      android_url: text,
      ios_url: text,
      languages: list(text),
      mobile_number_validation: flag,
      multiple_memberships_enabled: flag,
      show_extra_fields: flag,
      welcome_note: flag,
      share_message: text,
    }),
  },
  'GET /util/get/onboarding/labels/MERROW': {
    as: 'nobody',
    answer: record({ roles: list(wire.anything), fields: wire.tableOf(list(wire.anything)) }),
  },
  'GET /util/get/labels/:language': { as: 'nobody', of: 'hindi', answer: wire.tableOf(wire.tableOf(wire.anything)) },
  'GET /flash/init': { as: 'nobody', answer: record({ mixpanel_token: text }) },
  'POST /user/invite/request': {
    as: 'nobody',
    body: { user_name: '+91-9876543210', data: 'app' },
    answer: record({ data: record({ is_user_exists: flag, is_profile_complete: flag }) }),
  },
  'POST /user/forgot/code': { as: 'nobody', body: { user_name: 'ben@example.org' }, answer: told },
  'POST /user/login': {
    as: 'nobody',
    body: { user_name: 'ben@example.org', code: 'merrow' },
    answer: record({ token: text, is_first_time: flag, is_profile_complete: flag }),
  },
  'GET /user/token/validate': { answer: record({ user: flag }) },

  'GET /me/profile': { answer: wire.profile },
  'POST /user/profile/validate': {
    body: { gender: 'female', attribute_1: '1950' },
    answer: record({ validation: flag, message: text }),
  },
  'POST /user/membership/update': {
    as: 'noor',
    body: { name: b64('Noor'), designation: b64('Librarian') },
    answer: done,
  },
  'POST /me/system/card/clear': { answer: wire.anything, whole: record({ status: wire.oneOf(1) }) },
  'POST /user/profile/update': {
    body: { name: b64('Asha Menon'), city: 'Bengaluru' },
    answer: record({ user: record({ avatar_name: text }) }),
  },
  'POST /user/profile/image/update': { body: { profile_image: `${server.url}/demo/person-asha.svg` }, answer: done },
  'POST /user/location/update': { body: place, answer: done },
  'POST /user/avatar/exists': { answer: record({ is_exists: flag, token: text }) },
  'POST /user/toggle': { answer: record({ token: text, user_mode: wire.oneOf('AVATAR'), user: wire.profile }) },
  'GET /user/interests/default/get': {
    answer: record({
      preferences: list(record({ name: text, hashtags: list(record({ name: text, pretty_name: text })) })),
    }),
  },
  'POST /user/interests/edit': { body: { interest_hashtags: ['tea'], hashtags: ['rain'] }, answer: done },
  'POST /user/set/language': { body: { language: 'english' }, answer: done },
  'POST /user/set/notification-config': {
    body: { notif_config: { all_cards_in_my_feed: true, my_cards_only: true, all_about_me: true } },
    answer: done,
  },
  'POST /me/device/register': { body: { platform: 'ios', device_id: 'x' }, answer: done },
  'GET /user/pending_actions/next': {
    answer: record({ action: wire.oneOf('LOAD_ZONE', ''), data: wire.orNull(record({ id })) }),
  },
  'GET /user/pending_actions/first/clear': { answer: done },
  'POST /user/feedback': {
    body: { feedback_type: 'BUG', attachments: [], feature: 'home', feedback: 'Rain' },
    answer: done,
  },

  'GET /user/:id/info': { of: 'ben', answer: wire.memberInfo },
  'GET /user/:id/block': { of: 'ben', answer: done },
  'GET /user/:id/unblock': { of: 'ben', answer: done },
  'GET /user/:id/collection': { of: 'asha', query: 'page=1&page_size=50', answer: wire.cards },
  'POST /user/search': {
    body: { page: 1, page_size: 7, search_string: '' },
    answer: record({ users: list(wire.member) }),
  },
  'POST /util/search/people/autocomplete': {
    body: { search_string: 'a' },
    answer: record({ users: list(wire.member) }),
  },
  'POST /util/search/people': {
    body: { ...people, search_string: b64('harbour') },
    answer: record({ ...directory, user_count: count }),
  },
  'POST /util/conditional/search/people': {
    body: two,
    answer: record({ users: list(wire.person), user_count: count }),
  },
  'POST /user/member/invite': { body: { emails: ['new@example.org'] }, answer: told },

  'GET /me/feed': {
    query: 'page=1&page_size=100&version_number=',
    answer: record({ stories: list(wire.card), stories_count: count }),
  },
  'GET /feed/story/:id': { of: 'card', answer: wire.card },
  'POST /story/search': { body: { search_string: 'a', page: 1, page_size: 50 }, answer: wire.cards },
  'GET /story/:id/related': { of: 'card', answer: wire.cards },
  'GET /story/discover/:id/all': { of: 'discovery', query: 'page=1&page_size=10', answer: list(wire.result) },
  'POST /story/post/create': { body: newCard, answer: done },
  'POST /story/poll/create': { body: { ...newCard, options: [b64('A'), b64('B')], type: 'poll' }, answer: done },
  'POST /story/review/create': {
    body: { ...newCard, type: 'give_feedback', percentage: 7, review_description: '' },
    answer: done,
  },
  'POST /story/showcase/create': {
    body: {
      title: b64(sample.showcaseTitle),
      description: b64(''),
      hashtags: ['forms'],
      original_story_id: sample.showcase,
      target_values: '',
      zone_id: '',
    },
    answer: done,
  },
  'POST /story/:id/edit': { of: 'card', body: { title: b64('A form'), description: b64('') }, answer: told },
  'POST /story/:id/pincard/toggle': { of: 'inZone', body: { zone_id: sample.zone }, answer: told },
  'POST /story/:id/share/count/increment': { of: 'card', body: { channel: 'email' }, answer: done },
  'POST /story/:id/like': { of: 'card', answer: wire.card },
  'POST /story/:id/dislike': { of: 'card', answer: wire.card },
  'POST /story/:id/like/undo': { of: 'card', answer: wire.card },
  'POST /flash_cards/list': { body: { platform: 'ios' }, answer: list(record({ cards: list(wire.flashCard) })) },
  'POST /flash/remove/FLASHCARDS': { body: { card_id: sample.flashCard }, answer: done },
  'POST /qcard/list': { as: 'dev', answer: record({ qcards: list(wire.quizCard) }) },
  'POST /qcard/response': { as: 'dev', body: { id: sample.quizCard, hashtags: [b64('forms')] }, answer: done },
  'POST /qcard/unclassified/topics': { body: { topics: [b64('forms')] }, answer: untitled },

  'GET /story/:id/get-comment': { of: 'card', answer: record({ comments: list(wire.comment) }) },
  'POST /story/:id/update-comment': {
    of: 'card',
    body: remark,
    answer: record({ comment: wire.comment, user: wire.viewerState }),
  },
  'POST /story/:id/comment': { of: 'question', body: remark, answer: wire.card },
  'POST /story/post/response/create': { body: { ...remark, post_id: sample.card }, answer: wire.card },
  'POST /comment/:id/react': { of: 'comment', body: { reaction: 'LIKE' }, answer: reacted },
  'GET /story/comment/:id/get-reply': { of: 'comment', answer: record({ replies: list(wire.reply) }) },
  'POST /story/comment/:id/reply': {
    of: 'comment',
    body: remark,
    answer: record({ reply: wire.reply, user: wire.viewerState }),
  },
  'POST /comment/reply/:id/react': { of: 'reply', body: { reaction: 'DISLIKE' }, answer: reacted },
  'POST /comment/reply/:id/delete': { of: 'reply', answer: done },
  'POST /comment/:id/delete': { of: 'comment', answer: done },
  'POST /story/poll/response/create': {
    body: { poll_option_id: sample.option, poll_type: 'poll' },
    answer: record({ poll_response: record({ id }) }),
  },
  'POST /story/poll/:id/add/recommendation': {
    of: 'question',
    body: { recommendation: b64('Round') },
    answer: wire.card,
  },
  'POST /story/review/response/create': {
    as: 'ben',
    body: { description: b64(''), percentage: 8, review_id: sample.rating },
    answer: wire.card,
  },
  'POST /feed/:entry/delete': { of: 'entry', answer: done },
  'POST /story/:id/report/abuse': { of: 'card', answer: done },
  'POST /story/:id/delete': { of: 'lost', answer: done },

  'POST /user/hashtags/follow': { body: { hashtags: tags }, answer: done },
  'POST /user/hashtags/unfollow': { body: { hashtags: tags }, answer: done },
  'POST /user/hashtags/add': { body: { group_type: 'WORK', hashtags: tags, hashtag_type: 'NORMAL' }, answer: done },
  'POST /hashtags/edit/group_type': { body: { hashtags: [{ ...tags[0], hashtag_type: 'life' }] }, answer: done },
  'GET /user/hashtags/uncategorised': { answer: untitled },
  'POST /util/search/hashtags': {
    body: { search_string: '', page: 1, page_size: 50, group_type: 'WORK', filter_by: 'POPULAR' },
    answer: record({ hashtags: list(wire.tag), total_count: count }),
  },
  'GET /util/hashtags/feed': { query: 'hashtag=design', answer: wire.cards },
  'GET /util/hashtags/influencers': {
    query: `hashtag=${b64('design')}`,
    answer: list(wire.memberWith('user_mode', 'designation', 'age', 'city', 'country')),
  },
  'POST /util/hashtags/similar/new': { body: { query: 'de' }, answer: list(text) },
  'POST /user/hashtags/grow/profile': { body: { sort_by: 'most_used' }, answer: tagLists },
  'POST /user/grow/network/popup': { answer: done },
  'POST /story/:id/hashtags/list': { of: 'card', answer: list(wire.tag) },

  'POST /zone/all/overview': { body: { s: '', sort_by: 'position' }, answer: wire.overview },
  'POST /zone/all/public': { body: { s: '', sort_by: 'position' }, answer: list(wire.tile) },
  'POST /user/zones/grouped': { body: { s: '' }, answer: list(wire.zoneChoice) },
  'GET /zone/:id': { answer: wire.zone },
  'GET /zone/:id/status': { answer: wire.zoneStatus },
  'POST /zone/create': {
    body: { cover_image: null, description: b64('x'), name: b64('Y'), life_hashtags: tags, work_hashtags: [] },
    answer: record({ zone: record({ id }), message: text }),
  },
  'POST /zone/:id/update': { body: { name: b64('Forms'), expires_at: null }, answer: done },
  'POST /zone/:id/join': { of: 'open', answer: told },
  'POST /zone/join': {
    as: 'noor',
    body: { invite_code: 'merrow' },
    answer: record({ message: text, zone: record({ id }) }),
  },
  'POST /zone/:id/leave': { of: 'open', answer: told },
  'GET /zone/:id/mute': { answer: done },
  'GET /zone/:id/unmute': { answer: done },
  'GET /zone/:id/timeline': { query: 'page=1&page_size=10', answer: list(wire.card) },
  'POST /zone/:id/members': { body: { search_string: '', page: 1 }, answer: list(wire.zoneMember) },
  'POST /zone/:id/all/members': { answer: list(wire.zoneMember) },
  'POST /zone/:id/update/member/role': { body: { member: sample.ben, role: ['LEADER', 'MEMBER'] }, answer: done },
  'GET /zone/:id/mentors': { answer: record({ mentors: list(wire.mentor) }) },
  'GET /zone/:id/founders_and_leaders': { answer: record({ users: list(wire.roleEntry) }) },
  'POST /zone/:id/:leader/follow': { answer: told },
  'GET /zone/:id/:leader/followers': { answer: list(wire.memberWith('gender', 'age', 'city', 'country')) },
  'POST /zone/:id/:leader/unfollow': { answer: told },
  'GET /zone/:id/hashtags': { answer: list(wire.zoneTag) },
  'POST /zone/:id/hashtags/new/clear': { answer: done },
  'POST /zone/:id/search/people/autocomplete': {
    body: { search_string: '' },
    answer: record({ users: list(wire.member) }),
  },
  'POST /zone/:id/search/people': { body: people, answer: record(guests) },
  'POST /zone/:id/condition/search/people': { body: two, answer: record({ users: list(wire.guest) }) },
  'POST /zone/:id/invite': { body: { invite_members: { users: [], emails: ['guest@example.org'] } }, answer: told },
  'POST /zone/:id/selectall/members': { body: { designation: true, search_string: 'harbour' }, answer: told },
  'POST /zone/:id/remove/members': { body: { members: [sample.noor] }, answer: done },
  'POST /zone/approval/request': {
    body: {
      until: '2031-01-01',
      business_justification: 'x',
      zone_id: sample.zone,
      users: [],
      emails: [],
      action: 'NEW',
    },
    answer: told,
  },
  'POST /zone/:id/large_group/contact': {
    body: { 'Zone name': 'Forms', 'Contact name': 'Asha', 'Contact email': 'a@b.c', feedback: 'x' },
    answer: told,
  },

  'GET /video/account/available': { answer: record({ status: wire.oneOf('IDLE'), account_id: id, auth: text }) },
  'POST /zone/create_meeting': {
    body: { user_ids: [sample.ben], host_user_id: sample.asha, zone_id: sample.zone, topic: 'x' },
    answer: record({ join_url: wire.address, start_url: wire.address }),
  },
  'POST /util/send-zoom-mail': {
    body: { start_url: sample.link, participants: [{ email: 'ben@example.org', name: 'Ben' }] },
    answer: done,
  },
  'GET /zone/meeting/available/:id': { as: 'nobody', of: '1', answer: told },

  'POST /get/chat/user': { body: { to_user: sample.noor }, answer: wire.handle },
  'GET /chat/new/list': { answer: list(wire.chat) },
  'POST /chat/:id/messages': { of: 'chat', body: { page: 1, page_size: 100 }, answer: list(wire.chatMessage) },
  'POST /chat/:id/send/message': {
    of: 'chat',
    body: { message: b64('So'), in_reply_to: sample.message },
    answer: wire.chatMessage,
  },
  'POST /chat/:id/messages/delete': { of: 'chat', body: { chat_messages: [sample.message] }, answer: told },
  'POST /chat/:id/unread/set': { of: 'chat', answer: done },
  'POST /zone/:id/messages': { body: { page: 1, page_size: 20 }, answer: list(wire.chatMessage) },
  'POST /zone/:id/send/message': {
    body: { message: b64('So'), in_reply_to: sample.zoneMessage },
    answer: wire.chatMessage,
  },
  'POST /zone/:id/chat/delete': { body: { chat_messages: [sample.zoneMessage] }, answer: told },

  'GET /me/notification/list': {
    query: 'page=1&page_size=100',
    answer: record({ notifications: list(wire.notification) }),
  },
  'POST /notification/:id/read': { of: 'notification', answer: record({ unread: wire.oneOf(0) }) },
  'GET /me/notification/new/clear': {
    answer: wire.anything,
    whole: record({ status: wire.oneOf(1), new_notification_count: wire.oneOf(0) }),
  },

  'POST /util/upload/images': {
    as: 'nobody',
    body: { image_data: [photo] },
    answer: record({ uploaded_urls: list(wire.address) }),
  },
  'POST /util/upload_url/create': {
    as: 'nobody',
    body: { content_type: '' },
    answer: record({ upload_url: wire.address, download_url: wire.address }),
  },
  'POST /util/url/preview': {
    body: { url: 'https://tea.example.org/first-flush' },
    answer: record({ title: text, description: text, image: text, domain: text, url: text }),
  },
  'POST /util/google/location/suggestions': {
    as: 'nobody',
    body: { query: 'pu' },
    answer: record({ predictions: list(record({ description: text, place_id: text })) }),
  },
  'GET /geocode': {
    as: 'nobody',
    query: 'latlng=12.9,77.6',
    answer: wire.anything,
    whole: record({ status: wire.oneOf('OK'), results: list(wire.anything) }),
  },
  'POST /user/logout': { answer: done },
});

test('every endpoint answers in the agreed form, without a field too many', async () => {
  // Built once, now that the setup is done. The ids in the bodies are fixed from here on.
  const all = examples();
  // Compared in both directions: a route without an example fails the test, and so does an example
  // whose route no longer exists. Both sides are sorted, so the order of the routes doesn't
  // matter. Whoever adds an endpoint has to describe its answer in the table.
  expect(Object.keys(all).sort()).toEqual(routes.map(route => `${route.method} ${route.path}`).sort());
  // The findings are collected and not thrown at once, so that one run shows all the endpoints
  // that are off and not just the first.
  const problems: string[] = [];
  for (const [endpoint, { of, query, body, answer, whole, as = 'asha' }] of Object.entries(all)) {
    const [method, path] = endpoint.split(' ');
    // The zone is the default, so most paths under /zone need no `of`. A name without a sample
    // stands for itself: "hindi" goes into the path of the labels as it is, and so does "1" for
    // the meeting.
    const named = sample[of ?? 'zone'] ?? of;
    // The leader is always ben, the one whom the setup gave that role. The second replacement has
    // no g flag and fills just the first parameter that is left, whatever its name:
    // /feed/:entry/delete gets its id in this way too. A path without parameters stays as it is,
    // though `named` has a value.
    const address = path.replace(':leader', sample.ben).replace(/:\w+/, named) + (query ? `?${query}` : '');
    // The HTTP status is taken out, so that `got` holds only the fields of the answer itself. Left
    // in, it would count as a field too many in the comparison below.
    const { httpStatus, ...got } = await (method === 'GET'
      ? clients[as].get(address)
      : clients[as].post(address, body));
    // A refused request is reported with the server's own message, and its form isn't compared, as
    // that would only add noise. Otherwise the form is called with the answer and the name of the
    // endpoint and returns a list of what is wrong, empty if all fits. Unless `whole` is given, it
    // expects a status of 1 and the data beside it, and nothing more.
    if (httpStatus !== 200) problems.push(`${endpoint}: ${got.error?.message}`);
    else problems.push(...(whole ?? record({ status: wire.oneOf(1), data: answer }))(got, endpoint));
  }
  // The comparison with an empty list prints the findings themselves. Thirty are enough to start
  // with: one changed form can recur in many answers.
  expect(problems.slice(0, 30)).toEqual([]);
});
