import {
  afterNextRender,
  afterRenderEffect,
  ApplicationRef,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { isWrittenIn } from '../../device/keyboard';
import { painted, wait } from '../../device/waiting';
import { messageOf, SessionOver } from '../../providers/api/failure';
import { LanguagesProvider } from '../../providers/languages';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { ownTexts } from '../../providers/own-texts';
import { ProfileService } from '../../providers/profile';
import { SessionService } from '../../providers/session';
import { ENOUGH_TAGS } from '../../records/hashtags';
import { ListEnd, type Pages } from '../layout/list-end';
import { ListLoader } from '../layout/list-loader';
import { type Listed, ListState } from '../layout/list-state';
import { ToTheTop } from '../layout/to-the-top';
import { CardItem } from './card-item';
import type { CardLabel } from './card-labels';
import { inGroups } from './card-list';
import { CardPage } from './card-page';

const SCROLL_PAUSE_MS = 100;

/** The cards of a page, one page after the other, with what is to say before, instead of and after them. */
@Component({
  selector: 'card-feed',
  imports: [CardItem, ListEnd, ListLoader, ListState, ToTheTop],
  templateUrl: './card-feed.html',
  styleUrl: './card-feed.css',
})
export class CardFeed {
  /** What an empty list says, if not what this kind of page says anyway. */
  readonly noCards = input<string | null>(null);
  /** The list holds what the member looked for, and at its end there is nothing to advise. */
  readonly narrowed = input(false);

  protected readonly page = inject(CardPage);
  private readonly app = inject(ApplicationRef);
  private readonly content = inject(IonContent);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly languages = inject(LanguagesProvider);
  private readonly me = inject(ProfileService).me;
  private readonly overlays = inject(Overlays);
  private readonly session = inject(SessionService);
  private readonly ownTexts = ownTexts();
  private readonly hasLeftTop = signal(false);
  /** The first card is on the screen. It is drawn alone, so that nobody waits for the others in order to see it. */
  protected readonly hasBegun = signal(false);
  /** The end has come near; the next page is asked for in a moment. */
  private readonly nearing = once(() => wait(500));
  private scroller: HTMLElement | undefined;

  protected readonly list = this.page.list;
  protected readonly variant = this.page.variant;
  protected readonly label = this.page.label;
  protected readonly pages: Pages = {
    loading: this.list.loading,
    loadingMore: this.list.loadingMore,
    emptyPage: this.list.emptyPage,
    next: () => this.readOn(),
  };

  protected readonly groups = computed(() => inGroups(this.list.entries().slice(0, this.hasBegun() ? undefined : 1)));
  protected readonly isEmpty = computed(() => !this.list.loading() && !this.list.entries().length);
  protected readonly cards: Listed = {
    items: this.list.entries,
    loading: this.list.loading,
    isNone: computed(() => this.isEmpty() && !!this.emptyText()),
    isLost: computed(() => this.list.isLost() && !this.isReading()),
    failure: this.list.failure,
    first: () => this.readQuietly(),
  };
  /** Stands in place of the cards. */
  protected readonly emptyText = computed(() => {
    if (this.list.failure() !== null || !this.list.isKnown()) return '';
    return this.noCards() ?? (this.variant.noCards && this.label(this.variant.noCards));
  });
  /** Stands behind the last card. */
  protected readonly endText = computed(() => {
    const { emptyNextPage } = this.variant;
    const isOver = this.list.isPaged() && this.list.emptyPage() && !this.narrowed();
    const isChosen = (this.me()?.count_following_tags ?? 0) >= ENOUGH_TAGS;
    return isOver && isChosen && emptyNextPage ? this.label(emptyNextPage) : '';
  });
  /** The member has left the top of the page behind. */
  readonly scrolled = this.hasLeftTop.asReadonly();
  /** The keyboard leaves no room for anything that floats over the list. */
  private readonly isWriting = signal(false);
  /** The member is among cards that are there, and isn't torn away from them by newer ones. */
  private readonly isReading = computed(() => this.list.entries().length > 0 && (this.scrolled() || this.isWriting()));
  protected readonly canGoUp = computed(
    () => this.variant.scrollTopAbove !== null && this.scrolled() && !this.isWriting(),
  );

  constructor() {
    this.page.feed = this;
    afterNextRender(async () => {
      const scroller = await this.content.getScrollElement();
      this.scroller = scroller;
      let isAsked = false;
      // Asked within the event, the browser would lay out the page once more in every frame.
      const follow = async () => {
        if (isAsked) return;
        isAsked = true;
        await wait(SCROLL_PAUSE_MS);
        isAsked = false;
        this.lookForTop();
      };
      scroller.addEventListener('scroll', follow, { passive: true });
      // Some browsers tell of it while a template disables the very button that was tapped.
      const write = (isWriting: boolean) => untracked(() => this.isWriting.set(isWriting));
      scroller.addEventListener('focusin', ({ target }) => write(isWrittenIn(target)));
      scroller.addEventListener('focusout', () => write(false));
    });
    const beginning = afterRenderEffect(() => {
      if (!this.list.entries().length) return;
      void painted().then(() => this.hasBegun.set(true));
      beginning.destroy();
    });
  }

  /** Whether the member stands at the top of the page. */
  get isAtTop(): boolean {
    return !this.scroller?.scrollTop;
  }

  /** Whether the beginning of the list is on the screen, or comes further down. */
  get isBefore(): boolean {
    const top = this.scroller?.getBoundingClientRect().top ?? 0;
    return this.host.getBoundingClientRect().top >= top;
  }

  /** Loads the list afresh and tells what went wrong. False when it failed or other cards were asked for meanwhile. */
  async first(message: CardLabel = 'updating_feed'): Promise<boolean> {
    const cards = this.list.first();
    try {
      const shown = this.variant.loader === 'overlay' ? this.overlays.unlessQuick(this.label(message), cards) : cards;
      if (!(await shown)) return false;
    } catch (error) {
      const published = message === 'refreshing' ? this.ownTexts().published : '';
      await this.tellFailure(this.variant.firstPageFails, error, published);
      return false;
    }
    this.begin();
    return true;
  }

  /** Only a tap brings words and a loader that cover the page. */
  protected readonly askAgain = (isTapped: boolean) => (isTapped ? this.page.askAgain() : this.readQuietly());

  private async readQuietly(): Promise<void> {
    const isWanted = () => {
      this.lookForTop();
      return !this.isReading();
    };
    if (isWanted() && (await this.list.first(isWanted))) this.begin();
  }

  private lookForTop(): void {
    this.hasLeftTop.set((this.scroller?.scrollTop ?? 0) > (this.variant.scrollTopAbove ?? 1));
  }

  private begin(): void {
    this.page.state.fold();
    // The first cards are drawn in one go with the page around them, not a frame later.
    if (!this.hasBegun()) this.app.tick();
    if (this.scroller) this.scroller.scrollTop = 0;
  }

  async scrollUp(): Promise<void> {
    await this.content.scrollToTop(300);
  }

  /** Adds the next page, or tells why it doesn't come. */
  async next(): Promise<void> {
    await this.readOn().catch(() => undefined);
  }

  private async readOn(): Promise<void> {
    if (this.nearing.busy() || !this.session.signedIn || !this.list.isPaged() || this.list.loadingMore()) return;
    await this.nearing();
    // A filter may have taken the place of the feed, or the mask has just been put on or off.
    if (!this.list.isPaged() || this.list.isForeign) return;
    try {
      await this.list.next();
    } catch (error) {
      void this.tellFailure(this.variant.nextPageFails, error);
      throw error;
    }
  }

  private async tellFailure(how: 'alert' | 'oops' | 'toast' | 'nothing', error: unknown, fallback = ''): Promise<void> {
    // Over another page it would say that something went wrong there.
    if (error instanceof SessionOver || !this.page.isOnTop) return;
    switch (how) {
      case 'alert':
        return this.overlays.tellFailure(error, { fallback });
      case 'oops':
        return this.overlays.tell(this.label('something_went_wrong'), { title: this.label('oops') });
      case 'toast':
        return this.overlays.toast(messageOf(error) || this.languages.noInternet().reconnect, { position: 'top' });
    }
  }
}
