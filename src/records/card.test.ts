/*
 * Checks how a card's type and poll type decide its method, that of these rows only the recommend
 * poll is a question, and which flag values count as answered.
 */
import { expect, it } from 'vitest';
import { cardMethod, isAnswered, isQuestion } from './card.ts';
import type { Story } from './card.ts';

it.each([
  ['Story.Post', undefined, 'post', false],
  ['Story.Review', undefined, 'rate', false],
  ['Story.Poll', 'poll', 'poll', false],
  ['Story.Poll', 'recommend', 'ask', true],
  ['Story.Discover', undefined, 'discover', false],
  ['Story.Article', undefined, 'showcase', false],
  ['Story.Later', undefined, null, false],
] as const)('%s %s is "%s"', (type, poll_type, method, question) => {
  // The cast admits "Story.Later", which the type does not list, to reach the default branch.
  const card = { type: type as Story['type'], poll_type };
  expect(cardMethod(card)).toBe(method);
  expect(isQuestion(card)).toBe(question);
});

it('takes 1 and true for an answered card', () => {
  expect(([0, false, 1, true] as const).map(is_answered => isAnswered({ is_answered }))).toEqual([
    false,
    false,
    true,
    true,
  ]);
});
