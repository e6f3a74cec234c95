import { cardMethod, isAnswered, isQuestion, type FeedItem } from '../../records/card';
import { sameMember } from '../../text/ids';
import type { CardVariant } from './card-variants';

/** What of a card's votes or ratings the member may see; null until that is known. */
type Results = 'visible' | 'hidden' | null;

/** `owned` tells whether the card shows its results without a vote. */
export function resultsOf(item: FeedItem, owned: boolean | null): Results {
  if (owned === null) return null;
  return owned || isAnswered(item.user) ? 'visible' : 'hidden';
}

/** Which blocks a card consists of. Their order stands in the template of `card-item`. */
export function cardBlocks({ feed, user }: FeedItem, variant: CardVariant, results: Results, myId?: string) {
  const method = cardMethod(feed);
  const inFeed = variant.layout === 'feed';
  const isShowcase = method === 'showcase';
  const isDiscover = method === 'discover';
  const isWritten = !isShowcase && !isDiscover;
  const isMine = sameMember(myId, feed.user?.id);
  const first = feed.originally_posted_user;
  const preview = feed.link_preview;
  // A question begins without any.
  const hasOptions = !!feed.options?.length;
  const hasPreview = !!(preview?.image || preview?.description || preview?.title);

  return {
    badge: !inFeed || (method !== null && !isDiscover),
    showcase: isShowcase && inFeed,
    discover: isDiscover && inFeed && variant.discover !== 'none',
    author: isWritten && method !== null,
    media: feed.attachments.length > 0,
    preview: inFeed ? hasPreview && !feed.cover_image : hasPreview || (isShowcase && !!preview?.url),
    rule: isShowcase && !inFeed,
    discoverHeading: isDiscover && !inFeed,
    title: isWritten || (isDiscover && !inFeed),
    // Compared whole: what the member first posted under the mask is somebody else's.
    firstAuthor: (isWritten || (isShowcase && !inFeed)) && !!first?.name && first.id !== myId,
    description: isWritten && !!feed.description,
    discoverResults: isDiscover && !inFeed && !!feed.results?.length,
    options: hasOptions,
    votingLine: method !== null && hasOptions && results === 'hidden',
    rating: method === 'rate' ? results : null,
    voteAbove: variant.voteAbove && isQuestion(feed) && hasOptions,
    ratingLine: method === 'rate',
    replyBox: !isDiscover,
    topics: user.common_tags.length > 0 || user.uncommon_tags.length > 0,
    latestComments:
      feed.latest_comments.length > 0 &&
      (variant.latestComments === 'every-kind' ||
        (isWritten && method !== 'rate') ||
        isShowcase ||
        (method === 'rate' && (isMine ? feed.review_type === 'give_feedback' : isAnswered(user)))),
  };
}
