import { nextTry } from '../device/network';
import { isRefusal } from './api/failure';

/**
 * For what others change: each call reads it afresh by `look`, one look at a time. What is heard during a look may be missing in its
 * answer, so one more follows, for all who asked meanwhile. What got no answer is looked at again, as long as it `isWanted`.
 */
export function following(look: () => Promise<unknown>, isWanted: () => boolean = () => true): () => Promise<void> {
  let running: Promise<void> | undefined;
  let isAskedAgain = false;
  let count = 0;

  async function lookUntilQuiet(): Promise<void> {
    const latest = ++count;
    let isLost: boolean;
    do {
      isAskedAgain = false;
      isLost = await look().then(
        () => false,
        error => !isRefusal(error),
      );
    } while (isAskedAgain && isWanted());
    running = undefined;
    if (isLost) void nextTry().then(() => (latest === count ? follow() : undefined));
  }

  async function follow(): Promise<void> {
    if (!isWanted()) return;
    isAskedAgain = !!running;
    await (running ??= lookUntilQuiet());
  }

  return follow;
}
