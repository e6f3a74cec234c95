import { inject, type Signal, signal } from '@angular/core';
import { MemberApi } from '../../providers/api/member-api';
import { untilConnected } from '../../providers/until-connected';
import type { Id } from '../../records/common';

/** Whole ids of the few whom the server takes for the member's acquaintances, and the own one: other mentions look strange. */
export function acquaintances(): Signal<ReadonlySet<Id>> {
  const api = inject(MemberApi);
  const known = signal<ReadonlySet<Id>>(new Set());
  void untilConnected()(async () => known.set(new Set((await api.search()).map(({ id }) => id))));
  return known.asReadonly();
}
