/*
 * Loads the members of a zone without the caller and keeps the choice in the order of tapping.
 * Tapping one row and tapping all both build a complete new list and pass it to `choose`, the one
 * place that writes the choice, so the limit holds for both. A list over the limit is refused as a
 * whole: the earlier choice stands, and a flag stays up until a later choice fits.
 */
import { Component, computed, inject, input, type OnInit, signal } from '@angular/core';
import { close, videocam } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { ListState } from '../../components/layout/list-state';
import { PersonPicture } from '../../components/layout/person-picture';
import { MemberRow } from '../../components/members/member-row';
import { MEETING } from '../../components/members/row-variants';
import { ZoneApi } from '../../providers/api/zone-api';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { closing, type Needed } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { PagedList } from '../../providers/paged-list';
import { spoken } from '../../providers/own-texts';
import { personName } from '../../providers/persons';
import { ProfileService } from '../../providers/profile';
import type { Id } from '../../records/common';
import { MOST_CALLED, TOO_MANY_CALLED } from '../../records/meetings';
import type { ZoneMember } from '../../records/zones';
import { sameMember } from '../../text/ids';

/** Whom to call to a video meeting of the zone. Hands back the chosen members in the order in which they were chosen. */
@Component({
  selector: 'page-popup-zone-members',
  imports: [Icon, ListState, MemberRow, PersonPicture],
  templateUrl: './popup-zone-members.page.html',
  styleUrl: './popup-zone-members.page.css',
})
export class PopupZoneMembersPage implements OnInit {
  readonly zone: Needed<Id> = input.required();
  readonly close = closing<readonly ZoneMember[]>();

  private readonly api = inject(ZoneApi);
  private readonly me = inject(ProfileService).me;
  private readonly overlays = inject(Overlays);
  protected readonly labels = inject(LanguagesProvider).section('POPUPZONEMEMBERS');
  protected readonly nameOf = personName();
  protected readonly names = controlNames();
  protected readonly texts = spoken({
    english: 'Nobody else is in this zone yet',
    hindi: 'इस ज़ोन में अभी और कोई नहीं है',
  });
  protected readonly icons = { close, videocam };
  protected readonly variant = MEETING;

  /** Whom the member could call. */
  protected readonly zoneMembers = new PagedList(async () => {
    // `zone` is a required input and can't be read while the class is being built, so it is read
    // only when the list loads.
    const members = await this.api.allMembers(this.zone());
    return members.filter(({ user }) => !sameMember(user.id, this.me()?.id));
  });
  protected readonly selectedUsers = signal<readonly ZoneMember[]>([]);
  /** More were tapped than can be called. */
  protected readonly isTooMany = signal(false);
  protected readonly tooMany = spoken(TOO_MANY_CALLED);
  /**
   * Compares lengths only, so it relies on the choice holding no row twice and none from outside
   * the list. Without the test of `count`, an empty list would count as fully chosen, since 0
   * equals 0.
   */
  protected readonly isAll = computed(() => {
    const count = this.zoneMembers.items().length;
    return !!count && this.selectedUsers().length === count;
  });

  ngOnInit(): void {
    this.zoneMembers.first().catch(error => this.overlays.toastFailure(error, { duration: 2000 }));
  }

  protected selectAllUsers(): void {
    // Earlier choices go first, so their order survives: with C chosen out of A, B and C, the
    // result is C, A, B. The set drops the second C because it is the same object.
    this.choose(this.isAll() ? [] : [...new Set([...this.selectedUsers(), ...this.zoneMembers.items()])]);
  }

  protected selectUserToInvite(member: ZoneMember): void {
    const chosen = this.selectedUsers();
    // Compares objects and not ids, so the row has to pass the very object from the list. With A
    // and B chosen, tapping A leaves B, and tapping it again gives B, A.
    this.choose(chosen.includes(member) ? chosen.filter(one => one !== member) : [...chosen, member]);
  }

  private choose(members: readonly ZoneMember[]): void {
    // The flag has to be set first, because the next line reads it. Exactly `MOST_CALLED` members
    // still pass.
    this.isTooMany.set(members.length > MOST_CALLED);
    if (!this.isTooMany()) this.selectedUsers.set(members);
  }
}
