/*
 * Collects e-mail addresses in a growing row of fields and sends the invitations for the community
 * or for a given zone. Typing, removing and checking all go through the one signal of rows, whose
 * keys tie a field to its row. A private zone has a member limit: it is checked while typing, and
 * the server's answer may bring it up as well. Both ways end in the same dialog, which can lead on
 * to a request for more room.
 */
import { Component, computed, type ElementRef, inject, input, type OnInit, signal, viewChildren } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { arrowUp, closeOutline } from 'ionicons/icons';
import { ConfirmFoot } from '../../components/layout/confirm-foot';
import { focusNext } from '../../components/layout/focus-next';
import { Icon } from '../../components/layout/icon';
import { PageHeader } from '../../components/layout/page-header';
import { isLimitMessage, MemberLimit } from '../../components/members/member-limit';
import { messageOf } from '../../providers/api/failure';
import { MemberApi } from '../../providers/api/member-api';
import { ZoneApi } from '../../providers/api/zone-api';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { closing, Navigation } from '../../providers/navigation';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { sentOnce } from '../../providers/sent-once';
import type { Zone, ZoneStatus } from '../../records/zones';
import { isEmail } from '../../text/identifier';
import { addressesIn, type AddressRow, checked, emptyRow, retype } from './address-rows';

/** Invites people by their e-mail addresses, into the community or into one of its zones. */
@Component({
  selector: 'page-email-invitations',
  imports: [ConfirmFoot, Icon, IonContent, PageHeader],
  templateUrl: './email-invitations.page.html',
  styleUrl: './email-invitations.page.css',
})
export class EmailInvitationsPage implements OnInit {
  /** Into this zone; without one into the community. */
  readonly zone = input<Zone | null>(null);

  private readonly limit = inject(MemberLimit);
  private readonly members = inject(MemberApi);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly zones = inject(ZoneApi);
  private readonly close = closing();
  private readonly sentOnce = sentOnce();
  private readonly focusNext = focusNext();
  /**
   * In the order of the fields on the page, so that a row's index finds its input.
   */
  private readonly fields = viewChildren<ElementRef<HTMLInputElement>>('email');
  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('EMAILINVITATIONS');
  protected readonly icons = { arrowUp, closeOutline };

  /**
   * Stays null for the community, and for a zone until its status has come or if reading it fails.
   */
  private readonly memberInfo = signal<ZoneStatus | null>(null);
  protected readonly inputs = signal<readonly AddressRow[]>([emptyRow()]);
  protected readonly isBegun = computed(() => this.inputs().some(row => row.isBegun));

  ngOnInit(): void {
    void this.isMember();
  }

  protected inputWatch(key: number, text: string): void {
    // Counted before and after the change, so that just an added address can raise the limit.
    // Typing on in the same field leaves the count as it is and doesn't repeat the message.
    const before = addressesIn(this.inputs()).length;
    this.inputs.update(rows => retype(rows, key, text));
    const zone = this.zone();
    const invited = addressesIn(this.inputs()).length;
    if (zone?.zone_type !== 'PRIVATE' || invited <= before) return;
    // With 48 members and a limit of 50, two addresses fit; the third makes 51 and brings the
    // message.
    if (zone.members_count + invited > zone.member_limit) void this.tellLimit(zone);
  }

  protected goOn(index: number): void {
    // Behind the last field there is none, and the focus stays where it is.
    this.fields()
      .at(index + 1)
      ?.nativeElement.focus();
  }

  protected removeId(key: number): void {
    // After the removal this index belongs to the row that has moved up. If the last row went, the
    // focus goes to the one that is last now.
    const at = this.inputs().findIndex(row => row.key === key);
    this.inputs.update(rows => rows.toSpliced(at, 1));
    this.focusNext(() => (this.fields().at(at) ?? this.fields().at(-1))?.nativeElement);
  }

  protected readonly invite = once(async () => {
    this.inputs.update(checked);
    // The wrong rows are marked by then, and nothing has been sent. An empty field that was never
    // begun doesn't stand in the way.
    if (this.inputs().some(row => row.isWrong)) return;
    const emails = addressesIn(this.inputs());
    const zone = this.zone();
    // The id comes from sentOnce and goes along with the request on both ways.
    const send = (id: string) => (zone ? this.zones.invite(zone.id, { emails }, id) : this.members.invite(emails, id));
    let message: string;
    try {
      message = await this.overlays.during(this.labels()['sending_invites'], () => this.sentOnce(emails, send));
    } catch (error) {
      const words = messageOf(error);
      // A full zone gets the limit dialog with the server's own words, which also clears the
      // fields. After other failures the addresses stay for another attempt.
      return zone && isLimitMessage(words) ? this.tellLimit(zone, words) : this.overlays.tellFailure(error);
    }
    // Cleared as soon as the invitations are out, before the member has closed the message.
    this.resetVariables();
    await this.overlays.tell(message, { ok: zone ? this.labels()['okay'] : undefined });
    await this.close();
  });

  private resetVariables(): void {
    this.inputs.set([emptyRow()]);
  }

  /** Whoever may, asks for room for those who were typed. */
  private readonly tellLimit = once(async (zone: Zone, words?: string) => {
    // Often the last one has only just been begun.
    const users = addressesIn(this.inputs())
      .filter(isEmail)
      .map(email => ({ email }));
    // The users were gathered before this wait and before the reset below, which would leave none
    // to ask for. Half-typed addresses are left out of them.
    const asks = await this.limit.tell(zone, this.memberInfo(), this.labels(), words);
    this.resetVariables();
    if (asks) void this.navigation.popover('PopupSendApprovalPage', { zone, users }, { closesOutside: false });
  });

  private async isMember(): Promise<void> {
    const zone = this.zone();
    // Without a zone there is no status to ask for.
    if (!zone) return;
    try {
      this.memberInfo.set(await this.zones.status(zone.id));
    } catch (error) {
      await this.overlays.tellFailure(error);
    }
  }
}
