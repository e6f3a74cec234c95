import { expect, it } from 'vitest';
import { chatTime, lastMessageTime, messageDay, messageTime, quotedTime } from './short-time.ts';

const labels = { today: 'TODAY', yesterday: 'YESTERDAY', mar: 'मार्च' };
const now = new Date(2026, 2, 5, 23, 30);

/** As the server writes a moment of this phone's time. */
const sent = (month: number, day: number, hours: number, minutes: number) =>
  new Date(2026, month - 1, day, hours, minutes).toISOString().slice(0, 19);

it.each([
  { at: sent(3, 5, 8, 5), message: '08:05 am', chat: '08:05 am', zone: '08:05 am', quoted: 'Mar 05 08:05 am' },
  { at: sent(3, 5, 0, 5), message: '00:05 am', chat: '00:05 am', zone: '00:05 am', quoted: 'Mar 05 00:05 am' },
  { at: sent(3, 5, 12, 0), message: '12:00 pm', chat: '12:00 pm', zone: '12:00 pm', quoted: 'Mar 05 12:00 pm' },
  { at: sent(3, 5, 13, 7), message: '01:07 pm', chat: '1:07 pm', zone: '1:07 pm', quoted: 'Mar 05 01:07 pm' },
  { at: sent(3, 4, 13, 7), message: '01:07 pm', chat: '04 मार्च', zone: '04 मार्च', quoted: 'Mar 04 01:07 pm' },
  { at: 'soon', message: '', chat: '', zone: '', quoted: '' },
])('$at reads "$message" beside the message, "$chat" in the list', ({ at, message, chat, zone, quoted }) => {
  expect(messageTime(at, false)).toBe(message);
  expect(chatTime(at, labels, false, now)).toBe(chat);
  expect(lastMessageTime(at, labels, false, now)).toBe(zone);
  expect(quotedTime(at, false)).toBe(quoted);
});

it('leaves "am" and "pm" out on iPhones', () => {
  const at = sent(3, 5, 13, 7);
  const texts = [messageTime(at, true), chatTime(at, labels, true, now), lastMessageTime(at, labels, true, now)];
  expect([...texts, quotedTime(at, true)]).toEqual(['01:07', '1:07', '13:07', '13:07']);
});

it('names the days between messages by the phone, not by the server', () => {
  // Late in the evening one of the two has begun the next day already, wherever the phone is.
  const days = [sent(3, 5, 0, 1), sent(3, 5, 23, 29), sent(3, 4, 0, 1), sent(3, 4, 23, 59), sent(3, 3, 12, 0)];
  expect(days.map(day => messageDay(day, labels, now))).toEqual(['TODAY', 'TODAY', 'YESTERDAY', 'YESTERDAY', 'मार्च 3']);
});
