/*
 * Finds members in five lists and invites those chosen, either by the name of a whole list or by
 * their ids. `selection` holds the members picked singly, the whole lists and the exceptions;
 * `chosen` resolves it to members using the lists loaded so far. Before a new search, and before
 * sending, `nameChosen` turns whole lists into single members where their names won't do. Lists
 * and members are then sent as separate requests, which may fail independently.
 */
import { Component, computed, inject, input, type OnInit, signal, viewChildren } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ConfirmFoot } from '../../components/layout/confirm-foot';
import { ListEnd } from '../../components/layout/list-end';
import { ListState } from '../../components/layout/list-state';
import { PageHeader } from '../../components/layout/page-header';
import { SearchBox } from '../../components/layout/search-box';
import {
  chosen,
  needsNames,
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
import { MemberApi, MOST_AT_ONCE } from '../../providers/api/member-api';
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
  /**
   * Lists and members go out side by side, so each kind has a sender of its own.
   */
  private readonly listsOnce = sentOnce();
  private readonly usersOnce = sentOnce();
  protected readonly labels = inject(LanguagesProvider).section('INVITEMEMBERS');
  /**
   * The label may end in a blank; trimming it leaves exactly one before the name.
   */
  protected readonly placeholder = computed(
    () => `${this.labels()['search_and_invite'].trimEnd()} ${this.store.name()}`,
  );

  /**
   * Null until the status has come, and it stays so if the request fails. `tellLimit` passes it on
   * either way.
   */
  private readonly memberInfo = signal<ZoneStatus | null>(null);
  /**
   * The zone is read only when a search runs. As a required input it can't be read yet while the
   * fields are being set up.
   */
  protected readonly people = new PeopleSearch((text, page) => this.members.directory(text, page, this.zone().id));
  /**
   * Each `name` must be a key of `lists`, because `isWhole` and the selection look the members up
   * by it. `members` holds the signal itself, not its present value.
   */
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
    // Neither request waits for the other, so the list can show before the member's status is
    // known.
    void this.getUsers();
    void this.isMember();
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
  }

  protected readonly getItems = async (): Promise<void> => {
    try {
      // Has to come before the search: whole lists are resolved by the text they were found with,
      // which the next results replace. If it fails, the old results and the selection stay.
      await this.nameChosen();
    } catch (error) {
      return this.overlays.toastFailure(error, SHORTLY);
    }
    try {
      if (!(await this.people.first())) return;
    } catch {
      // The list before stays, with what was chosen in it; the next letter asks again.
      return;
    }
    // A whole list was that of the search before.
    this.selection.update(({ picked }) => ({ ...NOBODY, picked }));
    // The sections now hold the results of another search, so none stays unfolded from the last
    // one.
    this.drawn().forEach(section => section.foldUp());
  };

  protected isWhole(name: ListName): boolean {
    // An empty list counts as whole, because `every` holds when there is nobody to check.
    return this.lists()[name].every(({ id }) => this.chosen().has(id));
  }

  protected selectUserToInvite(member: MemberSummary): void {
    this.selection.update(selection => toggle(selection, this.lists(), member));
    const { zone_type, members_count, member_limit } = this.zone();
    // With 48 members and a limit of 50, two picked make 50 and still fit; a third makes 51 and is
    // too many.
    const isFull = members_count + this.selection().picked.size > member_limit;
    // The last condition keeps silent when the tap took somebody out of the selection, even if the
    // rest are still too many.
    if (zone_type === 'PRIVATE' && isFull && this.chosen().has(member.id)) void this.tellLimit();
  }

  protected selectAllUsers(name: ListName, isOn: boolean): void {
    this.selection.update(selection => toggleList(selection, this.lists(), name, isOn));
  }

  /** Where a list can't be invited by its name, everybody in it is: also those who stand further down than anybody has looked. */
  private async nameChosen(): Promise<void> {
    // The text that the present results were found by, which may differ from what now stands in
    // the search box.
    const text = this.people.foundBy();
    if (!needsNames(this.selection(), text)) return;
    const { users, company_name, ...others } = await this.members.wholeDirectory(text, this.zone().id);
    // The answer calls two of the lists by other names than the selection does, so these are
    // renamed before `chosen` looks them up.
    const lists = { ...others, all: users, company: company_name };
    // Everybody is now picked singly and no whole list is left, so `inviteLists` has nothing more
    // to send for them.
    this.selection.update(selection => ({ ...NOBODY, picked: chosen(selection, lists) }));
  }

  protected readonly inviteUsers = once(async () => {
    const { id } = this.zone();
    const [lists, members] = await this.overlays.during(this.labels()['inviting_people'], async () => {
      // Started once and awaited by both requests. If it fails, neither is sent and both settle
      // with the same reason.
      const isNamed = this.nameChosen();
      // `allSettled` lets one kind of invitation succeed while the other fails. With `all`, the
      // first failure would hide what had gone through.
      return Promise.allSettled([isNamed.then(() => this.inviteLists()), isNamed.then(() => this.inviteNamed())]);
    });
    // Whoever is invited needs no second try.
    this.selection.update(({ picked, whole, without }) => ({
      picked: members.status === 'fulfilled' ? NOBODY.picked : picked,
      whole: lists.status === 'fulfilled' ? NOBODY.whole : whole,
      without,
    }));
    // Lists come before members, which decides whose message and whose failure is shown if there
    // are two.
    const answers = [lists, members];
    // An empty message means there was nothing to send and is skipped: with '' from the lists and
    // 'Done' from the members, 'Done' is taken.
    const [message] = answers.flatMap(answer => (answer.status === 'fulfilled' && answer.value) || []);
    const failures = answers.flatMap(answer => (answer.status === 'rejected' ? [answer.reason] : []));
    // Also after a partial failure, since a message means that some invitations went out.
    if (message) this.actions.changed(id);
    if (!failures.length) {
      void this.overlays.toast(message, SHORTLY);
      return this.close();
    }
    // Part of them went out, so the list is read again. Should that fail, the old list stays and
    // only the failure of the invitation is told.
    if (message) void this.people.again().catch(() => undefined);
    // A limit is looked for among all failures, as it gets an answer of its own instead of a
    // toast.
    const full = failures.map(messageOf).find(isLimitMessage);
    if (full) return this.tellLimit(full);
    return this.overlays.toastFailure(failures[0], SHORTLY);
  });

  private async inviteLists(): Promise<string> {
    const { whole } = this.selection();
    // Without whole lists there is no request, and the empty text tells `inviteUsers` so.
    if (!whole.size) return '';
    // A set holding only `company` becomes `{ company: true }`.
    const lists: InvitedLists = Object.fromEntries([...whole].map(name => [name, true]));
    const search_string = this.people.foundBy();
    // Narrows the lists to what was searched for; without a search the field is left out.
    if (search_string) lists.search_string = search_string;
    return this.listsOnce(lists, key => this.api.inviteLists(this.zone().id, lists, key));
  }

  private async inviteNamed(): Promise<string> {
    const all = [...this.selection().picked.keys()];
    let message = '';
    // Sent in batches one after another: with at most 2 at once, 5 ids would go out as 2, 2 and 1.
    // A failed batch ends the loop, and the message returned is that of the last batch.
    for (let first = 0; first < all.length; first += MOST_AT_ONCE) {
      const users = all.slice(first, first + MOST_AT_ONCE);
      message = await this.usersOnce(users, key => this.api.invite(this.zone().id, { users }, key));
    }
    return message;
  }

  /** Whoever may, asks for room for those who were chosen. */
  private readonly tellLimit = once(async (words?: string) => {
    const zone = this.zone();
    // Taken before the selection is emptied below, since `chosen` would then be empty too and the
    // request for approval would name nobody.
    const users = [...this.chosen().values()];
    const asks = await this.limit.tell(zone, this.memberInfo(), this.labels(), words);
    this.selection.set(NOBODY);
    this.drawn().forEach(section => section.foldUp());
    if (asks) void this.navigation.popover('PopupSendApprovalPage', { zone, users }, { closesOutside: false });
  });

  private async getUsers(): Promise<void> {
    // A failure ends here without a toast of its own.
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
