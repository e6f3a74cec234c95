import { effect, inject, Injectable, Injector } from '@angular/core';
import { BackKey } from './back-key';
import { Opened } from './opened';

/** Longer than any page or overlay takes to close. */
const CLOSING_TIME_MS = 500;
/** A move in the history that hasn't come by then is late, or was overtaken by another one. */
const MOVING_TIME_MS = 3000;
/** So long before a reload a new entry may still come too late for it. */
const RELOAD_TIME_MS = 1000;

/** An entry of the browser's history that is the app's own: its number among them, and since when. */
interface Entry {
  step: number;
  since: number;
}

const current = () => history.state as Entry | null;
/** The app's own entries up to the current one. */
const entries = (): number => current()?.step ?? 0;

/**
 * In a browser, Back does what the back key does on a phone: whatever lies over the first page has an entry in the browser's
 * history, and on the first page Back leaves the app.
 */
@Injectable({ providedIn: 'root' })
export class BrowserBack {
  private readonly backKey = inject(BackKey);
  private readonly injector = inject(Injector);
  private readonly steps = inject(Opened).steps;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private moving: ReturnType<typeof setTimeout> | undefined;
  /** Where the browser stood before it moved. */
  private last = entries();
  /** The app itself drops the entries of what was closed in another way. */
  private isDropping = false;
  /** It may still do so. Asked a second time, the browser could leave the app. */
  private isLate = false;

  listen(): void {
    this.forgetLost();
    effect(
      () => {
        // At once, still within the tap: browsers skip entries that come without one.
        if (this.steps() > entries()) this.adjust();
        else this.adjustLater();
      },
      { injector: this.injector },
    );
    window.addEventListener('popstate', () => {
      const isForward = entries() > this.last;
      this.last = entries();
      const isOwn = this.isDropping || (this.isLate && !this.steps());
      this.isLate = false;
      if (isOwn) {
        this.isDropping = false;
        this.adjust();
        return;
      }
      // Nothing opens again with the browser's way forward.
      if (!isForward) this.goBack();
      this.adjustLater();
    });
    // Whatever moves in the history now would stop the reload that the member asked for.
    window.addEventListener('beforeunload', () => clearTimeout(this.timer));
  }

  /**
   * What opens while the page is already being loaded again hands its state on to the new page, but its entry may lie behind that
   * page instead of below it: a step back would leave the app.
   */
  private forgetLost(): void {
    const entry = current();
    if (!entry || entry.since < performance.timeOrigin - RELOAD_TIME_MS) return;
    history.replaceState(entry.step > 1 ? { step: entry.step - 1, since: 0 } : null, '');
    this.last = entries();
  }

  /** The browser has gone one entry back already; it may have been that of something closed a moment ago. */
  private goBack(): void {
    if (this.steps() && !this.backKey.isHeld) void this.backKey.press();
    else history.go(-1 - entries());
  }

  private adjustLater(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.adjust(), CLOSING_TIME_MS);
  }

  private drop(surplus: number): void {
    this.isDropping = true;
    history.go(-surplus);
    clearTimeout(this.moving);
    this.moving = setTimeout(() => {
      if (!this.isDropping) return;
      this.isDropping = false;
      this.isLate = true;
      this.adjust();
    }, MOVING_TIME_MS);
  }

  private adjust(): void {
    if (this.isDropping) return;
    const surplus = entries() - this.steps();
    if (surplus > 0 && !this.isLate) this.drop(surplus);
    while (entries() < this.steps()) {
      const since = performance.timeOrigin + performance.now();
      history.pushState({ step: entries() + 1, since } satisfies Entry, '');
    }
    this.last = entries();
  }
}
