import { expect, it } from 'vitest';
import { convertTextToId, type Draft } from '../../text/mentions';
import { NO_MEDIA } from '../media/picked-media';
import { TextBox } from './text-box';

const draft = (text: string, ...ids: string[]): Draft => ({ text, picks: ids.map(id => ({ id, name: 'Ann' })) });
const photo = { type: 'image', url: 'lake.jpg', name: 'name_image' } as const;

it('takes back every text that could not be sent, with its mentions and attachments', () => {
  const box = new TextBox();
  box.draft.set(draft('Hello @[Ann]', '1'));
  box.media.set({ ...NO_MEDIA, images: [photo] });
  const first = box.take();
  box.draft.set(draft('And @[Ann]', '2'));
  const second = box.take();
  expect(box.isEmpty()).toBe(true);

  box.giveBack(first);
  box.giveBack(second);
  expect(convertTextToId(box.draft())).toBe('Hello @[1]\nAnd @[2]');
  expect(box.media().images).toEqual([photo]);
});

it('leaves alone what was begun meanwhile', () => {
  const box = new TextBox();
  box.draft.set(draft('Old'));
  const old = box.take();
  box.draft.set(draft('New'));
  box.giveBack(old);
  expect(box.draft().text).toBe('New');
});
