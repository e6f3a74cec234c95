/*
 * Runs SearchedList with loaders that answer from the text and page they are given, so the results
 * show which text each page was read by.
 */
import { expect, it } from 'vitest';
import { SearchedList } from './searched-list';

it('goes on with the text that its first page was found by', async () => {
  const asked: string[] = [];
  const list = new SearchedList(async (text, page) => {
    asked.push(`${text} ${page}`);
    if (text === 'lost') throw new Error('lost');
    return [text];
  });
  list.search.set('tea');
  await list.first();
  list.search.set('team');
  // The field says 'team' by now, but page 2 still goes out for 'tea', the text of page 1.
  await list.next();
  await list.first();
  list.search.set('lost');
  await list.first().catch(() => undefined);
  await list.next();
  expect(asked).toEqual(['tea 1', 'tea 2', 'team 1', 'lost 1', 'team 2']);
  expect(list.items()).toEqual(['team', 'team']);
});

it('reads again what it holds, unless something else is asked for meanwhile', async () => {
  let version = 'old';
  const list = new SearchedList(async (text, page) => [`${version} ${text}${page}`]);
  await list.first();
  await list.next();
  version = 'new';
  await list.again();
  expect(list.items()).toEqual(['new 1', 'new 2']);

  // Not awaited, so that the new search begins while this read is still under way.
  const again = list.again();
  list.search.set('tea');
  await Promise.all([list.first(), again]);
  expect(list.items()).toEqual(['new tea1']);
});
