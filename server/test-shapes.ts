/** The forms of what the app and the server have agreed on, for the tests that look at every answer. */

/** Finds what is wrong with a value: nothing, or a line for each place. */
export type Shape = (value: unknown, path: string) => string[];

/**
 * Turns a yes-or-no test into a Shape with at most one line of complaint: count('5', 'a.b') gives:
 * a.b should be a number, not "5". JSON.stringify returns undefined for undefined, hence the "?."
 * before the cut to 80 characters.
 */
const is =
  (what: string, test: (value: unknown) => boolean): Shape =>
  (value, path) =>
    test(value) ? [] : [`${path} should be ${what}, not ${JSON.stringify(value)?.slice(0, 80)}`];

export const text = is('a text', value => typeof value === 'string');
export const count = is('a number', value => typeof value === 'number');
const yes = is('true or false', value => typeof value === 'boolean');
export const flag = is('0 or 1', value => value === 0 || value === 1);
export const anything = is('anything', () => true);
/**
 * The type is tested first because a pattern would turn a number into text and accept it. Each
 * pattern is reused for many values, so it must not have the g flag, with which test() would start
 * where the last match ended.
 */
const matching = (what: string, pattern: RegExp) => is(what, value => typeof value === 'string' && pattern.test(value));
export const id = matching('an id', /^[\w-]+$/);
/**
 * Seconds are required, and a fraction has exactly three digits. A time with a trailing Z or an
 * offset fails.
 */
const time = matching('a time', /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d{3})?$/);
export const address = matching('an address', /^https?:\/\/\S+$/);
const channel = matching('a channel', /^\w{20}$/);
/**
 * Compares without conversion: the text "1" does not pass for the number 1.
 */
export const oneOf = (...values: unknown[]) => is(`one of ${values.join(', ')}`, value => values.includes(value));

/**
 * An empty list passes whatever the item shape is. Each entry is checked under its own index, so a
 * fault in the third one is reported at path[2].
 */
export const list =
  (item: Shape): Shape =>
  (value, path) =>
    Array.isArray(value) ? value.flatMap((entry, n) => item(entry, `${path}[${n}]`)) : [`${path} should be a list`];

/**
 * Lets null through, but not undefined, which still goes to the inner shape.
 */
export const orNull =
  (shape: Shape): Shape =>
  (value, path) =>
    value === null ? [] : shape(value, path);

/**
 * One shape without problems is enough. If none fits, only the problems of the first shape are
 * reported, so put the one with the most telling message first.
 */
const either =
  (...shapes: Shape[]): Shape =>
  (value, path) => {
    const found = shapes.map(shape => shape(value, path));
    return found.some(problems => !problems.length) ? [] : found[0];
  };

/**
 * For records whose keys are not known beforehand: any key will do, and each value must fit the
 * entry shape. An empty record passes.
 */
export const tableOf =
  (entry: Shape): Shape =>
  (value, path) =>
    typeof value === 'object' && value !== null
      ? Object.entries(value).flatMap(([key, field]) => entry(field, `${path}.${key}`))
      : [`${path} should be a record`];

/** Exactly these fields. Those whose name ends in "?" may be missing. */
export function record(fields: Record<string, Shape>): Shape {
  // Built once with the shape, not for each value. The "?" is cut from the name here, so 'age?' is
  // looked up as "age" and marked as optional.
  const known = new Map(
    Object.entries(fields).map(([name, shape]) => [name.replace('?', ''), { shape, optional: name.endsWith('?') }]),
  );
  return (value, path) => {
    if (typeof value !== 'object' || value === null || Array.isArray(value)) return [`${path} should be a record`];
    // Optional means that the field may be left out, not that it may be null: a field that is
    // there goes through its shape below in any case.
    const missing = [...known].filter(([name, { optional }]) => !optional && !(name in value));
    // Fields that nobody listed are faults too, so a new field in an answer has to be added to its
    // shape here. With id and name agreed, { id: "7", nick: "x" } gives two lines: name is
    // missing, and nick is not agreed.
    return [
      ...missing.map(([name]) => `${path}.${name} is missing`),
      ...Object.entries(value).flatMap(([name, field]) =>
        known.has(name) ? known.get(name)!.shape(field, `${path}.${name}`) : [`${path}.${name} is not agreed`],
      ),
    ];
  };
}

/**
 * Gives one shape to many field names, as a plain object to spread into the fields of a record.
 */
const several = (shape: Shape, ...names: string[]) => Object.fromEntries(names.map(name => [name, shape]));
/**
 * The same for optional fields: it adds the "?" that record reads and cuts off again.
 */
const maybe = (shape: Shape, ...names: string[]) => several(shape, ...names.map(name => `${name}?`));

const image = orNull(record({ url: address }));
/**
 * Plain fields and not yet a Shape, so that larger records can spread them. A finished record
 * refuses additional fields and could not be extended.
 */
const summary = { id, name: text, profile_image: image };
export const member = record(summary);
const author = record({ ...summary, 'avatar_toggle?': flag, 'avatar_name?': text });
/**
 * The details may each be missing, but must have the right type when present: "age" is a number,
 * the others are texts. A detail that is not named here counts as not agreed.
 */
