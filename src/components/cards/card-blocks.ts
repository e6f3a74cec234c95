import { cardMethod, isAnswered, isQuestion } from '../../records/card.ts';
import type { FeedItem } from '../../records/card';
import { sameMember } from '../../text/ids.ts';
import type { CardVariant } from './card-variants';

/** What of a card's votes or ratings the member may see; null until that is known. */
export type Results = 'visible' | 'hidden' | null;

export function resultsOf(item: FeedItem, owned: boolean | null): Results {
  if (owned === null) return null;
  return owned || isAnswered(item.user) ? 'visible' : 'hidden';
}

/** Which blocks a card consists of. Their order stands in the template of `card-item`. */
export function cardBlocks(item: FeedItem, variant: CardVariant, results: Results, myId: string | undefined) {
  const { feed, user } = item;
  const method = cardMethod(feed);
  const inFeed = variant.layout === 'feed';
  const isArticle = method === 'showcase';
  const isDiscover = method === 'discover';
  const isWritten = !isArticle && !isDiscover;
  const preview = feed.link_preview;
  const first = feed.originally_posted_user;
  const isMine = sameMember(myId, feed.user?.id);

  return {
    showcaseBody: isArticle && inFeed,
    discoverBody: isDiscover && inFeed && variant.discover !== 'none',
    header: !inFeed ? !isArticle && !isDiscover && method !== null : isWritten && method !== null,
    media: feed.attachments.length > 0,
    preview: !!(preview?.image || preview?.description || preview?.title) && !feed.cover_image,
    discoverParts: isDiscover && !inFeed,
    title: inFeed ? isWritten : !isArticle,
    firstAuthor: (inFeed ? isWritten : !isDiscover) && !!first?.name && !sameMember(first.id, myId),
    description: isWritten && !!feed.description,
    options: !!feed.options,
    rating: method === 'rate' && results !== null,
    voteAbove: variant.voteAbove && isQuestion(feed) && !!feed.options?.length,
    replyBox: !isDiscover,
    topics: user.common_tags.length > 0 || user.uncommon_tags.length > 0,
    latestComments:
      feed.latest_comments.length > 0 &&
      (variant.latestComments === 'every-kind' ||
        (!isDiscover && (method !== 'rate' || (isMine ? feed.review_type === 'give_feedback' : isAnswered(user))))),
  };
}
