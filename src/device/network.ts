/** Whether the phone has any connection; a web view knows it as well as a browser. */
export const isOffline = (): boolean => !navigator.onLine;

export function onConnectionLost(lost: () => void): void {
  window.addEventListener('offline', lost);
}

const RECONNECT_TIMEOUT_MS = 600_000;

/** For what failed just now: false when that wasn't for want of a connection, or when none has come for long. */
export async function hasReconnected(): Promise<boolean> {
  if (!isOffline()) return false;
  await connectionBack(RECONNECT_TIMEOUT_MS);
  return !isOffline();
}

/** Resolves with the next connection, or after `limit` milliseconds without one. */
export function connectionBack(limit: number): Promise<void> {
  return new Promise(resolve => {
    const done = () => {
      clearTimeout(timer);
      window.removeEventListener('online', done);
      resolve();
    };
    const timer = setTimeout(done, limit);
    window.addEventListener('online', done);
  });
}
