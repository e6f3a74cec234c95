import { Injectable } from '@angular/core';
import type { Mixpanel } from 'mixpanel-browser';
import { loadPart } from '../device/app-parts';

/** The analytics service. It starts after a sign-in with the server's project token; without one every call does nothing. */
@Injectable({ providedIn: 'root' })
export class Analytics {
  private client: Mixpanel | undefined;

  async init(projectToken: string): Promise<void> {
    if (!projectToken || this.client) return;
    const { default: mixpanel } = await loadPart(() => import('mixpanel-browser/src/loaders/loader-module-core'));
    // Where members are is none of the service's business, so it doesn't look their addresses up.
    this.client = mixpanel.init(projectToken, { persistence: 'localStorage', ip: false }, 'app');
  }

  identify(memberId: string): void {
    this.client?.identify(memberId);
  }

  track(text: string): void {
    this.client?.track(text);
  }

  /** The next member's events don't go out under this one's name, also when the client hasn't been loaded in this run. */
  forget(): void {
    this.client?.reset();
    for (const key of Object.keys(localStorage)) if (key.startsWith('mp_')) localStorage.removeItem(key);
  }
}
