import type { UtcTime } from '../../src/records/common.ts';

/** A moment as the app reads it: UTC, without saying so. */
export function utcTime(millis: number): UtcTime {
  return new Date(millis).toISOString().slice(0, -1);
}
