/*
 * Draws one member as a row whose variant decides which facts stand in the second and third line.
 * Both lines go through the same helper, which hands factLine the member, the wanted facts and the
 * fields that the member's role makes visible.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { checkmark } from 'ionicons/icons';
import { personName } from '../../providers/persons';
import { RoleLabels } from '../../providers/role-labels';
import { isOn } from '../../records/common';
import type { MemberSummary } from '../../records/members';
import { Icon } from '../layout/icon';
import { PersonPicture } from '../layout/person-picture';
import { shownFields } from '../membership/field-rules';
import { factLine, type RowVariant } from './row-variants';

/** A member in a list. What is marked `start` stands before the picture, everything else at the row's end. */
@Component({
  selector: 'member-row',
  imports: [Icon, PersonPicture],
  templateUrl: './member-row.html',
  styleUrl: './member-row.css',
  host: { '[class.capitals]': 'variant().capitals' },
})
export class MemberRow {
  readonly member = input.required<MemberSummary>();
  readonly variant = input.required<RowVariant>();
  readonly picked = input(false);
  readonly tapped = output();

  private readonly roleLabels = inject(RoleLabels);
  private readonly nameOf = personName();
  protected readonly checkmark = checkmark;

  protected readonly picks = computed(() => this.variant().tap === 'picks');
  protected readonly name = computed(() => this.nameOf(this.member().name));
  protected readonly second = computed(() => this.line(this.variant().second));
  protected readonly third = computed(() => this.line(this.variant().third));
  /**
   * Undefined means that the variant doesn't ask about roles; an empty set means that it does and
   * the role shows nothing. The two must stay apart. With designation and location at visible 1
   * and age at 0, the set holds the first two keys.
   */
  private readonly shown = computed(() => {
    if (!this.variant().byRole) return undefined;
    const fields = shownFields(this.member().membership_role, this.roleLabels.labels());
    return new Set(fields.filter(({ visible }) => isOn(visible)).map(({ key }) => key));
  });

  private line(facts: RowVariant['second']): string {
    return factLine(this.member(), facts, this.shown());
  }
}
