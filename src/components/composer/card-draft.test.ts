/*
 * Checks both directions of a card: createRequest turns a draft into what the server takes, while
 * reshareDraft and showcaseRequest start from a card that was received. `sent` lays a few fields
 * over an empty draft and decodes title and options again, so that expectations can be read as
 * plain text. `received` does the same for a feed item, and `again` passes one on to reshareDraft
 * with names left unchanged.
 */
import { describe, expect, it } from 'vitest';
import type { FeedItem, Story } from '../../records/card';
import type { MemberProfile } from '../../records/members';
import type { StoryCreateRequest } from '../../records/new-card';
import { fromBase64, toBase64 } from '../../text/encode';
import { NO_MEDIA } from '../media/picked-media';
import { type CardDraft, createRequest, EMPTY_CARD, reshareDraft, showcaseRequest } from './card-draft';
import { HOME_COMPOSER, ZONE_COMPOSER } from './composer-variants';

const NOWHERE = { zoneId: '', tags: [] };
const titled = (text: string): CardDraft['title'] => ({ text, picks: [] });

/**
 * The given draft is spread last, so a test that brings its own title replaces "Hello". Kinds
 * without options give undefined here, not an empty list.
 */
function sent(draft: Partial<CardDraft>, where = NOWHERE as { zoneId: string; tags: string[] }) {
  const { kind, card } = createRequest({ ...EMPTY_CARD, title: titled('Hello'), ...draft }, where, 'english');
  return { kind, card, title: fromBase64(card.title), options: card.options?.map(fromBase64) };
}

const tagsOf = ({ hashtags }: StoryCreateRequest) => hashtags.map(({ hashtag }) => fromBase64(hashtag));

describe('a card on its way to the server', () => {
  it('has its fields in the order that the server expects', () => {
    // Rating, reshare and zone are all set, because each of them adds keys that are otherwise left
    // out.
    const { card } = sent(
      { kind: 'rate', ownRating: { on: true, value: 7 }, reshare: { originalId: '3', shown: null } },
      {
        zoneId: '5',
        tags: ['allmembers'],
      },
    );
    // Comparing the lists of keys makes their order count, which comparing the objects would not.
    // Moving a line or a spread within createRequest can therefore fail here.
    expect(Object.keys(card)).toEqual([
      'title',
      'target_method',
      'attachments',
      'description',
      'hashtags',
      'original_story_id',
      'zone_id',
      'target_values',
      'type',
      'percentage',
      'review_description',
    ]);
  });

  it('names mentioned members by their id, also with a curly quote in the name', () => {
    // Picks belong to the mentions by position: the first gives id 17, while null leaves "@[Raj]"
    // as it was typed. The outer blanks go before the mentions are replaced.
    const title = { text: '  Thanks “@[Ann O’Neil]” and @[Raj] ', picks: [{ id: '17', name: 'Ann O’Neil' }, null] };
    expect(sent({ title }).title).toBe('Thanks "@[17]" and @[Raj]');
  });

  // Blank lines and any spelling of the fixed option are filtered out, then "Any other" is added
  // once at the end. Duplicates are compared exactly, so "Yes" and "yes" both stay, and "Maybe "
  // keeps its blank.
  it.each([
    { name: 'typed ones', options: ['Yes', 'No'], expected: ['Yes', 'No', 'Any other'] },
    { name: 'the same twice', options: ['Yes', 'Yes', 'yes'], expected: ['Yes', 'yes', 'Any other'] },
    { name: 'blank and fixed ones', options: ['  ', 'ANY OTHER', 'Maybe '], expected: ['Maybe ', 'Any other'] },
    { name: 'none', options: [], expected: ['Any other'] },
  ])('poll options: $name', ({ options, expected }) => {
    expect(sent({ kind: 'poll', options })).toMatchObject({ kind: 'poll', options: expected, card: { type: 'poll' } });
  });

  it('leaves the options of a poll out of every other kind', () => {
    const options = ['Yes'];
    // An ask travels as a poll too; its type and its empty list of options tell it apart.
    expect(sent({ kind: 'ask', options })).toMatchObject({ kind: 'poll', options: [], card: { type: 'recommend' } });
    expect(sent({ kind: 'post', options }).card).not.toHaveProperty('options');
  });

  // A rating of 0 counts as none, like null: the request then asks for feedback and carries no
  // percentage.
  it.each([
    { on: true, value: 7, type: 'give_feedback', percentage: 7 },
    { on: true, value: 0, type: 'get_feedback', percentage: undefined },
    { on: true, value: null, type: 'get_feedback', percentage: undefined },
    { on: false, value: 7, type: 'get_feedback', percentage: undefined },
  ])('own rating: $on, $value', ({ on, value, type, percentage }) => {
    const { kind, card } = sent({ kind: 'rate', ownRating: { on, value } });
    expect([kind, card.type, card.percentage]).toEqual(['review', type, percentage]);
  });

  it('goes to a zone with the tags chosen there, each once', () => {
    // Own tags come first and a repeated one keeps its first place, so "chess" stays second.
    const { card } = sent({ tags: ['books', 'chess'] }, { zoneId: '5', tags: ['chess', 'allfollowers'] });
    expect(card.zone_id).toBe('5');
    expect(tagsOf(card)).toEqual(['books', 'chess', 'allfollowers']);
  });

  it('reaches the audience chosen last, not the one that was typed', () => {
    // Choosing "allfollowers" removes the typed "allmembers", since both are marks of an audience.
    // "chess" is no such mark and leaves it in place.
    const tags = ['allmembers', 'books'];
    expect(tagsOf(sent({ tags }, { zoneId: '5', tags: ['allfollowers'] }).card)).toEqual(['books', 'allfollowers']);
    expect(tagsOf(sent({ tags }, { zoneId: '5', tags: ['chess'] }).card)).toEqual(['allmembers', 'books', 'chess']);
  });

  it('lists media by kind, with file names that survive an address', () => {
    const file = { type: 'file', url: '/f', name: 'ride plan 2.pdf' } as const;
    const video = { type: 'video', url: '/v', name: 'name_video' } as const;
    const image = { type: 'image', url: '/i', name: 'name_image' } as const;
    // The draft names the file first, yet images lead and the file ends the list. Only the name of
    // a file loses its blanks.
    const { card } = sent({ media: { ...NO_MEDIA, file, video, images: [image] } });
    expect(card.attachments).toEqual([image, video, { ...file, name: 'rideplan2.pdf' }]);
  });
});

