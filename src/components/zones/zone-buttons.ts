/*
 * Gives the page header its buttons for inviting, members, chat and further options. They act on
 * the record in the page's OpenZone, and every handler returns without effect while that record is
 * null. Navigation, invitations and ZoneActions do the actual work; only the mute setting is
 * written back into the zone's status here.
 */
import { Component, computed, inject } from '@angular/core';
import { chatbubblesOutline, ellipsisVertical, peopleOutline, personAddOutline } from 'ionicons/icons';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { ProfileService } from '../../providers/profile';
import { Icon } from '../layout/icon';
import { Invitations } from '../members/invitations';
import { OpenZone } from './open-zone';
import { ZoneActions } from './zone-actions';

/** What the header of a zone's page leads to. Before the zone is known it leads nowhere. */
@Component({
  selector: 'zone-buttons',
  imports: [Icon],
  template: `
    @if (canInvite()) {
      <button type="button" class="icon-button" [attr.aria-label]="menu()['send_invites']" (click)="addMembers()">
        <app-icon [icon]="icons.personAddOutline" aria-hidden="true" />
      </button>
    }
    @if (zone.record()?.members_count !== 0) {
      <button type="button" class="icon-button" [attr.aria-label]="members()['zone_members']" (click)="editMembers()">
        <app-icon [icon]="icons.peopleOutline" aria-hidden="true" />
      </button>
    }
    <button type="button" class="icon-button" [attr.aria-label]="chats()['chats']" (click)="chatList()">
      <app-icon [icon]="icons.chatbubblesOutline" aria-hidden="true" />
    </button>
    <button
      type="button"
      class="icon-button"
      [attr.aria-label]="options()['more_zone_options']"
      (click)="moreOptions()"
    >
      <app-icon [icon]="icons.ellipsisVertical" aria-hidden="true" />
    </button>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class ZoneButtons {
  private readonly actions = inject(ZoneActions);
  private readonly invitations = inject(Invitations);
  private readonly languages = inject(LanguagesProvider);
  private readonly me = inject(ProfileService).me;
  private readonly navigation = inject(Navigation);
  protected readonly zone = inject(OpenZone);

  protected readonly chats = this.languages.section('CHATLIST');
  protected readonly members = this.languages.section('ADDMEMBERS');
  protected readonly menu = this.languages.section('HAMBURGER');
  protected readonly options = this.languages.section('POPUPOPTIONS');
  protected readonly icons = { chatbubblesOutline, ellipsisVertical, peopleOutline, personAddOutline };

  /**
   * A founder may always invite. In a private zone a leader may as well, and nobody else.
   * Elsewhere any role will do, but the member needs FULL access: a plain MEMBER with it sees the
   * button in a public zone, but not in a private one.
   */
  protected readonly canInvite = computed(() => {
    const { record, status, isFounder, isLeader } = this.zone;
    if (isFounder()) return true;
    if (record()?.zone_type === 'PRIVATE') return isLeader();
    // Null status and an empty list of roles both give false, so the button stays away until the
    // status has come.
    return !!status()?.role.length && this.me()?.access_control === 'FULL';
  });

  protected addMembers(): void {
    const zone = this.zone.record();
    if (zone) void this.invitations.openForZone(zone);
  }

  protected editMembers(): void {
    const zone = this.zone.record();
    // The page receives the whole record as it is at the tap, not just the id.
    if (zone) void this.navigation.push('AddMembersPage', { zone });
  }

  protected chatList(): void {
    const zone = this.zone.record();
    if (zone) this.actions.chat(zone);
  }

  protected async moreOptions(): Promise<void> {
    // These are the signals, not their values, so each is read when it is needed, even after the
    // popover has closed.
    const { record, status, tags } = this.zone;
    // Read once, before the wait: an edit begins with the zone for which the options were opened.
    const zone = record();
    if (!zone) return;
    // It may have got lost on the way.
    if (!status()) this.zone.loadRest();
    // The status goes along as a signal, so one that arrives late can still reach the open
    // popover. It answers 'edit', 'exit', undefined for no choice, or else the new mute value,
    // which is stored only if a status is known by then.
    const choice = await this.navigation.popover('PopupOptionsPage', { zone: zone.id, status });
    // Tags are read only now and may have come in the meantime; if they are still null, edit
    // fetches them itself.
    if (choice === 'edit') await this.actions.edit(zone, tags());
    else if (choice === 'exit') await this.zone.leave();
    else if (choice !== undefined) status.update(status => status && { ...status, mute: choice });
  }
}
