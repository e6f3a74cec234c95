/*
 * Shows the invitation picture from the member's profile and passes a tap on sharing to a popover.
 * The profile is a signal that may be empty; the picture is then null.
 */
import { Component, inject } from '@angular/core';
import { InvitationPicture } from '../../components/members/invitation-picture';
import { closing, Navigation } from '../../providers/navigation';
import { ProfileService } from '../../providers/profile';

/** The member's own invitation into the community. */
@Component({
  selector: 'page-broadcast-invite-personal',
  imports: [InvitationPicture],
  template: `
    <invitation-picture [picture]="me()?.master_invite_attachment ?? null" (shared)="shareVia()" (closed)="close()" />
  `,
})
export class BroadcastInvitePersonalPage {
  readonly close = closing();
  private readonly navigation = inject(Navigation);
  protected readonly me = inject(ProfileService).me;

  protected shareVia(): void {
    // The profile is read at the tap, so the popover gets its latest state.
    void this.navigation.popover('SharePopupPage', { invite: true, user_details: this.me() });
  }
}
