/*
 * Draws one card of a list from the id in its entry. `shown` looks the card up in the CardStore
 * and works out which blocks it has, and the border and the two lines are derived from that. So a
 * change of the stored card, the entry or the member's profile reaches the template without
 * further calls. Variant and labels come from the surrounding CardPage.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { bookmark } from 'ionicons/icons';
import { CardStore } from '../../providers/card-store';
import { controlNames } from '../../providers/control-names';
import { ProfileService } from '../../providers/profile';
import { cardMethod } from '../../records/card';
import { Icon } from '../layout/icon';
import { MediaStrip } from '../media/media-strip';
import { ActionRow } from './action-row';
import { AuthorHeader } from './author-header';
import { cardBlocks, resultsOf } from './card-blocks';
import { CardDescription } from './card-description';
import { ratingLine, votingLine } from './card-lines';
import type { CardEntry } from './card-list';
import { CardPage } from './card-page';
import { CardPreview } from './card-preview';
import { CardText } from '../writing/card-text';
import { DiscoverBody } from './discover-body';
import { FirstAuthor } from './first-author';
import { KindBadge } from './kind-badge';
import { LatestComments } from './latest-comments';
import { PollOptions } from './poll-options';
import { RatingInput } from './rating-input';
import { RatingResults } from './rating-results';
import { ReplyBox } from './reply-box';
import { ShowcaseBody } from './showcase-body';
import { Topics } from './topics';
import { ZoneStrip } from './zone-strip';

/** One card. The order of its blocks stands in the template, their conditions in `cardBlocks`. */
@Component({
  selector: 'card-item',
  imports: [
    ActionRow,
    AuthorHeader,
    CardDescription,
    CardPreview,
    CardText,
    DiscoverBody,
    FirstAuthor,
    Icon,
    KindBadge,
    LatestComments,
    MediaStrip,
    NgTemplateOutlet,
    PollOptions,
    RatingInput,
    RatingResults,
    ReplyBox,
    ShowcaseBody,
    Topics,
    ZoneStrip,
  ],
  templateUrl: './card-item.html',
  styleUrl: './card-item.css',
})
export class CardItem {
  readonly entry = input.required<CardEntry>();

  private readonly cards = inject(CardStore);
  private readonly me = inject(ProfileService).me;
  /**
   * Has to stand above `variant` and `label`, as fields are set in their order and those two read
   * it.
   */
  protected readonly page = inject(CardPage);
  protected readonly names = controlNames();
  protected readonly variant = this.page.variant;
  protected readonly label = this.page.label;
  protected readonly bookmark = bookmark;

  /**
   * Follows two signals, the entry and the stored card behind it. It is null when the store has no
   * such card, and what is derived from it must cope with that. Before the profile is there, the
   * member's id is undefined.
   */
  protected readonly shown = computed(() => {
    const item = this.cards.get(this.entry().cardId)();
    if (!item) return null;
    const owned = this.page.ownsResults(item.feed);
    return { item, owned, has: cardBlocks(item, this.variant, resultsOf(item, owned), this.me()?.id) };
  });
  /** On other members' profiles the kind colours the card, a showcase like a rating. */
  protected readonly border = computed(() => {
    const item = this.variant.colouredKind ? this.shown()?.item : null;
    const kind = item && cardMethod(item.feed);
    // A poll gives `var(--kind-poll)`, a showcase `var(--kind-rate)`. With null the card has no
    // colour of its own.
    return kind ? `var(--kind-${kind === 'showcase' ? 'rate' : kind})` : null;
  });
  /**
   * Null without a card and an empty string when there is nothing to say, both of them falsy.
   */
  protected readonly votingLine = computed(() => {
    const card = this.shown();
    return card && votingLine(card.item.feed, this.variant, this.label);
  });
  protected readonly ratingLine = computed(() => {
    const card = this.shown();
    return card && ratingLine(card.item, card.owned, this.label);
  });
}
