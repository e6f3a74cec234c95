import { calendarDays, utcMillis } from './times.ts';

/** The age of a notification: "0m", "5h", "3D", "2W", "1Y". */
export function notificationAge(created_at: string, now = new Date()): string {
  // A phone whose clock is slow sees times that are still to come.
  const elapsed = Math.max(0, now.getTime() - utcMillis(created_at));
  if (Number.isNaN(elapsed)) return '';

  const days = calendarDays(created_at, now);
  if (days >= 365) return `${Math.floor(days / 365)}Y`;
  if (days > 6) return `${Math.round(days / 7)}W`;
  const hours = Math.round(elapsed / 3_600_000);
  if (hours > 23) return `${days}D`;
  const minutes = Math.round(elapsed / 60_000);
  return minutes > 59 ? `${hours}h` : `${minutes}m`;
}
