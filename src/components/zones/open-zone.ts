import { computed, inject, Injectable, signal, type WritableSignal } from '@angular/core';
import { ZoneApi } from '../../providers/api/zone-api';
import type { Id } from '../../records/common';
import type { HashtagEntry, ZoneHashtag } from '../../records/hashtags';
import type { Zone, ZoneMentor, ZoneStatus } from '../../records/zones';
import { baseId } from '../../text/ids';
import type { ZoneOfPage } from '../composer/zone-composer';

/** What a zone's page knows of its zone. The page provides one, for itself and everything that stands on it. */
@Injectable()
export class OpenZone implements ZoneOfPage {
  private readonly api = inject(ZoneApi);

  /** As it was handed over; another one once a card went to another zone. */
  readonly id = signal<Id>('');
  readonly record = signal<Zone | null>(null);
  /** The member's own roles and whether they muted the zone. */
  readonly status = signal<ZoneStatus | null>(null);
  /** Null until they have come. */
  readonly tags = signal<readonly ZoneHashtag[] | null>(null);
  readonly leaders = signal<readonly ZoneMentor[]>([]);

  readonly isFounder = computed(() => this.status()?.role.includes('FOUNDER') ?? false);
  readonly isLeader = computed(() => this.status()?.role.includes('LEADER') ?? false);
  readonly leads = computed(() => this.isFounder() || this.isLeader());

  /** The page shows another zone: nothing known of the former one holds. */
  move(id: Id): void {
    if (id === this.id()) return;
    this.id.set(id);
    this.record.set(null);
    this.status.set(null);
    this.tags.set(null);
    this.leaders.set([]);
  }

  /** Reads everything afresh, and fails with the zone's record. Whatever else doesn't come stays as it was. */
  async load(): Promise<void> {
    const id = this.id();
    const record = this.take(this.api.zone(id), this.record);
    const rest = [
      this.take(this.api.status(baseId(id)), this.status),
      this.loadTags(),
      this.take(this.api.mentors(baseId(id)), this.leaders),
    ];
    for (const one of rest) one.catch(() => undefined);
    await record;
  }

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

  /** An answer about a zone that the page has left behind is dropped. */
  private async take<T>(asked: Promise<T>, place: WritableSignal<T> | WritableSignal<T | null>): Promise<void> {
    const id = this.id();
    const answer = await asked;
    if (id === this.id()) place.set(answer);
  }
}