const ann = { id: '17', name: 'Ann Lee', profile_image: null };
/**
 * The cast is enough because reshareDraft reads nothing of the member but the id.
 */
const me = { id: '9', name: 'Me' } as MemberProfile;

/**
 * `user` has no tags here. A test whose hashtags hold the mark of an audience must add both lists,
 * or spreading them throws.
 */
const received = (feed: Partial<Story>) =>
  ({
    id: 'entry',
    feed: {
      id: '1',
      type: 'Story.Post',
      user: ann,
      title: 'Lunch',
      description: '',
      attachments: [],
      hashtags: ['food'],
      target_method: 'everyone',
      target_values: '',
      originally_posted_user: null,
      original_story_id: null,
      link_preview: null,
      ...feed,
    },
    user: {},
  }) as unknown as FeedItem;

describe('a card that is shared again', () => {
  const again = (feed: Partial<Story>, variant = HOME_COMPOSER) =>
    reshareDraft(received(feed), me, variant, name => name);

  it('names its first author and keeps the text of others as it is', () => {
    const draft = again({ description: 'At noon' });
    // The joiner comes from the variant: ". " at home and " " in a zone. After "Lunch?" a single
    // blank is used instead, because the sentence has already ended.
    expect(draft.title.text).toBe('Lunch. At noon');
    expect(draft.reshare).toEqual({ originalId: '1', shown: 'Originally posted by @Ann Lee\n \nLunch. At noon' });
    expect(again({ description: 'At noon' }, ZONE_COMPOSER).title.text).toBe('Lunch At noon');
    expect(again({ title: 'Lunch?', description: 'At noon' }).title.text).toBe('Lunch? At noon');
  });

  it('points to the first card and its author, however often it was shared', () => {
    // The sharing member is `me`, but the author is taken from originally_posted_user. So the text
    // counts as somebody else's and `shown` is filled, and the id is "0", not the "1" of the
    // shared card.
    const draft = again({
      user: { ...ann, id: '9' },
      originally_posted_user: { id: '17', name: 'Ann Lee' },
      original_story_id: '0',
    });
    expect(draft.title.text).toBe('Lunch');
    expect(draft.reshare).toEqual({ originalId: '0', shown: 'Originally posted by @Ann Lee\n \nLunch' });
  });

  it('can be edited by who wrote it, but not by the same member under the mask', () => {
    // Ids are compared whole, so "9_a" is a different author from "9" and the text stays locked.
    expect(again({ user: { ...ann, id: '9' } }).reshare?.shown).toBeNull();
    expect(again({ user: { ...ann, id: '9_a' } }).reshare?.shown).toContain('Ann Lee');
  });

  it('keeps its #tags and leaves its audience behind', () => {
    const marked = received({ hashtags: ['allmembers'] });
    // Once a mark of an audience is among the hashtags, the tags are read from these two lists
    // instead, the common ones first.
    Object.assign(marked.user, { common_tags: ['food'], uncommon_tags: ['chess'] });
    expect(reshareDraft(marked, me, HOME_COMPOSER, name => name).tags).toEqual(['food', 'chess']);
    expect(showcaseRequest(marked, '').hashtags).toEqual(['food', 'chess']);
  });

  it('leads to the discoveries that it leaves behind', () => {
    // The link of the first result is cut at "#" and put behind the title with a blank.
    const found = { title: 'Keys', domain: 'a.bc', excerpt: '', permalink: '', link: 'https://a.bc/museums#keys' };
    const draft = again({ type: 'Story.Discover', title: 'Small museums', results: [{ feed: found }] });
    expect(draft).toMatchObject({ kind: 'post', title: { text: 'Small museums https://a.bc/museums' } });
  });

  it('keeps its mentions', () => {
    // Picks of the title come before those of the description, in the order of the joined text.
    // Otherwise createRequest would put the wrong ids into the mentions.
    const draft = again({ title: 'Ask {"id": "17", "name": "Ann Lee"}', description: 'or {"id": "4", "name": "Raj"}' });
    expect(draft.title.text).toBe('Ask @[Ann Lee]. or @[Raj]');
    expect(draft.title.picks.map(pick => pick?.id)).toEqual(['17', '4']);
  });

  it('keeps kind, options, own rating, media and audience', () => {
    const option = (name: string) => ({ id: name, name, response_count: 0, user: ann });
    // The last option is dropped by its position, not by its name, since createRequest adds the
    // fixed one again.
    const options = ['A', 'B', 'Any other'].map(option);
    expect(again({ type: 'Story.Poll', poll_type: 'poll', options })).toMatchObject({
      kind: 'poll',
      options: ['A', 'B'],
    });

    // The value is taken from the member's own response, found by id 9.
    const responses = [{ user: { id: '9' }, percentage: 7 }];
    const rated = again({ type: 'Story.Review', review_type: 'give_feedback', responses });
    expect(rated).toMatchObject({ kind: 'rate', ownRating: { on: true, value: 7 } });

    const picture = (url: string) => ({ attachment_type: 'image' as const, url, name: 'x' });
    // The file between the two pictures must not cost the first one: each image is added to those
    // already picked. Its own name is replaced by "name_image", whereas the file keeps its name,
    // blanks included, until it is sent.
    const { media, audience } = again({
      attachments: [picture('/1'), { attachment_type: 'file', url: '/f', name: 'a b.pdf' }, picture('/2')],
      target_method: 'age_range',
      target_values: { min: 20, max: 30 },
    });
    expect(media.images.map(({ url, name }) => [url, name])).toEqual([
      ['/1', 'name_image'],
      ['/2', 'name_image'],
    ]);
    expect(media.file?.name).toBe('a b.pdf');
    expect(audience).toEqual({ min: 20, max: 30 });
  });
});

it('a showcase goes out as it was received', () => {
  // The mention stays in its raw form and is only encoded, without the conversion that a draft
  // goes through. With no cover and no link preview, their keys are left out.
  const title = 'Read {"id": "17", "name": "Ann Lee"}’s book';
  const item = received({ type: 'Story.Article', title, cover_image: null, original_story_id: '0' });
  expect(showcaseRequest(item, '')).toEqual({
    description: '',
    title: toBase64(title),
    target_method: 'everyone',
    hashtags: ['food'],
    original_story_id: '0',
    target_values: '',
    zone_id: '',
  });
});
