import { Injectable } from '@angular/core';
import { isPhone } from '../device/platform';

type LoggedEvent = { name: string; record: Record<string, unknown> };

/** What members do with cards and notifications, for the push service's event log. A browser keeps it in memory. */
@Injectable({ providedIn: 'root' })
export class EventLog {
  readonly events: LoggedEvent[] = [];

  log(name: string, record: Record<string, unknown>): void {
    if (!isPhone()) {
      this.events.push({ name, record });
      if (this.events.length > 200) this.events.shift();
      return;
    }
    void import('@capacitor-firebase/analytics')
      .then(({ FirebaseAnalytics }) => FirebaseAnalytics.logEvent({ name, params: record }))
      .catch(error => console.warn('Event not logged', error));
  }
}
