/*
 * Checks the changes a tap makes to a card: the counts, the viewer's own state, and whether taking
 * a change back restores the card or leaves it alone. The expected numbers start from the defaults
 * in `card`, 3 likes, 2 dislikes and options with 4 and 0 votes. Many inputs pass through
 * `frozen`, so a change that wrote into its argument would throw instead of returning a new card.
 */
import { describe, expect, it } from 'vitest';
import type { FeedItem, Story, StoryViewerState } from './card.ts';
import {
  addRecommendation,
  dislike,
  isPending,
  like,
  takeBackRecommendation,
  takeBackVote,
  undoReaction,
  vote,
} from './card-changes.ts';

const author = { id: '9', name: 'Ann', profile_image: null };

/**
 * Overrides are spread after the defaults, so a test names only what differs. Each call builds new
 * objects except for the shared `author`, which is frozen along with the first frozen card.
 */
function card(feed: Partial<Story> = {}, user: Partial<StoryViewerState> = {}): FeedItem {
  return {
    id: 'entry',
    feed: {
      id: '1',
      type: 'Story.Poll',
      poll_type: 'recommend',
      user: author,
      published_at: '2024-05-01T09:30:00',
      title: 'Where to eat?',
      description: '',
      attachments: [],
      link_preview: null,
      zone: null,
      hashtags: [],
      target_method: 'everyone',
      target_values: '',
      likes: 3,
      dislikes: 2,
      shares: 0,
      comments: [],
      latest_comments: [],
      originally_posted_user: null,
      original_story_id: null,
      pinstatus: false,
      permalink: '',
      websocket_channel: '',
      options: [
        { id: 'a', name: 'Here', response_count: 4, user: author },
        { id: 'b', name: 'There', response_count: 0, user: author },
      ],
      ...feed,
    },
    user: {
      liked: 0,
      disliked: 0,
      commented: 0,
      is_answered: 0,
      user_responses: [],
      shareable: true,
      common_tags: [],
      uncommon_tags: [],
      comment_reactions: {},
      comment_reply_reactions: {},
      ...user,
    },
  };
}

/** Fails the test when a change writes into the record it was given. */
function frozen<T>(value: T): T {
  // `Object.freeze` reaches one level only, hence the recursion; it has no guard against cycles,
  // so the value must be a plain tree. Modules run in strict mode, where writing to a frozen
  // object throws.
  if (typeof value === 'object' && value !== null) Object.values(Object.freeze(value)).forEach(frozen);
  return value;
}

describe('reactions', () => {
  const undoLike = (item: FeedItem) => undoReaction(item, 'like');
  const undoDislike = (item: FeedItem) => undoReaction(item, 'dislike');

  it.each([
    { name: 'like', change: like, likes: 4, dislikes: 2, liked: 1, disliked: 0 },
    { name: 'dislike', change: dislike, likes: 3, dislikes: 3, liked: 0, disliked: 1 },
    { name: 'like after all', change: like, from: { disliked: 1 }, likes: 4, dislikes: 1, liked: 1, disliked: 0 },
    { name: 'dislike after all', change: dislike, from: { liked: 1 }, likes: 2, dislikes: 3, liked: 0, disliked: 1 },
    { name: 'undo a like', change: undoLike, from: { liked: 1 }, likes: 2, dislikes: 2, liked: 0, disliked: 0 },
    {
      name: 'undo a dislike',
      change: undoDislike,
      from: { disliked: 1 },
      likes: 3,
      dislikes: 1,
      liked: 0,
      disliked: 0,
    },
  ] as const)('$name', ({ change, likes, dislikes, liked, disliked, ...rest }) => {
    // Rows without `from` start from a viewer who has not reacted. In "dislike after all" the own
    // like goes, 3 - 1 = 2, and the dislike comes, 2 + 1 = 3.
    const after = change(frozen(card({}, 'from' in rest ? rest.from : {})));
    expect(after.feed).toMatchObject({ likes, dislikes });
    expect(after.user).toMatchObject({ liked, disliked });
  });

  it('never counts below zero', () => {
    // The viewer's flags are on while the counts are 0, so taking the own reaction away would give
    // -1 without the lower bound.
    const none = frozen(card({ likes: 0, dislikes: 0 }, { liked: 1, disliked: 1 }));
    expect(like(none).feed).toMatchObject({ likes: 1, dislikes: 0 });
    expect(dislike(none).feed).toMatchObject({ likes: 0, dislikes: 1 });
    expect(undoLike(none).feed.likes).toBe(0);
    expect(undoDislike(none).feed.dislikes).toBe(0);
  });
});

describe('votes', () => {
  it('counts at once and can be taken back exactly', () => {
    const before = frozen(card());
    const after = frozen(vote(before, 'a'));
    expect(after.feed.options?.map(option => option.response_count)).toEqual([5, 0]);
    expect(after.user.user_responses).toEqual(['a']);
    expect(after.user.is_answered).toBeTruthy();
    // The count goes 4, 5, 4, and `is_answered` goes 0, `true`, 0, because no vote or pending
    // option remains.
    expect(takeBackVote(after, 'a')).toEqual(before);
  });

  it('keeps what happened between the vote and its refusal', () => {
    // Option a goes 4, 5, 4 while b keeps its 1; the remaining response b is what keeps the card
    // answered.
    const after = takeBackVote(frozen(like(vote(vote(card(), 'a'), 'b'))), 'a');
    expect(after.feed.likes).toBe(4);
    expect(after.feed.options?.map(option => option.response_count)).toEqual([4, 1]);
    expect(after.user.user_responses).toEqual(['b']);
    expect(after.user.is_answered).toBeTruthy();
  });

  it('keeps an earlier answer when a later vote is refused', () => {
    // A 1 passes through `vote` unchanged, and taking back clears only `true`, so the earlier
    // answer survives even with no responses left.
    const recommendedBefore = card({}, { is_answered: 1 });
    expect(takeBackVote(vote(recommendedBefore, 'a'), 'a')).toEqual(recommendedBefore);
  });

  it('leaves a card alone that was read again meanwhile', () => {
    const readAgain = card({ likes: 8 });
    // `toBe` asks for the very same object, not an equal copy.
    expect(takeBackVote(readAgain, 'a')).toBe(readAgain);
  });
});

describe('recommendations', () => {
  it('shows at once, marked as pending, and can be taken back exactly', () => {
    const before = frozen(card());
    const after = frozen(addRecommendation(before, 'At home', author));
    expect(after.feed.options).toHaveLength(3);
    expect(after.feed.options?.at(-1)).toMatchObject({ name: 'At home', response_count: 1, user: { id: '9' } });
    expect(after.feed.options?.map(isPending)).toEqual([false, false, true]);
    expect(after.user.is_answered).toBeTruthy();
    expect(takeBackRecommendation(after, 'At home')).toEqual(before);
  });

  it('takes back only its own option', () => {
    const two = addRecommendation(addRecommendation(card(), 'First', author), 'Second', author);
    // "Second" is still pending, and that alone keeps `is_answered` on, since there are no votes.
    const after = takeBackRecommendation(frozen(two), 'First');
    expect(after.feed.options?.map(option => option.name)).toEqual(['Here', 'There', 'Second']);
    expect(after.user.is_answered).toBeTruthy();
  });

  it('never removes an option that the server has taken', () => {
    const stored = card();
    // The name matches, but the option has the id "a" and so is not pending.
    expect(takeBackRecommendation(stored, 'Here')).toBe(stored);
  });
});
