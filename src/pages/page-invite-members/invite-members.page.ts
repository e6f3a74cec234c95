import { Component, computed, inject, input, type OnInit, signal, viewChildren } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ConfirmFoot } from '../../components/layout/confirm-foot';
import { ListEnd } from '../../components/layout/list-end';
import { ListState } from '../../components/layout/list-state';
import { PageHeader } from '../../components/layout/page-header';
import { SearchBox } from '../../components/layout/search-box';
import {
  chosen,
  type ListName,
  type Lists,
  NOBODY,
  toggle,
  toggleList,
} from '../../components/members/invite-selection';
import { EachMember, MatchSection } from '../../components/members/match-section';
import { isLimitMessage, MemberLimit } from '../../components/members/member-limit';
import { MemberRow } from '../../components/members/member-row';
import { PeopleSearch } from '../../components/members/people-search';
import { INVITED, INVITED_BY_COMPANY, INVITED_BY_MATCH } from '../../components/members/row-variants';
import { ZoneActions } from '../../components/zones/zone-actions';
import { messageOf } from '../../providers/api/failure';
import { MemberApi } from '../../providers/api/member-api';
import { type InvitedLists, ZoneApi } from '../../providers/api/zone-api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import { closing, Navigation, type Needed } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { sentOnce } from '../../providers/sent-once';
import type { MemberSummary } from '../../records/members';
import type { Zone, ZoneStatus } from '../../records/zones';
import type { PageHooks } from '../page-hooks';

const SHORTLY = { duration: 2000 };

/** Invites members of the community into a zone, one by one or whole lists of them. */
@Component({
  selector: 'page-invite-members',
  imports: [ConfirmFoot, EachMember, IonContent, ListEnd, ListState, MatchSection, MemberRow, PageHeader, SearchBox],
  templateUrl: './invite-members.page.html',
  styleUrl: './invite-members.page.css',
})
export class InviteMembersPage implements OnInit, PageHooks {
  readonly zone: Needed<Zone> = input.required();

  private readonly actions = inject(ZoneActions);
  private readonly api = inject(ZoneApi);
  private readonly limit = inject(MemberLimit);
  private readonly members = inject(MemberApi);
  private readonly menu = inject(Menu);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly store = inject(GlobalStore);
  private readonly close = closing();
  private readonly listsOnce = sentOnce();
  private readonly usersOnce = sentOnce();
  protected readonly labels = inject(LanguagesProvider).section('INVITEMEMBERS');
  protected readonly placeholder = computed(
    () => `${this.labels()['search_and_invite'].trimEnd()} ${this.store.name()}`,
  );

  private readonly memberInfo = signal<ZoneStatus | null>(null);
  protected readonly people = new PeopleSearch((text, page) => this.members.directory(text, page, this.zone().id));
  protected readonly sections = [
    {
      name: 'all',
      label: 'matches_by_all',
      members: this.people.users,
      variant: INVITED,
    },
    {
      name: 'name',
      label: 'matches_by_name',
      members: this.people.byName,
      variant: INVITED,
    },
    {
      name: 'company',
      label: 'matches_by_company',
      members: this.people.byCompany,
      variant: INVITED_BY_COMPANY,
    },
    {
      name: 'designation',
      label: 'matches_by_designation',
      members: this.people.byDesignation,
      variant: INVITED_BY_MATCH,
    },
    {
      name: 'location',
      label: 'matches_by_location',
      members: this.people.byLocation,
      variant: INVITED_BY_MATCH,
    },
  ] as const;
  private readonly drawn = viewChildren(MatchSection);

  private readonly lists = computed<Lists>(() => ({
    all: this.people.users(),
    name: this.people.byName(),
    company: this.people.byCompany(),
    designation: this.people.byDesignation(),
    location: this.people.byLocation(),
  }));
  private readonly selection = signal(NOBODY);
  protected readonly chosen = computed(() => chosen(this.selection(), this.lists()));

  ngOnInit(): void {
    void this.getUsers();
    void this.isMember();
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
  }

  protected readonly getItems = async (): Promise<void> => {
    try {
      if (!(await this.people.first())) return;
    } catch {
      // The list before stays, with what was chosen in it; the next letter asks again.
      return;
    }
    // A whole list was that of the search before.
    this.selection.update(({ picked }) => ({ picked, whole: NOBODY.whole }));
    this.drawn().forEach(section => section.foldUp());
  };

  protected isWhole(name: ListName): boolean {
    const { picked, whole } = this.selection();
    return whole.has(name) || this.lists()[name].every(({ id }) => picked.has(id));
  }

  protected selectUserToInvite(member: MemberSummary): void {
    this.selection.update(selection => toggle(selection, this.lists(), member));
    const { zone_type, members_count, member_limit } = this.zone();
    const isFull = members_count + this.selection().picked.size > member_limit;
    if (zone_type === 'PRIVATE' && isFull && this.chosen().has(member.id)) void this.tellLimit();
  }

  protected selectAllUsers(name: ListName, isOn: boolean): void {
    const isPart = name === 'all' && !!this.people.foundBy();
    this.selection.update(selection => toggleList(selection, this.lists(), name, isOn, isPart));
  }

  protected readonly inviteUsers = once(async () => {
    const { id } = this.zone();
    const { picked, whole } = this.selection();
    const named = this.named(whole);
    const users = [...picked.keys()];
    const [lists, members] = await this.overlays.during(this.labels()['inviting_people'], () =>
      Promise.allSettled([
        whole.size ? this.listsOnce(named, key => this.api.inviteLists(id, named, key)) : '',
        users.length ? this.usersOnce(users, key => this.api.invite(id, { users }, key)) : '',
      ]),
    );
    // Whoever is invited needs no second try.
    this.selection.set({
      picked: members.status === 'fulfilled' ? NOBODY.picked : picked,
      whole: lists.status === 'fulfilled' ? NOBODY.whole : whole,
    });
    const answers = [lists, members];
    const [message] = answers.flatMap(answer => (answer.status === 'fulfilled' && answer.value) || []);
    const failures = answers.flatMap(answer => (answer.status === 'rejected' ? [answer.reason] : []));
    if (message) this.actions.changed(id);
    if (!failures.length) {
      void this.overlays.toast(message, SHORTLY);
      return this.close();
    }
    if (message) void this.people.again().catch(() => undefined);
    const full = failures.map(messageOf).find(isLimitMessage);
    if (full) return this.tellLimit(full);
    return this.overlays.toastFailure(failures[0], SHORTLY);
  });

  private named(whole: ReadonlySet<ListName>): InvitedLists {
    const lists: InvitedLists = Object.fromEntries([...whole].map(name => [name, true]));
    const search_string = this.people.foundBy();
    return search_string ? { ...lists, search_string } : lists;
  }

  /** Whoever may, asks for room for those who were chosen. */
  private readonly tellLimit = once(async (words?: string) => {
    const zone = this.zone();
    const users = [...this.chosen().values()];
    const asks = await this.limit.tell(zone, this.memberInfo(), this.labels(), words);
    this.selection.set(NOBODY);
    this.drawn().forEach(section => section.foldUp());
    if (asks) void this.navigation.popover('PopupSendApprovalPage', { zone, users }, { closesOutside: false });
  });

  private async getUsers(): Promise<void> {
    await this.overlays.unlessQuick(this.labels()['getting_users'], this.people.first()).catch(() => undefined);
  }

  private async isMember(): Promise<void> {
    try {
      this.memberInfo.set(await this.api.status(this.zone().id));
    } catch (error) {
      await this.overlays.toastFailure(error, SHORTLY);
    }
  }
}
