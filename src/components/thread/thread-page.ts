import {
  computed,
  DestroyRef,
  Directive,
  effect,
  inject,
  type OnInit,
  type Signal,
  signal,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { copyText } from '../../device/clipboard';
import { CardStore } from '../../providers/card-store';
import type { Labels } from '../../providers/label-loader';
import { MemberApi } from '../../providers/api/member-api';
import { Menu } from '../../providers/menu';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { Realtime } from '../../providers/realtime';
import type { SentText } from '../../providers/api/card-api';
import type { Comment, Reply } from '../../records/comments';
import type { Id } from '../../records/common';
import { sameMember } from '../../text/ids';
import { desChange } from '../../text/mentions';
import type { Entry } from './entries';
import type { Thread } from './thread';
import { type ShownText, ThreadComposer } from './thread-composer';
import { Threads } from './threads';

/** What the page of a card's comments and the page of one comment's replies do alike. */
@Directive({
  // Nobody tells of what was said while the connection was away or the phone asleep.
  host: { '(window:online)': 'catchUp()', '(document:visibilitychange)': 'catchUp()' },
})
export abstract class ThreadPage<T extends Reply> implements OnInit {
  protected readonly cards = inject(CardStore);
  protected readonly navigation = inject(Navigation);
  protected readonly threads = inject(Threads);
  private readonly destroyed = inject(DestroyRef);
  private readonly members = inject(MemberApi);
  private readonly menu = inject(Menu);
  private readonly overlays = inject(Overlays);
  private readonly me = inject(ProfileService).me;
  private readonly realtime = inject(Realtime);
  private readonly content = viewChild.required(IonContent);
  private readonly composer = viewChild(ThreadComposer);
  /** What is being typed, while it holds a link with a preview. */
  protected readonly typed = computed(() => {
    const typed = this.composer()?.typed();
    return typed && this.entry(typed);
  });

  /** What comes from now on is news, which screen readers tell. */
  protected readonly isRead = signal(false);
  protected readonly card = computed(() => this.cards.get(this.cardId())()?.feed);

  /** The page's own section; both name the same things alike. */
  protected abstract readonly labels: Signal<Labels>;
  protected abstract cardId(): Id;
  protected abstract thread(): Thread<T>;

  constructor() {
    const isPreviewing = computed(() => !!this.typed());
    effect(() => {
      if (isPreviewing()) void this.scrollDown();
    });
  }

  ngOnInit(): void {
    void this.thread()
      .open()
      .then(() => this.scrollDown())
      .then(() => this.isRead.set(true));
    const channel = this.card()?.websocket_channel;
    if (!channel) return;
    const refresh = () => this.refresh();
    this.destroyed.onDestroy(this.realtime.listen(channel, 'story_update', refresh, refresh));
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
  }

  protected readonly mostCandidates: number = 20;
  protected readonly people = async (query: string) => {
    const found = await this.members.mentionable(query, this.card()?.zone?.id);
    return found.filter(({ id }) => !sameMember(id, this.me()?.id)).slice(0, this.mostCandidates);
  };

  protected readonly send = async (sent: SentText, shown: ShownText): Promise<void> => {
    // A comment has everything that a reply has.
    const sending = this.thread().post(sent, this.entry(shown) as unknown as T);
    void this.scrollDown();
    await sending;
    void this.scrollDown();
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

  protected catchUp(): void {
    if (!document.hidden) this.refresh();
  }

  protected refresh(): void {
    void this.thread().refresh();
  }

  protected openProfile(id: Id): void {
    void this.navigation.push('ProfileUserPage', { id });
  }

  protected async copy(text: string): Promise<void> {
    await copyText(desChange(text).trim());
    await this.overlays.toast(this.labels()['message_copied'], { duration: 1000 });
  }

  /** Asks first. True once the server has deleted the entry. */
  protected async delete<E extends Reply>(thread: Thread<E>, entry: Entry<E>): Promise<boolean> {
    const { comment_will_be_removed: message, cancel, remove, delete_your_comment, OK: ok } = this.labels();
    if ((await this.overlays.ask({ message, buttons: { cancel, remove } })) !== 'remove') return false;
    try {
      await this.overlays.during(delete_your_comment, () => thread.delete(entry));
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
