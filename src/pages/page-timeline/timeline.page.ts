import {
  afterNextRender,
  Component,
  computed,
  effect,
  forwardRef,
  inject,
  input,
  type OnInit,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { CardFeed } from '../../components/cards/card-feed';
import type { CardLabel } from '../../components/cards/card-labels';
import { CardList } from '../../components/cards/card-list';
import { CardPage } from '../../components/cards/card-page';
import { CARD_SERVICES } from '../../components/cards/card-services';
import { HOME_CARDS } from '../../components/cards/card-variants';
import { HashtagActions } from '../../components/hashtags/hashtag-actions';
import { FilterStrip } from '../../components/hashtags/filter-strip';
import { CardComposer } from '../../components/composer/card-composer';
import { Composer } from '../../components/composer/composer';
import { HomeComposer } from '../../components/composer/home-composer';
import { focusNext } from '../../components/layout/focus-next';
import { LostPart } from '../../components/layout/lost-part';
import { FlashCards } from '../../components/prompts/flash-cards';
import { QuizCards } from '../../components/prompts/quiz-cards';
import { appVersion } from '../../device/app-version';
import { whenIdle } from '../../device/waiting';
import { isRefusal } from '../../providers/api/failure';
import { CardApi } from '../../providers/api/card-api';
import { EventLog } from '../../providers/event-log';
import { GlobalStore } from '../../providers/global-store';
import { latePart } from '../../providers/late-part';
import { LanguagesProvider } from '../../providers/languages';
import { MemberNews } from '../../providers/member-news';
import { Overlays } from '../../providers/overlays';
import { PendingActions } from '../../providers/pending-actions';
import { PushMessages } from '../../providers/push-messages';
import { untilConnected } from '../../providers/until-connected';
import type { TagFilter } from '../../components/hashtags/tag-filter';
import type { FeedItem } from '../../records/card';
import type { Id } from '../../records/common';
import type { PageHooks } from '../page-hooks';
import { FeedSearch } from './feed-search';
import { HomeHeader } from './home-header';

/** Why the page lists something else than the feed. */
type Narrowed = (
  | { by: 'tag'; tag: string; followed: boolean }
  | { by: 'notification'; isOffline?: boolean }
  | { by: 'search'; text: string }
) & {
  /** It began on a page of tags, and closing it leads back there, whatever the member has looked for since. */
  isHanded?: boolean;
};

/** The member's feed, the first thing to see after the start. */
@Component({
  selector: 'page-timeline',
  imports: [
    CardComposer,
    CardFeed,
    FeedSearch,
    FlashCards,
    QuizCards,
    FilterStrip,
    HomeHeader,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    LostPart,
  ],
  providers: [
    { provide: CardPage, useExisting: forwardRef(() => TimelinePage) },
    CARD_SERVICES,
    { provide: Composer, useFactory: () => inject(TimelinePage).composer },
  ],
  templateUrl: './timeline.page.html',
  styleUrl: './timeline.page.css',
})
export class TimelinePage extends CardPage implements OnInit, PageHooks {
  /** A card to show alone, from a notification. */
  readonly storyId = input('');
  /** Cards that a page of tags has found. */
  readonly tagFilter = input<TagFilter | null>(null);
  /** A card of another page that the member shares again. */
  readonly sharedCard = input<FeedItem | null>(null);

  private readonly api = inject(CardApi);
  private readonly eventLog = inject(EventLog);
  private readonly languages = inject(LanguagesProvider);
  private readonly news = inject(MemberNews);
  private readonly overlays = inject(Overlays);
  private readonly pendingActions = inject(PendingActions);
  private readonly pushMessages = inject(PushMessages);
  private readonly store = inject(GlobalStore);
  private readonly tags = inject(HashtagActions);
  private readonly focusNext = focusNext();
  private readonly untilConnected = untilConnected();
  private readonly version = appVersion();

  readonly list = new CardList(HOME_CARDS, (page, after) => this.load(page, after));
  /** The card being written; it stays while the page lives. */
  readonly composer = new HomeComposer(this);

  private readonly flashCards = viewChild.required(FlashCards);
  private readonly quizCards = viewChild.required(QuizCards);
  protected readonly labels = this.languages.section('TIMELINE');
  protected readonly stripFiles = latePart(() => import('../../components/hashtags/filter-strip'));
  protected readonly searchFiles = latePart(() => import('./feed-search'));
  protected readonly narrowed = signal<Narrowed | null>(null);
  protected readonly isSearching = signal(false);
  /** Another text is being looked for, and the cards make room until the member has found or given up. */
  protected readonly isTyping = signal(false);
  /** Cards that came since the member last looked. */
  protected readonly newCards = signal(0);
  /** Those that the server has counted while only the listed cards were read again. */
  private unlisted = 0;
  /** What the list says when it is empty for another reason than an empty feed. */
  protected readonly noCards = computed(() => {
    const labels = this.labels();
    const narrowed = this.narrowed();
    switch (narrowed?.by) {
      case 'notification':
        return narrowed.isOffline ? this.languages.noInternet().reconnect : labels['cards_not_found'];
      case 'search':
        return labels['no_matches'];
      case 'tag':
        return narrowed.isHanded ? labels['no_cards'] : '';
      default:
        return null;
    }
  });

  /** Another object after each change that brings the member other cards. */
  private readonly changes = computed(() => [this.store.tagChanges(), this.store.isZoneEdited()]);
  private readAt: object | undefined = this.changes();

  constructor() {
    super();
    for (const files of [this.stripFiles, this.searchFiles]) files.fetchSoon();
    effect(() => {
      if (this.narrowed()) this.stripFiles.fetch();
      if (this.isSearching()) this.searchFiles.fetch();
    });
    // The server sends such a message when much changes at once; the list is read again when the page is next shown.
    effect(() => {
      if (this.news.toasts()) untracked(() => this.list.pause());
    });
    afterNextRender(() => {
      const shared = this.sharedCard();
      if (shared) this.isInternal(shared);
    });
  }

  ngOnInit(): void {
    void this.pushMessages.start();
    if (this.storyId()) this.pushMessages.showsCard(() => this.giveWay());
    if (this.store.update_language()) setTimeout(() => void this.languages.tellServer(), 1000);
  }

  prepare(): void {
    void this.fetchCards();
  }

  ionViewDidEnter(): void {
    this.composer.prompt.set('post');
    this.list.follow();
    void whenIdle()
      .then(() => this.profile.load())
      .catch(() => undefined);
    void this.fetchCards();
    // A tag that was tapped on another page may still be on its way.
    void this.tags.answered()?.then(() => {
      if (this.isOnTop) void this.fetchCards();
    });
  }

  override isInternal(item: FeedItem): void {
    // The composer stands above the whole feed only.
    if (this.narrowed() && item.feed.type !== 'Story.Article') void this.showFeed();
    this.composer.isInternal(item);
  }

  override reload(message?: CardLabel): void {
    const narrowed = this.narrowed();
    // The feed under a filter is read afresh when the filter closes; its cards follow what changes them.
    if (narrowed && narrowed.by !== 'search') this.readAt = undefined;
    else void this.first(message);
  }

  override async openTag(tag: string, followed: boolean): Promise<void> {
    if (!this.narrowed()) this.list.keep();
    const filter: Narrowed = { by: 'tag', tag, followed, isHanded: this.narrowed()?.isHanded };
    this.narrowed.set(filter);
    this.scrollUp();
    const cards = await this.tags.cardsOf(tag, this.labels()['getting_matching_cards']);
    // Without cards the strip stands over the unchanged list; closing it ends the filter.
    if (cards && this.narrowed() === filter) this.list.show(cards);
  }

  protected async closeFilterCard(): Promise<void> {
    if (this.narrowed()?.isHanded && (await this.navigation.pop())) return;
    this.focusHeader();
    await this.showFeed();
  }

  /** What changed while another page was open shows when the member comes back. */
  private get isStale(): boolean {
    return this.readAt !== this.changes();
  }

  private async showFeed(): Promise<void> {
    this.narrowed.set(null);
    if (this.list.giveBack() && !this.isStale) return;
    this.list.clear();
    await this.first();
  }

  protected opensearchBar(): void {
    if (this.isSearching()) return this.closeSearchBar();
    this.isSearching.set(true);
    this.scrollUp();
  }

  protected closeSearchBar(): void {
    this.isSearching.set(false);
    this.isTyping.set(false);
    this.focusHeader();
  }

  /** The member types what to search for. */
  protected searchFeed(): void {
    this.isTyping.set(true);
  }

  /** Searches the feed. */
  protected async getSearchFeed(text: string): Promise<void> {
    if (!text) return;
    this.isSearching.set(false);
    this.isTyping.set(false);
    this.narrowed.set({ by: 'search', text, isHanded: this.narrowed()?.isHanded });
    this.focusNext(() => this.element.querySelector('.found h2'));
    this.list.show([]);
    try {
      await this.overlays.during(this.labels()['loading'], () => this.list.first(), null);
    } catch {
      // The list says what went wrong.
    }
  }

  /** The search button stands there. */
  private focusHeader(): void {
    this.focusNext(() => this.element.querySelector('home-header .bar-buttons button'));
  }

  protected async doRefresh(event: Event): Promise<void> {
    this.store.refresher.set(true);
    this.composer.fold();
    this.composer.forgetZones();
    void this.flashCards().listOfFlashCards();
    void this.quizCards().getQcardsList();
    await (event.target as HTMLIonRefresherElement).complete();
    await this.first();
  }

  /** Everything that another page may have changed is read again; else the list keeps its place. */
  private async fetchCards(): Promise<void> {
    const isHanded = this.storyId() || this.tagFilter();
    if (isHanded && !this.list.isKnown() && !this.narrowed()) return this.showHanded();
    const { isForeign } = this.list;
    if (isForeign) this.narrowed.set(null);
    if (this.narrowed()) return;
    const isOld = this.isStale || (this.store.cardInteracted() && this.feed.isAtTop);
    const isEmpty = !this.list.entries().length && !this.list.loading();
    if (isForeign || isOld || isEmpty) await this.first();
  }

  private async first(message?: CardLabel): Promise<void> {
    const changes = this.changes();
    if (!(await this.feed.first(message))) return;
    this.readAt = changes;
    this.store.cardInteracted.set(false);
    this.eventLog.log('feed_load', { content_type: 'card', user_id: this.profile.me()?.id, page_no: 1 });
    await whenIdle();
    await this.pendingActions.openNext(() => this.isInFront);
  }

  private async load(page: number, after?: Id): Promise<FeedItem[]> {
    const narrowed = this.narrowed();
    if (narrowed?.by === 'search') return this.api.search(narrowed.text, page, after);
    const refresh = page === 1 && this.store.refresher();
    const isListed = this.list.loading();
    const { stories, stories_count } = await this.api.feed(page, await this.version, { refresh, after });
    // Each first page counts from the one before; further pages repeat its number.
    if (page > 1) return stories;
    this.unlisted += stories_count;
    if (isListed) {
      this.newCards.set(this.unlisted);
      this.unlisted = 0;
    }
    return stories;
  }

  private async showHanded(): Promise<void> {
    const filter = this.tagFilter();
    if (filter) {
      this.narrowed.set({ by: 'tag', tag: filter.tag, followed: filter.followed, isHanded: true });
      return this.list.show(filter.cards);
    }
    this.narrowed.set({ by: 'notification' });
    await this.untilConnected(
      () => this.showCard(),
      // Without an answer nobody knows whether the card is still there.
      error => this.showAlone([], !isRefusal(error)),
    );
  }

  /** Another card is shown on a page of its own. This one closes, unless the member has begun something here. */
  private giveWay(): void {
    const isWriting = !this.narrowed() && this.composer.isOpen();
    if (!isWriting && !this.state.hasReply) void this.navigation.remove(this.element);
  }

  /** Asks for the card of the notification, unless the member has gone on to something else. */
  private async showCard(): Promise<void> {
    const narrowed = this.narrowed();
    if (narrowed?.by !== 'notification') return;
    const ask = () => this.api.card(this.storyId());
    // Further tries disturb nobody.
    const card = await (narrowed.isOffline ? ask() : this.overlays.during(this.labels()['loading'], ask));
    const { zone } = card.feed;
    // Under the mask its cards stand on the zone's own page, where a member knows who reads the answer.
    if (zone?.zone_type === 'PRIVATE' && this.profile.isMasked()) {
      // The next visit asks again.
      if (!this.isOnTop) return this.narrowed.set(null);
      await this.navigation.pop();
      void this.navigation.push('ZoneTimelinePage', { id: zone.id });
    } else this.showAlone([card]);
  }

  private showAlone(cards: FeedItem[], isOffline = false): void {
    if (this.narrowed()?.by !== 'notification') return;
    this.narrowed.set({ by: 'notification', isOffline });
    this.list.show(cards);
  }
}
