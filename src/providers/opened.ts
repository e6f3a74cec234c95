import { Injectable, signal } from '@angular/core';

/** How many pages, dialogs and menus lie over the first page: so many steps back stay in the app. */
@Injectable({ providedIn: 'root' })
export class Opened {
  private readonly count = signal(0);
  readonly steps = this.count.asReadonly();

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
