import { DestroyRef, inject } from '@angular/core';
import { onReturn } from '../device/network';

/** Calls `look` whenever the connection comes back, or the member to the app, as long as the page or service lives that asks for it. */
export function onReturning(look: () => void): void {
  inject(DestroyRef).onDestroy(onReturn(look));
}
