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
import { chatbubblesOutline, ellipsisVertical, peopleOutline, personAddOutline } from 'ionicons/icons';
import { CardFeed } from '../../components/cards/card-feed';
import type { CardLabel } from '../../components/cards/card-labels';
import { CardList } from '../../components/cards/card-list';
import { CardPage } from '../../components/cards/card-page';
import { CARD_SERVICES } from '../../components/cards/card-services';
import { ZONE_CARDS } from '../../components/cards/card-variants';
import { CardComposer } from '../../components/composer/card-composer';
import { ComposerPage } from '../../components/composer/composer-page';
import { Resharing } from '../../components/composer/resharing';
import { ZoneComposer } from '../../components/composer/zone-composer';
import { FilterStrip } from '../../components/hashtags/filter-strip';
import { HashtagActions } from '../../components/hashtags/hashtag-actions';
import { Icon } from '../../components/layout/icon';
import { PageHeader } from '../../components/layout/page-header';
import { Invitations } from '../../components/members/invitations';
import { LastMessage } from '../../components/zones/last-message';
import { LeadersStrip } from '../../components/zones/leaders-strip';
import { OpenZone } from '../../components/zones/open-zone';
import { ZoneActions } from '../../components/zones/zone-actions';
import { ZoneHeader } from '../../components/zones/zone-header';
import { ZoneTags } from '../../components/zones/zone-tags';
import { CardApi } from '../../providers/api/card-api';
import { MemberApi } from '../../providers/api/member-api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import type { Needed } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { PendingActions } from '../../providers/pending-actions';
import { SessionService } from '../../providers/session';
import type { FeedItem } from '../../records/card';
import type { Id } from '../../records/common';
import type { MemberSummary } from '../../records/members';
import { baseId, sameMember } from '../../text/ids';
import type { PageHooks } from '../page-hooks';

