/*
 * Pins down which blocks a card shows for its kind, its place and its viewer, and how the lines
 * under votes and ratings read. Each case builds a small record, passes it through `resultsOf` and
 * `cardBlocks`, and compares the names of the blocks that are shown. The line functions are tested
 * apart, with a small table in place of the translations.
 */
import { describe, expect, it } from 'vitest';
import type { FeedItem, Story, StoryViewerState } from '../../records/card';
import type { Comment } from '../../records/comments';
import { cardBlocks, resultsOf } from './card-blocks';
import { ratingLine, votingLine } from './card-lines';
import { HOME_CARDS, OWN_PROFILE_CARDS } from './card-variants';

/**
 * Its content doesn't matter: `cardBlocks` looks just at the length of the list.
 */
const comment = { id: 'k' } as Comment;

/**
 * A plain post by member 2 that the viewer hasn't answered. Fields in `card` and `viewer` replace
 * these defaults, so a case names what differs.
 */
function item(card: Partial<Story>, viewer: Partial<StoryViewerState> = {}): FeedItem {
  return {
    id: 'entry',
    feed: {
      id: 'card',
      type: 'Story.Post',
      user: { id: '2', name: 'Ravi', profile_image: null },
      title: 'Title',
      description: 'Text',
      attachments: [],
      link_preview: null,
      latest_comments: [],
      originally_posted_user: null,
      ...card,
    } as unknown as Story,
    user: { is_answered: 0, common_tags: [], uncommon_tags: [], ...viewer } as unknown as StoryViewerState,
  };
}

/**
 * Names come in the order of the keys in `cardBlocks`, so moving a key there changes the expected
 * strings. A block counts as shown when its value is truthy: `rating` holds 'visible' or 'hidden'
 * rather than true.
 */
function blocksOf(given: FeedItem, { variant = HOME_CARDS, mine = false } = {}): string[] {
  // `mine` sets two things at once: the results count as owned, and the viewer becomes member 2,
  // the author.
  const blocks = cardBlocks(given, variant, resultsOf(given, mine), mine ? '2' : '1');
  return Object.entries(blocks).flatMap(([name, shown]) => (shown ? [name] : []));
}

