const WITHOUT_IDLE_MS = 200;
const IDLE_TIMEOUT_MS = 1000;
const UNSEEN_MS = 100;

export const wait = (time: number): Promise<void> => new Promise(resolve => setTimeout(resolve, time));

/** When everything that is drawn by now has been seen. */
export const painted = (): Promise<void> => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)));

/** When the member has seen what just changed; soon in any case, since what is hidden isn't drawn. */
export const seen = (): Promise<void> => Promise.race([painted(), wait(UNSEEN_MS)]);

/** When nothing is being drawn: what the member looks at comes before what may be needed next. */
export function whenIdle(): Promise<void> {
  return new Promise(resolve => {
    // Not every phone's browser knows when it is idle.
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: IDLE_TIMEOUT_MS });
    else setTimeout(resolve, WITHOUT_IDLE_MS);
  });
}
