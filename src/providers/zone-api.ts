import { inject, Injectable } from '@angular/core';
import type { Id } from '../records/common.ts';
import type { Zone, ZoneStatus } from '../records/zones.ts';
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
}
