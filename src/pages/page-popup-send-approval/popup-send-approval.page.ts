/*
 * Collects a date and a reason, then sends them with the zone and the persons it has no room for
 * as one request for approval. The date comes from a picker opened on top of this popup, the
 * reason from a signal. Sending checks both first; success closes the popup, while a failure
 * leaves it open with everything filled in.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { calendarOutline, closeOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { ZoneApi } from '../../providers/api/zone-api';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { closing, Navigation, type Needed } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { sentOnce } from '../../providers/sent-once';
import type { Zone } from '../../records/zones';
import { dateIn, writtenDate } from '../../text/times';

/** More room is given for some days at least, and for a year at most. */
const SHORTEST_DAYS = 3;
const LONGEST_DAYS = 365;

/** Asks those who run the community for more room in a zone. */
@Component({
  selector: 'page-popup-send-approval',
  imports: [Icon],
  templateUrl: './popup-send-approval.page.html',
  styleUrl: './popup-send-approval.page.css',
})
export class PopupSendApprovalPage {
  readonly zone: Needed<Zone> = input.required();
  /** For whom the zone has no room. */
  readonly users = input<readonly { email?: string }[]>([]);

  private readonly api = inject(ZoneApi);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly sentOnce = sentOnce();
  protected readonly close = closing();
  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('POPUPSENDAPPROVAL');
  protected readonly icons = { calendarOutline, closeOutline };

  protected readonly until = signal('');
  /**
   * The language is read from the page and isn't a signal, so a change of language alone doesn't
   * renew this text.
   */
  protected readonly writtenUntil = computed(() => writtenDate(this.until(), document.documentElement.lang));
  /** Null until the member begins it. */
  protected readonly business_justification = signal<string | null>(null);
  /**
   * Set by the first try to send and never reset, so it tells a form not yet tried from one found
   * incomplete.
   */
  protected readonly submitAttempt = signal(false);
  protected readonly isFilled = computed(() => !!this.until() && !!this.business_justification());

  protected async chooseDate(): Promise<void> {
    const min = dateIn(SHORTEST_DAYS);
    // The picker opens at the date chosen before, or at the earliest one allowed when there is
    // none yet.
    const params = { title: this.labels()['until'], value: this.until() || min, min, max: dateIn(LONGEST_DAYS) };
    const date = await this.navigation.modal('DatePicker', params);
    // A picker closed without a date leaves the earlier choice as it was.
    if (date) this.until.set(date);
  }

  protected readonly send = once(async () => {
    this.submitAttempt.set(true);
    if (!this.isFilled()) return;
    const business_justification = this.business_justification()!;
    // Persons without an email drop out, because flatMap adds nothing for an empty list.
    const users = this.users().flatMap(({ email }) => email ?? []);
    const request = { until: this.until(), business_justification, zone_id: this.zone().id, users };
    let message: string;
    try {
      // The id comes from sentOnce and has to go along with the request it was given for.
      message = await this.sentOnce(request, id => this.api.requestApproval(request, id));
    } catch (error) {
      // Returns before the closing below, so the member can try again without filling anything in
      // anew.
      return this.overlays.toastFailure(error, { position: 'top' });
    }
    // Not awaited, so the popup needn't wait for the toast before it closes.
    void this.overlays.toast(message, { position: 'top' });
    await this.close();
  });
}
