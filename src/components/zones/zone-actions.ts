import { inject, Injectable } from '@angular/core';
import { ZoneApi } from '../../providers/api/zone-api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import type { Id } from '../../records/common';
import type { ZoneHashtag } from '../../records/hashtags';
import type { Zone, ZoneOverviewItem } from '../../records/zones';

/** What can be done with a zone from more than one page. */
@Injectable({ providedIn: 'root' })
export class ZoneActions {
  private readonly api = inject(ZoneApi);
  private readonly labels = inject(LanguagesProvider).section('ZONETIMELINE');
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly store = inject(GlobalStore);

  /**
   * Opens what a tile shows. An umbrella leads to all public zones, unless that is where the tile stands. Who isn't a member of a
   * public zone yet is asked to join it first.
   */
  async open({ zone, is_member }: ZoneOverviewItem, isAmongAll = false): Promise<void> {
    const isPublic = zone.zone_type === 'PUBLIC';
    if (isPublic && zone.zone_meta_type === 'COLLECTIVE_PARENT' && !isAmongAll) {
      void this.navigation.push('PublicZonesPage');
      return;
    }
    if (isPublic && !is_member) {
      if ((await this.navigation.popover('PopupZoneConfirmationPage', { zone })) !== 'success') return;
      this.changed(zone.id);
    }
    void this.navigation.push('ZoneTimelinePage', { id: zone.id });
  }

  chat({ id: zoneId, name: zonename, image, zone_websocket_channel }: Zone): void {
    const zoneImage = image?.url ?? '';
    void this.navigation.push('ChatStreamAllPage', { zoneId, zonename, zoneImage, zone_websocket_channel });
  }

  /** The form begins with the zone's tags, and waits for those that haven't come yet. */
  async edit(zone: Zone, tags: readonly ZoneHashtag[] | null): Promise<void> {
    const isAwaited = this.navigation.awaited();
    try {
      tags ??= await this.overlays.unlessQuick(this.labels()['loading'], this.api.hashtags(zone.id));
    } catch (error) {
      return this.overlays.tellFailure(error);
    }
    if (await isAwaited()) void this.navigation.push('EditZonePage', { zone, tags });
  }

  async leave({ id }: Zone): Promise<void> {
    const { loading, alert: title, OK: ok } = this.labels();
    const isHere = this.navigation.here();
    let message: string;
    try {
      message = await this.overlays.during(loading, () => this.api.leave(id));
    } catch (error) {
      return this.overlays.tellFailure(error, { title, ok });
    }
    this.changed(id);
    if (await isHere()) await this.navigation.setRoot('TabsPage', { selectedTab: 1 });
    if (message) await this.overlays.tell(message, { title, ok });
  }

  /** Lists and pages that show the zone, or its cards, read themselves afresh when they appear again. */
  changed(id: Id): void {
    this.store.isZoneEdited.set(id);
  }
}