export const memberWith = (...details: string[]) =>
  record({
    ...summary,
    ...maybe(text, ...details.filter(name => name !== 'age')),
    ...maybe(count, ...details.filter(name => name === 'age')),
  });
export const person = memberWith('designation', 'age', 'city', 'country', 'attribute_2', 'membership_role');
export const guest = memberWith('designation', 'age', 'city', 'country', 'attribute_2', 'membership_role', 'email');

const attributes = [1, 2, 3, 4, 5, 6, 7].map(n => `attribute_${n}`);
const tagCount = record({ name: text, followers_count: count, stories_count: count });
/**
 * What a member's own profile and the view of another member have in common. A change here affects
 * both.
 */
const shown = {
  ...summary,
  user_mode: oneOf('NORMAL', 'AVATAR'),
  ...several(text, 'gender', 'country', 'membership_role'),
};
/**
 * Here age must be present, as a number or an empty text. In memberInfo it is a number or left
 * out.
 */
export const profile = record({
  ...shown,
  member_since: time,
  age: either(count, oneOf('')),
  ...several(text, 'display_location', 'designation', 'mobile_number', ...attributes),
  ...several(text, 'email', 'dob', 'age_range', 'city', 'zip_code', 'income', 'avatar_name', 'access_control'),
  ...several(flag, 'avatar_toggle', 'is_profile_complete', 'is_first_time', 'is_grow_ur_network_popup_on'),
  ...several(image, 'avatar_image', 'master_invite_attachment'),
  ...several(list(tagCount), 'work_tags', 'life_tags'),
  ...several(list(text), 'hashtags', 'category_hashtags'),
  ...several(count, 'count_following_tags', 'growth_network', 'profile_views'),
  ...several(count, 'new_notification_count', 'unread_messages_count'),
  'notification_config?': record(several(yes, 'all_cards_in_my_feed', 'my_cards_only')),
  user_websocket_channel: channel,
  master_invite_code: text,
});
/**
 * Stricter than profile about what may appear: email, dob, income and the like are not listed, so
 * an answer that contained them would be reported.
 */
export const memberInfo = record({
  profile: record({
    ...shown,
    'member_since?': time,
    'age?': count,
    ...maybe(text, 'display_location', 'designation', 'mobile_number', ...attributes),
  }),
  context: record({ blocked: yes }),
  work_tags: list(tagCount),
  life_tags: list(tagCount),
});

const hashtag = record({
  name: text,
  hashtag_group_type: oneOf('WORK', 'LIFE', 'BOTH', ''),
  followers_count: count,
  stories_count: count,
});
export const tag = record({ hashtag, is_following: yes });
/**
 * Both kinds of truth value occur side by side: is_following is true or false, new is 0 or 1.
 */
export const zoneTag = record({ hashtag, is_following: yes, new: flag });

const attachment = record({ attachment_type: oneOf('image', 'video', 'audio', 'file'), url: address, name: text });
/**
 * The whole preview may be null. If there is one, all five fields must be present, though image
 * and url may be null themselves.
 */
const linkPreview = orNull(record({ title: text, description: text, image, source: address, url: orNull(address) }));
/**
 * Shared by comments and replies. Only comment adds replies, so a reply that had replies of its
 * own would be reported: the nesting ends after one level.
 */
const said = {
  id,
  user: author,
  description: text,
  created_at: time,
  likes: count,
  dislikes: count,
  link_preview: linkPreview,
  attachments: list(attachment),
};
export const reply = record(said);
export const comment = record({ ...said, replies: list(reply) });

const reactions = tableOf(oneOf('LIKE', 'DISLIKE'));
/**
 * The flags are 0 or 1, while shareable is a boolean; mixing them up fails.
 */
export const viewerState = record({
  ...several(flag, 'liked', 'disliked', 'commented', 'is_answered'),
  user_responses: list(id),
  shareable: yes,
  common_tags: list(text),
  uncommon_tags: list(text),
  comment_reactions: reactions,
  comment_reply_reactions: reactions,
});
const named = record({ id, name: text });
export const result = record({
  feed: record({
    ...several(text, 'title', 'domain', 'excerpt'),
    ...several(address, 'link', 'permalink'),
    'cover_image?': image,
  }),
});
/**
 * One shape serves all five types of card, so fields that belong to polls, reviews, discoveries or
 * articles are optional and not tied to the type. An entry in comments may be a whole comment or a
 * bare id; if it is neither, the lines reported are those for the whole comment.
 */
