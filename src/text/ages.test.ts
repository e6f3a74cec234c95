/*
 * Checks the wording of ages at the points where it changes, for cards, comments, notifications
 * and memberships, and the count of years since a birth date. The formatters get a fixed `now` and
 * times written in UTC without a zone, so results don't hang on the machine's clock. `ago` serves
 * spans measured in milliseconds, `daysAgo` those counted by calendar dates.
 */
import { describe, expect, it } from 'vitest';
import { displayTime, getDateFormat, getMemberSince, getMemberSinceOnCard, notificationAge } from './ages.ts';
import { getYears } from './times.ts';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

// Late on the local day, so that a span below a day begins on the same date in most time zones.
const now = new Date(2024, 4, 20, 23, 50);

/** The server's way to write the moment so long ago. */
const ago = (elapsed: number) => new Date(now.getTime() - elapsed).toISOString().slice(0, 19);

/** Noon of a date so many calendar days ago, the same date in UTC and on the phone. */
const daysAgo = (days: number) => {
  // Date.UTC rolls a day below 1 back into earlier months: 365 days before 20 May 2024 is 21 May
  // 2023.
  const date = new Date(Date.UTC(now.getFullYear(), now.getMonth(), now.getDate() - days, 12));
  return date.toISOString().slice(0, 19);
};

describe('age of a card', () => {
  // Only the limit of "now" uses whole seconds; the rest rounds, so 59 min 40 s becomes 60 minutes
  // and reads 1h. 23 h 40 min before 23:50 is 00:10 of the same date: zero calendar days, raised
  // to 1D.
  it.each([
    [-5 * MINUTE, 'now'],
    [0, 'now'],
    [30 * SECOND, 'now'],
    [31 * SECOND, '1m ago'],
    [59 * MINUTE + 20 * SECOND, '59m ago'],
    [59 * MINUTE + 40 * SECOND, '1h ago'],
    [89 * MINUTE, '1h ago'],
    [90 * MINUTE, '2h ago'],
    [23 * HOUR + 20 * MINUTE, '23h ago'],
    [23 * HOUR + 40 * MINUTE, '1D ago'],
  ])('%i ms: %s', (elapsed, text) => {
    expect(displayTime(ago(elapsed), now)).toBe(text);
  });

  // Weeks are rounded: 10 / 7 = 1.43 gives 1W, 11 / 7 = 1.57 gives 2W.
  it.each([
    [2, '2D ago'],
    [6, '6D ago'],
    [7, '1W ago'],
    [10, '1W ago'],
    [11, '2W ago'],
    [360, '51W ago'],
    [361, '0Y ago'],
    [365, '1Y ago'],
    [730, '2Y ago'],
  ])('%i days: %s', (days, text) => {
    expect(displayTime(daysAgo(days), now)).toBe(text);
  });

  it('reads a blank for the "T" and ignores a fraction', () => {
    const time = ago(5 * MINUTE);
    expect(displayTime(time.replace('T', ' ') + '.987', now)).toBe('5m ago');
  });

  it('says nothing about an unreadable time', () => {
    expect(displayTime('yesterday', now)).toBe('');
    // Math.max(0, NaN) is NaN, so the clamp for slow clocks doesn't hide an unreadable time.
    expect(notificationAge('', now)).toBe('');
  });
});

describe('age of a comment', () => {
  // Minutes are rounded first: -30 s gives -0, which equals 0 and reads "now", while +30 s gives
  // 1.
  it.each([
    [29 * SECOND, 'now'],
    [-30 * SECOND, 'now'],
    [30 * SECOND, '1 min'],
    [89 * SECOND, '1 min'],
    [90 * SECOND, '2 mins'],
    [-2 * MINUTE, '-2 mins'],
    [59 * MINUTE + 29 * SECOND, '59 mins'],
    [59 * MINUTE + 30 * SECOND, '1 h'],
    [23 * HOUR + 29 * MINUTE, '23 h'],
    [23 * HOUR + 30 * MINUTE, '1 d'],
  ])('%i ms: %s', (elapsed, text) => {
    expect(getDateFormat(ago(elapsed), now)).toBe(text);
  });

  it('counts days by the calendar', () => {
    expect(getDateFormat(daysAgo(2), now)).toBe('2 d');
    expect(getDateFormat('now', now)).toBe('now');
  });
});

