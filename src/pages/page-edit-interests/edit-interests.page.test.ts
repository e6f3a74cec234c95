/*
 * Plays one visit to the page for editing interests, from a failed load through a retry to saving.
 * The doubles for the server and the overlays record what the page does, and the page is used
 * through its buttons and fields like a member would.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { Failure } from '../../providers/api/failure';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { MembershipApi } from '../../providers/api/membership-api';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { EditInterestsPage } from './edit-interests.page';

it('saves both lists, and nothing before they have come', async () => {
  // The first reading fails and each later one succeeds, so RETRY has something to mend.
  const api = {
    interests: vi
      .fn()
      .mockRejectedValueOnce(new Failure('Not now'))
      .mockResolvedValue([
        {
          name: 'Arts',
          hashtags: [
            { name: 'books', pretty_name: 'Books' },
            { name: 'music', pretty_name: 'Music' },
          ],
        },
      ]),
    saveInterests: vi.fn(),
  };
  // Both run the work without any overlay and pass its result or failure on.
  const overlays = {
    during: (_text: string, work: () => unknown) => work(),
    unlessQuick: (_text: string, work: Promise<unknown>) => work,
    tellFailure: vi.fn(),
    toast: vi.fn(),
  };
  // One typed tag and one chosen interest are there beforehand; the end of the test shows what
  // becomes of each.
  const profile = { read: async () => ({ hashtags: ['tides'], category_hashtags: ['books'] }), load: vi.fn() };
  const setRoot = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: HashtagApi, useValue: { similar: async () => [] } },
      { provide: MembershipApi, useValue: api },
      { provide: Navigation, useValue: { here: () => async () => true, setRoot } },
      { provide: Overlays, useValue: overlays },
      { provide: ProfileService, useValue: profile },
    ],
  });
  const fixture = TestBed.createComponent(EditInterestsPage);
  const element: HTMLElement = fixture.nativeElement;
  const chip = (name: string) =>
    [...element.querySelectorAll<HTMLElement>('.chip')].find(chip => chip.textContent?.trim() === name);
  const done = () => element.querySelector<HTMLButtonElement>('done-button button')!;

  fixture.componentInstance.ionViewDidEnter();
  await vi.waitFor(() => expect(element.textContent).toContain('Not now'));
  const field = element.querySelector('input')!;
  field.value = 'moon';
  field.dispatchEvent(new Event('input'));
  // The typed "moon" must not enable the button, because saving now would lose the tags that
  // haven't come.
  expect(done().disabled).toBe(true);

  [...element.querySelectorAll('button')].find(({ textContent }) => textContent === 'RETRY')!.click();
  // Until the chips are drawn, chip('Music')! is undefined and the click throws, so waitFor tries
  // again. The first click that works ends it, and the chip is toggled just once.
  await vi.waitFor(() => chip('Music')!.click());
  // "books" was chosen in the profile, so this click takes it away.
  chip('Books')!.click();
  // 104 characters, too long for a tag: the member is told once and nothing is saved.
  field.value = 'moon'.repeat(26);
  field.dispatchEvent(new Event('input'));
  done().click();
  // Lets the attempt settle first; otherwise the check that nothing was saved could pass too
  // early.
  await fixture.whenStable();
  expect(overlays.toast).toHaveBeenCalledOnce();
  expect(api.saveInterests).not.toHaveBeenCalled();
  field.value = 'moon';
  field.dispatchEvent(new Event('input'));
  done().click();
  await vi.waitFor(() => expect(setRoot).toHaveBeenCalledWith('TabsPage'));
  // "books" went and "music" came; "moon" stands before "tides" because what was typed goes first.
  expect(api.saveInterests).toHaveBeenCalledExactlyOnceWith(['music'], ['moon', 'tides']);
});
