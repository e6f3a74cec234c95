import { computed, Injectable, signal } from '@angular/core';
import { onReturn } from '../device/network';

const MINUTE_MS = 60_000;

/** The phone's time, for whatever says how long ago something was: it moves on with each minute, and when the phone wakes up. */
@Injectable({ providedIn: 'root' })
export class Clock {
  private readonly minute = signal({});
  private next: ReturnType<typeof setTimeout> | undefined;

  /** The very moment, so that nothing just written is still to come; whoever reads it hears of the next minute. */
  readonly now = (): Date => {
    this.minute();
    return new Date();
  };
  /** By the phone's calendar: another one from midnight on, or in another country. */
  readonly today = computed(this.now, { equal: (one, other) => one.toDateString() === other.toDateString() });

  constructor() {
    onReturn(() => this.look());
    this.look();
  }

  private look(): void {
    this.minute.set({});
    clearTimeout(this.next);
    this.next = setTimeout(() => this.look(), MINUTE_MS - (Date.now() % MINUTE_MS));
  }
}
