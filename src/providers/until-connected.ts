import { DestroyRef, inject } from '@angular/core';
import { nextTry } from '../device/network';
import { isRefusal } from './api/failure';

/**
 * For what a page shows: what got no answer is asked for again, until the page closes or asks for something else by the same
 * function. A refusal is an answer. `failed` hears of it, and of the first failure. (Lists do so by themselves, see `ListState`.)
 */
export function untilConnected() {
  const page = inject(DestroyRef);
  let latest = 0;
  return async function load(
    ask: () => Promise<unknown>,
    failed: (error: unknown) => unknown = () => undefined,
  ): Promise<void> {
    const request = ++latest;
    for (let isTold = false; request === latest && !page.destroyed; isTold = true) {
      try {
        await ask();
        return;
      } catch (error) {
        // It may be back before the member has read that it went away.
        const again = nextTry();
        if (!isTold || isRefusal(error)) await failed(error);
        if (isRefusal(error)) return;
        await again;
      }
    }
  };
}
