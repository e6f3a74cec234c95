import { utcMillis } from './times.ts';

const YEAR = 365 * 86_400_000;
const MONTH = YEAR / 12;
const DAY = 86_400_000;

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
