import { inject, Injectable, type Signal, signal } from '@angular/core';
import type { FeedItem } from '../records/card';
import type { Id } from '../records/common';
import { CardApi } from './api/card-api';
import { following } from './following';
import { MemberState } from './member-state';
import { onItsWay } from './on-its-way';
import { Realtime } from './realtime';
import { RecordStore } from './record-store';

/**
 * Every card that the server sent, once, by its own id. Feeds, profiles and threads hold ids and read from here, so that a
 * like or a change by somebody else shows wherever the card stands.
 */
@Injectable({ providedIn: 'root' })
export class CardStore {
  private readonly api = inject(CardApi);
  private readonly realtime = inject(Realtime);
  private readonly records = new RecordStore<FeedItem>();
  private readonly hiddenIds = signal<ReadonlySet<Id>>(new Set());
  private readonly goneIds = signal<ReadonlySet<Id>>(new Set());
  private readonly rereads = new Map<Id, () => Promise<void>>();
  /** For each list on its way, the cards that have changed since it was asked for. */
  private readonly awaited = new Set<Set<Id>>();
  /** Another one after a change of identity. */
  private sent = new Map<Id, Promise<FeedItem>>();

  constructor() {
    inject(MemberState).onDrop(() => {
      this.records.clear();
      this.hiddenIds.set(new Set());
      this.goneIds.set(new Set());
      this.sent = new Map();
      this.rereads.clear();
    });
  }

  /** Cards that the member removed or reported in this run. */
  readonly hidden = this.hiddenIds.asReadonly();
  /** Deleted cards: they leave every list. */
  readonly gone = this.goneIds.asReadonly();

  get(id: Id): Signal<FeedItem | undefined> {
    return this.records.get(id);
  }

  ids(): Id[] {
    return this.records.ids();
  }

  put(item: FeedItem): void {
    for (const changed of this.awaited) changed.add(item.feed.id);
    this.records.put(item.feed.id, complete(item));
  }

  /** Asks for the cards of a list. */
  async readAll(ask: () => Promise<FeedItem[]>): Promise<FeedItem[]> {
    const changed = new Set<Id>();
    this.awaited.add(changed);
    try {
      const items = await ask();
      this.putAll(items, changed);
      return items;
    } finally {
      this.awaited.delete(changed);
    }
  }

  /**
   * What has changed while the cards were on their way may be missing in them: then the card stays as it is. The answer to a change
   * that is still being sent brings the newest; otherwise the card is read by itself.
   */
  putAll(items: FeedItem[], changed: ReadonlySet<Id> = new Set()): void {
    for (const item of items) {
      const { id } = item.feed;
      const isKnown = !!this.get(id)();
      if (isKnown && this.sent.has(id)) continue;
      if (isKnown && changed.has(id)) void this.reread(id);
      else this.records.put(id, complete(item));
    }
  }

  /** Cards that were hidden show again, since a list brings them. */
  unhide(items: FeedItem[]): void {
    const listed = new Set(items.map(item => item.feed.id));
    if ([...this.hidden()].some(id => listed.has(id))) {
      this.hiddenIds.update(hidden => new Set([...hidden].filter(id => !listed.has(id))));
    }
  }

  /** Shows a change before the server has answered (an optimistic update). */
  change(id: Id, change: (item: FeedItem) => FeedItem): void {
    this.records.change(id, change);
  }

  /**
   * Sends a change that shows already. Quick taps on one card reach the server in their order, from whatever page they come,
   * and only the answer to the last one is shown. What still waits when the member puts the mask on or off isn't sent.
   */
  async send(id: Id, ask: () => Promise<FeedItem>): Promise<void> {
    const { sent } = this;
    const request = onItsWay(check => {
      const next = () => {
        check();
        return ask();
      };
      return sent.get(id)?.then(next, next) ?? ask();
    });
    sent.set(id, request);
    const isLatest = () => this.sent.get(id) === request;
    try {
      const answer = await request;
      if (isLatest()) this.put(answer);
    } finally {
      if (isLatest()) sent.delete(id);
    }
  }

  hide(id: Id): void {
    this.hiddenIds.update(hidden => new Set(hidden).add(id));
  }

  /** The card is gone for everybody. */
  remove(id: Id): void {
    this.goneIds.update(gone => new Set(gone).add(id));
    this.records.remove(id);
  }

  /** Reads the card afresh. A failure changes nothing. */
  reread(id: Id): Promise<void> {
    const record = this.get(id);
    const reread = this.rereads.get(id) ?? following(() => this.read(id, record));
    this.rereads.set(id, reread);
    return reread();
  }

  /** Follows what others do to a card until the returned function is called. `missed` runs when nobody could tell for a while. */
  follow(id: Id, missed: () => void): () => void {
    const channel = this.get(id)()?.feed.websocket_channel;
    if (!channel) return () => undefined;
    const joined = (isMissed: boolean) => isMissed && missed();
    return this.realtime.listen(channel, 'story_update', () => void this.reread(id), joined);
  }

  private async read(id: Id, record: Signal<FeedItem | undefined>): Promise<void> {
    const before = record();
    const item = await this.api.card(id);
    // What the member has done meanwhile may be missing in the answer.
    if (record() === before) this.put(item);
    else void this.reread(id);
  }
}

const NOBODY = { id: '', name: '', profile_image: null };

/** What a server leaves out counts as empty, also the author who has left the community. */
function complete({ id, feed, user }: FeedItem): FeedItem {
  return {
    id,
    feed: {
      ...feed,
      user: feed.user ?? NOBODY,
      title: feed.title ?? '',
      attachments: feed.attachments ?? [],
      comments: feed.comments ?? [],
      latest_comments: feed.latest_comments?.map(comment => ({ ...comment, user: comment.user ?? NOBODY })) ?? [],
      options: feed.options?.map(option => ({ ...option, name: option.name ?? '', user: option.user ?? NOBODY })),
      hashtags: feed.hashtags ?? [],
    },
    user: {
      ...user,
      user_responses: user?.user_responses ?? [],
      common_tags: user?.common_tags ?? [],
      uncommon_tags: user?.uncommon_tags ?? [],
    },
  };
}
