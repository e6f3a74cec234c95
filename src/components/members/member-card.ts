import { Component, computed, inject, input, output } from '@angular/core';
import { controlNames } from '../../providers/control-names';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { personName } from '../../providers/persons';
import { RoleLabels } from '../../providers/role-labels';
import type { ImageRef } from '../../records/common';
import type { MemberProfile, OthersProfile } from '../../records/members';
import { getMemberSinceOnCard } from '../../text/ages';
import type { SharedLabels } from '../../text/labels';
import { ChatButton } from '../chat/chat-button';
import { PersonPicture } from '../layout/person-picture';
import { shownFields } from '../membership/field-rules';
import { genderText } from './gender-text';
import { memberLines } from './member-lines';
import type { ProfileVariant } from './profile-variants';

/** Who a member is. What is marked `under` stands below the picture, `about` beside it, everything else below them. */
@Component({
  selector: 'member-card',
  imports: [ChatButton, PersonPicture],
  templateUrl: './member-card.html',
  styleUrl: './member-card.css',
  host: { class: 'card', '[class.capitals]': 'variant().capitals' },
})
export class MemberCard {
  readonly member = input.required<MemberProfile | OthersProfile>();
  readonly variant = input.required<ProfileVariant>();
  readonly labels = input.required<SharedLabels<'PROFILEUSER' | 'YOURPROFILE'>>();
  readonly picture = input<ImageRef>();
  /** A card without a picture may have a way to one. */
  readonly canTapPicture = input(false);
  /** What the member is changing: the picture, or everything, in a form that stands in place of the lines. */
  readonly edited = input<'picture' | 'all' | null>(null);
  /** Left out where nobody could be blocked or spoken to. */
  readonly isBlocked = input<boolean | null>(null);
  readonly viewImage = output();
  readonly block = output<boolean>();

  private readonly roleLabels = inject(RoleLabels);
  private readonly store = inject(GlobalStore);
  private readonly genders = inject(LanguagesProvider).section('MEMBERSHIP');
  protected readonly nameOf = personName();
  protected readonly names = controlNames();

  /** Missing on a mask, where it could tell who wears it. */
  protected readonly since = computed(() =>
    this.member().user_mode === 'NORMAL' ? getMemberSinceOnCard(this.member().member_since) : null,
  );
  protected readonly lines = computed(() => {
    const member = this.member();
    return memberLines(member, shownFields(member.membership_role, this.roleLabels.labels()), {
      isOwn: this.variant().isOwn,
      showsExtraFields: this.store.show_extra_fields(),
      gender: genderText(member.gender, this.genders()),
    });
  });
}
