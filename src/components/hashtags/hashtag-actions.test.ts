/*
 * Runs `HashtagActions` against a real `TagList` and `GlobalStore`, with the server, the popover
 * and the messages replaced by stubs. The stubs write what they are asked into one list, `done`,
 * so a test can compare requests and messages together and in order. `page` sets this up for a
 * list of tags and for the requests that are to fail. The tests then tap the first tag and look at
 * the list, at `done` and at the count that makes other lists read afresh.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { Api } from '../../providers/api/api';
import { Failure } from '../../providers/api/failure';
import { CardApi } from '../../providers/api/card-api';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { GlobalStore } from '../../providers/global-store';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import type { HashtagEntry } from '../../records/hashtags';
import {
  type FollowWay,
  HashtagActions,
  IN_ZONE,
  ON_FILTER_STRIP,
  ON_FOLLOW_PAGE,
  ON_RELATED_CARDS,
  ON_TAGS_OF_CARD,
  ON_TAGS_TAB,
} from './hashtag-actions';
import { TagList } from './tag-list';

/**
 * Three different words, so that `done` shows which of them was used.
 */
const texts = { added: 'added', removed: 'removed', failed: 'went wrong' };

/**
 * Starts at 5 followers, so a counted follow shows as 6 and a counted unfollow as 4. An empty
 * group means that the tag has no category yet.
 */
const tag = (name: string, is_following = false, hashtag_group_type: 'WORK' | '' = 'WORK'): HashtagEntry => ({
  hashtag: { name, hashtag_group_type, followers_count: 5, stories_count: 1 },
  is_following,
});

/**
 * Handed out by the `Api` stub, which looks it up at the time of the call; a test can therefore
 * replace it after `page` has run.
 */
let profile: object = {};

/** A list of tags on a page, and everything that a tap on one of them led to. */
async function page(tags: HashtagEntry[], refused: string[] = []) {
  const done: string[] = [];
  const send = async (request: string) => {
    // Noted before the refusal, so a failed request appears in `done` too. Refusals go by the
    // first word: 'follow' refuses 'follow a' but not 'unfollow a'.
    done.push(request);
    if (refused.includes(request.split(' ')[0])) throw new Failure('refused', 0);
  };
  TestBed.configureTestingModule({
    providers: [
      {
        provide: HashtagApi,
        useValue: {
          // The zone follows the name without a space: tag a in zone 7 gives 'follow a7'.
          follow: ([name]: string[], zone = '') => send(`follow ${name}${zone}`),
          unfollow: (name: string) => send(`unfollow ${name}`),
          categorise: ([{ name, type }]: { name: string; type: string }[]) => send(`categorise ${name} ${type}`),
        },
      },
      { provide: Api, useValue: { token: '', get: async () => profile } },
      { provide: CardApi, useValue: {} },
      { provide: Navigation, useValue: { popover: async () => (await send('ask'), 'open') } },
      {
        provide: Overlays,
        useValue: {
          // The quotes tell messages from requests in `done`.
          toast: async (text: string) => void done.push(`"${text}"`),
          // Leaves the options with the fallback text aside, so a failure told in the server's
          // words reads "refused".
          toastFailure: async (error: Failure) => void done.push(`"${error.message}"`),
        },
      },
    ],
  });
  const list = new TagList(async () => ({ hashtags: tags, total_count: tags.length }));
  // The list has to be loaded first, since `toggle` takes its first tag.
  await list.first();
  const store = TestBed.inject(GlobalStore);
  const actions = TestBed.inject(HashtagActions);
  return {
    done,
    list,
    marks: () => store.tagChanges(),
    toggle: (way: FollowWay) => actions.toggle(list, list.tags()[0], way, texts),
  };
}

// Only following needs a category: the untagged group leads to 'categorise' or 'ask' before
// 'follow', but not before 'unfollow'. `followers` stays at 5 where the way doesn't count, and
// `marks` is 0 only for related cards.
it.each<{ way: FollowWay; entry: HashtagEntry; done: string[]; followers?: number; marks?: number }>([
  { way: ON_TAGS_TAB('LIFE'), entry: tag('a'), done: ['follow a'] },
  { way: ON_TAGS_TAB('LIFE'), entry: tag('a', false, ''), done: ['categorise a LIFE', 'follow a'] },
  { way: ON_TAGS_TAB('LIFE'), entry: tag('a', true, ''), done: ['unfollow a'] },
  { way: ON_FOLLOW_PAGE, entry: tag('a', false, ''), done: ['follow a'], followers: 6 },
  { way: ON_TAGS_OF_CARD, entry: tag('a', false, ''), done: ['ask', 'follow a'], followers: 6 },
  { way: ON_TAGS_OF_CARD, entry: tag('a', true), done: ['unfollow a'], followers: 4 },
  { way: ON_RELATED_CARDS, entry: tag('a'), done: ['follow a', '"added"'], marks: 0 },
  { way: ON_FILTER_STRIP, entry: tag('a', true), done: ['unfollow a', '"removed"'] },
  { way: IN_ZONE('7'), entry: tag('a'), done: ['follow a7'] },
])('a tap on #a leads to $done', async ({ way, entry, done, followers = 5, marks = 1 }) => {
  // The second tag is there to show that a tap changes no other entry.
  const tags = await page([entry, tag('b')]);
  await tags.toggle(way);
  expect(tags.done).toEqual(done);
  expect(tags.list.tags()).toEqual([
    { is_following: !entry.is_following, hashtag: { ...entry.hashtag, followers_count: followers } },
    tag('b'),
  ]);
  expect(tags.marks()).toBe(marks);
});

