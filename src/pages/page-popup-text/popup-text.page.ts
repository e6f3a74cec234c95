/*
 * Lets somebody tick the roles of a zone member and hands back the ticked ones. The ticks start
 * from the member's present roles and live only in this popup: the member passed in isn't changed,
 * and saving is left to the opener.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { checkmark } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { LanguagesProvider } from '../../providers/languages';
import { closing, type Needed } from '../../providers/navigation';
import type { Role, ZoneMember } from '../../records/zones';

/**
 * The order here is also the order of the roles handed back. A role not listed can't be ticked and
 * is missing from the answer, even if the member has it.
 */
const ROLES = [
  { role: 'FOUNDER', label: 'founder' },
  { role: 'LEADER', label: 'leader' },
] as const;

/** Asks which roles somebody has in a zone, besides being a member. */
@Component({
  selector: 'page-popup-text',
  imports: [Icon],
  templateUrl: './popup-text.page.html',
  styleUrl: './popup-text.page.css',
})
export class PopupTextPage {
  readonly member: Needed<ZoneMember> = input.required();
  /** The ticked ones; nothing when the member changed their mind. */
  readonly close = closing<Role[]>();

  protected readonly labels = inject(LanguagesProvider).section('POPUPROLEUPDATE');
  protected readonly checkmark = checkmark;
  /**
   * Can be changed by ticking, yet starts afresh when another member is passed in, which drops the
   * ticks made so far.
   */
  protected readonly roles = linkedSignal(() =>
    ROLES.map(entry => ({ ...entry, checked: this.member().role.includes(entry.role) })),
  );

  protected selectMember(role: Role): void {
    this.roles.update(roles => roles.map(one => (one.role === role ? { ...one, checked: !one.checked } : one)));
  }

  /**
   * With no tick this hands back an empty list, which means no such role and differs from
   * undefined.
   */
  protected submit(): void {
    const ticked = this.roles().filter(({ checked }) => checked);
    void this.close(ticked.map(({ role }) => role));
  }
}