export const card = record({
  id,
  feed: record({
    id,
    type: oneOf('Story.Post', 'Story.Poll', 'Story.Review', 'Story.Discover', 'Story.Article'),
    user: memberWith('display_location'),
    published_at: time,
    title: text,
    description: text,
    attachments: list(attachment),
    link_preview: linkPreview,
    zone: orNull(
      record({
        id,
        name: text,
        zone_type: oneOf('PUBLIC', 'PRIVATE'),
        content_sharable: yes,
        deleted_at: orNull(time),
      }),
    ),
    hashtags: list(text),
    target_method: oneOf('everyone', 'category', 'followers', 'age_range', 'location', 'gender'),
    target_values: anything,
    ...several(count, 'likes', 'dislikes', 'shares'),
    comments: list(either(comment, record({ id }))),
    latest_comments: list(comment),
    originally_posted_user: orNull(named),
    original_story_id: orNull(id),
    pinstatus: yes,
    permalink: address,
    websocket_channel: channel,
    'poll_type?': oneOf('poll', 'recommend'),
    'options?': list(record({ id, name: text, response_count: count, user: named })),
    'review_type?': oneOf('give_feedback', 'get_feedback'),
    ...maybe(count, 'votes', 'average', 'opinions_count', 'options_count'),
    'graph_data?': list(count),
    'responses?': list(record({ user: record({ id }), percentage: count })),
    'results?': list(result),
    ...maybe(text, 'discoveries', 'link', 'domain'),
    'cover_image?': image,
  }),
  user: viewerState,
});
export const cards = record({ stories: list(card) });

const roles = list(oneOf('FOUNDER', 'LEADER', 'MEMBER'));
/**
 * Spread into both the chat message and the message it quotes, which keeps their common fields
 * equal.
 */
const message = {
  id,
  message: text,
  sent_at: time,
  attachments: list(attachment),
  link_preview: linkPreview,
  deleted_at: orNull(time),
};
const sender = memberWith('gender', 'color');
/**
 * The field in_reply_to must be present and null here, so a quoted message does not bring along
 * what it answered itself.
 */
const quote = orNull(record({ ...message, from: sender, in_reply_to: oneOf(null), 'is_leader?': flag }));
export const chatMessage = record({ ...message, from: sender, in_reply_to: quote, 'is_leader?': flag });
export const roleEntry = record({ role: roles, user: record({ id }) });
/**
 * The expiry has a space between day and hour and no fraction, so the time shape used elsewhere
 * would refuse it. The last message is a short form with four fields, not a chatMessage.
 */
export const zone = record({
  id,
  ...several(text, 'name', 'description'),
  zone_type: oneOf('PUBLIC', 'PRIVATE'),
  'zone_meta_type?': oneOf('COLLECTIVE_PARENT'),
  ...several(image, 'thumbnail_image', 'image', 'landscape_image', 'master_invite_attachment'),
  ...several(count, 'members_count', 'member_limit'),
  expires_at: orNull(matching('a local time', /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)),
  approval_status: orNull(text),
  ...several(yes, 'content_sharable', 'pinstatus'),
  ...several(list(roleEntry), 'admins', 'leaders_v2'),
  last_message: orNull(record({ message: text, sent_at: time, from: member, attachments: list(attachment) })),
  'zone_websocket_channel?': channel,
  'video_room?': text,
});
export const tile = record({ zone, is_member: yes, count });
const tiles = record({ list: list(tile), total: count });
/**
 * Both kinds must be present even when a member has no zones of one kind: an empty list with total
 * 0 passes, a missing key does not.
 */
export const overview = record({ PUBLIC: tiles, PRIVATE: tiles });
/**
 * The id is any text here, an empty one included, which the id shape would refuse.
 */
export const zoneChoice = record({ id: text, name: text, zone_type: oneOf('PUBLIC', 'PRIVATE'), hashtags: list(text) });
export const zoneStatus = record({ message: record({ user: record({ email: text }), role: roles, mute: yes }) });
export const zoneMember = record({ user: memberWith('gender', 'age', 'city', 'country', 'email'), role: roles });
export const mentor = record({
  mentor: record({ user: memberWith('designation'), role: roles, followers_count: count }),
  is_following: yes,
});

export const handle = record({ id, chat_websocket_channel: channel });
/**
 * The last message may be null, but its key must be there. Users carry deleted_at only as a text
 * or not at all; null fails.
 */
export const chat = record({
  type: oneOf('Personal', 'Group'),
  chat: record({
    id,
    name: text,
    chat_websocket_channel: channel,
    users: list(memberWith('deleted_at')),
    'image?': image,
    last_message: orNull(chatMessage),
  }),
  user: record({ unread: yes, unread_count: count }),
});
/**
 * The message is a list of texts, not one text, and unread is 0 or 1, unlike the boolean unread of
 * a chat.
 */
export const notification = record({
  id,
  icon: address,
  message: list(text),
  created_at: time,
  unread: flag,
  notification_type: text,
  data: record({ story_id: id }),
});
/**
 * Every field is required and a text, so a card without a second button must have empty texts
 * there, not null.
 */
export const flashCard = record({
  id,
  ...several(text, 'card_type', 'interaction', 'title', 'description', 'flash_image', 'action_url', 'secondary_url'),
  ...several(text, 'action_button_content', 'secondary_button_content'),
});
export const quizCard = record({ id, title: text, qcard_type: oneOf('BLANK', 'MRQ'), options: list(text) });

/** Nothing that the app reads. */
export const done = record({});
/**
 * Exactly one field: anything sent beside the message is reported.
 */
export const told = record({ message: text });
