/*
 * Works out from a feed item's card what a link card shows and opens the link when asked. The
 * pictures are derived by signals from the item, so a new item brings a new list, while the page's
 * variant decides whether there is a single cover or a preview with fallbacks.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ellipsisHorizontal } from 'ionicons/icons';
import { openAddress } from '../../providers/open-address';
import type { FeedItem } from '../../records/card';
import { Icon } from '../layout/icon';
import { StandIn } from '../layout/stand-in';
import type { CardEntry } from './card-list';
import { CardMenu } from './card-menu';
import { CardPage } from './card-page';

const NO_COVER = 'assets/images/showcase.svg';

/** One outside page that members pass on: picture, title, site and a few lines. */
@Component({
  selector: 'showcase-body',
  imports: [CardMenu, Icon, StandIn],
  templateUrl: './showcase-body.html',
  styleUrls: ['./captioned-picture.css', './showcase-body.css'],
})
export class ShowcaseBody {
  readonly item = input.required<FeedItem>();
  readonly entry = input.required<CardEntry>();

  private readonly page = inject(CardPage);
  protected readonly noCover = NO_COVER;
  protected readonly more = ellipsisHorizontal;
  protected readonly card = computed(() => this.item().feed);
  /**
   * Read once when the component is made, unlike the card, which is followed as a signal.
   */
  protected readonly lines = this.page.variant.showcaseLines;
  /** Which pictures stand above the caption; some lead to the page, a cover of the feed doesn't. */
  protected readonly pictures = computed(() => {
    // Outside the 'cover' variant, a card with a preview image and no cover_image gives two
    // entries, the preview and then NO_COVER. A cover_image with an empty url and no preview gives
    // an empty list.
    const { cover_image, link_preview } = this.card();
    const cover = cover_image?.url;
    if (this.page.variant.showcase === 'cover') return [{ url: cover || NO_COVER, opens: true }];
    const preview = link_preview?.image?.url;
    return [
      ...(preview ? [{ url: preview, opens: true }] : cover ? [{ url: cover, opens: false }] : []),
      ...(cover_image ? [] : [{ url: NO_COVER, opens: true }]),
    ];
  });

  protected goToLink(): void {
    void openAddress(this.card().link, 'system');
  }
}
