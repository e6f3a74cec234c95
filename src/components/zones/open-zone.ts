import { computed, DestroyRef, inject, Injectable, signal, type WritableSignal } from '@angular/core';
import { isRefusal, SessionOver } from '../../providers/api/failure';
import { ZoneApi } from '../../providers/api/zone-api';
import { following } from '../../providers/following';
import { once } from '../../providers/once';
import { untilConnected } from '../../providers/until-connected';
import type { Id } from '../../records/common';
import type { HashtagEntry, ZoneHashtag } from '../../records/hashtags';
import { isInside, type Zone, type ZoneMentor, type ZoneStatus } from '../../records/zones';
import { baseId } from '../../text/ids';
import type { ZoneOfPage } from '../composer/zone-composer';
import { ZoneActions } from './zone-actions';
import { onZoneNews } from './zone-news';

/** What a zone's page knows of its zone. The page provides one, for itself and everything that stands on it. */
@Injectable()
export class OpenZone implements ZoneOfPage {
  private readonly actions = inject(ZoneActions);
  private readonly api = inject(ZoneApi);
  private readonly page = inject(DestroyRef);
  private readonly untilConnected = untilConnected();
  /** Events that no answer has shown yet. */
  private heard = 0;
  private requests = 0;
  private readonly answered = new WeakMap<object, number>();

  /** As it was handed over; another one once a card went to another zone. */
  readonly id = signal<Id>('');
  readonly record = signal<Zone | null>(null);
  /** The member's own roles, and whether they muted the zone. */
  readonly status = signal<ZoneStatus | null>(null);
  /** Null until they have come. */
  readonly tags = signal<readonly ZoneHashtag[] | null>(null);
  readonly leaders = signal<readonly ZoneMentor[]>([]);

  readonly isFounder = computed(() => this.status()?.role.includes('FOUNDER') ?? false);
  readonly isLeader = computed(() => this.status()?.role.includes('LEADER') ?? false);
  readonly leads = computed(() => this.isFounder() || this.isLeader());

  /** Rises when others have changed something, perhaps only the cards. The page looks at the rest when nobody is reading. */
  readonly changes = signal(0);
  /** The zone as it was when the member was taken out of it, with its page open. */
  readonly lost = signal<Zone | null>(null);

  /** What the member has closed or unfolded above the cards, which are alone for a while when a #tag narrows them. */
  readonly isMessageClosed = signal(false);
  readonly isDescriptionOpen = signal(false);
  readonly showsAllTags = signal(false);

  constructor() {
    onZoneNews(this.record, () => {
      this.heard++;
      void this.catchUp();
    });
  }

  /** The page shows another zone: nothing known of the former one holds. */
  move(id: Id): void {
    if (id === this.id()) return;
    this.id.set(id);
    this.forget();
  }

  /** Reads everything afresh, and fails with the zone's record. */
  async load(): Promise<void> {
    this.lost.set(null);
    const id = this.id();
    const record = this.take(this.api.zone(id), this.record);
    this.loadRest();
    await record;
  }

  /** What is refused stays as it was. */
  loadRest(): void {
    void this.untilConnected(() => {
      const id = baseId(this.id());
      const status = this.take(this.api.status(id), this.status);
      const leaders = this.take(this.api.mentors(id), this.leaders);
      return Promise.all([status, leaders, this.loadTags()]);
    });
  }

  readonly leave = once(async () => {
    const zone = this.record();
    if (zone) await this.actions.leave(zone);
  });

  loadTags(): Promise<void> {
    return this.take(this.api.hashtags(this.id()), this.tags);
  }

  change(name: string, change: <T extends HashtagEntry>(tag: T) => T): void {
    this.tags.update(tags => tags && tags.map(tag => (tag.hashtag.name === name ? change(tag) : tag)));
  }

  /** The member follows the leader, or no longer does. */
  follow(leader: Id, is_following: boolean): void {
    const changed = (one: ZoneMentor) => (one.mentor.user.id === leader ? { ...one, is_following } : one);
    this.leaders.update(leaders => leaders.map(changed));
  }

  private readonly catchUp = following(
    () => this.look(),
    () => !this.page.destroyed,
  );

  /** Something has happened in the zone. */
  private async look(): Promise<void> {
    // Whoever has left the zone has left its page, too; else the answer may have got lost.
    if (this.leave.busy()) await this.leave();
    if (this.page.destroyed) return;
    const events = this.heard;
    const id = this.id();
    const before = this.record();
    try {
      await this.take(this.api.zone(id), this.record);
    } catch (error) {
      if (!isRefusal(error)) throw error;
      if (error instanceof SessionOver || id !== this.id()) return;
      this.forget();
      this.lost.set(before);
      return;
    }
    this.heard -= events;
    const now = this.record();
    if (!before || !now || id !== this.id()) return;
    if (isInside(before) && !isInside(now)) this.lost.set(before);
    // Nobody says what has happened. A new message can be seen at once; after anything else, all of it may have changed.
    const isMessage = JSON.stringify(before.last_message) !== JSON.stringify(now.last_message);
    if (isMessage && events === 1) return;
    this.changes.update(count => count + 1);
  }

  private forget(): void {
    this.record.set(null);
    this.status.set(null);
    this.tags.set(null);
    this.leaders.set([]);
  }

  /** An answer is dropped when the page has gone on to another zone, or when a later request was answered first. */
  private async take<T>(asked: Promise<T>, place: WritableSignal<T> | WritableSignal<T | null>): Promise<void> {
    const id = this.id();
    const request = ++this.requests;
    const answer = await asked;
    if (id !== this.id() || request < (this.answered.get(place) ?? 0)) return;
    this.answered.set(place, request);
    place.set(answer);
  }
}
