import { cardMethod, isAnswered, type FeedItem, type Story } from '../../records/card';
import type { CardLabels } from './card-labels';
import type { CardVariant } from './card-variants';

/** Under the options of a poll whose results the member doesn't see yet; empty when there is nothing to say. */
export function votingLine(card: Story, variant: CardVariant, label: CardLabels): string {
  const counts = card.options?.map(option => option.response_count) ?? [];
  const isLeftOut = variant.votingLine === 'none' || (variant.votingLine === 'polls' && cardMethod(card) !== 'poll');
  if (isLeftOut || !counts.length || counts.some(count => typeof count !== 'number')) return '';
  const votes = counts.reduce((sum, count) => sum + count, 0);
  return votes ? sentences(`${votes} ${label('vote_to_see_results')}`) : label('be_first_vote');
}

/** Under a rating card that the member hasn't rated. */
export function ratingLine({ feed, user }: FeedItem, owned: boolean | null, label: CardLabels): string {
  if (owned || isAnswered(user)) return '';
  const votes = feed.votes ?? 0;
  if (!votes) return label('be_first_rate');
  return sentences(`${votes} ${label(votes === 1 ? 'rating' : 'ratings').trim()}`, label('rate_to_see_results'));
}

/** Some labels bring their blanks and full stops, others don't. */
function sentences(...texts: string[]): string {
  return texts
    .map(text => text.trim())
    .map(text => (/[.!?।]$/.test(text) ? text : text + (/[\u0900-\u097f]$/.test(text) ? '।' : '.')))
    .join(' ');
}
