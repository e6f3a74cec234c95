import { inject, Injectable, signal } from '@angular/core';
import { AppConfig } from '../editions/app-config';
import type { LabelsConfig } from '../records/settings';
import { Api } from './api/api';
import { once } from './once';

/** The community's roles and, for each, the fields of its membership card. */
@Injectable({ providedIn: 'root' })
export class RoleLabels {
  private readonly api = inject(Api);
  private readonly known = signal<LabelsConfig>({ roles: [], fields: {} });

  /** As last received; without roles until then. */
  readonly labels = this.known.asReadonly();

  /** Asks the server, once for all who ask at the same time. A failure leaves what was known. */
  readonly load = once(async (): Promise<LabelsConfig> => {
    try {
      const { roles = [], fields = {} } = await this.api.get<Partial<LabelsConfig>>(AppConfig.labelsConfig, {
        headers: 'none',
      });
      this.known.set({ roles, fields });
    } catch (error) {
      console.warn('The role labels did not come', error);
    }
    return this.known();
  });
}
