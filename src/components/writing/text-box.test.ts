/*
 * Checks how TextBox puts returned texts back together: take empties the box, and each giveBack
 * inserts its text after those already returned and before the one begun since.
 */
import { expect, it } from 'vitest';
import { convertTextToId, type Draft } from '../../text/mentions';
import { NO_MEDIA } from '../media/picked-media';
import { TextBox } from './text-box';

/**
 * Each pick is named Ann, so only the ids show whether mentions stayed with their texts.
 */
const draft = (text: string, ...ids: string[]): Draft => ({ text, picks: ids.map(id => ({ id, name: 'Ann' })) });
const other = { type: 'image', url: 'hills.jpg', name: 'name_image' } as const;
const photo = { type: 'image', url: 'lake.jpg', name: 'name_image' } as const;

it('takes back every text that could not be sent, above the one begun since, with mentions and attachments', () => {
  const box = new TextBox();
  box.draft.set(draft('Hello @[Ann]', '1'));
  box.media.set({ ...NO_MEDIA, images: [photo] });
  const first = box.take();
  box.draft.set(draft('And @[Ann]', '2'));
  const second = box.take();
  expect(box.isEmpty()).toBe(true);
  box.draft.set(draft('Who is @[Ann]', '3'));
  box.media.set({ ...NO_MEDIA, images: [other] });

  box.giveBack(first);
  // The box now starts with the first text, so the second goes in behind it, not at the top.
  box.giveBack(second);
  expect(convertTextToId(box.draft())).toBe('Hello @[1]\nAnd @[2]\nWho is @[3]');
  expect(box.media().images).toEqual([photo, other]);

  // Taken out together, they are one text.
  box.giveBack(box.take());
  expect(box.draft().text).toBe('Hello @[Ann]\nAnd @[Ann]\nWho is @[Ann]');
});
