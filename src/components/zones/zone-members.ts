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
  readonly count = computed(() => this.record().members_count);
  /** Marked for removal, also while a search hides them. */
  readonly selectedUsers = signal<ReadonlySet<Id>>(new Set());
  /** The member founded or leads the zone. Until that is known, nobody does. */
  readonly leads = computed(() => this.status()?.role.some(role => role !== 'MEMBER') ?? false);
  /** Somebody has taken the member out of the zone. */
  readonly isOut = this.out.asReadonly();

  private readonly catchUp = following(() => this.follow());

  constructor(zone: Signal<Zone>) {
    const api = inject(ZoneApi);
    super((name, page) => api.members(zone().id, name, page));
    this.record = linkedSignal(zone);
    onZoneNews(this.record, () => void this.catchUp());
  }

  async loadStatus(): Promise<void> {
    this.status.set(await this.api.status(this.record().id));
  }

  setRole(id: Id, role: Role[]): void {
    this.update(members => members.map(one => (one.user.id === id ? { ...one, role } : one)));
  }

  /** Those who are marked have been removed. */
  takeOut(): void {
    const ids = this.selectedUsers();
    const rest = this.rows().filter(({ user }) => !ids.has(user.id));
    this.show(rest, Math.floor(rest.length / PAGE_SIZE));
    this.selectedUsers.set(new Set());
    void this.catchUp();
  }

  /** Reads the rows again. A mark goes with its row. */
  private async lookAgain(): Promise<void> {
    const before = this.rows();
    const name = this.foundBy();
    await this.again(Math.ceil(before.length / PAGE_SIZE) || 1);
    if (name !== this.foundBy()) return;
    const now = new Set(this.rows().map(({ user }) => user.id));
    const gone = new Set(before.map(({ user }) => user.id).filter(id => !now.has(id)));
    this.selectedUsers.update(marked => new Set([...marked].filter(id => !gone.has(id))));
  }

  private async follow(): Promise<void> {
    const before = this.record();
    try {
      const now = await this.api.zone(before.id);
      if (isInside(before) && !isInside(now)) this.out.set(true);
      else if (peopleOf(now) !== peopleOf(before)) {
        await Promise.all([this.loadStatus(), this.lookAgain()]);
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
