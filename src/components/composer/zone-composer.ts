import { inject, type Signal } from '@angular/core';
import { ZoneApi } from '../../providers/api/zone-api';
import { GlobalStore } from '../../providers/global-store';
import type { Id } from '../../records/common';
import type { ZoneHashtag } from '../../records/hashtags';
import type { Zone, ZoneChoice } from '../../records/zones';
import type { CardPage } from '../cards/card-page';
import { Composer } from './composer';
import { ZONE_COMPOSER } from './composer-variants';

/** What a zone's page knows of its zone. */
export interface ZoneOfPage {
  readonly id: Signal<Id>;
  readonly record: Signal<Zone | null>;
  readonly tags: Signal<readonly ZoneHashtag[] | null>;
  /** The page shows another zone from now on. */
  move(id: Id): void;
}

/** Cards written on a zone's page go into that zone, unless the member picks another: then the page follows them there. */
export class ZoneComposer extends Composer {
  readonly variant = ZONE_COMPOSER;

  private readonly api = inject(ZoneApi);
  private readonly store = inject(GlobalStore);
  private readonly zone: ZoneOfPage;

  constructor(page: CardPage, zone: ZoneOfPage) {
    super(page);
    this.zone = zone;
  }

  /** Without an answer there is still the page's own zone. */
  zones(): Promise<ZoneChoice[]> {
    return this.api.grouped('', this.zone.id()).catch(() => []);
  }

  override pageZone(): ZoneChoice | null {
    const zone = this.zone.record();
    const hashtags = this.zone.tags()?.map(({ hashtag }) => hashtag.name) ?? [];
    return zone && { id: zone.id, name: zone.name, zone_type: zone.zone_type, hashtags };
  }

  afterPublishing(zone: ZoneChoice | null): void {
    if (zone) this.zone.move(zone.id);
    this.page.reload('refreshing');
    this.store.cardInteracted.set(true);
  }
}
