/*
 * Sends the draft of a new zone and hands the form a function that opens the zone's timeline. If
 * the answer is lost, the zone is looked for by its features, so that a second one isn't founded
 * needlessly.
 */
import { Component, inject } from '@angular/core';
import { Sending } from '../../components/writing/sending';
import { ZoneActions } from '../../components/zones/zone-actions';
import { ZoneForm } from '../../components/zones/zone-form';
import { CREATE_ZONE } from '../../components/zones/zone-form-variants';
import { ZoneApi, type ZoneDraft } from '../../providers/api/zone-api';
import { Menu } from '../../providers/menu';
import { Navigation } from '../../providers/navigation';
import type { PageHooks } from '../page-hooks';

/** Founds a zone and leads its founder there. */
@Component({
  selector: 'page-create-zone',
  imports: [ZoneForm],
  template: `<zone-form [variant]="variant" [send]="createZone" />`,
})
export class CreateZonePage implements PageHooks {
  private readonly actions = inject(ZoneActions);
  private readonly api = inject(ZoneApi);
  private readonly menu = inject(Menu);
  private readonly navigation = inject(Navigation);
  private readonly sending = new Sending();
  protected readonly variant = CREATE_ZONE;

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
  }

  protected readonly createZone = async (draft: ZoneDraft) => {
    // Taken before sending; asked afterwards, it tells whether the member is still on this page,
    // and nobody who has moved on is pulled to the new zone.
    const isHere = this.navigation.here();
    const { zone, message } = await this.sending.deliver(draft, {
      known: () => [],
      send: request_id => this.api.create(draft, request_id),
      find: () => this.findCreated(draft),
    });
    this.actions.changed(zone.id);
    return async () => {
      if (await isHere())
        void this.navigation.push('ZoneTimelinePage', { id: zone.id, created: message }, { overTab: 1 });
    };
  };

  /** After a lost answer: the zone may be there all the same. */
  private async findCreated({ name, description }: ZoneDraft) {
    // Searches the private zones alone, under the trimmed name.
    const { PRIVATE: own } = await this.api.overview(name.trim());
    for (const { zone } of own.list) {
      // A zone just founded has its founder as the single member. One of the same name with 5
      // members is passed over without reading its record.
      const isLikely = zone.name === name.trim() && zone.members_count === 1;
      // Tiles come without their descriptions.
      if (isLikely && (await this.api.zone(zone.id)).description === description) return { zone, message: '' };
    }
    return undefined;
  }
}
