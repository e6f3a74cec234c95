import { DestroyRef, inject } from '@angular/core';
import { nextTry } from '../device/network';
import { isRefusal } from './api/failure';

/** Asks until there is an answer, as long as it `isWanted`. A refusal is one, and thrown. `lost` hears of the failures before it. */
export async function untilAnswered<T>(
  ask: () => Promise<T>,
  isWanted: () => boolean = () => true,
  lost: (error: unknown) => unknown = () => undefined,
): Promise<T | undefined> {
  while (isWanted()) {
    try {
      return await ask();
    } catch (error) {
      if (isRefusal(error)) throw error;
      // It may be back before the member has read that it went away.
      const again = nextTry();
      await lost(error);
      await again;
    }
  }
  return undefined;
}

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
    const isWanted = () => request === latest && !page.destroyed;
    let isTold = false;
    const tellOnce = (error: unknown) => {
      if (isTold) return;
      isTold = true;
      return failed(error);
    };
    await untilAnswered(ask, isWanted, tellOnce).catch(failed);
  };
}
