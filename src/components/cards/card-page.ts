import { ElementRef, inject, type Signal } from '@angular/core';
import type { FeedItem, Story } from '../../records/card';
import type { MemberSummary } from '../../records/members';
import { type CardLabel, cardLabels } from './card-labels';
import type { CardList } from './card-list';
import { CardState } from './card-state';
import type { CardVariant } from './card-variants';

export type { CardVariant } from './card-variants';

/**
 * What a page with cards hands to the pieces below it. The page extends this class, and its `providers` are itself and the
 * services of its cards: `{ provide: CardPage, useExisting: forwardRef(() => TimelinePage) }, CARD_SERVICES`.
 */
export abstract class CardPage {
  abstract readonly variant: CardVariant;
  abstract readonly list: CardList;
  readonly state = new CardState();
  readonly label = cardLabels(() => this.variant.labels);
  protected readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Whole ids of the members behind `people`, the own one too. */
  readonly known?: Signal<ReadonlySet<string>>;

  /** The member looks at these cards: not at another tab, a dialog or a page opened since. */
  get isInFront(): boolean {
    return !this.element.closest('.ion-page-hidden, [aria-hidden="true"], ion-nav > :not(:last-child)');
  }

  /** Written by the member whose cards show their results without a vote; null until that is known. */
  abstract ownsResults(card: Story): boolean | null;
  /** Whom a reply may mention; never the member who writes. */
  abstract people(query: string): Promise<MemberSummary[]>;
  /** A tap on a topic; `followed` tells whether the member follows it already. */
  openTag?(tag: string, followed: boolean): void;
  /** The member shares a card inside the community. */
  abstract isInternal(item: FeedItem): void;
  /** Reads the first page again: a card was published, edited or pinned. `message` shows meanwhile. */
  abstract reload(message?: CardLabel): void;
  abstract scrollUp(): void;
}
