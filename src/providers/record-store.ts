import { type Signal, signal, type WritableSignal } from '@angular/core';

/**
 * Records by id, each a signal of its own: lists hold ids, and every place that shows a record follows when it changes.
 */
export class RecordStore<T> {
  private readonly records = new Map<string, WritableSignal<T | undefined>>();

  /** Also for a record that hasn't come yet, or has gone. */
  get(id: string): Signal<T | undefined> {
    return this.entry(id);
  }

  /** Of all records that have come. */
  ids(): string[] {
    return [...this.records].flatMap(([id, record]) => (record() === undefined ? [] : id));
  }

  put(id: string, record: T): void {
    this.entry(id).set(record);
  }

  change(id: string, change: (record: T) => T): void {
    this.entry(id).update(record => record && change(record));
  }

  remove(id: string): void {
    this.records.get(id)?.set(undefined);
  }

  clear(): void {
    for (const entry of this.records.values()) entry.set(undefined);
    this.records.clear();
  }

  private entry(id: string): WritableSignal<T | undefined> {
    let entry = this.records.get(id);
    if (!entry) this.records.set(id, (entry = signal<T | undefined>(undefined)));
    return entry;
  }
}
