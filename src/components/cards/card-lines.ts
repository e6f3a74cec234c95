import { cardMethod, isAnswered, type FeedItem, type Story } from '../../records/card';
import type { CardLabels } from './card-labels';
import type { CardVariant } from './card-variants';

/** Under the options of a poll whose results the member doesn't see yet; empty when there is nothing to say. */
export function votingLine(card: Story, variant: CardVariant, label: CardLabels): string {
  const counts = card.options?.map(option => option.response_count) ?? [];
  const isLeftOut = variant.votingLine === 'none' || (variant.votingLine === 'polls' && cardMethod(card) !== 'poll');
  if (isLeftOut || !counts.length || counts.some(count => typeof count !== 'number')) return '';
  const votes = counts.reduce((sum, count) => sum + count, 0);
  return votes ? `${votes} ${label('vote_to_see_results')}${variant.extraStop}` : label('be_first_vote');
}

/** Under a rating card that the member hasn't rated; its labels bring their own blanks and full stops. */
export function ratingLine(
  { feed, user }: FeedItem,
  owned: boolean | null,
  variant: CardVariant,
  label: CardLabels,
): string {
  if (owned || isAnswered(user)) return '';
  const votes = feed.votes ?? 0;
  if (!votes) return label('be_first_rate');
  const { extraStop } = variant;
  return `${votes} ${label(votes === 1 ? 'rating' : 'ratings')}${extraStop}${label('rate_to_see_results')}${extraStop}`;
}
