/*
 * Tables of titles and typed texts pin the three tag functions at their edges, such as a mark, a
 * digit or a lone letter.
 */
import { expect, it } from 'vitest';
import { bareTag, committedTags, isTagged } from './tags.ts';

it.each([
  ['Lunch #food', true],
  ['##ab', true],
  ['a#b', true],
  ['#1 #ok', false],
  ['# food', false],
  ['no tag', false],
  ['Hello #allmembers', false],
  ['Hello #AllMembers of #food', true],
  ['', false],
])('a title "%s" is tagged: %s', (title, tagged) => {
  expect(isTagged(title)).toBe(tagged);
});

it.each([
  ['#trav', 'trav'],
  ['trav', 'trav'],
  ['#a#b', 'a'],
  ['##ab', ''],
  ['c#', 'c#'],
])('"%s" asks for "%s"', (typed, tag) => {
  expect(bareTag(typed)).toBe(tag);
});

// For `ab cd,ef` the blank gives the whole text first, then the comma gives `ab cd`. An empty list
// means completed but too short, null still typing.
it.each([
  ['#travel ', ['travel']],
  ['why? ', ['why']],
  ['art,music', ['art']],
  ['ab cd ', ['ab cd']],
  ['ab cd,ef', ['ab cd,ef', 'ab cd']],
  ['काम ', ['काम']],
  ['a ', []],
  ['trav', null],
  [' ab cd', null],
  [',ab', null],
  ['##ab ', null],
  ['', null],
])('"%s" completes %j', (typed, tags) => {
  expect(committedTags(typed)).toEqual(tags);
});
