/*
 * Shows a zone and carries out the joining itself, with a notice over the page while the request
 * runs. Both outcomes close the popup, each with its own word, and only then does a toast tell the
 * result. The opener therefore needs to act on the word alone and has no message to show.
 */
import { Component, inject, input } from '@angular/core';
import { closeOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { StandIn } from '../../components/layout/stand-in';
import { controlNames } from '../../providers/control-names';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { closing, type Needed } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { ownTexts, spoken } from '../../providers/own-texts';
import { ProfileService } from '../../providers/profile';
import type { Zone } from '../../records/zones';

/** Shows a public zone to somebody who isn't a member yet, and lets them join. */
@Component({
  selector: 'page-popup-zone-confirmation',
  imports: [Icon, StandIn],
  templateUrl: './popup-zone-confirmation.page.html',
  styleUrl: './popup-zone-confirmation.page.css',
})
export class PopupZoneConfirmationPage {
  readonly zone: Needed<Zone> = input.required();
  /**
   * Only 'success' means that the member has joined; 'cancelled' is also what a failed request
   * hands back.
   */
  readonly close = closing<'success' | 'cancelled' | 'close'>();

  private readonly api = inject(ZoneApi);
  private readonly overlays = inject(Overlays);
  protected readonly names = controlNames();
  protected readonly ownTexts = ownTexts();
  protected readonly isMasked = inject(ProfileService).isMasked;
  protected readonly ownName = spoken({
    english: 'Members will see your own name',
    hindi: 'सदस्यों को आपका असली नाम दिखेगा',
  });
  protected readonly labels = inject(LanguagesProvider).section('ZONECONFIRMATION');
  protected readonly closeOutline = closeOutline;
  protected readonly noPicture = 'assets/images/add_pic.svg';

  protected readonly joinZone = once(async () => {
    try {
      // The API's answer is the text for the toast, so it is kept until the popup has closed.
      const message = await this.overlays.during(this.labels()['loading'], () => this.api.join(this.zone().id));
      // Awaited, so that the toast starts only after the closing is done.
      await this.close('success');
      void this.overlays.toast(message);
    } catch (error) {
      // Unlike a form that stays open for another try, this popup goes on failure too. To try
      // again, the member has to open it anew.
      await this.close('cancelled');
      void this.overlays.toastFailure(error);
    }
  });
}