// On the tags tab the words depend on the direction: the page's own for a refused follow, the
// server's for a refused unfollow.
it.each([
  { way: ON_TAGS_TAB('WORK'), entry: tag('a'), says: '"went wrong"' },
  { way: ON_TAGS_TAB('WORK'), entry: tag('a', true), says: '"refused"' },
  { way: ON_FOLLOW_PAGE, entry: tag('a'), says: '"refused"' },
  { way: ON_RELATED_CARDS, entry: tag('a', true), says: '"went wrong"' },
])('a refusal puts #a back and says $says', async ({ way, entry, says }) => {
  const tags = await page([entry], ['follow', 'unfollow']);
  const toggled = tags.toggle(way);
  // Checked before the answer is awaited: the button has to turn at once.
  expect(tags.list.tags()[0].is_following).toBe(!entry.is_following);
  await toggled;
  expect(tags.list.tags()).toEqual([entry]);
  // The first entry is the refused request itself.
  expect(tags.done.slice(1)).toEqual([says]);
  expect(tags.marks()).toBe(0);
});

// Taps during a request only turn what is shown; after a success the two are compared. Two taps
// end on "not followed", so an unfollow is sent after the follow; three end on "followed", and one
// request is enough. A refusal ends the loop and restores what the server accepted last: nothing
// when the follow fails, the follow with 6 followers when only the unfollow does.
it.each([
  { taps: 2, refused: [], done: ['follow a', 'unfollow a', '"removed"'], follows: false, followers: 5 },
  { taps: 3, refused: [], done: ['follow a', '"added"'], follows: true, followers: 6 },
  { taps: 2, refused: ['follow', 'unfollow'], done: ['follow a', '"went wrong"'], follows: false, followers: 5 },
  { taps: 2, refused: ['unfollow'], done: ['follow a', 'unfollow a', '"went wrong"'], follows: true, followers: 6 },
])('of $taps quick taps the last one counts: $done', async ({ taps, refused, done, follows, followers }) => {
  const tags = await page([tag('a')], refused);
  const way: FollowWay = { ...ON_RELATED_CARDS, counts: true };
  // The calls are made in one go, so the later taps arrive while the first request is still open.
  await Promise.all(Array.from({ length: taps }, () => tags.toggle(way)));
  expect(tags.done).toEqual(done);
  const [{ is_following, hashtag }] = tags.list.tags();
  expect([is_following, hashtag.followers_count]).toEqual([follows, followers]);
});

it('knows a tag as it was left here, until the profile has been read since', async () => {
  const tags = await page([tag('a', true)]);
  const actions = TestBed.inject(HashtagActions);
  const read = async (...names: string[]) => {
    // Has to be set before `load`, which is to read the new profile.
    profile = { work_tags: names.map(name => ({ name })), life_tags: [] };
    await TestBed.inject(ProfileService).load();
  };
  await read('a');
  // Nothing was tapped here yet, so the answer is undefined although the profile lists the tag.
  expect(actions.isFollowed('a')).toBe(undefined);
  await tags.toggle(ON_FILTER_STRIP);
  // The profile in memory still lists the tag, but it was read before the tap, so the tap counts.
  expect(actions.isFollowed('a')).toBe(false);
  // Followed again by a question, or on another phone.
  await read('a');
  expect(actions.isFollowed('a')).toBe(true);
  await read('b');
  // A profile read after the tap decides alone, and this one no longer has the tag.
  expect(actions.isFollowed('a')).toBe(false);
});

// The failed category ends the tap before anything is shown as followed, so there is nothing to
// put back.
it('follows nothing that could not be put into a category, and says nothing', async () => {
  const tags = await page([tag('a', false, '')], ['categorise']);
  await tags.toggle(ON_TAGS_TAB('WORK'));
  expect(tags.done).toEqual(['categorise a WORK']);
  expect(tags.list.tags()[0].is_following).toBe(false);
});

it('leaves a list alone that was read again meanwhile', async () => {
  const tags = await page([tag('a')], ['follow']);
  const toggled = tags.toggle(ON_FOLLOW_PAGE);
  // Replaces the entries while the follow is open. The refusal then looks for the very object it
  // had shown, doesn't find it and changes nothing.
  await tags.list.first();
  await toggled;
  expect(tags.list.tags()).toEqual([tag('a')]);
});
