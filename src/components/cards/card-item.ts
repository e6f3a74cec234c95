import { Component, computed, inject, input } from '@angular/core';
import { CardStore } from '../../providers/card-store';
import { ProfileService } from '../../providers/profile';
import { ActionRow } from './action-row';
import { AuthorHeader } from './author-header';
import { cardBlocks, resultsOf } from './card-blocks';
import type { CardEntry } from './card-list';
import { CardPage } from './card-page';
import { CardText } from './card-text';
import { DiscoverBody } from './discover-body';
import { LatestComments } from './latest-comments';
import { PollOptions } from './poll-options';
import { RatingInputBox } from './rating-input';
import { ReplyBox } from './reply-box';
import { Topics } from './topics';

/** One card. The order of its blocks stands in the template, their conditions in `cardBlocks`. */
@Component({
  selector: 'card-item',
  imports: [
    ActionRow,
    AuthorHeader,
    CardText,
    DiscoverBody,
    LatestComments,
    PollOptions,
    RatingInputBox,
    ReplyBox,
    Topics,
  ],
  templateUrl: './card-item.html',
  styleUrl: './card-item.css',
})
export class CardItem {
  readonly entry = input.required<CardEntry>();

  private readonly store = inject(CardStore);
  private readonly me = inject(ProfileService).me;
  private readonly page = inject(CardPage);
  protected readonly item = computed(() => this.store.get(this.entry().cardId)());
  protected readonly shown = computed(() => {
    const item = this.item();
    if (!item) return null;
    const results = resultsOf(item, this.page.ownsResults(item.feed));
    return { item, results, has: cardBlocks(item, this.page.variant, results, this.me()?.id) };
  });
}
