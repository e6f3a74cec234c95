/*
 * Derives from one item which label key fits its number of votes, and which rating the member
 * gave, with its colour. Both are computed and follow when the item is replaced.
 */
import { Component, computed, inject, input } from '@angular/core';
import { isAnswered, type FeedItem } from '../../records/card';
import { CardPage } from './card-page';
import { RatingChart } from './rating-chart';
import { ratingColour } from './rating-colour';

/** What members gave, and what the member gave. */
@Component({
  selector: 'rating-results',
  imports: [RatingChart],
  templateUrl: './rating-results.html',
  styleUrl: './rating-results.css',
})
export class RatingResults {
  readonly item = input.required<FeedItem>();

  private readonly variant = inject(CardPage).variant;
  protected readonly label = inject(CardPage).label;
  protected readonly card = computed(() => this.item().feed);
  /**
   * Two votes or more give the plural key, one gives the singular. None gives the singular or
   * null, depending on the variant.
   */
  protected readonly word = computed(() => {
    const votes = this.card().votes ?? 0;
    if (votes > 1) return 'ratings' as const;
    return votes || this.variant.namesNoVotes ? ('rating' as const) : null;
  });
  /**
   * Null until the member has answered, and also when the response carries no percentage, as it
   * may for an answer without a number. The comparison with undefined lets a given 0 count.
   */
  protected readonly mine = computed(() => {
    const given = isAnswered(this.item().user) ? this.card().responses?.[0]?.percentage : undefined;
    return given === undefined ? null : { given, colour: ratingColour(given) };
  });
}
