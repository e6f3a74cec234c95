/*
 * Takes a free text and sends it together with the zone and the member's contact details. An empty
 * text is marked as missed and goes nowhere. After a success the server's message is shown, and
 * confirming it closes the page; after a failure the page stays with the text still in it.
 */
import { Component, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/layout/page-header';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { closing, type Needed } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { sentOnce } from '../../providers/sent-once';
import type { Zone } from '../../records/zones';

/** Asks those who run the community to help with bringing many people into a zone. */
@Component({
  selector: 'page-large-group-contact',
  imports: [IonContent, PageHeader],
  templateUrl: './large-group-contact.page.html',
  styleUrl: './large-group-contact.page.css',
})
export class LargeGroupContactPage {
  readonly zone: Needed<Zone> = input.required();

  private readonly api = inject(ZoneApi);
  private readonly overlays = inject(Overlays);
  private readonly close = closing();
  private readonly sentOnce = sentOnce();
  private readonly profile = inject(ProfileService);
  protected readonly me = this.profile.me;
  protected readonly isMasked = this.profile.isMasked;
  protected readonly labels = inject(LanguagesProvider).section('LARGEGROUP');

  protected readonly feedback = signal('');
  /** Nothing is wrong with an empty text that nobody has begun or sent. */
  protected readonly isMissed = signal(false);

  protected type(text: string): void {
    // Erasing everything again counts as missed at once, without waiting for a submit.
    this.feedback.set(text);
    this.isMissed.set(!text);
  }

  protected readonly submit = once(async () => {
    // Read once, so that the text that was checked is also the one sent, even if typing goes on
    // meanwhile.
    const feedback = this.feedback();
    this.isMissed.set(!feedback);
    if (!feedback) return;
    // Without a profile both become empty strings, and the request still goes out.
    const { name = '', email = '' } = this.me() ?? {};
    // An address would tell whose mask it is.
    const contact = { name, email: this.isMasked() ? '' : email };
    // The id comes from sentOnce, which is given the text next to this function.
    const send = (id: string) => this.api.contactForGroup(this.zone(), contact, feedback, id);
    const ok = this.labels()['OK'] || 'OK';
    let message: string;
    try {
      message = await this.sentOnce({ feedback }, send);
    } catch (error) {
      return this.overlays.tellFailure(error, { ok });
    }
    // Tapping outside also ends the question, but only 'ok' leaves the page.
    if ((await this.overlays.ask({ message, buttons: { ok }, closesOutside: true })) === 'ok') await this.close();
  });
}
