import type { UtcTime } from '../../src/records/common.ts';

/** A moment as the app reads it: UTC, without saying so. */
export function utcTime(millis: number): UtcTime {
  return new Date(millis).toISOString().slice(0, -1);
}

/** Whole years since a date of birth; undefined without one. */
export function ageOf(dob: string, now = new Date()): number | undefined {
  const [year, month, day] = dob.slice(0, 10).split('-').map(Number);
  if (!year) return undefined;
  const hadBirthday = now.getMonth() + 1 > month || (now.getMonth() + 1 === month && now.getDate() >= day);
  return now.getFullYear() - year - (hadBirthday ? 0 : 1);
}
