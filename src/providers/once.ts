import { type Signal, signal } from '@angular/core';

export interface Once<Args extends unknown[], Result> {
  (...args: Args): Promise<Result>;
  /** For the control that starts the work. */
  readonly busy: Signal<boolean>;
}

/** Work that a second tap must not repeat: while it is under way, each further call gets the promise of the first. */
export function once<Args extends unknown[], Result>(
  work: (...args: Args) => Result | Promise<Result>,
): Once<Args, Result> {
  const busy = signal(false);
  let running: Promise<Result> | undefined;
  const start = async (args: Args): Promise<Result> => {
    try {
      return await work(...args);
    } finally {
      running = undefined;
      busy.set(false);
    }
  };
  const call = (...args: Args): Promise<Result> => {
    if (running) return running;
    busy.set(true);
    // Work that throws at once has ended before its promise is known here.
    const started = start(args);
    if (busy()) running = started;
    return started;
  };
  return Object.assign(call, { busy: busy.asReadonly() });
}
