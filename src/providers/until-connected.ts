import { DestroyRef, inject } from '@angular/core';
import { hasReconnected } from '../device/network';

/**
 * For what a page shows: asked for without a connection, it is asked for again as soon as there is one, unless the page has
 * closed. `failed` hears of every failure.
 */
export function untilConnected() {
  const page = inject(DestroyRef);
  return async function load(
    ask: () => Promise<unknown>,
    failed: (error: unknown) => unknown = () => undefined,
  ): Promise<void> {
    try {
      await ask();
    } catch (error) {
      const reconnected = hasReconnected();
      await failed(error);
      if ((await reconnected) && !page.destroyed) await load(ask, failed);
    }
  };
}