describe('the blocks of a card', () => {
  // The viewer is member 1 without an answer, so results are 'hidden'. That gives the poll with an
  // option its `votingLine`; the question without options gets neither `options` nor that line. A
  // kind that isn't known loses badge and author but keeps its text.
  it.each([
    ['a post', item({}), 'badge author title description replyBox'],
    [
      'a poll',
      item({ type: 'Story.Poll', poll_type: 'poll', options: [{}] as Story['options'] }),
      'badge author title description options votingLine replyBox',
    ],
    [
      'a question without answers',
      item({ type: 'Story.Poll', poll_type: 'recommend', options: [] }),
      'badge author title description replyBox',
    ],
    ['a rating', item({ type: 'Story.Review' }), 'badge author title description rating ratingLine replyBox'],
    ['a showcase', item({ type: 'Story.Article' }), 'badge showcase replyBox'],
    ['discoveries', item({ type: 'Story.Discover', results: [] }), 'discover'],
    ['a kind of a later version', item({ type: 'Story.Quiz' as Story['type'] }), 'title description replyBox'],
  ])('%s', (_, given, blocks) => {
    expect(blocksOf(given).join(' ')).toBe(blocks);
  });

  // Outside the feed layout, a showcase has `rule` instead of `showcase`, and discoveries are
  // spread over heading, title and results. One empty result is enough for `discoverResults`.
  it.each([
    ['a showcase', item({ type: 'Story.Article' }), 'badge rule replyBox'],
    [
      'discoveries',
      item({ type: 'Story.Discover', results: [{}] as Story['results'] }),
      'badge discoverHeading title discoverResults',
    ],
  ])('%s on a profile', (_, given, blocks) => {
    expect(blocksOf(given, { variant: OWN_PROFILE_CARDS }).join(' ')).toBe(blocks);
  });

  // The viewer is '1'. The id '1_a' differs from it as a whole string, so that name is shown; an
  // exact '1' is the viewer and isn't named.
  it('names the first author, also when it is the mask of the member', () => {
    const shared = (id: string) => item({ originally_posted_user: { id, name: 'Asha' } });
    expect(blocksOf(shared('7'))).toContain('firstAuthor');
    expect(blocksOf(shared('1_a'))).toContain('firstAuthor');
    expect(blocksOf(shared('1'))).not.toContain('firstAuthor');
  });

  it('leaves a preview out where the card has a cover or the preview says nothing', () => {
    // The title alone carries this preview. Without it, image and description are empty as well,
    // and the block goes.
    const preview = { title: 'Page', description: '', image: null, source: '', url: null };
    expect(blocksOf(item({ link_preview: preview }))).toContain('preview');
    expect(blocksOf(item({ link_preview: { ...preview, title: '' } }))).not.toContain('preview');
    expect(blocksOf(item({ link_preview: preview, cover_image: { url: 'x' } }))).not.toContain('preview');
  });

  // The columns after the card are the viewer's state, `mine`, and whether comments show. For
  // somebody else's rating the viewer's answer decides. For the own one `review_type` decides
  // instead: 'get_feedback' stays without comments although `is_answered` is 1, and
  // 'give_feedback' has them although it is 0.
  it.each([
    ['a post', { type: 'Story.Post' }, { is_answered: 0 }, false, true],
    ['a showcase', { type: 'Story.Article' }, { is_answered: 0 }, false, true],
    ['discoveries', { type: 'Story.Discover' }, { is_answered: 1 }, false, false],
    ['a rating not given yet', { type: 'Story.Review' }, { is_answered: 0 }, false, false],
    ['a rating given', { type: 'Story.Review' }, { is_answered: true }, false, true],
    [
      'the own request for ratings',
      { type: 'Story.Review', review_type: 'get_feedback' },
      { is_answered: 1 },
      true,
      false,
    ],
    ['the own rating', { type: 'Story.Review', review_type: 'give_feedback' }, { is_answered: 0 }, true, true],
  ] as const)('shows the latest comments of %s: %#', (_, card, viewer, mine, shown) => {
    // One comment in each case, as an empty list would hide the block whatever the other
    // conditions say.
    const given = item({ ...card, latest_comments: [comment] }, viewer);
    expect(blocksOf(given, { mine }).includes('latestComments')).toBe(shown);
  });
});

describe('the lines under votes and ratings', () => {
  const texts: Record<string, string> = {
    be_first_vote: 'Be the 1st to vote!',
    be_first_rate: 'Be the 1st to rate!',
    vote_to_see_results: 'vote. Vote, to see results.',
    rating: 'Rating',
    ratings: 'Ratings',
    rate_to_see_results: 'Rate, to see results.',
  };
  const label = (name: string) => texts[name];
  // Makes one option per count: `poll(1, 2)` has two, `poll()` none.
  const poll = (...counts: (number | undefined)[]) =>
    item({
      type: 'Story.Poll',
      poll_type: 'poll',
      options: counts.map(response_count => ({ response_count })) as never,
    }).feed;

  // The counts are added up, 1 + 2 = 3. One missing count leaves no line at all, unlike a sum of
  // 0, which invites the first vote.
  it.each([
    [poll(1, 2), '3 vote. Vote, to see results.'],
    [poll(0, 0), 'Be the 1st to vote!'],
    [poll(), ''],
    [poll(1, undefined), ''],
    [{ ...poll(1), poll_type: 'recommend' as const }, ''],
  ])('votes: %#', (card, line) => {
    expect(votingLine(card, HOME_CARDS, label)).toBe(line);
  });

  // One rating takes the singular label, three the plural. The line disappears once the viewer has
  // answered, or when the second argument is true.
  it.each([
    [0, 'Be the 1st to rate!'],
    [1, '1 Rating. Rate, to see results.'],
    [3, '3 Ratings. Rate, to see results.'],
  ])('%i ratings', (votes, line) => {
    expect(ratingLine(item({ votes }), false, label)).toBe(line);
    expect(ratingLine(item({ votes }), true, label)).toBe('');
    expect(ratingLine(item({ votes }, { is_answered: 1 }), false, label)).toBe('');
  });
});
