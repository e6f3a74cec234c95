import { Component, computed, inject, input, linkedSignal, type OnInit, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { checkmark, chevronDown } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { ListEnd, type Pages } from '../../components/layout/list-end';
import { PageHeader } from '../../components/layout/page-header';
import { SearchBox } from '../../components/layout/search-box';
import { MemberRow } from '../../components/members/member-row';
import { ZONE_MEMBERS } from '../../components/members/row-variants';
import { roleLabels, roleNames } from '../../components/zones/role-text';
import { ZoneActions } from '../../components/zones/zone-actions';
import { onZoneNews } from '../../components/zones/zone-news';
import { isRefusal } from '../../providers/api/api';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import { Navigation, type Needed } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { SearchedList } from '../../providers/searched-list';
import type { Id } from '../../records/common';
import type { Zone, ZoneMember, ZoneStatus } from '../../records/zones';
import { sameMember } from '../../text/ids';
import type { PageHooks } from '../page-hooks';

const PAGE_SIZE = 20;
const SHORTLY = { duration: 1000 };

/** The members of a zone. Whoever leads it changes their roles here and removes them. */
@Component({
  selector: 'page-add-members',
  imports: [Icon, IonContent, ListEnd, MemberRow, PageHeader, SearchBox],
  templateUrl: './add-members.page.html',
  styleUrl: './add-members.page.css',
})
export class AddMembersPage implements OnInit, PageHooks {
  readonly zone: Needed<Zone> = input.required();

  private readonly actions = inject(ZoneActions);
  private readonly api = inject(ZoneApi);
  private readonly me = inject(ProfileService).me;
  private readonly menu = inject(Menu);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  protected readonly labels = inject(LanguagesProvider).section('ADDMEMBERS');
  protected readonly icons = { checkmark, chevronDown };
  protected readonly variant = ZONE_MEMBERS;

  private readonly status = signal<ZoneStatus | null>(null);
  protected readonly leads = computed(() => this.status()?.role.some(role => role !== 'MEMBER') ?? false);
  protected readonly title = computed(() => {
    const { edit_members, zone_members } = this.labels();
    const count = this.zone().members_count;
    return (this.leads() ? edit_members : zone_members) + (count > 0 ? ` (${count})` : '');
  });

  protected readonly users = new SearchedList<ZoneMember>((name, page) => this.api.members(this.zone().id, name, page));
  /** Each of them once: after a removal the server's pages have moved up, and the next one begins with some that are listed. */
  protected readonly rows = computed(() => [
    ...new Map(this.users.items().map(member => [member.user.id, member])).values(),
  ]);
  protected readonly pages: Pages = {
    loading: this.users.loading,
    loadingMore: this.users.loadingMore,
    emptyPage: this.users.emptyPage,
    next: () => this.doInfinite(),
  };
  /** Marked for removal, also while a search hides them. */
  protected readonly selectedUsers = signal<ReadonlySet<Id>>(new Set());

  /** The zone as it is by now. */
  private readonly record = linkedSignal(() => this.zone());
  private isInFront = false;
  private isOut = false;

  constructor() {
    onZoneNews(this.record, () => void this.follow());
  }

  ngOnInit(): void {
    void this.isFounder();
  }

  ionViewDidEnter(): void {
    this.isInFront = true;
    this.menu.swipes.set(false);
    if (this.isOut) this.leave();
    else if (!this.users.items().length) void this.firstMembers();
  }

  ionViewWillLeave(): void {
    this.isInFront = false;
  }

  protected isMe({ user }: ZoneMember): boolean {
    return sameMember(user.id, this.me()?.id);
  }

  protected rolesOf(member: ZoneMember): string {
    return this.leads() ? roleLabels(member, this.labels()) : roleNames(member);
  }

  protected async getItems(): Promise<void> {
    try {
      await this.users.first();
    } catch {
      // Those shown before were found by another name; the next letter asks again.
      this.users.show([]);
    }
  }

  protected viewProfile({ user }: ZoneMember): void {
    void this.navigation.push('ProfileUserPage', { id: user.id });
  }

  protected selectUser({ user }: ZoneMember): void {
    this.selectedUsers.update(marked => {
      const left = new Set(marked);
      if (!left.delete(user.id)) left.add(user.id);
      return left;
    });
  }

  protected async openSelectPopup(member: ZoneMember): Promise<void> {
    const roles = await this.navigation.popover('PopupTextPage', { member });
    if (!roles) return;
    const { id } = this.zone();
    const { updating_member, successfully_updated } = this.labels();
    const role = [...roles, 'MEMBER' as const];
    try {
      await this.overlays.during(updating_member, () => this.api.setRoles(id, member.user.id, role));
    } catch (error) {
      return this.tellFailure(error);
    }
    this.actions.changed(id);
    this.users.update(users => users.map(one => (one.user.id === member.user.id ? { ...one, role } : one)));
    void this.overlays.toast(successfully_updated, SHORTLY);
  }

  protected async showAlert(): Promise<void> {
    const { alert: title, want_to_remove: message, cancel, OK: ok } = this.labels();
    const answer = await this.overlays.ask({ title, message, buttons: { cancel, ok } });
    if (answer === 'ok') await this.removeMembers();
    else if (answer === 'cancel') this.selectedUsers.set(new Set());
  }

  private async removeMembers(): Promise<void> {
    const { id } = this.zone();
    const marked = this.selectedUsers();
    const { remove_members, successfully_removed, something_went_wrong, oops: title, OK: ok } = this.labels();
    try {
      await this.overlays.during(remove_members, () => this.api.removeMembers(id, [...marked]));
    } catch {
      return this.overlays.tell(something_went_wrong, { title, ok });
    }
    this.actions.changed(id);
    this.selectedUsers.set(new Set());
    const rest = this.rows().filter(({ user }) => !marked.has(user.id));
    this.users.show(rest, Math.floor(rest.length / PAGE_SIZE));
    void this.overlays.toast(successfully_removed, SHORTLY);
  }

  private async firstMembers(): Promise<void> {
    try {
      await this.overlays.unlessQuick(this.labels()['getting_members'], this.users.first());
    } catch (error) {
      await this.tellFailure(error);
    }
  }

  private async doInfinite(): Promise<void> {
    try {
      await this.users.next();
    } catch (error) {
      void this.tellFailure(error);
      throw error;
    }
  }

  /** Others lead the zone, too: what they change in its members and roles shows at once. */
  private async follow(): Promise<void> {
    const { id } = this.zone();
    const people = ({ zone_websocket_channel: channel, members_count, admins, leaders_v2 }: Zone) =>
      JSON.stringify([channel, members_count, admins, leaders_v2]);
    const before = this.record();
    try {
      const now = await this.api.zone(id);
      this.record.set(now);
      if (before.zone_websocket_channel && !now.zone_websocket_channel) return this.leave();
      if (people(now) === people(before)) return;
      const [status] = await Promise.all([this.api.status(id), this.users.again()]);
      this.status.set(status);
    } catch (error) {
      if (isRefusal(error)) this.leave();
    }
  }

  /** The member was removed, and hears it on the page of the zone. */
  private leave(): void {
    this.isOut = true;
    if (this.isInFront) void this.navigation.pop();
  }

  /** Until it is known, and without an answer, the member only looks. */
  private async isFounder(): Promise<void> {
    try {
      this.status.set(await this.api.status(this.zone().id));
    } catch (error) {
      await this.tellFailure(error);
    }
  }

  private tellFailure(error: unknown): Promise<void> {
    const { alert: title, OK: ok } = this.labels();
    return this.overlays.tellFailure(error, { title, ok });
  }
}
