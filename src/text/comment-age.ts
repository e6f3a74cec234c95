import { calendarDays, utcMillis } from './times.ts';

/** The age of a comment or reply: "now", "5 mins", "3 h", "2 d". */
export function getDateFormat(created_at: string, now = new Date()): string {
  const elapsed = now.getTime() - utcMillis(created_at);
  if (Number.isNaN(elapsed)) return 'now';

  const minutes = Math.round(elapsed / 60_000);
  if (minutes === 0) return 'now';
  if (minutes < 60) return `${minutes} ${minutes === 1 ? 'min' : 'mins'}`;
  const hours = Math.round(elapsed / 3_600_000);
  return hours < 24 ? `${hours} h` : `${calendarDays(created_at, now)} d`;
}
