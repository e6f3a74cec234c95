import { inject, Injectable, signal } from '@angular/core';
import { Opened } from './opened';

/** The side menu as the pages use it. It is loaded after the first page, or as soon as somebody wants it. */
@Injectable({ providedIn: 'root' })
export class Menu {
  private readonly opened = inject(Opened);
  private element?: HTMLIonMenuElement;
  private opening: Promise<unknown> = Promise.resolve();
  private arrive!: (element: HTMLIonMenuElement) => void;
  private readonly arrived = new Promise<HTMLIonMenuElement>(resolve => (this.arrive = resolve));

  readonly wanted = signal(false);
  /** Whether a swipe from the edge opens it: each page decides that as it is entered. */
  readonly swipes = signal(true);

  stands(element: HTMLIonMenuElement): void {
    this.element = element;
    element.addEventListener('ionWillOpen', () => {
      const closed = new Promise(resolve => element.addEventListener('ionDidClose', resolve, { once: true }));
      void this.opened.until(closed);
    });
    this.arrive(element);
  }

  /** `closed` runs once it has closed again. */
  async open(closed: (menu: HTMLElement) => void): Promise<void> {
    this.wanted.set(true);
    const menu = await this.arrived;
    if (!this.wanted()) return;
    menu.addEventListener('ionDidClose', () => closed(menu), { once: true });
    this.opening = menu.open();
    await this.opening;
  }

  /** False when it isn't open. */
  async close(): Promise<boolean> {
    const wasWanted = this.wanted();
    this.wanted.set(false);
    // Its files could not be loaded: only the message about that is open.
    if (!this.element) return wasWanted;
    // A quick finger taps an entry while it still slides in, when it can't be closed yet.
    await this.opening;
    return (await this.element.isOpen()) && this.element.close();
  }
}
