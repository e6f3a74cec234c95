import { DestroyRef, Directive, inject, output } from '@angular/core';

const PRESS_MS = 500;
// A finger never rests quite still.
const TREMBLE = 10;

/** Tells when a finger stays on something, and on which part: `(longPress)`. The tap that ends it goes unheard. */
@Directive({
  selector: '[longPress]',
  host: {
    '(pointerdown)': 'begin($event)',
    '(pointermove)': 'move($event)',
    '(pointerup)': 'end()',
    '(pointercancel)': 'end()',
    '(pointerleave)': 'end()',
    '(keydown)': 'press($event)',
    '(contextmenu)': 'menu($event)',
  },
})
export class LongPress {
  readonly longPress = output<Element>();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private start = { x: 0, y: 0 };
  /** The menu key was the last thing touched. What it opens says so in some browsers only. */
  private isKey = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.end());
  }

  protected begin({ clientX: x, clientY: y, button, target }: PointerEvent): void {
    this.end();
    this.isKey = false;
    if (button) return;
    this.start = { x, y };
    this.timer = setTimeout(() => {
      ignoreTap();
      this.longPress.emit(target as Element);
    }, PRESS_MS);
  }

  protected move({ clientX, clientY }: PointerEvent): void {
    if (Math.hypot(clientX - this.start.x, clientY - this.start.y) > TREMBLE) this.end();
  }

  protected end(): void {
    clearTimeout(this.timer);
  }

  protected press({ key, shiftKey }: KeyboardEvent): void {
    this.isKey = key === 'ContextMenu' || (key === 'F10' && shiftKey);
  }

  /** Phones would open their own menu at the same moment. On a keyboard the menu key stands for the finger. */
  protected menu(event: Event): void {
    if (this.isKey) this.longPress.emit(event.target as Element);
    if (this.isKey || (event as PointerEvent).pointerType === 'touch') event.preventDefault();
  }
}

/** The tap that ends a press is for nobody, nor for what has opened under the finger meanwhile. */
function ignoreTap(): void {
  const ended = new AbortController();
  const first = { capture: true, signal: ended.signal };
  addEventListener('pointerdown', () => ended.abort(), first);
  const ignore = (event: MouseEvent) => {
    ended.abort();
    // What a key does counts no clicks. It is never the end of a press.
    if (!event.detail) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  addEventListener('click', ignore, first);
}
