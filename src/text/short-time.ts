import { MONTHS, utcMillis } from './times.ts';

/*
 * When a message was sent, in the phone's own time. Each place writes it in its own way; iPhones leave out "am" and "pm".
 * Without a readable time every text is empty.
 */

/** The months `jan` to `dec`; between messages also `today` and `yesterday`. */
type DayLabels = Record<string, string>;

/** Beside a message: "01:07 pm". */
export function messageTime(sent_at: string | null | undefined, isApple: boolean): string {
  return read(sent_at, sent => clock(sent, isApple, 2));
}

/** Above the first message of a day: "TODAY", "YESTERDAY", "Mar 5". */
export function messageDay(sent_at: string, labels: DayLabels, now = new Date()): string {
  return read(sent_at, sent => {
    if (isSameDay(sent, now)) return labels['today'];
    const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
    return isSameDay(sent, yesterday) ? labels['yesterday'] : `${monthLabel(sent, labels)} ${sent.getDate()}`;
  });
}

/** In the list of chats: "1:07 pm" today, "05 MAR" on another day. */
export function chatTime(sent_at: string, labels: DayLabels, isApple: boolean, now = new Date()): string {
  return read(sent_at, sent =>
    isSameDay(sent, now) ? clock(sent, isApple, 1) : `${padded(sent.getDate())} ${monthLabel(sent, labels)}`,
  );
}

/** On a zone's page: the same, but iPhones count the hours to 24. */
export function lastMessageTime(sent_at: string, labels: DayLabels, isApple: boolean, now = new Date()): string {
  return read(sent_at, sent =>
    isApple && isSameDay(sent, now) ? fullClock(sent) : chatTime(sent_at, labels, isApple, now),
  );
}

/** Under a quoted message, in every language: "Mar 05 01:07 pm", on iPhones "13:07". */
export function quotedTime(sent_at: string, isApple: boolean): string {
  return read(sent_at, sent =>
    isApple ? fullClock(sent) : `${month(sent)} ${padded(sent.getDate())} ${clock(sent, false, 2)}`,
  );
}

function read(time: string | null | undefined, write: (local: Date) => string): string {
  const millis = utcMillis(time ?? '');
  return Number.isNaN(millis) ? '' : write(new Date(millis));
}

/** Counts to 12, and midnight as 00. In the afternoon an hour has at least `digits`, in the morning always two. */
function clock(time: Date, isApple: boolean, digits: 1 | 2): string {
  const hours = time.getHours();
  const hour = hours > 12 ? padded(hours - 12, digits) : padded(hours);
  return `${hour}:${padded(time.getMinutes())}${isApple ? '' : hours < 12 ? ' am' : ' pm'}`;
}

const fullClock = (time: Date): string => `${padded(time.getHours())}:${padded(time.getMinutes())}`;
const month = (day: Date): string => MONTHS[day.getMonth()];
const monthLabel = (day: Date, labels: DayLabels): string => labels[month(day).toLowerCase()] ?? month(day);
const padded = (value: number, digits = 2): string => String(value).padStart(digits, '0');
const isSameDay = (a: Date, b: Date): boolean => a.toDateString() === b.toDateString();
