import { inject, Injectable } from '@angular/core';
import type { Id } from '../../records/common';
import type { Zone, ZoneChoice, ZoneMentor, ZoneStatus } from '../../records/zones';
import { Api, path } from './api';

/** Everything that is asked of the server about zones. */
@Injectable({ providedIn: 'root' })
export class ZoneApi {
  private readonly api = inject(Api);

  zone(id: Id): Promise<Zone> {
    return this.api.get(path`/zone/${id}`);
  }

  /** Where the member stands in the zone. */
  async status(id: Id): Promise<ZoneStatus> {
    return (await this.api.get<{ message: ZoneStatus }>(path`/zone/${id}/status`)).message;
  }

  /** Where the member may publish; on a zone's own page that zone comes first. */
  grouped(name = '', zone?: Id): Promise<ZoneChoice[]> {
    return this.api.post('/user/zones/grouped', { s: name, ...(zone ? { zone_id: zone } : {}) });
  }

  /** The zone's leaders. */
  async mentors(id: Id): Promise<ZoneMentor[]> {
    return (await this.api.get<{ mentors: ZoneMentor[] }>(path`/zone/${id}/mentors`)).mentors;
  }
}
