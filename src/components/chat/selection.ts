import { computed, signal } from '@angular/core';
import type { Id } from '../../records/common';

/** The messages that a member has marked, wherever they stand and whatever comes meanwhile. */
export class Selection {
  private readonly marked = signal<ReadonlySet<Id>>(new Set());

  readonly ids = this.marked.asReadonly();
  /** While it is, every tap marks. */
  readonly isOn = computed(() => this.marked().size > 0);

  toggle(id: Id): void {
    this.marked.update(ids => (ids.has(id) ? new Set([...ids].filter(other => other !== id)) : new Set([...ids, id])));
  }

  clear(): void {
    this.marked.set(new Set());
  }
}
