/*
 * Connects the drawn messages, the writing box and the state that `ChatPage` shares with the
 * message groups. Touches and keys come in as elements; `messageAt` turns them into a message of
 * the room, which then goes to the selection, into the box as a quote, or to the links. What is
 * written takes the other way, from the composer through `send` to the room. Scroll positions
 * count from the bottom: 0 is the newest message, older ones lie at negative values. The scrolling
 * element is known only after the first drawing.
 */
import { afterNextRender, Component, computed, DestroyRef, ElementRef, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { chevronDownOutline, closeOutline } from 'ionicons/icons';
import { painted, wait } from '../../device/waiting';
import type { SentText } from '../../providers/api/card-api';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { ProfileService } from '../../providers/profile';
import type { ChatMessage } from '../../records/chats';
import type { Id } from '../../records/common';
import { Icon } from '../layout/icon';
import { keepPlace } from '../layout/keep-place';
import { ListEnd } from '../layout/list-end';
import { ListLoader } from '../layout/list-loader';
import { LongPress } from '../layout/long-press';
import { Swipe } from '../layout/swipe';
import { CHAT_BOX } from '../writing/box-variants';
import { type ShownText, ThreadComposer } from '../writing/thread-composer';
import { ChatLinks } from './chat-links';
import { ChatPage } from './chat-page';
import { ChatQuote } from './chat-quote';
import { MessageGroup } from './message-group';

const ROW = 'chat-bubble';
const PLAYERS = 'audio, video';
/**
 * A mention is left out, so a tap on one counts as a tap on its message.
 */
const CONTROLS = `button:not(.mention), a, ${PLAYERS}`;
const SCROLL_PAUSE_MS = 100;
/** So long a message that was looked for is marked. */
const MARKED_MS = 1000;

/** The messages of a chat and the box in which the next one is written. */
@Component({
  selector: 'chat-room',
  imports: [ChatQuote, Icon, IonContent, ListEnd, ListLoader, LongPress, MessageGroup, Swipe, ThreadComposer],
  templateUrl: './chat-room.html',
  styleUrl: './chat-room.css',
})
export class ChatRoom {
  protected readonly page = inject(ChatPage);
  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('CHATLIST');
  protected readonly icons = { chevronDownOutline, closeOutline };
  protected readonly boxVariant = CHAT_BOX;
  private readonly links = inject(ChatLinks);
  private readonly navigation = inject(Navigation);
  private readonly me = inject(ProfileService).me;
  private readonly messages = viewChild.required<ElementRef<HTMLElement>>('messages');
  private readonly content = viewChild.required(IonContent);
  private readonly composer = viewChild.required(ThreadComposer);
  private scroller: HTMLElement | undefined;

  protected readonly room = this.page.room;
  /** The message that a quote has led to. */
  readonly found = signal<Id | null>(null);
  protected readonly canGoDown = signal(false);
  /** Screen readers hear what comes from now on, but not what was said before. */
  protected readonly tellsNews = computed(() => !this.room().loading() && !this.room().loadingMore());

  constructor() {
    // The message groups read `found` through `page.view`, so it has to be set before the first of
    // them is drawn.
    this.page.view = this;
    const destroyed = inject(DestroyRef);
    afterNextRender(async () => {
      const scroller = await this.content().getScrollElement();
      // The component may be gone by the time the scrolling element is known; nothing may be
      // registered for it then.
      if (destroyed.destroyed) return;
      this.scroller = scroller;
      // What `keepPlace` returns is the clean-up, run when the component goes.
      destroyed.onDestroy(keepPlace(scroller, this.messages().nativeElement, 'message-group, message-group > *'));
      let last = 0;
      const follow = once(async () => {
        await wait(SCROLL_PAUSE_MS);
        const { scrollTop } = scroller;
        // True after a move up, false after a move down or at the bottom. From -300 to -500 it
        // turns true, as -500 < -300; back at -200 it turns false, as -200 is not below -500. An
        // unchanged position leaves the flag as other methods have set it.
        if (scrollTop !== last) this.canGoDown.set(scrollTop < Math.min(last, -1));
        last = scrollTop;
      });
      scroller.addEventListener('scroll', follow, { passive: true });
    });
  }

  protected readonly people = (query: string) => this.page.people(query);

  protected readonly send = async (sent: SentText, { text, link_preview, quote }: ShownText): Promise<void> => {
    const { id = '', name = '', profile_image = null } = this.me() ?? {};
    // Shown until the server's record takes its place, hence the empty `id` and `sent_at`. A text
    // of nothing but spaces becomes empty, while one with words keeps the spaces around them.
    const shown: ChatMessage = {
      id: '',
      message: text.trim() && text,
      sent_at: '',
      from: { id, name, profile_image },
      attachments: (sent.attachments ?? []).map(({ type, url, name }) => ({ attachment_type: type, url, name })),
      link_preview,
      in_reply_to: quote,
      deleted_at: null,
    };
    // Started here but awaited last: the list goes to the bottom while the message is under way,
    // not after the answer. A rejection reaches the caller of `send`.
    const sending = this.room().post(quote ? { ...sent, in_reply_to: quote.id } : sent, shown);
    this.scrollTobottom();
    await sending;
  };

  /**
   * Lowers the flag at once instead of after the pause of the scroll listener.
   */
  protected scrollTobottom(): void {
    this.canGoDown.set(false);
    if (this.scroller) this.scroller.scrollTop = 0;
  }

  protected press(part: Element): void {
    const message = this.messageAt(part);
    if (message) this.page.selection.toggle(message.id);
  }

  protected swipe(part: Element): void {
    const message = this.messageAt(part);
    if (!message || this.page.selection.isOn()) return;
    this.room().box.quote.set(message);
    this.composer().focus();
  }

  protected tap({ target }: Event): void {
    const part = target as Element;
    // Asked before the controls are, so during a selection a tap on a link toggles its message
    // too.
    if (this.page.selection.isOn()) return this.press(part);
    const message = this.messageAt(part);
    // What can be tapped by itself has been.
    if (!message || !this.page.variant.opens || part.closest(CONTROLS)) return;
    void (part.closest('card-text') ? this.links.openUrl(message) : this.links.viewChat(message));
  }

  /**
   * The arrows lead from message to message, and past the newest to the text box. The one to the end of the line answers a
   * message, as a finger does.
   */
  protected move(event: KeyboardEvent): void {
    const target = event.target as Element;
    const rows = [...this.messages().nativeElement.querySelectorAll<HTMLElement>(ROW)];
    // It is -1 when the key was pressed outside the messages: up then leads to the last row, down
    // to the composer. Of three rows, up from the first stays at 0, and down from the third finds
    // no `rows[3]` and goes to the composer.
    const at = rows.findIndex(row => row.contains(target));
    const steps: Record<string, () => void> = {
      ArrowUp: () => rows.at(at < 0 ? -1 : Math.max(at - 1, 0))?.focus(),
      ArrowDown: () => (rows[at < 0 ? rows.length : at + 1] ?? this.composer()).focus(),
      ArrowRight: () => this.swipe(target),
      Enter: () => this.tap(event),
    };
    // Links, players and pictures have keys of their own.
    const others = /^Arrow(Up|Down)$/.test(event.key) ? PLAYERS : CONTROLS;
    // Up and down lead away from a button or link as well, since only players hold them back. Keys
    // without a step keep their usual effect.
    if (!(event.key in steps) || target.closest(others)) return;
    event.preventDefault();
    steps[event.key]();
  }

  /** Leads to a message that another one quotes, as far as it has come. */
  async showParentMsg(id: Id): Promise<void> {
    // A message that has not been loaded has no row, and nothing happens. The id is escaped
    // because a quotation mark in it would break the selector.
    const row = this.messages().nativeElement.querySelector(`[data-message="${CSS.escape(id)}"]`);
    if (!row || this.page.selection.isOn()) return;
    row.scrollIntoView({ block: 'start' });
    this.found.set(id);
    this.canGoDown.set(true);
    // What lay in between has been measured only now.
    await painted();
    row.scrollIntoView({ block: 'start' });
    await wait(MARKED_MS);
    // Another quote may have been followed meanwhile: if B is marked 600 ms after A, the end of
    // A's time finds B here and leaves it marked.
    if (this.found() === id) this.found.set(null);
  }

  /**
   * A photo opens with all attachments of the quote; elsewhere the variant decides between the
   * link itself and its preview.
   */
  protected openQuoted(quote: ChatMessage, { target }: Event): void {
    if ((target as Element).closest('.photo')) {
      const params = { photos: quote.attachments, back: this.page.variant.closePhotos === 'back' };
      void this.navigation.modal('PhotoViewerPage', params);
    } else if (this.page.variant.opens) void this.links.openUrl(quote);
    else void this.links.openPreview(quote);
  }

  /** Nothing can be done yet with a message on its way, nor any more with a deleted one. */
  private messageAt(part: Element): ChatMessage | undefined {
    // A message on its way has an empty id and ends here; `among` leaves out those deleted or
    // being deleted.
    const id = part.closest<HTMLElement>(ROW)?.dataset['message'];
    return id ? this.room().among(new Set([id]))[0] : undefined;
  }
}
