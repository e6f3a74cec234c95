/*
 * Walks the feedback page through its DOM with faked providers: a send with nothing filled in,
 * then the fields and pictures, then a send that goes through. `post` and `setRoot` are shared by
 * the whole module, so the check that nothing was posted holds only before the second click on the
 * button.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { Api } from '../../providers/api/api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { Uploads } from '../../providers/uploads';
import { PAGES } from '../pages';

const texts = { FEEDBACK: { all_details_accurately: 'Fill out all!', bug: 'Bug' } };
const post = vi.fn().mockResolvedValue({});
const setRoot = vi.fn();

// No screen leads to this page; it opens by its name.
async function open() {
  TestBed.configureTestingModule({
    providers: [
      { provide: Api, useValue: { get: async () => texts, post } },
      { provide: Navigation, useValue: { setRoot } },
      { provide: Overlays, useValue: { ask: async () => 'ok' } },
      { provide: Uploads, useValue: { photos: async (all: Blob[]) => all.map((_, i) => `/${i}.jpg`) } },
    ],
  });
  await TestBed.inject(LanguagesProvider).restore();
  const page = TestBed.createComponent(await PAGES.FeedbackPage());
  await page.whenStable();
  const element: HTMLElement = page.nativeElement;
  return {
    element,
    async change(selector: string, event: string, values: object) {
      // Waits for the control, because it may be rendered later than the page itself.
      const control = await vi.waitUntil(() => element.querySelector(selector), { timeout: 10_000 });
      // An own property hides the element's accessor. That lets `files` be a plain array, where a
      // real file input takes only a `FileList`, and `writable` keeps later assignments from
      // throwing.
      for (const [key, value] of Object.entries(values)) Object.defineProperty(control, key, { value, writable: true });
      control.dispatchEvent(new Event(event));
      await page.whenStable();
    },
  };
}

it('sends feedback with its pictures once everything is filled in, and goes home', async () => {
  const { element, change } = await open();
  await change('footer button', 'click', {});
  expect(element.querySelector('[role=alert]')?.textContent).toContain('Fill out all!');
  expect(post).not.toHaveBeenCalled();

  await change('label:nth-of-type(2) input', 'change', {});
  await change('select', 'change', { value: 'groupchat' });
  await change('textarea', 'input', { value: 'It hums' });
  await change('input[type=file]', 'change', { files: [new Blob(), new Blob()] });
  // Removes the first of `/0.jpg` and `/1.jpg`, so `/1.jpg` is the one that must be sent.
  await change('[aria-label="Remove picture"]', 'click', {});
  await change('footer button', 'click', {});
  const feedback = {
    feedback_type: 'BUG',
    attachments: [{ type: 'image', url: '/1.jpg', name: 'name_image' }],
    feature: 'groupchat',
    feedback: 'It hums',
  };
  // Exactly once, since the first click stopped at the missing fields.
  expect(post).toHaveBeenCalledExactlyOnceWith('/user/feedback', feedback, expect.anything());
  expect(setRoot).toHaveBeenCalledWith('TabsPage');
});
