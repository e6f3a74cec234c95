import { inject, Injectable } from '@angular/core';
import { minimise } from '../device/minimise';
import { Menu } from './menu';
import { Navigation } from './navigation';

type Overlay = HTMLElement & { dismiss(): Promise<boolean> };

// What closes first when several are open.
const ORDER = ['ion-loading', 'ion-modal', 'ion-toast', 'ion-popover,ion-alert,ion-action-sheet'];
// Ionic's own handlers end at 100.
const PRIORITY = 200;

const leaving = new WeakSet<EventTarget>();

const topmost = (tags: string): Overlay | undefined =>
  [...document.querySelectorAll<Overlay>(tags)]
    .filter(overlay => !overlay.classList.contains('overlay-hidden') && !leaving.has(overlay))
    .at(-1);

/** The phone's back key: closes what lies open, else the menu, else the page, else sends the app to the background. */
@Injectable({ providedIn: 'root' })
export class BackKey {
  private readonly menu = inject(Menu);
  private readonly navigation = inject(Navigation);

  listen(): void {
    // What fades away by itself no longer takes the key from the page below.
    document.addEventListener('willDismiss', ({ target }) => leaving.add(target!));
    document.addEventListener('ionBackButton', event =>
      (event as CustomEvent).detail.register(PRIORITY, () => this.press()),
    );
  }

  private get open(): Overlay | undefined {
    return ORDER.map(topmost).find(overlay => overlay);
  }

  /** A question that must be answered is open: whoever doesn't want to can still leave the app. */
  get isHeld(): boolean {
    return !!this.open && this.navigation.mustBeAnswered(this.open);
  }

  async press(): Promise<void> {
    if (this.isHeld) return minimise();
    // Not awaited, or the key would be dead until it has gone.
    if (this.open) return void this.open.dismiss();
    if (!(await this.menu.close()) && !(await this.navigation.pop())) await minimise();
  }
}
