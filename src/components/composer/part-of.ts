import { computed, type WritableSignal } from '@angular/core';

/** One field of a record in a signal, to be read and written like a signal of its own. */
export function partOf<T extends object, K extends keyof T>(whole: WritableSignal<T>, key: K): WritableSignal<T[K]> {
  const part = computed(() => whole()[key]);
  const set = (value: T[K]) => whole.update(record => ({ ...record, [key]: value }));
  return Object.assign(part, {
    set,
    update: (change: (value: T[K]) => T[K]) => set(change(whole()[key])),
    asReadonly: () => part,
  }) as unknown as WritableSignal<T[K]>;
}
