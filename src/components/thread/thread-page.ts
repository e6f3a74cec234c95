import {
  afterNextRender,
  computed,
  DestroyRef,
  Directive,
  effect,
  type ElementRef,
  inject,
  type OnInit,
  type Signal,
  signal,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { CardStore } from '../../providers/card-store';
import { mentionable } from '../members/mentionable';
import { following } from '../../providers/following';
import { GlobalStore } from '../../providers/global-store';
import { Menu } from '../../providers/menu';
import { Navigation } from '../../providers/navigation';
import { onReturning } from '../../providers/on-returning';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { Realtime } from '../../providers/realtime';
import type { SentText } from '../../providers/api/card-api';
import type { Comment, Reply } from '../../records/comments';
import type { Id } from '../../records/common';
import type { SharedLabels } from '../../text/labels';
import { focusNext } from '../layout/focus-next';
import { keepEnd } from '../layout/keep-end';
import type { Entry } from '../writing/entries';
import type { Thread } from './thread';
import { copying } from '../writing/copying';
import { type ShownText, shownText } from '../writing/thread-composer';
import { TypedLink } from '../writing/typed-link';
import { Threads } from './threads';

/** What the page of a card's comments and the page of one comment's replies do alike. The page provides a `TypedLink`. */
@Directive()
export abstract class ThreadPage<T extends Reply> implements OnInit {
  protected readonly cards = inject(CardStore);
  protected readonly navigation = inject(Navigation);
  protected readonly store = inject(GlobalStore);
  protected readonly threads = inject(Threads);
  private readonly copying = copying();
  private readonly destroyed = inject(DestroyRef);
  private readonly focusNext = focusNext();
  private readonly mentionable = mentionable();
  private readonly menu = inject(Menu);
  private readonly overlays = inject(Overlays);
  private readonly me = inject(ProfileService).me;
  private readonly realtime = inject(Realtime);
  private readonly content = viewChild.required(IonContent);
  private readonly typedLink = inject(TypedLink);
  private readonly said = viewChild.required<ElementRef<HTMLElement>>('said');
  /** What is being typed, while it holds a link with a preview. */
  protected readonly typed = computed(() => {
    const { box } = this.thread();
    const preview = this.typedLink.preview(box.draft().text);
    return preview && this.entry(shownText(box, preview));
  });

  private stop: (() => void) | undefined;
  /** As whom the member has read it. */
  private identity = this.store.identity();

  /** What comes from now on is news, which screen readers tell. */
  protected readonly isRead = signal(false);
  protected readonly card = computed(() => this.cards.get(this.cardId())()?.feed);

  /** The page's own section; both name the same things alike. */
  protected abstract readonly labels: Signal<SharedLabels<'COMMENTS' | 'REPLIES'>>;
  protected abstract cardId(): Id;
  protected abstract thread(): Thread<T>;

  constructor() {
    this.destroyed.onDestroy(() => this.stop?.());
    onReturning(this.refresh);
    const isPreviewing = computed(() => !!this.typed());
    effect(() => {
      if (isPreviewing()) void this.scrollDown();
    });
    afterNextRender(async () => {
      const scroller = await this.content().getScrollElement();
      if (!this.destroyed.destroyed) this.destroyed.onDestroy(keepEnd(scroller, this.said().nativeElement));
    });
  }

  ngOnInit(): void {
    void this.begin();
    this.listen();
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
    if (this.identity !== this.store.identity()) void this.readAgain();
  }

  protected open(): Promise<void> {
    return this.thread().open();
  }

  /** What is known shows from the start, and at its end. */
  private async begin(): Promise<void> {
    // What got no answer comes by itself; what is on the screen remains meanwhile.
    const opened = this.open().catch(() => this.refresh());
    await this.scrollDown();
    await opened;
    this.isRead.set(true);
  }

  /** What the other identity has read went with it. */
  private async readAgain(): Promise<void> {
    this.identity = this.store.identity();
    await this.cards.reread(this.cardId());
    if (this.destroyed.destroyed) return;
    this.listen();
    await this.begin();
  }

  private listen(): void {
    this.stop?.();
    const channel = this.card()?.websocket_channel;
    this.stop = channel ? this.realtime.listen(channel, 'story_update', this.refresh, this.refresh) : undefined;
  }

  protected readonly mostCandidates: number = 20;
  protected readonly people = async (query: string) => {
    const found = await this.mentionable(query, this.card()?.zone?.id);
    return found.slice(0, this.mostCandidates);
  };

  protected readonly send = async (sent: SentText, shown: ShownText): Promise<void> => {
    // A comment has everything that a reply has.
    const sending = this.thread().post(sent, this.entry(shown) as unknown as T);
    void this.scrollDown();
    await sending;
    // What others have said meanwhile may have its place above it.
    void this.refresh();
  };

  private entry({ text: description, link_preview }: ShownText): Comment {
    const { id = '', name = '', profile_image = null } = this.me() ?? {};
    return {
      id: '',
      user: { id, name, profile_image },
      description,
      created_at: 'now',
      likes: 0,
      dislikes: 0,
      link_preview,
      attachments: [],
      replies: [],
    };
  }

  protected readonly refresh = following(
    () => this.look(),
    () => !this.destroyed.destroyed,
  );

  protected look(): Promise<void> {
    return this.thread().refresh();
  }

  protected openProfile(id: Id): void {
    void this.navigation.push('ProfileUserPage', { id });
  }

  protected copy(text: string): Promise<void> {
    return this.copying(text, this.labels()['message_copied'], true);
  }

  /** Asks first. True once the server has deleted the entry. */
  protected async delete<E extends Reply>(thread: Thread<E>, entry: Entry<E>): Promise<boolean> {
    const { comment_will_be_removed: message, cancel, remove, delete_your_comment, OK: ok } = this.labels();
    const shown = document.activeElement?.closest('thread-entry');
    const neighbours = [shown?.nextElementSibling, shown?.previousElementSibling];
    if ((await this.overlays.ask({ message, buttons: { cancel, remove } })) !== 'remove') return false;
    try {
      await this.overlays.during(delete_your_comment, () => thread.delete(entry));
      this.focusNext(() => neighbours.find(one => one?.matches('thread-entry') && one.isConnected));
      return true;
    } catch (error) {
      await this.overlays.tellFailure(error, { ok });
      return false;
    }
  }

  private async scrollDown(): Promise<void> {
    // The new entry has to be drawn first.
    await new Promise(requestAnimationFrame);
    await this.content().scrollToBottom(0);
  }
}
