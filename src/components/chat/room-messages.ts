import { isRefusal, messageOf } from '../../providers/api/failure';
import { computed, linkedSignal, type Signal, signal } from '@angular/core';
import { isOffline, nextTry } from '../../device/network';
import { seen } from '../../device/waiting';
import type { SentText } from '../../providers/api/card-api';
import type { ChatApi, Room } from '../../providers/api/chat-api';
import { following } from '../../providers/following';
import type { ChatMessage } from '../../records/chats';
import type { Id } from '../../records/common';
import { utcMillis } from '../../text/times';
import type { Pages } from '../layout/list-end';
import { isPending } from '../writing/entries';
import { CLOCKS_DIFFER_MS, type FirstTry, isSameText } from '../writing/sending';
import type { TextBox } from '../writing/text-box';
import { emptied, type Group, inGroups, type Messages, olderThan, withLatest } from './message-list';

const PAGE = 20;
/** After a longer absence the list begins anew with what came last. */
const MOST_PAGES = 5;

interface SentMessage extends SentText {
  /** The message quoted. */
  in_reply_to?: Id;
}

interface RoomPlace {
  room: Room;
  api: ChatApi;
  /** Where the member writes into it. */
  box: TextBox;
  isMine(message: ChatMessage): boolean;
}

/** The messages of a chat as far as they have come: none missing between them and none twice, whichever way they came. */
export class RoomMessages implements Pages {
  private readonly place: RoomPlace;
  private readonly list = signal<Messages>([]);
  /** The running number of the first message; it falls when older ones come. */
  private readonly first = signal(0);
  private readonly deleting = signal<ReadonlySet<Id>>(new Set());
  private readonly isAsked = signal(false);
  private readonly readsBack = signal(false);
  private readonly isWhole = signal(false);
  /** Those above which none is missing. Of a message sent from here only the next look can tell. */
  private readonly placed = new Set<Id>();
  /** Another one once the list has begun anew. */
  private version = {};

  /** Its page is in front. Only then may the newest messages be read: that marks the chat as read. */
  isOpen = false;

  readonly groups: Signal<readonly Group[]> = linkedSignal<Messages, Group[]>({
    source: () => {
      const gone = this.deleting();
      return gone.size ? this.list().map(entry => (gone.has(entry.id) ? emptied(entry) : entry)) : this.list();
    },
    computation: (messages, former) => inGroups(messages, this.first(), former?.value),
  });
  /** Why the member may read nothing here, in the server's words. */
  readonly refusal = signal('');
  /** Nobody knows yet whether there are any. */
  readonly loading = computed(() => !this.isAsked());
  readonly loadingMore = this.readsBack.asReadonly();
  /** The very first message is there. */
  readonly emptyPage = this.isWhole.asReadonly();

  constructor(place: RoomPlace) {
    this.place = place;
  }

  get box(): TextBox {
    return this.place.box;
  }

  isMine(message: ChatMessage): boolean {
    return this.place.isMine(message);
  }

  /** The last message that the server has. */
  get newest(): ChatMessage | undefined {
    return this.list().findLast(message => !isPending(message));
  }

  /** Those of these messages that can still be read, oldest first. */
  among(ids: ReadonlySet<Id>): ChatMessage[] {
    return this.list().filter(({ id, deleted_at }) => ids.has(id) && !deleted_at && !this.deleting().has(id));
  }

  /** Reads what is new. Failures stay silent: what is on the screen remains. */
  readonly latest = following(
    () => this.readLatest(),
    () => this.isSeen,
  );

  private get isSeen(): boolean {
    return this.isOpen && !document.hidden;
  }

  private async readLatest(): Promise<void> {
    const { version } = this;
    const placed = new Set(this.placed);
    const most = placed.size ? MOST_PAGES : 1;
    try {
      let latest: ChatMessage[] = [];
      let follow = false;
      let isWhole = false;
      for (let number = 1; number <= most && !follow && !isWhole; number++) {
        const page = await this.page(number);
        latest = [...olderThan(latest, page), ...latest];
        isWhole = page.length < PAGE;
        follow = latest.some(({ id }) => placed.has(id));
      }
      if (version !== this.version) return;
      this.take(latest, follow, isWhole);
      this.isAsked.set(true);
    } catch (error) {
      // Without an answer nobody knows yet whether there are any.
      if (isRefusal(error) && version === this.version) {
        this.isAsked.set(true);
        this.refusal.set(messageOf(error));
      }
      throw error;
    }
  }

