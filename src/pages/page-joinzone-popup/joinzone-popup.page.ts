/*
 * Sends the typed code to the server and, when it is accepted, greets with the server's message
 * and closes with the zone's id. A refusal keeps the popup open with the reason in it, so that the
 * code can be corrected.
 */
import { Component, inject, signal } from '@angular/core';
import { messageOf } from '../../providers/api/failure';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { closing } from '../../providers/navigation';
import { spoken } from '../../providers/own-texts';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import type { Id } from '../../records/common';

/** Joins a zone by its code, or hands back that the member would rather found one. */
@Component({
  selector: 'page-joinzone-popup',
  templateUrl: './joinzone-popup.page.html',
  styleUrl: './joinzone-popup.page.css',
})
export class JoinzonePopupPage {
  readonly close = closing<{ invite: 'success'; succs_msg: string; id: Id } | 'createzone'>();

  private readonly api = inject(ZoneApi);
  private readonly languages = inject(LanguagesProvider);
  private readonly overlays = inject(Overlays);
  protected readonly labels = this.languages.section('JOINZONEPOPUP');
  protected readonly texts = spoken({ english: 'Enter zone invite code', hindi: 'ज़ोन का इनवाइट कोड लिखें' });
  protected readonly inviteCode = signal('');
  protected readonly errorMessage = signal('');

  protected readonly joinZone = once(async () => {
    // An empty code sends nothing and shows no error.
    if (!this.inviteCode()) return;
    try {
      const joining = () => this.api.joinByCode(this.inviteCode());
      const { message, zone } = await this.overlays.during(this.labels()['loading'], joining);
      // Not awaited, so the popup closes without waiting for the toast.
      void this.overlays.toast(message);
      await this.close({ invite: 'success', succs_msg: message, id: zone.id });
    } catch (error) {
      // A failure that carries no text of its own falls back to the words for a lost connection,
      // so the member never faces an empty error.
      this.errorMessage.set(messageOf(error) || this.languages.noInternet().reconnect);
    }
  });
}
