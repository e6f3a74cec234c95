/** Whether the phone has any connection; a web view knows it as well as a browser. */
export const isOffline = (): boolean => !navigator.onLine;

export function onConnectionLost(lost: () => void): void {
  window.addEventListener('offline', lost);
}

const NEXT_TRY_MS = 5000;
/** Without a connection only its return helps. Some phones don't tell of it. */
const NEXT_TRY_OFFLINE_MS = 60_000;

/**
 * Calls `back` whenever the connection comes back, or the member to the app, until the returned function is called. Nobody tells of
 * what happened while the one or the other was away.
 */
export function onReturn(back: () => void): () => void {
  const look = () => {
    if (!document.hidden) back();
  };
  window.addEventListener('online', back);
  document.addEventListener('visibilitychange', look);
  return () => {
    window.removeEventListener('online', back);
    document.removeEventListener('visibilitychange', look);
  };
}

/** Resolves with the next return of the connection or the member, or after `limit` milliseconds without one. */
export function connectionBack(limit: number): Promise<void> {
  return new Promise(resolve => {
    const done = () => {
      clearTimeout(timer);
      stop();
      resolve();
    };
    const timer = setTimeout(done, limit);
    const stop = onReturn(done);
  });
}

/** Resolves when what got no answer is worth another try. */
export const nextTry = (): Promise<void> => connectionBack(isOffline() ? NEXT_TRY_OFFLINE_MS : NEXT_TRY_MS);
