/*
 * Shows the invitation picture of a zone and, when shared, sends it with a text that names the web
 * site and both stores. The store addresses are signals read at the tap, so the text has what is
 * known by then. `zone` has to be set by whoever opens the page.
 */
import { Component, inject, input } from '@angular/core';
import { InvitationPicture } from '../../components/members/invitation-picture';
import { shareVia } from '../../device/share';
import { AppConfig } from '../../editions/app-config';
import { serverAddress } from '../../providers/api/api';
import { GlobalStore } from '../../providers/global-store';
import { closing, type Needed } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ownTexts } from '../../providers/own-texts';
import type { Zone } from '../../records/zones';

/** The invitation into a zone, which goes out with the addresses of the app. */
@Component({
  selector: 'page-broadcast-invite-zones',
  imports: [InvitationPicture],
  template: `
    <invitation-picture [picture]="zone().master_invite_attachment" (shared)="shareVia()" (closed)="close()" />
  `,
})
export class BroadcastInviteZonesPage {
  readonly zone: Needed<Zone> = input.required();
  readonly close = closing();

  private readonly overlays = inject(Overlays);
  private readonly ownTexts = ownTexts();
  private readonly store = inject(GlobalStore);

  /**
   * Bears the same name as the imported function. Without `this.` the call below means the import,
   * so the method doesn't call itself.
   */
  protected async shareVia(): Promise<void> {
    const web = serverAddress(AppConfig.websiteUrl);
    const text = `\n\nWeb: ${web}\nApple: ${this.store.ios_url()}\nAndroid:${this.store.android_url()}`;
    // The phone's own list of apps.
    const outcome = await shareVia('instagram', { text, link: web, image: this.zone().master_invite_attachment?.url });
    // Only a phone that can't share gets a message; other outcomes pass in silence.
    if (outcome === 'missing') await this.overlays.tell(this.ownTexts().no_sharing);
  }
}
