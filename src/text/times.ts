/** The moment of a server time in milliseconds; NaN when it is missing or unreadable. */
export function utcMillis(time = ''): number {
  const parts = /^(\d{4}-\d\d-\d\d)[T ](\d\d:\d\d:\d\d)/.exec(time);
  return parts ? Date.parse(`${parts[1]}T${parts[2]}Z`) : NaN;
}

/** Days in the calendar from the date as the server wrote it to today on the phone. */
export function calendarDays(time: string, now: Date): number {
  const today = Date.UTC(now.getFullYear(), now.getMonth(), now.getDate());
  return (today - Date.parse(time.slice(0, 10))) / 86_400_000;
}

/** Whole years since a date of birth, by the local calendar; undefined without one. */
export function getYears(dob = '', today = new Date()): number | undefined {
  const [year, month, day] = dob.slice(0, 10).split('-').map(Number);
  if (!year || !month || !day) return undefined;
  const before = today.getMonth() + 1 - month || today.getDate() - day;
  return today.getFullYear() - year - (before < 0 ? 1 : 0);
}

/** "May 01, 1990", in the given language. */
export function writtenDate(date: string, language: string): string {
  const day = new Date(date.slice(0, 10));
  const form = { month: 'short', day: '2-digit', year: 'numeric', timeZone: 'UTC' } as const;
  return Number.isNaN(day.valueOf()) ? '' : day.toLocaleDateString(language, form);
}

/** A later day of the phone's calendar: `2027-01-31`. */
export function dateIn(days: number, today = new Date()): string {
  const day = Date.UTC(today.getFullYear(), today.getMonth(), today.getDate() + days);
  return new Date(day).toISOString().slice(0, 10);
}

/** In English, as they stand where no label names them. */
export const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'] as const;
