import { afterNextRender, type ElementRef, inject, Injector } from '@angular/core';

/**
 * For a step that is done: the focus goes on to what is drawn for the next one. Unlike `focusNext` it also opens the phone's
 * keyboard for a field.
 */
export function passFocus(): (to: () => ElementRef<HTMLElement> | undefined) => void {
  const injector = inject(Injector);
  return to => void afterNextRender(() => to()?.nativeElement.focus(), { injector });
}
