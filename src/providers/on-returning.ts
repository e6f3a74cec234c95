import { DestroyRef, inject } from '@angular/core';
import { onReturn } from '../device/network';

/** `onReturn` for a page or service, as long as it lives. */
export function onReturning(look: () => void): void {
  inject(DestroyRef).onDestroy(onReturn(look));
}
