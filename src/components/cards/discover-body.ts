import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, signal } from '@angular/core';
import { arrowRedoOutline, chevronForwardOutline } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { once } from '../../providers/once';
import { openAddress } from '../../providers/open-address';
import { type DiscoverResult, type FeedItem, mayShare } from '../../records/card';
import { Icon } from '../layout/icon';
import { StandIn } from '../layout/stand-in';
import { CardActions } from './card-actions';
import { CardPage } from './card-page';

/** Up to so many discoveries a card has no way to more. */
const FEW = 7;

/** Pages from outside on one subject, side by side. */
@Component({
  selector: 'discover-body',
  imports: [Icon, NgTemplateOutlet, StandIn],
  templateUrl: './discover-body.html',
  styleUrl: './discover-body.css',
})
export class DiscoverBody {
  readonly item = input.required<FeedItem>();
  /** Profiles show the heading above the text and the results below it. */
  readonly part = input<'whole' | 'heading' | 'results'>('whole');

  protected readonly names = controlNames();
  protected readonly actions = inject(CardActions);
  private readonly page = inject(CardPage);
  protected readonly variant = this.page.variant;
  protected readonly label = this.page.label;
  protected readonly noPicture = 'assets/images/discovery.svg';
  protected readonly icons = { arrowRedoOutline, chevronForwardOutline };

  /** The results after which the server had no more; a card that is read again starts anew. */
  private readonly ended = signal<DiscoverResult[] | undefined>(undefined);
  protected readonly hasMore = computed(() => {
    const { opinions_count = 0, results } = this.item().feed;
    return opinions_count > FEW && results !== this.ended();
  });
  protected readonly hasStrip = computed(() => {
    const { opinions_count, results } = this.item().feed;
    return !!results?.length || (this.variant.discover === 'counted-body' && !!opinions_count);
  });
  protected readonly canShare = computed(() => {
    return this.variant.discoverShares && mayShare(this.item());
  });

  protected open({ feed }: DiscoverResult): void {
    void openAddress(feed.link, 'system');
  }

  protected readonly discoverMore = once(async () => {
    const item = this.item();
    try {
      if (!(await this.actions.discoverMore(item))) this.ended.set(item.feed.results);
    } catch {
      // The tile is still there for another try.
    }
  });
}
