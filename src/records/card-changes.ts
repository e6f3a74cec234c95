import type { FeedItem, PollOption, Story, StoryViewerState } from './card.ts';
import { isOn } from './common.ts';
import type { Id } from './common.ts';

/*
 * What a tap does to a card at once, before the server answers.
 *
 * `is_answered` is 1 when the server says so and `true` while only this phone does. That tells,
 * when a vote is refused, whether an earlier answer remains.
 */

/** Takes the own dislike away, and nobody else's. */
export function like(item: FeedItem): FeedItem {
  const { likes, dislikes } = item.feed;
  const others = isOn(item.user.disliked) ? less(dislikes) : dislikes;
  return changed(item, { likes: likes + 1, dislikes: others }, { liked: 1, disliked: 0 });
}

/** Takes the own like away, and nobody else's. */
export function dislike(item: FeedItem): FeedItem {
  const { likes, dislikes } = item.feed;
  const others = isOn(item.user.liked) ? less(likes) : likes;
  return changed(item, { likes: others, dislikes: dislikes + 1 }, { liked: 0, disliked: 1 });
}

export function undoReaction(item: FeedItem, reaction: 'like' | 'dislike'): FeedItem {
  return reaction === 'like'
    ? changed(item, { likes: less(item.feed.likes) }, { liked: 0 })
    : changed(item, { dislikes: less(item.feed.dislikes) }, { disliked: 0 });
}

export function vote(item: FeedItem, optionId: Id): FeedItem {
  return changed(
    item,
    { options: counted(item.feed.options, optionId, 1) },
    { user_responses: [...item.user.user_responses, optionId], is_answered: answered(item) },
  );
}

/** Takes back this vote and nothing else. A card read again meanwhile no longer holds it and stays as it is. */
export function takeBackVote(item: FeedItem, optionId: Id): FeedItem {
  if (!item.user.user_responses.includes(optionId)) return item;
  return stillAnswered(
    changed(
      item,
      { options: counted(item.feed.options, optionId, -1) },
      { user_responses: item.user.user_responses.filter(id => id !== optionId) },
    ),
  );
}

/** The option has no id until the server has taken it; `isPending` tells. */
export function addRecommendation(item: FeedItem, name: string, author: PollOption['user']): FeedItem {
  const { id, name: authorName } = author;
  const option: PollOption = { id: '', name, response_count: 1, user: { id, name: authorName } };
  return changed(item, { options: [...(item.feed.options ?? []), option] }, { is_answered: answered(item) });
}

/** Takes back this recommendation and nothing else, like `takeBackVote`. */
export function takeBackRecommendation(item: FeedItem, name: string): FeedItem {
  const options = item.feed.options ?? [];
  const kept = options.filter(option => !(isPending(option) && option.name === name));
  return kept.length === options.length ? item : stillAnswered(changed(item, { options: kept }, {}));
}

export function isPending(option: PollOption): boolean {
  return option.id === '';
}

function changed(item: FeedItem, feed: Partial<Story>, user: Partial<StoryViewerState>): FeedItem {
  return { ...item, feed: { ...item.feed, ...feed }, user: { ...item.user, ...user } };
}

function less(count: number): number {
  return Math.max(0, count - 1);
}

function counted(options: PollOption[] | undefined, id: Id, step: 1 | -1): PollOption[] | undefined {
  return options?.map(option =>
    option.id === id ? { ...option, response_count: Math.max(0, option.response_count + step) } : option,
  );
}

function answered(item: FeedItem): StoryViewerState['is_answered'] {
  return isOn(item.user.is_answered) ? item.user.is_answered : true;
}

function stillAnswered(item: FeedItem): FeedItem {
  const byThisPhone = item.user.is_answered === true;
  const remains = item.user.user_responses.length > 0 || !!item.feed.options?.some(isPending);
  return byThisPhone && !remains ? changed(item, {}, { is_answered: 0 }) : item;
}
