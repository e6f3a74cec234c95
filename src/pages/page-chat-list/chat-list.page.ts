/*
 * Shows the member's open chats, narrows them by a search in their last messages, and leads to the
 * zone or personal chat that is tapped. The rows live in one paged list, filled through load from
 * four places: creation, outside news while the page is in front, an entry after an 'update'
 * status or a change of identity, and an entry that finds the list lost. A tapped unread chat is
 * shown as read at once, before the server has been told.
 */
import {
  ChangeDetectorRef,
  Component,
  computed,
  effect,
  inject,
  type OnInit,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { createOutline, searchOutline } from 'ionicons/icons';
import { ChatRow } from '../../components/chat/chat-row';
import { partnerIn } from '../../components/chat/partner';
import { EmptyList } from '../../components/layout/empty-list';
import { Icon } from '../../components/layout/icon';
import { ListLoader } from '../../components/layout/list-loader';
import { ListState } from '../../components/layout/list-state';
import { PageHeader } from '../../components/layout/page-header';
import { SearchBox } from '../../components/layout/search-box';
import { ChatApi } from '../../providers/api/chat-api';
import { controlNames } from '../../providers/control-names';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { MemberNews } from '../../providers/member-news';
import { Menu } from '../../providers/menu';
import { Navigation } from '../../providers/navigation';
import { ownTexts } from '../../providers/own-texts';
import { PagedList } from '../../providers/paged-list';
import { personName } from '../../providers/persons';
import { ProfileService } from '../../providers/profile';
import type { ChatListItem } from '../../records/chats';
import { folded } from '../../text/folded';
import type { PageHooks } from '../page-hooks';

/** All chats of the member, with other members and with zones. */
@Component({
  selector: 'page-chatList',
  imports: [ChatRow, EmptyList, Icon, IonContent, ListLoader, ListState, PageHeader, SearchBox],
  templateUrl: './chat-list.page.html',
  styleUrl: './chat-list.page.css',
})
export class ChatListPage implements OnInit, PageHooks {
  private readonly api = inject(ChatApi);
  private readonly changes = inject(ChangeDetectorRef);
  private readonly menu = inject(Menu);
  private readonly navigation = inject(Navigation);
  private readonly nameOf = personName();
  private readonly profile = inject(ProfileService);
  private readonly store = inject(GlobalStore);
  private readonly searchBox = viewChild(SearchBox);
  /**
   * True from the end of the entering transition until leaving begins. News that comes outside
   * this span starts no load here.
   */
  private readonly isInFront = signal(false);

  protected readonly names = controlNames();
  protected readonly texts = ownTexts();
  protected readonly labels = inject(LanguagesProvider).section('CHATLIST');
  protected readonly icons = { createOutline, searchOutline };
  /**
   * The label brings its line breaks as markup: "None yet<br/>Start one" becomes two lines of
   * plain text.
   */
  protected readonly noChats = computed(() => this.labels()['no_chat_yet'].replace(/<br\s*\/?>/g, '\n'));
  protected readonly isSearchEnabled = signal(false);
  protected readonly search = signal('');

  /**
   * Closed chats are dropped before they reach the list, so neither the search nor the rows ever
   * meet them.
   */
  protected readonly chats = new PagedList(async () => (await this.api.list()).filter(isOpen));
  protected readonly users = computed(() => {
    const text = folded(this.search());
    // Trimming serves this test alone: a search of mere spaces shows all chats instead of those
    // that contain a space.
    if (!text.trim()) return this.chats.items();
    // A chat without a last message counts as empty text and so drops out as soon as something is
    // searched.
    return this.chats.items().filter(({ chat }) => folded(chat.last_message?.message ?? '').includes(text));
  });

  /** Whose chats they are: the member's, or the mask's. */
  private identity = this.store.identity();

  constructor() {
    const { changes } = inject(MemberNews);
    effect(() => {
      changes();
      // Untracked, so that neither coming to the front nor a signal read within load starts this
      // effect again; changes alone does.
      untracked(() => this.isInFront() && this.load());
    });
  }

  ngOnInit(): void {
    // Cleared before loading, so that an entry straight after creation doesn't find an old
    // 'update' and load a second time.
    this.store.updateStatus.set(null);
    this.load();
  }

  ionViewWillEnter(): void {
    const isForeign = this.identity !== this.store.identity();
    // The chats of another identity go at once, not when the new ones arrive. With the same
    // identity the rows stay, and without an 'update' nothing is loaded.
    if (isForeign) this.chats.show([], 0);
    else if (this.store.updateStatus() !== 'update') return;
    // Remembered for the next entry, which would otherwise take the identity for foreign again and
    // empty the list.
    this.identity = this.store.identity();
    this.store.updateStatus.set(null);
    this.search.set('');
    this.load();
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
    this.isInFront.set(true);
    if (this.chats.isLost()) this.load();
  }

  ionViewWillLeave(): void {
    this.isInFront.set(false);
  }

  protected searchItems(): void {
    this.isSearchEnabled.set(true);
    // Only within the tap does a phone open its keyboard.
    this.changes.detectChanges();
    // The query sees a box that the flag brings in only after the change detection above; until
    // then it gives undefined.
    this.searchBox()?.focus();
  }

  protected initiateChat(): void {
    void this.navigation.push('TabsPage', { selectedTab: 3 });
  }

  protected viewChat(item: ChatListItem): void {
    const { type, chat, user } = item;
    // For a group the partner's id is the zone's, for a personal chat the other member's. The
    // chat's own id goes along only in the latter case.
    const { id, name, picture } = partnerIn(item, this.profile.me()?.id);
    const channel = chat.chat_websocket_channel;
    if (type === 'Group') {
      const params = { zoneId: id, zonename: name, zoneImage: picture, zone_websocket_channel: channel };
      void this.navigation.push('ChatStreamAllPage', params);
    } else {
      const params = {
        chatId: chat.id,
        userId: id,
        name: this.nameOf(name),
        profileImage: picture,
        webChatId: channel,
      };
      void this.navigation.push('MessagesPage', params);
    }
    if (user.unread) void this.read(item);
  }

  private async read(item: ChatListItem): Promise<void> {
    const read = { ...item, user: { ...item.user, unread: false } };
    // The row is found by object identity. If a reload has replaced the items, nothing matches and
    // the new ones stay as they are.
    this.chats.update(items => items.map(one => (one === item ? read : one)));
    try {
      // Groups aren't marked here; for them just the profile is read anew.
      if (item.type === 'Personal') await this.api.markRead(item.chat.id);
      await this.profile.load();
    } catch {
      // The next load shows what the server knows.
    }
  }

  private load(): void {
    this.chats.first().catch(() => undefined);
  }
}

/** Nobody can answer any more in a chat with a member who has left. */
function isOpen({ type, chat }: ChatListItem): boolean {
  if (type === 'Group') return true;
  // Example: in a chat named "Asha" with a user "Asha", the text 'None' in deleted_at keeps the
  // chat, and any other value removes it. Other users who have left don't matter.
  return !chat.users.some(({ name, deleted_at }) => name === chat.name && deleted_at !== 'None');
}
