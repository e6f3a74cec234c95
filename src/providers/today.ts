import { Injectable, signal } from '@angular/core';

/** Today by the phone's calendar: it changes at midnight, and when the phone wakes up on another day or in another country. */
@Injectable({ providedIn: 'root' })
export class Today {
  private readonly today = signal(new Date());
  private midnight: ReturnType<typeof setTimeout> | undefined;

  readonly date = this.today.asReadonly();

  constructor() {
    document.addEventListener('visibilitychange', () => this.look());
    this.look();
  }

  private look(): void {
    const now = new Date();
    this.today.set(now);
    clearTimeout(this.midnight);
    const next = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1);
    this.midnight = setTimeout(() => this.look(), next.getTime() - now.getTime());
  }
}
