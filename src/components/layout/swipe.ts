import { Directive, ElementRef, inject, output } from '@angular/core';

const FAR = 56;
// By then a finger shows where it is going.
const DIRECTION = 10;

/**
 * Tells when a finger pushes something aside, towards the end of a line, and which part: `(swipedRight)`. Scrolling up and
 * down, and whatever scrolls sideways inside, go on as always.
 */
@Directive({
  selector: '[swipedRight]',
  host: {
    '[style.touch-action]': "'pan-y'",
    '(pointerdown)': 'begin($event)',
    '(pointermove)': 'move($event)',
    '(pointerup)': 'end()',
    '(pointercancel)': 'end()',
  },
})
export class Swipe {
  readonly swipedRight = output<Element>();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private start: { x: number; y: number } | undefined;

  protected begin({ clientX: x, clientY: y, pointerType, isPrimary }: PointerEvent): void {
    // A mouse selects text, and two fingers are no swipe.
    this.start = pointerType === 'mouse' || isPrimary === false ? undefined : { x, y };
  }

  protected move({ clientX, clientY, target }: PointerEvent): void {
    if (!this.start) return;
    const isLeftward = getComputedStyle(this.element).direction === 'rtl';
    const aside = (clientX - this.start.x) * (isLeftward ? -1 : 1);
    const along = Math.abs(clientY - this.start.y);
    if (along > DIRECTION && along > aside) this.end();
    if (aside < FAR) return;
    this.end();
    this.swipedRight.emit(target as Element);
  }

  protected end(): void {
    this.start = undefined;
  }
}
