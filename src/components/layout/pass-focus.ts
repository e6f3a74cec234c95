import { afterNextRender, type ElementRef, inject, Injector } from '@angular/core';

/** For a control that disappears under the finger or the keyboard: the focus goes to what is drawn in its place. */
export function passFocus(): (to: () => ElementRef<HTMLElement> | undefined) => void {
  const injector = inject(Injector);
  return to => void afterNextRender(() => to()?.nativeElement.focus(), { injector });
}
