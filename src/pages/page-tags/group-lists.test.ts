/*
 * Checks how GroupLists folds, unfolds and searches the followed tags. A directory in memory
 * answers for the server, so the counts come from real filtering and cutting. The tests read the
 * group, act on it, and compare what shows() takes from its signals.
 */
import { expect, it } from 'vitest';
import type { HashtagApi } from '../../providers/api/hashtag-api';
import type { HashtagEntry } from '../../records/hashtags';
import { GroupLists } from './group-lists';

/** A member who follows so many tags. `asked` holds the size of each page of them. */
function following(count: number) {
  const asked: number[] = [];
  const tags = Array.from({ length: count }, (_, at) => ({ hashtag: { name: `tag${at}` } }) as HashtagEntry);
  const directory = async (_: string, list: string, text: string, __: number, size = 50) => {
    // Reading the followed tags also reads the recommended ones through this same function, so
    // other lists are left out of the record.
    if (list === 'FOLLOWED') asked.push(size);
    const found = tags.filter(({ hashtag }) => hashtag.name.includes(text));
    // The total is counted before the cut; unfold() compares it with the size it asked for.
    return { hashtags: found.slice(0, size), total_count: found.length };
  };
  return { asked, tags, group: new GroupLists({ directory } as unknown as HashtagApi, 'WORK') };
}

const shows = ({ pages, more, canFold }: GroupLists) => ({
  tags: pages().flat().length,
  more: more(),
  fold: canFold(),
});

it.each([
  { count: 0, first: { tags: 0, more: 0 }, unfolded: undefined },
  { count: 8, first: { tags: 8, more: 0 }, unfolded: undefined },
  { count: 9, first: { tags: 8, more: 1 }, unfolded: { tags: 9, fold: true } },
  { count: 120, first: { tags: 8, more: 112 }, unfolded: { tags: 120, fold: true } },
  { count: 1200, first: { tags: 8, more: 1192 }, unfolded: { tags: 1000, fold: true } },
])('of $count followed tags the first few show, until the member wants all', async ({ count, first, unfolded }) => {
  const { group } = following(count);
  await group.read();
  expect(shows(group)).toEqual({ ...first, fold: false });
  if (!unfolded) return;
  await group.unfold();
  expect(shows(group)).toEqual({ ...unfolded, more: 0 });
  // Another look at the page reads its first tags alone.
  await group.read();
  // Of 1200 tags the page now holds 50, so 1150 more are told.
  const { tags, more } = shows(group);
  expect(tags + more).toBe(count);
  await group.unfold();
  expect(shows(group)).toEqual({ ...unfolded, more: 0 });
  group.fold();
  expect(shows(group)).toEqual({ ...first, fold: false });
});

it('unfolds what was found, not all that is followed', async () => {
  const { asked, group } = following(120);
  group.list().search.set('tag1');
  await group.read();
  expect(shows(group)).toEqual({ tags: 8, more: 23, fold: false });
  await group.unfold();
  expect(shows(group)).toEqual({ tags: 31, more: 0, fold: true });
  // The text fits tag1, tag10 to tag19 and tag100 to tag119, 31 in all, and unfolding asks for
  // just that many.
  expect(asked).toEqual([50, 31]);
  expect(group.list().search()).toBe('tag1');
});

// The first request asks for 20 and learns of 21, so all() asks again with 21.
it('unfolds also what was followed since the list was read', async () => {
  const { group, tags } = following(20);
  await group.read();
  tags.push({ hashtag: { name: 'recommended' } } as HashtagEntry);
  await group.unfold();
  expect(shows(group)).toEqual({ tags: 21, more: 0, fold: true });
});

it('forgets what was searched when the list is chosen again', async () => {
  const { group } = following(20);
  group.list().search.set('tag1');
  await group.choose('FOLLOWED');
  expect(group.list().search()).toBe('');
  // With the search still in force 11 tags would be found and 3 more told.
  expect(shows(group)).toEqual({ tags: 8, more: 12, fold: false });
});
