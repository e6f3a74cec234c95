import { Injectable, signal } from '@angular/core';
import { seen } from '../device/waiting';

/** How many pages, dialogs and menus lie over the first page: so many steps back stay in the app. */
@Injectable({ providedIn: 'root' })
export class Opened {
  private readonly count = signal(0);
  readonly steps = this.count.asReadonly();

  /** For what a page opens by itself, later: tells then whether it would lie over what the member has opened since. */
  sinceNow(): () => Promise<boolean> {
    // What they come back from counts until it has gone.
    const steps = seen().then(this.count);
    return async () => (await steps) < this.count();
  }

  /** `closed` is whatever ends when the opened thing has gone. */
  async until<T>(closed: Promise<T>): Promise<T> {
    this.count.update(steps => steps + 1);
    try {
      return await closed;
    } finally {
      this.count.update(steps => steps - 1);
    }
  }
}
