import { computed, DestroyRef, Directive, inject, type Signal, signal } from '@angular/core';
import type { Room } from '../../providers/api/chat-api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import { Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { onReturning } from '../../providers/on-returning';
import { Realtime } from '../../providers/realtime';
import { untilAnswered } from '../../providers/until-connected';
import type { Id } from '../../records/common';
import type { MemberSummary } from '../../records/members';
import type { ChatRoom } from './chat-room';
import type { ChatVariant } from './chat-variants';
import type { RoomMessages } from './room-messages';
import { Rooms } from './rooms';
import { Selection } from './selection';

/**
 * What a page with a chat hands to the pieces below it. The page extends this class and provides itself as `ChatPage`, and a
 * `TypedLink`; its template is a `<chat-bar />` and a `<chat-room />`.
 */
@Directive()
export abstract class ChatPage {
  abstract readonly variant: ChatVariant;
  abstract readonly place: Signal<Room>;
  /** #tags to suggest while one is typed. */
  readonly topics: Signal<readonly string[]> = signal([]);
  readonly selection = new Selection(ids => this.room().among(ids));
  /** The messages on the screen, which put themselves here when they are made. */
  view!: ChatRoom;

  protected readonly navigation = inject(Navigation);
  private readonly languages = inject(LanguagesProvider);
  private readonly menu = inject(Menu);
  private readonly realtime = inject(Realtime);
  private readonly rooms = inject(Rooms);
  private readonly store = inject(GlobalStore);
  private readonly identity = this.store.identity();
  /** No other page lies over it. An answer may come when that is over. */
  protected isInFront = false;
  private stop: (() => void) | undefined;
  private channel = '';

  readonly room: Signal<RoomMessages> = computed(() => this.rooms.of(this.place()));
  readonly labels = computed(() => this.languages.section(this.variant.labels)());

  constructor() {
    onReturning(() => {
      if (this.isInFront) this.catchUp();
    });
    inject(DestroyRef).onDestroy(() => {
      this.stop?.();
      this.room().shrink();
    });
  }

  /** Whom a message may mention; never the member who writes. */
  async people(_query: string): Promise<MemberSummary[]> {
    return [];
  }

  /** Fails as long as nobody can tell. */
  protected abstract findChannel(): Promise<string>;

  /** The messages come while the page moves in. */
  ionViewWillEnter(): void {
    this.isInFront = true;
    this.room().isOpen = true;
    this.catchUp();
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
  }

  ionViewWillLeave(): void {
    // The list of chats below reads this when it appears.
    this.store.updateStatus.set('update');
    this.isInFront = false;
    this.room().isOpen = false;
    this.listen('');
  }

  /** Reads what nobody has told of. */
  protected catchUp(): void {
    void this.room().latest();
    if (!this.channel) void this.follow();
  }

  /** Something has changed in the chat. */
  protected async refresh(): Promise<void> {
    await this.room().latest();
  }

  private readonly follow = once(async () => {
    const isWanted = () => this.isInFront && !this.channel;
    const channel = await untilAnswered(() => this.findChannel(), isWanted).catch(() => '');
    if (channel && isWanted()) this.listen(channel);
  });

  /** Follows the chat live, as long as the page is in front. */
  protected listen(channel: string): void {
    if (channel === this.channel || (channel && !this.isInFront)) return;
    this.stop?.();
    this.channel = channel;
    const refresh = () => void this.refresh();
    // A message may have come before the first event; in a gap of the connection, anything may have happened.
    const joined = (missed: boolean) => (missed ? this.catchUp() : void this.room().latest());
    this.stop = channel ? this.realtime.listen(channel, 'chat_update', refresh, joined) : undefined;
  }

  /** The chat belongs to the member or to the mask that opened it. */
  protected get isForeign(): boolean {
    return this.identity !== this.store.identity();
  }

  openProfile(id: Id): void {
    void this.navigation.push('YourProfilePage', { id });
  }
}
