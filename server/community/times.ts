import type { UtcTime } from '../../src/records/common.ts';

export const hour = 3_600_000;
export const day = 24 * hour;

/** A moment as the app reads it: UTC, without saying so. */
export function utcTime(millis: number): UtcTime {
  return new Date(millis).toISOString().slice(0, -1);
}

/** A moment by the clock on the server's wall, which most of its members share. */
export function localTime(millis: number): string {
  const ahead = -new Date(millis).getTimezoneOffset() * 60_000;
  return utcTime(millis + ahead)
    .slice(0, 19)
    .replace('T', ' ');
}

/** Whether a text names a day of the calendar, as in 2027-01-31. */
export function isDay(text: string): boolean {
  // JavaScript takes the 31st of February for a day in March.
  return /^\d{4}-\d\d-\d\d$/.test(text) && new Date(text).toJSON()?.startsWith(text) === true;
}
