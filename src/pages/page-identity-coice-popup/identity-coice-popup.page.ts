/*
 * Lets a new member pick a role from a list in a popover and closes with that choice. The roles
 * are computed from two sources, so they change by themselves when the community's own arrive.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { checkmark, chevronDown } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { closing, Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { RoleLabels } from '../../providers/role-labels';
import type { LabelsConfig, MembershipRole } from '../../records/settings';

/**
 * `role` is missing if none was chosen, `keys` if the community has no roles of its own.
 */
interface RoleChoice {
  role?: string;
  keys?: LabelsConfig['fields'];
}

/** A new member says in which role they join. */
@Component({
  selector: 'page-identity-coice-popup',
  imports: [Icon, SafeHtmlPipe],
  templateUrl: './identity-coice-popup.page.html',
  styleUrl: './identity-coice-popup.page.css',
})
export class IdentityCoicePopupPage {
  readonly close = closing<RoleChoice>();

  private readonly roleLabels = inject(RoleLabels);
  private readonly navigation = inject(Navigation);
  protected readonly labels = inject(LanguagesProvider).section('ROLESELECTIONPOPUP');

  protected readonly names = controlNames();
  protected readonly icons = { checkmark, chevronDown };
  protected readonly selectedRole = signal('');

  /** The labels bring a list of their own, which serves until the community's roles have come. */
  protected readonly roles = computed<MembershipRole[]>(() => {
    const { roles } = this.roleLabels.labels();
    // The cast is needed because labels are typed as texts, while this one holds a list. The empty
    // array keeps `find` and `length` working without it.
    return roles.length ? roles : (this.labels()['dropdown_options'] as unknown as MembershipRole[]) || [];
  });
  /**
   * Looked up anew when the list changes: a value that the community's roles lack is no longer a
   * choice.
   */
  protected readonly role = computed(() => this.roles().find(({ value }) => value === this.selectedRole()));

  constructor() {
    void this.roleLabels.load();
  }

  protected readonly choose = once(async () => {
    // A second try before the popover opens, which would otherwise have nothing to offer.
    if (!this.roles().length) await this.roleLabels.load();
    const title = this.labels()['i_am'];
    const params = { title, choices: this.roles(), chosen: this.selectedRole() };
    const chosen = await this.navigation.popover('ChoiceList', params);
    // Closing the list without a choice keeps the former one.
    if (chosen) this.selectedRole.set(chosen);
  });

  protected submit(): void {
    const role = this.role()?.value;
    const { roles, fields } = this.roleLabels.labels();
    void this.close({ role, keys: roles.length ? fields : undefined });
  }
}
