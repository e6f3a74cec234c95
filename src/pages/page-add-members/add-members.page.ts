/*
 * Lists a zone's members and lets those who lead it change roles and remove people. `ZoneMembers`
 * holds the state (rows, marks, whether the member leads or is out), and this page joins it to the
 * server calls, the dialogs and the navigation. A change goes to the server first; only when that
 * succeeds are the other parts of the app told and the list altered, so a failure leaves the list
 * as it was.
 */
import { Component, computed, effect, inject, input, type OnInit, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { chevronDown } from 'ionicons/icons';
import { ConfirmFoot } from '../../components/layout/confirm-foot';
import { Icon } from '../../components/layout/icon';
import { ListEnd, type Pages } from '../../components/layout/list-end';
import { ListState } from '../../components/layout/list-state';
import { PageHeader } from '../../components/layout/page-header';
import { SearchBox } from '../../components/layout/search-box';
import { MemberRow } from '../../components/members/member-row';
import { ZONE_MEMBERS } from '../../components/members/row-variants';
import { roleLabels, roleNames } from '../../components/zones/role-text';
import { ZoneActions } from '../../components/zones/zone-actions';
import { ZoneMembers } from '../../components/zones/zone-members';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import { Navigation, type Needed } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { personName } from '../../providers/persons';
import { ProfileService } from '../../providers/profile';
import { untilConnected } from '../../providers/until-connected';
import type { Role, Zone, ZoneMember } from '../../records/zones';
import { sameMember } from '../../text/ids';
import type { PageHooks } from '../page-hooks';

const SHORTLY = { duration: 1000 };

/** The members of a zone. Whoever leads it changes their roles here and removes them. */
@Component({
  selector: 'page-add-members',
  imports: [ConfirmFoot, Icon, IonContent, ListEnd, ListState, MemberRow, PageHeader, SearchBox],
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
  private readonly load = untilConnected();
  protected readonly nameOf = personName();
  protected readonly labels = inject(LanguagesProvider).section('ADDMEMBERS');
  protected readonly icons = { chevronDown };
  protected readonly variant = ZONE_MEMBERS;

  /**
   * Gets the signal itself and not its value: a required input can't be read yet while the fields
   * are being set up.
   */
  protected readonly users = new ZoneMembers(this.zone);
  /**
   * Has to stand below `users`, since fields are set in the order in which they are written.
   */
  protected readonly pages: Pages = {
    loading: this.users.loading,
    loadingMore: this.users.loadingMore,
    emptyPage: this.users.emptyPage,
    next: () => this.doInfinite(),
  };
  protected readonly title = computed(() => this.labels()[this.users.leads() ? 'edit_members' : 'zone_members']);
  private readonly isInFront = signal(false);

  constructor() {
    // Who was removed hears it on the page of the zone.
    effect(() => {
      // If the member is removed while another page lies on top, going back now would take away
      // that page instead. Both signals are read here, so the effect runs again once this page is
      // in front.
      if (this.users.isOut() && this.isInFront()) void this.navigation.pop();
    });
  }

  ngOnInit(): void {
    // Without an answer the member only looks.
    void this.load(() => this.users.loadStatus(), this.tellFailure);
  }

  ionViewDidEnter(): void {
    this.isInFront.set(true);
    this.menu.swipes.set(false);
    // This hook runs at every return, for instance from a profile. A list that is already there is
    // kept; an empty one is asked for again.
    if (this.users.items().length) return;
    this.overlays.unlessQuick(this.labels()['getting_members'], this.users.first()).catch(this.tellFailure);
  }

  ionViewWillLeave(): void {
    this.isInFront.set(false);
  }

  protected isMe({ user }: ZoneMember): boolean {
    return sameMember(user.id, this.me()?.id);
  }

  protected rolesOf(member: ZoneMember): string {
    return this.users.leads() ? roleLabels(member, this.labels()) : roleNames(member);
  }

  /**
   * Catches the failure itself, so `removeMembers` can call it without waiting for it.
   */
  protected async getItems(): Promise<void> {
    try {
      await this.users.first();
    } catch {
      // Those shown before were found by another name.
      this.users.update(() => []);
    }
  }

  protected viewProfile({ user }: ZoneMember): void {
    void this.navigation.push('ProfileUserPage', { id: user.id });
  }

  protected selectUser({ user }: ZoneMember): void {
    // A signal compares by identity, so a changed copy is needed for the rows to notice. `delete`
    // tells whether the id was marked: with a and b marked, a tap on b leaves a, and a tap on c
    // gives a, b and c.
    this.users.selectedUsers.update(marked => {
      const left = new Set(marked);
      if (!left.delete(user.id)) left.add(user.id);
      return left;
    });
  }

  protected async openSelectPopup(member: ZoneMember): Promise<void> {
    const roles = await this.navigation.popover('PopupTextPage', { member });
    // Nothing came back, so nothing is sent. An empty list does pass, since it is truthy: whoever
    // loses all roles is sent as ['MEMBER'].
    if (!roles) return;
    const { id } = this.zone();
    const { updating_member, successfully_updated } = this.labels();
    const role: Role[] = [...roles, 'MEMBER'];
    try {
      await this.overlays.during(updating_member, () => this.api.setRoles(id, member.user.id, role));
    } catch (error) {
      return this.tellFailure(error);
    }
    // Reached only after the server has agreed; the catch above returns.
    this.actions.changed(id);
    this.users.setRole(member.user.id, role);
    void this.overlays.toast(successfully_updated, SHORTLY);
  }

  protected async showAlert(): Promise<void> {
    const { alert: title, want_to_remove: message, cancel, OK: ok } = this.labels();
    const answer = await this.overlays.ask({ title, message, buttons: { cancel, ok } });
    // Only a plain "cancel" clears the marks. Any other answer but "ok" leaves them for another
    // try.
    if (answer === 'ok') await this.removeMembers();
    else if (answer === 'cancel') this.users.selectedUsers.set(new Set());
  }

  private async removeMembers(): Promise<void> {
    const { id } = this.zone();
    // `selectUser` puts a new set in place of the old one, so a tap during the request doesn't
    // alter this one.
    const marked = this.users.selectedUsers();
    const { remove_members, successfully_removed, something_went_wrong, oops: title, OK: ok } = this.labels();
    try {
      await this.overlays.during(remove_members, () => this.api.removeMembers(id, [...marked]));
    } catch (error) {
      return this.overlays.tellFailure(error, { title, ok, fallback: something_went_wrong });
    }
    this.actions.changed(id);
    this.users.takeOut();
    // Those removed may have been all that was loaded, while the server has more.
    if (!this.users.rows().length) void this.getItems();
    void this.overlays.toast(successfully_removed, SHORTLY);
  }

  private async doInfinite(): Promise<void> {
    try {
      await this.users.next();
    } catch (error) {
      void this.tellFailure(error);
      // Thrown on so that whoever asked for the next page learns that it failed. The message isn't
      // awaited, or this would wait for it.
      throw error;
    }
  }

  /**
   * An arrow function keeps `this` where it is handed over bare, as in `ngOnInit` and in the catch
   * of `ionViewDidEnter`.
   */
  private readonly tellFailure = (error: unknown): Promise<void> => {
    const { alert: title, OK: ok } = this.labels();
    return this.overlays.tellFailure(error, { title, ok });
  };
}