  /** Unless they `follow` what is known without a gap, the list begins anew with them. */
  private take(latest: ChatMessage[], follow: boolean, isWhole: boolean): void {
    const isSending = this.list().some(isPending);
    const known = this.known();
    // An unknown own message is most likely the one being sent; its own answer brings it.
    const isSent = (message: ChatMessage) => isSending && !known.has(message.id) && this.isMine(message);
    const news = latest.filter(message => !isSent(message));
    const list = withLatest(this.list(), news, follow);
    if (follow) {
      this.list.set(list);
    } else {
      this.placed.clear();
      this.begin(list);
    }
    // It may also come from another phone of the member; then the next look has to begin above it.
    const gap = latest.findIndex(isSent);
    for (const { id } of gap < 0 ? latest : latest.slice(0, gap)) this.placed.add(id);
    if (isWhole) this.isWhole.set(true);
  }

  /** Reads on towards the very first message. */
  async next(): Promise<void> {
    if (this.readsBack() || this.isWhole()) return;
    const known = this.known().size;
    if (!known) return this.latest();
    const { version } = this;
    this.readsBack.set(true);
    try {
      // Messages that came meanwhile have moved the pages: one may hold nothing new.
      for (let number = Math.floor(known / PAGE) + 1, added = 0; !added && !this.isWhole(); number++) {
        const page = await this.page(number);
        if (version !== this.version) return;
        const older = olderThan(this.list(), page);
        added = older.length;
        for (const { id } of older) this.placed.add(id);
        this.first.update(first => first - added);
        this.list.update(list => [...older, ...list]);
        if (page.length < PAGE) this.isWhole.set(true);
      }
    } finally {
      if (version === this.version) this.readsBack.set(false);
    }
  }

  /** Shows the message at once. Throws when its text has to go back to its box; then nothing of it is left here. */
  async post(sent: SentMessage, shown: ChatMessage): Promise<void> {
    const { api, room } = this.place;
    try {
      await this.box.sending.post(sent, shown, {
        known: () => this.known(),
        change: change => this.list.update(list => change([...list])),
        send: async ({ text: message, attachments, in_reply_to, request_id }, check) => {
          // Among thousands of others it takes a moment to draw it; the request would come first.
          await seen();
          check();
          return api.send(room, { message, attachments, ...(in_reply_to ? { in_reply_to } : {}), request_id });
        },
        read: first => this.sentSince(first),
        isSame: (message, sent) => this.isMine(message) && isSameText(message.message, message.attachments, sent),
      });
    } finally {
      // What came while it was under way may have its place above it.
      if (!this.list().some(isPending)) void this.latest();
    }
  }

  /** Where a message may be whose answer got lost. */
  private async sentSince({ known, time }: FirstTry): Promise<ChatMessage[]> {
    const { api, room } = this.place;
    if (!this.isSeen) {
      // Reading the chat itself would mark as read what nobody has seen.
      const type = room.kind === 'zone' ? 'Group' : 'Personal';
      const item = (await api.list()).find(item => item.type === type && item.chat.id === room.id);
      return item?.chat.last_message ? [item.chat.last_message] : [];
    }
    const latest = await this.page(1);
    // As long as no message is known, an old one could be taken for the new one.
    return known.size ? latest : latest.filter(({ sent_at }) => utcMillis(sent_at) > time - CLOCKS_DIFFER_MS);
  }

  /** Deletes own messages and answers what the server says about it. A refusal brings them back. */
  async remove(ids: readonly Id[]): Promise<string> {
    const { api, room } = this.place;
    const gone = new Set(ids);
    this.deleting.update(others => new Set([...others, ...gone]));
    try {
      const words = await api.remove(room, ids).catch(async error => {
        if (isRefusal(error) || !isOffline()) throw error;
        await nextTry();
        return api.remove(room, ids);
      });
      this.list.update(list => list.map(entry => (gone.has(entry.id) ? emptied(entry) : entry)));
      return words;
    } finally {
      this.deleting.update(others => new Set([...others].filter(id => !gone.has(id))));
    }
  }

  /** Nobody looks at it any more: the newest messages are enough to begin with. */
  shrink(): void {
    const { length } = this.list();
    if (this.isOpen || length <= PAGE) return;
    this.begin(this.list().slice(-PAGE));
  }

  /** The chat is seen by somebody else. */
  clear(): void {
    this.begin([]);
    this.isAsked.set(false);
  }

  private begin(list: Messages): void {
    this.version = {};
    this.readsBack.set(false);
    this.isWhole.set(false);
    this.first.set(0);
    this.list.set(list);
  }

  private known(): Set<Id> {
    return new Set(this.list().flatMap(({ id }) => id || []));
  }

  /** Oldest first. */
  private async page(number: number): Promise<ChatMessage[]> {
    return (await this.place.api.messages(this.place.room, number)).reverse();
  }
}
