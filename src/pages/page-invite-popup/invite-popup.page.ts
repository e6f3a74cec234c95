/*
 * Offers the ways to invite somebody and closes with a word that names the chosen one; the
 * inviting itself happens elsewhere. Whether a zone was handed in decides how the choice is worded
 * for analytics. Sharing goes another way: it opens a further popover and leaves this one
 * standing.
 */
import { Component, computed, inject, input } from '@angular/core';
import { closeOutline, mailOutline, personAddOutline, shareSocialOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { Analytics } from '../../providers/analytics';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { closing, Navigation } from '../../providers/navigation';
import { ProfileService } from '../../providers/profile';
import type { Zone } from '../../records/zones';

/** In which way somebody is to be invited. */
@Component({
  selector: 'page-invite-popup',
  imports: [Icon, SafeHtmlPipe],
  templateUrl: './invite-popup.page.html',
  styleUrl: './invite-popup.page.css',
})
export class InvitePopupPage {
  /** Into this zone; without one into the community. */
  readonly zone = input<Zone | null>(null);
  readonly close = closing<'emailInvite' | 'extngUserInvite' | 'largeGroup' | 'close'>();

  private readonly analytics = inject(Analytics);
  private readonly me = inject(ProfileService).me;
  private readonly navigation = inject(Navigation);
  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('INVITEPOPUP');
  protected readonly icons = { closeOutline, mailOutline, personAddOutline, shareSocialOutline };
  /**
   * False without a zone as well, since the optional chain then gives undefined.
   */
  protected readonly isPrivate = computed(() => this.zone()?.zone_type === 'PRIVATE');

  protected inviteViaEmail(): void {
    // Tracked before closing, while the zone and the member can still be read here.
    this.report(this.zone() ? 'Inviting to zone via email' : 'Inviting to app via email');
    void this.close('emailInvite');
  }

  protected inviteExstngUsers(): void {
    this.report('Inviting to zone via app');
    void this.close('extngUserInvite');
  }

  /** The ways out of the community open above these, which stay for another try. */
  protected shareVia(): void {
    // Not awaited, because nothing here depends on how the sharing ends.
    void this.navigation.popover('SharePopupPage', { invite: true, user_details: this.me() });
  }

  /**
   * For member 12 and a zone named Garden, inviting members gives "Inviting to zone via app - 12 -
   * zone name: Garden". Without a zone the last part is dropped, and without a profile the id
   * stays empty.
   */
  private report(what: string): void {
    const zone = this.zone();
    this.analytics.track(`${what} - ${this.me()?.id ?? ''}${zone ? ` - zone name: ${zone.name}` : ''}`);
  }
}
