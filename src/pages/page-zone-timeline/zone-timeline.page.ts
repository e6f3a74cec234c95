import {
  type AfterViewInit,
  Component,
  computed,
  effect,
  forwardRef,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { CardFeed } from '../../components/cards/card-feed';
import type { CardLabel } from '../../components/cards/card-labels';
import { CardList } from '../../components/cards/card-list';
import { CardPage } from '../../components/cards/card-page';
import { CARD_SERVICES } from '../../components/cards/card-services';
import { ZONE_CARDS } from '../../components/cards/card-variants';
import { CardComposer } from '../../components/composer/card-composer';
import { Composer } from '../../components/composer/composer';
import { ZoneComposer } from '../../components/composer/zone-composer';
import { FilterStrip } from '../../components/hashtags/filter-strip';
import { HashtagActions } from '../../components/hashtags/hashtag-actions';
import { focusNext } from '../../components/layout/focus-next';
import { PageHeader } from '../../components/layout/page-header';
import { Invitations } from '../../components/members/invitations';
import { LastMessage } from '../../components/zones/last-message';
import { LeadersStrip } from '../../components/zones/leaders-strip';
import { OpenZone } from '../../components/zones/open-zone';
import { ZoneButtons } from '../../components/zones/zone-buttons';
import { ZoneHeader } from '../../components/zones/zone-header';
import { ZoneTags } from '../../components/zones/zone-tags';
import { isRefusal } from '../../providers/api/failure';
import { CardApi } from '../../providers/api/card-api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import type { Needed } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { PendingActions } from '../../providers/pending-actions';
import { ownTexts } from '../../providers/own-texts';
import { untilConnected } from '../../providers/until-connected';
import type { FeedItem } from '../../records/card';
import type { Id } from '../../records/common';
import type { MemberSummary } from '../../records/members';
import { baseId } from '../../text/ids';
import type { PageHooks } from '../page-hooks';

/** A zone: what it is, who leads it, what its members talk about. */
@Component({
  selector: 'page-zone-timeline',
  imports: [
    CardComposer,
    CardFeed,
    FilterStrip,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    LastMessage,
    LeadersStrip,
    PageHeader,
    ZoneButtons,
    ZoneHeader,
    ZoneTags,
  ],
  providers: [
    { provide: CardPage, useExisting: forwardRef(() => ZoneTimelinePage) },
    CARD_SERVICES,
    { provide: Composer, useFactory: () => inject(ZoneTimelinePage).composer },
    OpenZone,
  ],
  templateUrl: './zone-timeline.page.html',
  styleUrl: './zone-timeline.page.css',
  // After each popover the empty title asks for a post again.
  host: { '(document:ionPopoverDidDismiss)': "composer.prompt.set('post')" },
})
export class ZoneTimelinePage extends CardPage implements AfterViewInit, PageHooks {
  readonly id: Needed<Id> = input.required();
  /** The zone has waited for the member since the sign-in. */
  readonly pending = input(false);
  /** What the server said about the zone that was just founded. */
  readonly created = input<string | null>(null);

  private readonly cards = inject(CardApi);
  private readonly hashtags = inject(HashtagActions);
  private readonly invitations = inject(Invitations);
  private readonly menu = inject(Menu);
  private readonly overlays = inject(Overlays);
  private readonly pendingActions = inject(PendingActions);
  private readonly store = inject(GlobalStore);
  private readonly focusNext = focusNext();
  private readonly ownTexts = ownTexts();
  private readonly read = untilConnected();
  protected readonly zone = inject(OpenZone);
  override readonly leads = this.zone.leads;
  protected readonly labels = inject(LanguagesProvider).section('ZONETIMELINE');

  readonly list = new CardList(ZONE_CARDS, (page, after) => this.cards.ofZone(this.zone.id(), page, after));
  /** The card being written; it stays while the page lives. */
  readonly composer = new ZoneComposer(this, this.zone);
  /** No other page lies over this one. */
  private isShown = false;
  /** Another page has changed the zone, or it couldn't be read. */
  private isStale = false;
  /** The server knows that the member has seen what was pending. */
  private isCleared = false;
  /** The member knows of being taken out of the zone. */
  private isTold = false;
  /** The changes in the zone with which the cards were read. */
  private seen = 0;

  /** The tag whose cards alone are shown. */
  protected readonly filter = signal<{ tag: string; followed: boolean } | null>(null);
  private readonly isTagEmpty = signal(false);
  /** There is no such zone, or not for the member. */
  private readonly isRefused = signal(false);
  /** Nothing is there to show, nor left to who was taken out of a private zone, except what they were writing. */
  protected readonly isGone = computed(() => (this.isRefused() || !!this.zone.lost()) && !this.zone.record());
  protected readonly noCards = computed(() => {
    const { no_cards, welcome_to_you_new_zone, no_topics_yet } = this.labels();
    if (this.filter()) return this.isTagEmpty() ? no_cards : '';
    if (this.zone.lost()) return this.ownTexts().out_of_zone;
    return `${welcome_to_you_new_zone?.trim()}\n${no_topics_yet}`;
  });

  constructor() {
    super();
    this.store.cardInteracted.set(false);
    // What changes while another page is open shows when the member comes back.
    effect(() => {
      const changed = this.store.isZoneEdited();
      if (changed && baseId(changed) === baseId(untracked(this.zone.id))) this.isStale = true;
    });
    effect(() => {
      if (this.zone.lost()) untracked(() => this.loseZone());
    });
    effect(() => {
      // Back at the top, the member sees what came while they were reading further down.
      this.feed.scrolled();
      if (this.zone.changes() !== this.seen) untracked(() => void this.catchUp());
    });
  }

  ngAfterViewInit(): void {
    this.zone.move(this.id());
    void this.overlays.toast(this.created() ?? '');
    void this.load();
  }

  ionViewDidEnter(): void {
    this.isShown = true;
    this.menu.swipes.set(false);
    this.composer.prompt.set('post');
    // Whoever was taken out meanwhile is told so, and not that the zone can't be read.
    if (this.zone.lost()) this.isStale = false;
    if (this.isStale || this.list.isForeign) void this.load();
    else void this.catchUp();
    void this.tellLoss();
  }

  ionViewWillLeave(): void {
    this.isShown = false;
  }

  override people(query: string): Promise<MemberSummary[]> {
    return this.mentionable(query, baseId(this.zone.id()));
  }

  override isInternal(item: FeedItem): void {
    // The composer stands above the whole feed only.
    if (this.filter() && item.feed.type !== 'Story.Article') void this.load();
    this.composer.isInternal(item);
  }

  /** A card that was published may have led the page to another zone; one that was edited or pinned changes the list alone. */
  override reload(message?: CardLabel): void {
    if (message === 'refreshing') void this.load(message);
    else if (!this.filter()) super.reload();
  }

  /** What the zone is may be missing, too. */
  override askAgain(): void {
    void this.load();
  }

  override async openTag(tag: string, followed: boolean): Promise<void> {
    if (!this.filter()) this.list.keep();
    const filter = { tag, followed };
    this.filter.set(filter);
    this.isTagEmpty.set(false);
    this.scrollUp();
    const cards = await this.hashtags.cardsOf(tag, this.labels()['getting_matching_cards'], this.zone.id());
    if (!cards || this.filter() !== filter) return;
    this.isTagEmpty.set(!cards.length);
    this.list.show(cards.filter(({ feed }) => feed.zone && baseId(feed.zone.id) === baseId(this.zone.id())));
  }

  protected closeFilterCard(): void {
    this.focusNext(() => this.element.querySelector('zone-header h1'));
    this.profile.load().catch(() => undefined);
    void this.load();
  }

  protected async doRefresh(event: Event): Promise<void> {
    this.composer.fold();
    await (event.target as HTMLIonRefresherElement).complete();
    await this.load();
  }

  /** What others have changed shows by itself, but never above what is being read. */
  private async catchUp(): Promise<void> {
    const changes = this.zone.changes();
    if (changes === this.seen || this.filter() || !this.isShown || !this.feed.isBefore) return;
    this.seen = changes;
    this.zone.loadRest();
    // What doesn't come now comes with the next change.
    await this.list.catchUp().catch(() => undefined);
  }

  private loseZone(): void {
    if (this.isGone()) {
      this.filter.set(null);
      this.list.show([]);
    }
    void this.tellLoss();
  }

  private async tellLoss(): Promise<void> {
    const zone = this.zone.lost();
    if (!zone || this.isTold || !this.isShown) return;
    this.isTold = true;
    await this.overlays.tell(this.ownTexts().out_of_zone, { title: zone.name });
  }

  /** Reads the whole page afresh; a filter ends with it, what is being written stays. */
  private async load(message?: CardLabel): Promise<void> {
    this.isTold = false;
    this.seen = this.zone.changes();
    const isCovered = !!this.filter();
    this.filter.set(null);
    // Cards of another zone don't stand under this one's name, not even for a moment.
    if (!this.zone.record() || (isCovered && !this.list.giveBack())) this.list.clear();
    const cards = this.feed.first(message);
    await this.read(
      () => this.loadZone(),
      async error => {
        this.isRefused.set(isRefusal(error));
        // Whoever has just published was told by then that the card isn't lost.
        const isTold = message && !(await cards);
        if (!isTold) void this.overlays.tellFailure(error);
      },
    );
    if ((await cards) && this.pending() && !this.isCleared) {
      this.isCleared = true;
      void this.pendingActions.clear();
    }
  }

  private async loadZone(): Promise<void> {
    this.isStale = false;
    try {
      await this.zone.load();
    } catch (error) {
      this.isStale = true;
      throw error;
    }
    const zone = this.zone.record();
    if (this.created() !== null && zone) void this.invitations.openForZone(zone);
  }
}
