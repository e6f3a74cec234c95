import { Component, input } from '@angular/core';
import { ComingPage } from '../../components/layout/coming-page';
import { closing, type Needed } from '../../providers/navigation';
import type { Id } from '../../records/common';
import type { HashtagEntry } from '../../records/hashtags';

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
  selector: 'page-popup-tag-which-interest-area',
  template: `<p class="popover-title">You will put this #tag into a category here.</p>`,
})
export class PopupTagWhichInterestAreaPage {
  readonly tag: Needed<HashtagEntry> = input.required();
  readonly close = closing<'open' | 'close'>();
}
