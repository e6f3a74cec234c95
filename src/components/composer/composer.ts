import { computed, inject, signal } from '@angular/core';
import { whenIdle } from '../../device/waiting';
import { once } from '../../providers/once';
import { personName } from '../../providers/persons';
import { ProfileService } from '../../providers/profile';
import type { FeedItem } from '../../records/card';
import type { MemberSummary } from '../../records/members';
import type { ZoneChoice } from '../../records/zones';
import type { CardPage } from '../cards/card-page';
import type { Attachable } from '../media/attachment-picker';
import type { PickedMedia } from '../media/picked-media';
import { TagChoice } from '../hashtags/tag-choice';
import { Sending } from '../writing/sending';
import { type CardDraft, type ComposedKind, EMPTY_CARD, reshareDraft } from './card-draft';
import type { ComposerVariant } from './composer-variants';
import { partOf } from './part-of';
import { Publishing } from './publishing';

/**
 * The card being written, and the own one that waits until another one has been shared again or given up. With them stays what is
 * known of their way to the server, so that nothing is published twice when another page takes them over.
 */
export class Drafts {
  readonly draft = signal(EMPTY_CARD);
  readonly aside = signal<{ card: object; draft: CardDraft } | null>(null);
  readonly sending = new Sending();
  readonly publish = once((publishing: Publishing, composer: Composer) => publishing.publish(composer));
}

/**
 * The card being written, and what it needs of the page on which it stands. The page makes one and provides it:
 * `{ provide: Composer, useFactory: () => inject(TimelinePage).composer }`.
 */
export abstract class Composer implements Attachable {
  private readonly nameOf = personName();
  private readonly profile = inject(ProfileService);
  private readonly publishing = inject(Publishing);
  protected readonly page: CardPage;

  abstract readonly variant: ComposerVariant;
  private readonly drafts = this.begin();
  readonly draft = this.drafts.draft;
  readonly sending = this.drafts.sending;
  readonly isPublishing = this.drafts.publish.busy;
  readonly media = partOf(this.draft, 'media');
  private readonly isUnfolded = signal(false);
  /** All fields show, not just the title. A card to share again has no title to tap, so it is never folded, on no page. */
  readonly isOpen = computed(() => this.isUnfolded() || !!this.draft().reshare);
  /** The kind whose question stands in the empty title. */
  readonly prompt = signal<ComposedKind>('post');
  readonly tagChoice = new TagChoice(partOf(this.draft, 'tags'), {
    typed: partOf(this.draft, 'typedTag'),
    after: whenIdle(),
  });
  /** The member has been told that the title is too long. */
  isLengthTold = false;

  /** Another one as soon as this one was published or given up. */
  private card = {};

  constructor(page: CardPage) {
    this.page = page;
  }

  /** A showcase goes out again without the composer. */
  private readonly shareShowcase = once((item: FeedItem) => this.publishing.createArticleCard(item, this));

  publish(): Promise<void> {
    return this.drafts.publish(this.publishing, this);
  }

  /** What the composer begins with. */
  protected begin(): Drafts {
    return new Drafts();
  }

  /** The zones that the card can go to. Throws when nobody can tell whether there are any. */
  abstract zones(): Promise<ZoneChoice[]>;
  /** The zone that is chosen unless the member picks another. */
  pageZone(): ZoneChoice | null {
    return null;
  }
  abstract afterPublishing(zone: ZoneChoice | null): void;

  get isOnTop(): boolean {
    return this.page.isOnTop;
  }

  /** Whom the title may mention; never the member who writes. */
  people(query: string): Promise<MemberSummary[]> {
    return this.page.people(query);
  }

  scrollUp(): void {
    this.page.scrollUp();
  }

  attaching(): (change: (media: PickedMedia) => PickedMedia) => void {
    const { card } = this;
    return change => {
      if (card === this.card) return this.media.update(change);
      this.drafts.aside.update(aside =>
        aside?.card === card ? { card, draft: { ...aside.draft, media: change(aside.draft.media) } } : aside,
      );
    };
  }

  /** Shares a card again inside the community, always in the name of who wrote it first. */
  isInternal(item: FeedItem): void {
    if (item.feed.type === 'Story.Article') return void this.shareShowcase(item);
    this.fill(reshareDraft(item, this.profile.me(), this.variant, this.nameOf));
    this.scrollUp();
  }

  open(): void {
    this.isUnfolded.set(true);
  }

  /** Folds the card up and keeps it; only a card to share again is dropped. */
  fold(): void {
    if (this.draft().reshare) this.reset();
    else this.isUnfolded.set(false);
  }

  /** Opens the composer with a card to share again. */
  private fill(draft: CardDraft): void {
    const own = this.drafts.aside() ?? { card: this.card, draft: this.draft() };
    this.reset();
    this.drafts.aside.set(own);
    this.card = {};
    this.draft.set(draft);
    this.prompt.set(draft.kind);
  }

  /** Ends the card, sent or given up. After one that was shared again comes the one put aside for it, else an empty one. */
  reset(): void {
    const { card, draft } = this.drafts.aside() ?? { card: {}, draft: EMPTY_CARD };
    this.drafts.aside.set(null);
    this.card = card;
    this.draft.set(draft);
    this.isUnfolded.set(false);
    this.prompt.set('post');
    this.isLengthTold = false;
  }
}