/** A zone: what it is, who leads it, what its members talk about. */
@Component({
  selector: 'page-zone-timeline',
  imports: [
    CardComposer,
    CardFeed,
    FilterStrip,
    Icon,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    LastMessage,
    LeadersStrip,
    PageHeader,
    ZoneHeader,
    ZoneTags,
  ],
  providers: [
    { provide: CardPage, useExisting: forwardRef(() => ZoneTimelinePage) },
    CARD_SERVICES,
    { provide: ComposerPage, useFactory: () => inject(ZoneTimelinePage).composer },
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

  private readonly actions = inject(ZoneActions);
  private readonly cards = inject(CardApi);
  private readonly hashtags = inject(HashtagActions);
  private readonly invitations = inject(Invitations);
  private readonly members = inject(MemberApi);
  private readonly menu = inject(Menu);
  private readonly overlays = inject(Overlays);
  private readonly pendingActions = inject(PendingActions);
  private readonly resharing = inject(Resharing);
  private readonly session = inject(SessionService);
  private readonly store = inject(GlobalStore);
  protected readonly zone = inject(OpenZone);
  protected readonly labels = inject(LanguagesProvider).section('ZONETIMELINE');
  protected readonly icons = { chatbubblesOutline, ellipsisVertical, peopleOutline, personAddOutline };

  readonly list = new CardList(ZONE_CARDS, (page, after) => this.cards.ofZone(this.zone.id(), page, after));
  /** The card being written; it stays while the page lives. */
  readonly composer = new ZoneComposer(this, this.zone);
  private isStale = false;
  private isCleared = false;

  /** The tag whose cards alone are shown. */
  protected readonly filter = signal<{ tag: string; followed: boolean } | null>(null);
  private readonly isTagEmpty = signal(false);
  protected readonly noCards = computed(() => {
    const { no_cards, welcome_to_you_new_zone, no_topics_yet } = this.labels();
    if (this.filter()) return this.isTagEmpty() ? no_cards : '';
    return `${welcome_to_you_new_zone?.trim()}\n${no_topics_yet}`;
  });
  protected readonly canInvite = computed(() => {
    const zone = this.zone.record();
    if (!zone || !this.zone.status()?.role.length) return false;
    if (this.zone.isFounder()) return true;
    return zone.zone_type === 'PRIVATE' ? this.zone.isLeader() : this.profile.me()?.access_control === 'FULL';
  });

  constructor() {
    super();
    this.store.cardInteracted.set(false);
    // What changes while another page is open shows when the member comes back.
    effect(() => {
      const changed = this.store.isZoneEdited();
      if (changed && baseId(changed) === baseId(untracked(this.zone.id))) this.isStale = true;
    });
  }

  ngAfterViewInit(): void {
    this.zone.move(this.id());
    void this.overlays.toast(this.created() ?? '');
    void this.load();
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
    this.state.now.set(new Date());
    this.composer.prompt.set('post');
    if (this.isStale || this.list.isForeign) void this.load();
  }

  async people(query: string): Promise<MemberSummary[]> {
    const found = await this.members.mentionable(query, baseId(this.zone.id()));
    return found.filter(member => !sameMember(member.id, this.profile.me()?.id));
  }

  override isInternal(item: FeedItem): void {
    // The composer stands above the whole feed only.
    if (this.filter() && item.feed.type !== 'Story.Article') void this.load();
    this.resharing.isInternal(item, this.composer);
  }

  /** A card that was published may have led the page to another zone; one that was edited or pinned changes the list alone. */
  override reload(message?: CardLabel): void {
    if (message === 'refreshing') void this.load();
    else if (!this.filter()) super.reload();
  }

  override async openTag(tag: string, followed: boolean): Promise<void> {
    if (!this.filter()) this.list.keep();
    const filter = { tag, followed };
    this.filter.set(filter);
    this.isTagEmpty.set(false);
    this.scrollUp();
    const cards = await this.hashtags.cardsOf(tag, this.labels()['getting_matching_cards']);
    if (!cards || this.filter() !== filter) return;
    this.isTagEmpty.set(!cards.length);
    this.list.show(cards.filter(({ feed }) => feed.zone && baseId(feed.zone.id) === baseId(this.zone.id())));
  }

  protected closeFilterCard(): void {
    this.profile.load().catch(() => undefined);
    void this.load();
  }

  protected async doRefresh(event: Event): Promise<void> {
    this.composer.reset();
    await (event.target as HTMLIonRefresherElement).complete();
    await this.load();
  }

  protected readonly goBack = () => void this.navigation.setRoot('TabsPage', { selectedTab: 1 });

  protected addMembers(): void {
    const zone = this.zone.record();
    if (zone) void this.invitations.openForZone(zone);
  }

  protected editMembers(): void {
    const zone = this.zone.record();
    if (zone) void this.navigation.push('AddMembersPage', { zone });
  }

  protected chatList(): void {
    const zone = this.zone.record();
    if (!zone) return;
    const { id: zoneId, name: zonename, image, zone_websocket_channel } = zone;
    void this.navigation.push('ChatStreamAllPage', {
      zoneId,
      zonename,
      zoneImage: image?.url ?? '',
      zone_websocket_channel,
    });
  }

  protected async moreOptions(): Promise<void> {
    const zone = this.zone.record();
    if (!zone) return;
    const choice = await this.navigation.popover('PopupOptionsPage', { zone: zone.id, status: this.zone.status() });
    if (choice === 'edit') await this.edit();
    else if (choice === 'exit') await this.actions.leave(zone);
    else if (choice !== undefined) this.zone.status.update(status => status && { ...status, mute: choice });
  }

  /** The form needs the tags, or it would begin without them. */
  protected async edit(): Promise<void> {
    try {
      if (!this.zone.tags()) await this.zone.loadTags();
    } catch (error) {
      return this.overlays.tellFailure(error);
    }
    const [zone, tags] = [this.zone.record(), this.zone.tags()];
    if (zone && tags) void this.navigation.push('EditZonePage', { zone, tags });
  }

  /** Reads the whole page afresh; a filter ends with it, what is being written stays. */
  private async load(): Promise<void> {
    this.isStale = false;
    const isCovered = !!this.filter();
    this.filter.set(null);
    // Cards of another zone don't stand under this one's name, not even for a moment.
    if (!this.zone.record() || (isCovered && !this.list.giveBack())) this.list.clear();
    const cards = this.feed.first();
    try {
      await this.zone.load();
      if (this.created() !== null) this.addMembers();
    } catch (error) {
      this.isStale = true;
      if (!(await this.session.isOver(error))) void this.overlays.tellFailure(error);
    }
    if ((await cards) && this.pending() && !this.isCleared) {
      this.isCleared = true;
      void this.pendingActions.clear();
    }
  }
}
