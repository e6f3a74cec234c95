/*
 * Runs the page in the mode where it reads the member's own tags, against fakes that write each
 * notable call into one list, `done`. Comparing that list at the end checks the order of calls
 * across the API, the popovers, the toasts and the closing of the page. The steps within a test
 * build on each other: counts and orders follow from the tags added before.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { Failure } from '../../providers/api/failure';
import { CardApi } from '../../providers/api/card-api';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import type { HashtagEntry } from '../../records/hashtags';
import type { MemberProfile } from '../../records/members';
import { PAGES } from '../pages';

const entry = (name: string, stories_count = 0): HashtagEntry => ({
  hashtag: { name, hashtag_group_type: 'WORK', followers_count: 3, stories_count },
  is_following: true,
});

/** The page as it opens without anything handed over: no screen leads there, it opens by its name. */
async function open() {
  const done: unknown[] = [];
  // Does the work at once, with no overlay around it.
  const during = (_: string, work: () => unknown) => work();
  TestBed.configureTestingModule({
    providers: [
      {
        provide: HashtagApi,
        useValue: {
          // The default shows up in `done` when the page asks without an order, as it does on its
          // first read.
          own: async (order = 'as stored') => {
            done.push(order);
            return { work_tags: [entry('art'), entry('bridges', 2)], life_tags: [entry('chess')] };
          },
          // With nothing to categorize, that popover never opens and only the one about growing
          // the network can appear.
          uncategorised: async () => [],
          add: async (tag: string, group: string) => {
            // The one tag that is refused, to see an addition taken back.
            if (tag === 'no') throw new Failure('Not today', 0);
            done.push(`${tag} for ${group}`);
          },
          unfollow: async () => undefined,
        },
      },
      { provide: CardApi, useValue: { byTag: async () => [] } },
      { provide: LanguagesProvider, useValue: { section: () => () => ({ follow: 'follow', following: 'FOLLOWING' }) } },
      {
        provide: Navigation,
        useValue: {
          awaited: () => async () => true,
          // Resolves to undefined, like a popover closed without an answer. The flag is recorded
          // to tell the two ways of opening the popup apart.
          popover: async (name: string, { isCheckbox = false } = {}) => void done.push(`${name} ${isCheckbox}`),
          close: async (_: Element, result: unknown) => void done.push(result),
        },
      },
      {
        provide: Overlays,
        useValue: { during, toastFailure: async (error: Failure) => void done.push(error.message) },
      },
    ],
  });
  // Must be set before the page is entered, since the popup depends on this setting.
  TestBed.inject(GlobalStore).myProfileData.set({ is_grow_ur_network_popup_on: 1 } as MemberProfile);
  const page = TestBed.createComponent(await PAGES.FollowHashTagsPage());
  await page.whenStable();
  const element: HTMLElement = page.nativeElement;
  const texts = (selector: string) =>
    [...element.querySelectorAll(selector)].map(({ textContent }) => textContent?.trim().replace(/\s+/g, ' '));
  return {
    done,
    // Called by hand, as no page stack runs here to do it.
    enter: () => page.componentInstance.ionViewDidEnter(),
    /** The tags in their order, and how many there are said to be. */
    shown: () => [texts('tag-row .chip'), texts('segments small')[0]],
    async tap(selector: string) {
      element.querySelector<HTMLElement>(selector)!.click();
      await page.whenStable();
    },
    async type(text: string, key?: string) {
      const field = element.querySelector('input')!;
      field.value = text;
      field.dispatchEvent(new Event('input'));
      if (key) field.dispatchEvent(new KeyboardEvent('keydown', { key }));
      await page.whenStable();
      // What is left in the field after rendering: empty once a tag has been taken out of it.
      return field.value;
    },
  };
}

it('finds, makes, sorts and unfollows the own tags, and hands over the cards of one', async () => {
  const page = await open();
  expect(page.shown()).toEqual([['#art', '#bridges'], 'FOLLOWING (2)']);
  expect(await page.type('#BRI')).toBe('#BRI');
  // Only the rows are filtered. The count is still that of all followed tags.
  expect(page.shown()).toEqual([['#bridges'], 'FOLLOWING (2)']);

  // A new one stands first and the others the other way round, until the next letter.
  expect(await page.type('kites,')).toBe('');
  // Stored as art, bridges, kites and shown in reverse.
  expect(page.shown()).toEqual([['#kites', '#bridges', '#art'], 'FOLLOWING (3)']);
  await page.type('i');
  expect(page.shown()).toEqual([['#bridges', '#kites'], 'FOLLOWING (3)']);
  // One letter is too short for a tag, so the field is emptied but nothing is sent.
  expect(await page.type('a ')).toBe('');
  expect(await page.type('#काम', 'Enter')).toBe('');
  expect(page.shown()).toEqual([['#काम', '#kites', '#bridges', '#art'], 'FOLLOWING (4)']);

  // Refused, it comes back into the field.
  expect(await page.type('no ')).toBe('no');
  // The count is back at 4, and no row shows because the returned `no` now filters the list and
  // matches none of the names.
  expect(page.shown()).toEqual([[], 'FOLLOWING (4)']);
  await page.type('');
  await page.tap('tag-row .button');
  // The first row, art, is unfollowed. It stays listed while the count drops from 4 to 3.
  expect(page.shown()).toEqual([['#art', '#bridges', '#kites', '#काम'], 'FOLLOWING (3)']);

  // Sorting reads the tags again, so only art and bridges are left and the second row is bridges.
  await page.tap('sort-by-hash-tags button:nth-of-type(2)');
  await page.tap('tag-row:nth-of-type(2) .cards');
  expect(page.done).toEqual([
    'as stored',
    'kites for WORK',
    'काम for WORK',
    'Not today',
    'most_used',
    { tag: 'bridges', followed: true, cards: [], segment: 'work' },
  ]);
});

it('asks to follow more tags, but nobody who has begun to sort them', async () => {
  const page = await open();
  await page.enter();
  await page.tap('sort-by-hash-tags button');
  await page.enter();
  // The second entering adds nothing, because an order had been chosen before it.
  expect(page.done).toEqual(['as stored', 'PopupGrowNetworkPage true', 'most_followed']);
});
