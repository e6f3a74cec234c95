/*
 * Drives two pages, fetched by name, with stubs that write closing results and toasts into one
 * shared array, so that their order can be checked across services. The first test reads the
 * rendered tag rows and taps them. The second taps through a popup in which a choice is missing,
 * then storing fails, then succeeds.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { Failure } from '../../providers/api/failure';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import type { HashtagEntry } from '../../records/hashtags';
import { PAGES } from '../pages';

/**
 * Only the name and the number of cards matter to these tests; the rest stays fixed.
 */
const entry = (name: string, stories_count: number): HashtagEntry => ({
  hashtag: { name, hashtag_group_type: '', followers_count: 5, stories_count },
  is_following: false,
});

/** Pages to which no screen leads; they open by their names. */
function prepare(api: object) {
  // The stubs keep this array and the caller gets the same one, so it fills while the test runs.
  const done: unknown[] = [];
  TestBed.configureTestingModule({
    providers: [
      { provide: HashtagApi, useValue: api },
      {
        provide: LanguagesProvider,
        useValue: { section: () => () => ({ tags_used: 'Tags used', view_cards: 'View Cards' }) },
      },
      { provide: Navigation, useValue: { close: async (_: Element, result: unknown) => void done.push(result) } },
      {
        provide: Overlays,
        useValue: {
          toast: async (text: string) => void done.push(text),
          toastFailure: async ({ message }: Error) => void done.push(message),
        },
      },
    ],
  });
  return done;
}

it('lists the tags of a card and hands one over whose cards are wanted', async () => {
  const done = prepare({
    ofCard: async () => [entry('bare', 0), entry('thirteen13chr', 2), entry('fourteen14char', 1)],
  });
  const page = TestBed.createComponent(await PAGES.TagsUsedPage());
  page.componentRef.setInput('id', '7');
  // Called by hand, because it is an Ionic hook that Angular doesn't know, and it starts the
  // loading.
  page.componentInstance.ionViewDidEnter();
  await page.whenStable();
  const element: HTMLElement = page.nativeElement;
  const tags = [...element.querySelectorAll<HTMLElement>('tag-row .cards')];
  expect(element.querySelector('h1')?.textContent?.trim()).toBe('#Tags used (3)');
  // A name of 13 characters still has the words beside it; one of 14 stands alone.
  expect(tags.map(tag => tag.textContent?.replace(/\s+/g, ' ').trim())).toEqual([
    '#bare View Cards',
    '#thirteen13chr View Cards',
    '#fourteen14char',
  ]);
  // Three taps but two results: the tag with 0 cards hands nothing over.
  for (const tag of tags) tag.click();
  expect(done).toEqual([
    { tag: 'thirteen13chr', followed: false },
    { tag: 'fourteen14char', followed: false },
  ]);
});

it('asks for the group of a tag until it is stored', async () => {
  // Holds one failure. The first call pops and throws it; the next finds the array empty and
  // succeeds.
  const answers = [new Failure('Not today', 0)];
  const done = prepare({
    categorise: async (tags: unknown[]) => {
      const failure = answers.pop();
      if (failure) throw failure;
      done.push(...tags);
    },
  });
  const popover = TestBed.createComponent(await PAGES.PopupTagWhichInterestAreaPage());
  popover.componentRef.setInput('tag', entry('rainwater', 0));
  await popover.whenStable();
  // The first button isn't needed, so its place is left empty.
  const [, life, work, submit] = (popover.nativeElement as HTMLElement).querySelectorAll('button');
  // The first submit finds nothing chosen, and the second sends one group and fails. The following
  // taps switch life off, work on and life on again, so the last submit sends "both". Had the
  // failure cleared the choice, it would have sent work alone.
  for (const tapped of [submit, life, submit, life, work, life, submit]) {
    tapped.click();
    await popover.whenStable();
  }
  // The stored tag comes before "open", so the popup closes only after the storing.
  expect(done).toEqual(['Choose atleast one category', 'Not today', { name: 'rainwater', type: 'both' }, 'open']);
});
