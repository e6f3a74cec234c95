import { calendarDays, utcMillis } from './times.ts';

/** The age of a card: "now", "5m ago", "3h ago", "2D ago", "7W ago", "1Y ago". */
export function displayTime(published_at: string, now = new Date()): string {
  const elapsed = now.getTime() - utcMillis(published_at);
  if (Number.isNaN(elapsed)) return '';

  const days = calendarDays(published_at, now);
  if (days > 6) {
    const weeks = Math.round(days / 7);
    return weeks <= 51 ? `${weeks}W ago` : `${Math.floor(days / 365)}Y ago`;
  }
  const seconds = Math.floor(elapsed / 1000);
  const minutes = Math.round(elapsed / 60_000);
  const hours = Math.round(elapsed / 3_600_000);
  if (hours > 23) return `${Math.max(days, 1)}D ago`;
  if (minutes > 59) return `${hours}h ago`;
  return seconds <= 30 ? 'now' : `${minutes}m ago`;
}
