import { calendarDays, utcMillis } from './times.ts';

const YEAR = 365 * 86_400_000;
const MONTH = YEAR / 12;
const DAY = 86_400_000;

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

/** The age of a comment or reply: "now", "5 mins", "3 h", "2 d". */
export function getDateFormat(created_at: string, now = new Date()): string {
  const elapsed = now.getTime() - utcMillis(created_at);
  if (Number.isNaN(elapsed)) return 'now';

  const minutes = Math.round(elapsed / 60_000);
  if (minutes === 0) return 'now';
  if (minutes < 60) return `${minutes} ${minutes === 1 ? 'min' : 'mins'}`;
  const hours = Math.round(elapsed / 3_600_000);
  return hours < 24 ? `${hours} h` : `${Math.max(calendarDays(created_at, now), 1)} d`;
}

/** The age of a notification: "0m", "5h", "3D", "2W", "1Y". */
export function notificationAge(created_at: string, now = new Date()): string {
  // A phone whose clock is slow sees times that are still to come.
  const elapsed = Math.max(0, now.getTime() - utcMillis(created_at));
  if (Number.isNaN(elapsed)) return '';

  const days = calendarDays(created_at, now);
  if (days >= 365) return `${Math.floor(days / 365)}Y`;
  if (days > 6) return `${Math.round(days / 7)}W`;
  const hours = Math.round(elapsed / 3_600_000);
  if (hours > 23) return `${Math.max(days, 1)}D`;
  const minutes = Math.round(elapsed / 60_000);
  return minutes > 59 ? `${hours}h` : `${minutes}m`;
}

/** The words `years`, `month`, `months`, `week`, `weeks`, `day` and `days`. */
type DurationLabels = Record<string, string>;

/** How long somebody has been a member, as the side menu says it: weeks until the second month is full. */
export function getMemberSince(since: string | undefined, labels: DurationLabels, now = new Date()): string {
  const { years, months, days } = elapsed(since, now);
  if (Number.isNaN(days)) return '';
  if (years >= 1) return `${years} ${labels.years}, ${inMonths(months, labels)}`;
  return months > 1 ? inMonths(months, labels) : inWeeksOrDays(days, labels);
}

/** The same on a member card: always in English, and a single month counts too. */
export function getMemberSinceOnCard(since: string | undefined, now = new Date()): string {
  const { years, months, days } = elapsed(since, now);
  if (Number.isNaN(days)) return '';
  if (years >= 1) return `${years} ${years === 1 ? 'yr' : 'yrs'}, ${inMonths(months, english)}`;
  return months >= 1 ? inMonths(months, english) : inWeeksOrDays(days, english);
}

const english = { month: 'month', months: 'months', week: 'week', weeks: 'weeks', day: 'day', days: 'days' };

function elapsed(since: string | undefined, now: Date) {
  const time = Math.max(0, now.getTime() - utcMillis(since));
  return {
    years: Math.floor(time / YEAR),
    months: Math.floor((time % YEAR) / MONTH),
    days: Math.floor(time / DAY),
  };
}

function inMonths(months: number, labels: DurationLabels): string {
  return `${months} ${months > 1 ? labels.months : labels.month}`;
}

function inWeeksOrDays(days: number, labels: DurationLabels): string {
  if (days <= 6) return `${days} ${days === 1 ? labels.day : labels.days}`;
  const weeks = Math.round(days / 7);
  return `${weeks} ${weeks === 1 ? labels.week : labels.weeks}`;
}
