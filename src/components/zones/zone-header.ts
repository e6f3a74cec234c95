import { Component, computed, ElementRef, inject, viewChild } from '@angular/core';
import { alertCircle, videocamOutline } from 'ionicons/icons';
import { LanguagesProvider } from '../../providers/languages';
import { ownTexts, spoken } from '../../providers/own-texts';
import { expiresSoon, expiryDate } from '../../text/zone-dates';
import { CardText } from '../writing/card-text';
import { Icon } from '../layout/icon';
import { StandIn } from '../layout/stand-in';
import { Meetings } from './meetings';
import { OpenZone } from './open-zone';

const LONG = 130;

/** The zone on its own page: cover, name, what it is for, and until when it lasts. */
@Component({
  selector: 'zone-header',
  imports: [CardText, Icon, StandIn],
  templateUrl: './zone-header.html',
  styleUrl: './zone-header.css',
  host: { class: 'card' },
})
export class ZoneHeader {
  private readonly zone = inject(OpenZone);
  protected readonly meetings = inject(Meetings);
  protected readonly meetingLabels = inject(LanguagesProvider).section('POPUPVIDEOCALL');
  protected readonly labels = inject(LanguagesProvider).section('ZONETIMELINE');
  protected readonly icons = { alertCircle, videocamOutline };
  protected readonly ownTexts = ownTexts();
  protected readonly texts = spoken({
    english: { more: 'Read more >>', less: '<<Read less' },
    hindi: { more: 'और पढ़ें >>', less: '<<कम दिखाएँ' },
  });
  protected readonly noCover = 'assets/images/add_pic.svg';

  protected readonly record = this.zone.record;
  protected readonly isOpen = this.zone.isDescriptionOpen;
  protected readonly isLong = computed(() => (this.record()?.description.length ?? 0) > LONG);
  /** Founders see how far their request for more members has come. */
  protected readonly approval = computed(() => this.zone.isFounder() && this.record()?.approval_status);
  protected readonly expiry = computed(() => {
    const end = this.record()?.expires_at;
    return end && { date: expiryDate(end), isNear: expiresSoon(end) };
  });
  private readonly description = viewChild<CardText, ElementRef<HTMLElement>>(CardText, { read: ElementRef });

  protected startVideoCall(): void {
    const zone = this.record();
    if (zone) void this.meetings.start(zone);
  }

  /** A tap on the text opens it, too, also a short one of which some is hidden. One on a link does nothing else. */
  protected toggle({ target }: Event): void {
    if ((target as Element).closest('a')) return;
    const text = this.description()?.nativeElement;
    const isCut = !!text && text.scrollHeight > text.clientHeight;
    if (this.isOpen() || this.isLong() || isCut) this.isOpen.update(open => !open);
  }
}