describe('age of a notification', () => {
  it.each([
    [-5 * MINUTE, '0m'],
    [29 * SECOND, '0m'],
    [59 * MINUTE + 29 * SECOND, '59m'],
    [59 * MINUTE + 30 * SECOND, '1h'],
    [23 * HOUR + 29 * MINUTE, '23h'],
    [23 * HOUR + 40 * MINUTE, '1D'],
  ])('%i ms: %s', (elapsed, text) => {
    expect(notificationAge(ago(elapsed), now)).toBe(text);
  });

  // Years are tested before weeks and cut off, not rounded: 729 / 365 = 1.997 stays 1Y.
  it.each([
    [3, '3D'],
    [6, '6D'],
    [7, '1W'],
    [10, '1W'],
    [11, '2W'],
    [364, '52W'],
    [365, '1Y'],
    [729, '1Y'],
    [730, '2Y'],
  ])('%i days: %s', (days, text) => {
    expect(notificationAge(daysAgo(days), now)).toBe(text);
  });
});

describe('member since', () => {
  const labels = {
    years: 'yrs',
    month: 'month',
    months: 'months',
    week: 'week',
    weeks: 'weeks',
    day: 'day',
    days: 'days',
  };

  // These are durations, not calendar dates, with a month of 365 / 12 = 30.42 days: 60 days hold
  // 1.97 months, 61 hold 2.005. At 60 days the card says 1 month, the menu 60 / 7 = 8.57, rounded
  // to 9 weeks.
  it.each([
    [-3, '0 days', '0 days'],
    [0, '0 days', '0 days'],
    [1, '1 day', '1 day'],
    [6, '6 days', '6 days'],
    [7, '1 week', '1 week'],
    [10, '1 week', '1 week'],
    [11, '2 weeks', '2 weeks'],
    [30, '4 weeks', '4 weeks'],
    [31, '4 weeks', '1 month'],
    [60, '9 weeks', '1 month'],
    [61, '2 months', '2 months'],
    [364, '11 months', '11 months'],
    [365, '1 yrs, 0 month', '1 yr, 0 month'],
    [396, '1 yrs, 1 month', '1 yr, 1 month'],
    [426, '1 yrs, 2 months', '1 yr, 2 months'],
    [761, '2 yrs, 1 month', '2 yrs, 1 month'],
    [791, '2 yrs, 2 months', '2 yrs, 2 months'],
  ])('%i days: "%s" in the menu, "%s" on a member card', (days, inMenu, onCard) => {
    expect(getMemberSince(ago(days * DAY), labels, now)).toBe(inMenu);
    expect(getMemberSinceOnCard(ago(days * DAY), now)).toBe(onCard);
  });

  it('says nothing without a date', () => {
    expect(getMemberSince(undefined, labels, now)).toBe('');
    expect(getMemberSinceOnCard('None', now)).toBe('');
  });
});

// Date counts months from zero, so the first row is 14 June, the eve of the birthday.
it.each([
  ['2000-06-15T00:00:00', new Date(2024, 5, 14), 23],
  ['2000-06-15T00:00:00', new Date(2024, 5, 15), 24],
  ['2000-06-15', new Date(2024, 6, 1), 24],
  ['2000-06-15', new Date(2024, 0, 31), 23],
  ['', new Date(), undefined],
  [undefined, new Date(), undefined],
])('born %s, on %s: %s years old', (dob, today, years) => expect(getYears(dob, today)).toBe(years));
