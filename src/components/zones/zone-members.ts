import { computed, inject, linkedSignal, type Signal, signal } from '@angular/core';
import { isRefusal } from '../../providers/api/failure';
import { ZoneApi } from '../../providers/api/zone-api';
import { following } from '../../providers/following';
import { withoutRepeats } from '../../providers/paged-list';
import { SearchedList } from '../../providers/searched-list';
import type { Id } from '../../records/common';
import { isInside, type Role, type Zone, type ZoneMember, type ZoneStatus } from '../../records/zones';
import { onZoneNews } from './zone-news';

const PAGE_SIZE = 20;

/** Who belongs to a zone, in which roles, and where the member stands there. What others change meanwhile shows at once. */
export class ZoneMembers extends SearchedList<ZoneMember> {
  private readonly api = inject(ZoneApi);
  private readonly record: Signal<Zone> & { set(zone: Zone): void };
  private readonly status = signal<ZoneStatus | null>(null);
  private readonly out = signal(false);

  readonly rows = computed(() => withoutRepeats(this.items(), ({ user }) => user.id));
  /** The member founded or leads the zone. Until that is known, nobody does. */
  readonly leads = computed(() => this.status()?.role.some(role => role !== 'MEMBER') ?? false);
  /** Somebody has taken the member out of the zone. */
  readonly isOut = this.out.asReadonly();

  constructor(zone: Signal<Zone>) {
    const api = inject(ZoneApi);
    super((name, page) => api.members(zone().id, name, page));
    this.record = linkedSignal(zone);
    const follow = following(() => this.follow());
    onZoneNews(this.record, () => void follow());
  }

  async loadStatus(): Promise<void> {
    this.status.set(await this.api.status(this.record().id));
  }

  setRole(id: Id, role: Role[]): void {
    this.update(members => members.map(one => (one.user.id === id ? { ...one, role } : one)));
  }

  takeOut(ids: ReadonlySet<Id>): void {
    const rest = this.rows().filter(({ user }) => !ids.has(user.id));
    this.show(rest, Math.floor(rest.length / PAGE_SIZE));
  }

  private async follow(): Promise<void> {
    const before = this.record();
    try {
      const now = await this.api.zone(before.id);
      if (isInside(before) && !isInside(now)) this.out.set(true);
      else if (peopleOf(now) !== peopleOf(before)) {
        const pages = Math.ceil(this.rows().length / PAGE_SIZE) || 1;
        await Promise.all([this.loadStatus(), this.again(pages)]);
      }
      this.record.set(now);
    } catch (error) {
      if (!isRefusal(error)) throw error;
      this.out.set(true);
    }
  }
}

/** Whatever differs when somebody has come, gone or got another role. */
function peopleOf({ zone_websocket_channel: channel, members_count, admins, leaders_v2 }: Zone): string {
  return JSON.stringify([channel, members_count, admins, leaders_v2]);
}
