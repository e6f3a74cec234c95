/*
 * Checks the pure functions behind a quiz card: how typed text becomes a topic, and what the card
 * then holds, shows and answers. Several entries come from reducing a list of texts with
 * `withTopic` or `marked`, one step per text, as a member would act. Each step returns a new
 * entry, so an earlier one can still be checked.
 */
import { expect, it } from 'vitest';
import type { QuizCard } from '../../records/prompts';
import { answerOf, completedTopic, enteredTopic, marked, quizEntry, withoutTopic, withTopic } from './quiz-entry';

const card = (qcard_type: QuizCard['qcard_type'], options: string[] = []) =>
  quizEntry({ id: '1', title: 'What?', qcard_type, options });

it.each([
  ['ab ', 'ab'],
  ['night trains', 'night'],
  ['ab,cd', 'ab'],
  ['ab', null],
  [' ab', null],
  ['', null],
])('typing "%s" completes %s', (text, topic) => expect(completedTopic(text)).toBe(topic));

it('takes Enter without the "#"', () => {
  expect(['#Travel', '#book#club', 'night trains'].map(enteredTopic)).toEqual(['Travel', 'book', 'night trains']);
});

it('names topics in small letters, each once, without the blanks around them, and none of one letter', () => {
  const named = ['Chess', ' chess', 'a', ' ', ' river walks'].reduce(withTopic, card('BLANK'));
  expect(named).toMatchObject({ topics: ['chess', 'river walks'], isAddTopic: true });
  expect(withoutTopic(withoutTopic(named, 'river walks'), 'chess')).toMatchObject({ topics: [], isAddTopic: false });
});

it('answers with the chosen topics of those that were offered', () => {
  const offered = card('MRQ', ['chess', 'books', 'food']);
  // "books" is marked twice, which takes it out again.
  const chosen = ['food', 'chess', 'books', 'books'].reduce(marked, offered);
  // Sorted because an MRQ card shuffles its options, and the answer follows that order.
  expect([...answerOf(chosen)].sort()).toEqual(['chess', 'food']);
  expect(answerOf(offered)).toEqual([]);
});

it('shows about two lines of topics', () => {
  const ten = ['abcdefghij', 'bcdefghijk', 'cdefghijkl'];
  // The lengths add up to 10, 20 and 30; 30 lies between 25 and 35, so its index 2 counts.
  expect(ten.reduce(withTopic, card('BLANK')).showTopicCount).toBe(2);
  const jumps = ['a'.repeat(20), 'b'.repeat(20)];
  // Here the sum goes from 20 to 40 and skips that range.
  expect(jumps.reduce(withTopic, card('BLANK')).showTopicCount).toBeUndefined();
});
