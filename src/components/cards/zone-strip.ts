/*
 * Shows a zone's name on a button and, when tapped, either pushes the zone's timeline page or
 * tells the member that the zone is gone. The choice rests on the zone's deletion mark together
 * with the page's variant, which CardPage supplies along with the labels. Neither the push nor the
 * message is waited for.
 */
import { Component, inject, input } from '@angular/core';
import { globeOutline, peopleOutline } from 'ionicons/icons';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import type { StoryZone } from '../../records/card';
import { Icon } from '../layout/icon';
import { CardPage } from './card-page';

/** The tab behind a card that leads to its zone. */
@Component({
  selector: 'zone-strip',
  imports: [Icon],
  template: `
    <button type="button" (click)="zonesTimeline()">
      @if (zone().zone_type === 'PUBLIC') {
        <app-icon [icon]="globeOutline" aria-hidden="true" />
      }
      <app-icon [icon]="peopleOutline" aria-hidden="true" />
      <strong class="one-line" dir="auto">{{ zone().name }}</strong>
      <em>({{ label('tap_to_open') }})</em>
    </button>
  `,
  styleUrl: './zone-strip.css',
})
export class ZoneStrip {
  readonly zone = input.required<StoryZone>();

  private readonly variant = inject(CardPage).variant;
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  protected readonly label = inject(CardPage).label;
  protected readonly globeOutline = globeOutline;
  protected readonly peopleOutline = peopleOutline;

  protected zonesTimeline(): void {
    // Both conditions must hold for the message. A zone with deleted_at set under another
    // deletedZone setting is pushed like a living one, with its id.
    if (this.zone().deleted_at && this.variant.deletedZone === 'alert') {
      void this.overlays.tell(this.label('zone_no_longer'), { ok: this.label('OK') });
    } else {
      void this.navigation.push('ZoneTimelinePage', { id: this.zone().id });
    }
  }
}
