import { DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';

const PRESS = 500;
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
    '(contextmenu)': 'menu($event)',
  },
})
export class LongPress {
  readonly longPress = output<Element>();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private start = { x: 0, y: 0 };
  private pressed = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.end());
    // First of all, so that no other listener of the same element hears the tap that ends a press.
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    nativeElement.addEventListener('click', event => this.click(event), { capture: true });
  }

  protected begin({ clientX: x, clientY: y, button, target }: PointerEvent): void {
    this.end();
    this.pressed = false;
    if (button) return;
    this.start = { x, y };
    this.timer = setTimeout(() => {
      this.pressed = true;
      this.longPress.emit(target as Element);
    }, PRESS);
  }

  protected move({ clientX, clientY }: PointerEvent): void {
    if (Math.hypot(clientX - this.start.x, clientY - this.start.y) > TREMBLE) this.end();
  }

  protected end(): void {
    clearTimeout(this.timer);
  }

  private click(event: MouseEvent): void {
    // What a key does counts no clicks. It is never the end of a press.
    const isEnd = this.pressed && event.detail > 0;
    this.pressed = false;
    if (!isEnd) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  }

  /** Phones would open their own menu at the same moment. On a keyboard the menu key stands for the finger. */
  protected menu(event: Event): void {
    const { pointerType, button } = event as PointerEvent;
    const isKey = button < 0;
    if (isKey) this.longPress.emit(event.target as Element);
    if (isKey || pointerType === 'touch') event.preventDefault();
  }
}
