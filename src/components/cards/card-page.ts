import { ElementRef, inject, type Signal } from '@angular/core';
import { platformName } from '../../device/platform';
import { Navigation } from '../../providers/navigation';
import { ProfileService } from '../../providers/profile';
import type { FeedItem, Story } from '../../records/card';
import type { MemberSummary } from '../../records/members';
import { sameMember } from '../../text/ids';
import { isInFront, isOnTop } from '../layout/in-front';
import { mentionable } from '../members/mentionable';
import type { CardFeed } from './card-feed';
import { type CardLabel, cardLabels } from './card-labels';
import type { CardList } from './card-list';
import { CardState } from './card-state';
import type { CardVariant } from './card-variants';
import type { MentionLook } from '../writing/card-text';

export type { CardVariant } from './card-variants';

const COLOURED: MentionLook = () => 'mention';

/**
 * What a page with cards hands to the pieces below it. The page extends this class, has a `<card-feed />` in its `ion-content`,
 * and its `providers` are itself and the services of its cards:
 * `{ provide: CardPage, useExisting: forwardRef(() => TimelinePage) }, CARD_SERVICES`.
 */
export abstract class CardPage {
  /** What the page lists: `new CardList(HOME_CARDS, page => …)`. */
  abstract readonly list: CardList;
  /** The list on the screen, which puts itself here when it is made. */
  feed!: CardFeed;
  readonly state = new CardState();
  readonly label = cardLabels(() => this.variant.labels);
  protected readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly mentionable = mentionable();
  protected readonly navigation = inject(Navigation);
  protected readonly profile = inject(ProfileService);

  /** Whole ids of those whose mentions look like links, where the page tells them apart. */
  readonly known?: Signal<ReadonlySet<string>>;
  private readonly byAcquaintance: MentionLook = id => {
    if (platformName() !== 'android') return '';
    return this.known?.().has(id) ? 'mention' : 'stranger';
  };

  /** Whether the member leads the zone of these cards, as far as that is known. */
  readonly leads?: Signal<boolean>;

  get variant(): CardVariant {
    return this.list.variant;
  }

  /** For the texts of these cards; without one a mention opens its member's profile. */
  get mentionLook(): MentionLook | undefined {
    const { mentions } = this.variant;
    if (mentions === 'open-profile') return undefined;
    return mentions === 'coloured' ? COLOURED : this.byAcquaintance;
  }

  get isInFront(): boolean {
    return isInFront(this.element);
  }

  get isOnTop(): boolean {
    return isOnTop(this.element);
  }

  /** Whom a text may mention; never the member who writes. */
  people(query: string): Promise<MemberSummary[]> {
    return this.mentionable(query);
  }

  /** A tap on a topic; `followed` tells whether the member follows it already. Without it topics are plain text. */
  openTag?(tag: string, followed: boolean): void;

  /** Whether a card shows its results without a vote: the own ones do. Null until that is known. */
  ownsResults(card: Story): boolean | null {
    const me = this.profile.me();
    return me && sameMember(me.id, card.user.id);
  }

  /** Shares a card inside the community. A page without a composer hands it to a new home timeline. */
  isInternal(item: FeedItem): void {
    void this.navigation.setRoot('TabsPage', { sharedCard: item });
  }

  /** Reads the first page again: a card was published, edited or pinned. `message` shows meanwhile. */
  reload(message?: CardLabel): void {
    void this.feed.first(message);
  }

  /** The first page didn't come, and the member asks again. */
  askAgain(): void {
    void this.feed.first();
  }

  scrollUp(): void {
    void this.feed.scrollUp();
  }
}
