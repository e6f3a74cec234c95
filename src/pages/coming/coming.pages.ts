import { Component, input } from '@angular/core';
import { ComingPage } from '../../components/layout/coming-page';
import { closing, type Needed } from '../../providers/navigation';
import type { Id } from '../../records/common';
import type { HashtagEntry } from '../../records/hashtags';
import type { Zone } from '../../records/zones';

@Component({
  selector: 'page-your-profile',
  imports: [ComingPage],
  template: `<coming-page title="Profile" text="The membership card with its #tags and cards will stand here." />`,
})
export class YourProfilePage {
  readonly id = input('');
  /** Asks to correct the date of birth. */
  readonly reset_dob = input(false);
}

@Component({
  selector: 'page-profile-user',
  imports: [ComingPage],
  template: `<coming-page title="Profile" text="This member's membership card and cards will stand here." />`,
})
export class ProfileUserPage {
  readonly id: Needed<Id> = input.required();
}

@Component({
  selector: 'page-follow-hash-tags',
  imports: [ComingPage],
  template: `<coming-page title="#Tags" text="The #tags that you follow will stand here." />`,
})
export class FollowHashTagsPage {}

@Component({
  selector: 'page-email-invitations',
  imports: [ComingPage],
  template: `<coming-page title="Invitations" text="You will invite people by e-mail from here." />`,
})
export class EmailInvitationsPage {
  /** Into this zone; without one into the community. */
  readonly zone = input<Zone | null>(null);
}

@Component({
  selector: 'page-invite-members',
  imports: [ComingPage],
  template: `<coming-page title="Invitations" text="You will invite members into your zone from here." />`,
})
export class InviteMembersPage {
  readonly zone: Needed<Zone> = input.required();
}

@Component({
  selector: 'page-large-group-contact',
  imports: [ComingPage],
  template: `<coming-page title="Larger group" text="You will ask for help with a larger group from here." />`,
})
export class LargeGroupContactPage {
  readonly zone: Needed<Zone> = input.required();
}

@Component({
  selector: 'page-popup-tag-which-interest-area',
  template: `<p class="popover-title">You will put this #tag into a category here.</p>`,
})
export class PopupTagWhichInterestAreaPage {
  readonly tag: Needed<HashtagEntry> = input.required();
  readonly close = closing<'open' | 'close'>();
}

@Component({
  selector: 'page-invite-popup',
  template: `<p class="popover-title">You will invite people from here.</p>`,
})
export class InvitePopupPage {
  /** Into this zone; without one into the community. */
  readonly zone = input<Zone | null>(null);
  readonly close = closing<'emailInvite' | 'extngUserInvite' | 'largeGroup' | 'close'>();
}
