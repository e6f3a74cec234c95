const WITHOUT_IDLE_MS = 200;
const IDLE_TIMEOUT_MS = 1000;

export const wait = (time: number): Promise<void> => new Promise(resolve => setTimeout(resolve, time));

/** When everything that is drawn by now has been seen. */
export const painted = (): Promise<void> => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)));

/** When nothing is being drawn: what the member looks at comes before what may be needed next. */
export function whenIdle(): Promise<void> {
  return new Promise(resolve => {
    // Not every phone's browser knows when it is idle.
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: IDLE_TIMEOUT_MS });
    else setTimeout(resolve, WITHOUT_IDLE_MS);
  });
}
