/*
 * Puts the mention field on a small page and types into its real textarea, to check the
 * suggestions, the picking by tap or keys, and that field and draft stay in step. The test itself
 * answers the searches for people, in whatever order it likes.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import type { MemberSummary } from '../../records/members';
import type { Draft } from '../../text/mentions';
import { MentionField } from './mention-field';

const person = (name: string): MemberSummary => ({ id: name, name, profile_image: null });

@Component({
  imports: [MentionField],
  template: `<mention-field label="Text" [(draft)]="draft" [people]="people" [topics]="topics" />`,
})
class Page {
  readonly draft = signal<Draft>({ text: '', picks: [] });
  readonly topics = ['Trains', 'street food', 'art'];
  /**
   * Keeps the resolver of each search under its query.
   */
  readonly answers = new Map<string, (people: MemberSummary[]) => void>();
  readonly people = (query: string) => new Promise<MemberSummary[]>(answer => this.answers.set(query, answer));
}

it('offers whom the latest letters mean, and mentions who is picked', async () => {
  const page = TestBed.createComponent(Page);
  const { draft, answers } = page.componentInstance;
  await page.whenStable();
  const area = page.nativeElement.querySelector('textarea') as HTMLTextAreaElement;
  const offered = () => [...page.nativeElement.querySelectorAll('mention-list button')] as HTMLButtonElement[];
  const names = () => offered().map(button => button.textContent?.trim());
  const settled = () => new Promise(resolve => setTimeout(resolve, 20));
  const type = async (text: string) => {
    area.value = text;
    // The field looks for a mention at the caret, so the caret has to stand behind the text.
    area.setSelectionRange(text.length, text.length);
    area.dispatchEvent(new Event('input'));
    // Not until it is stable: the answers are still to come.
    await settled();
  };

  await type('Hi @a');
  await type('Hi @an');
  await vi.waitFor(() => expect([...answers.keys()]).toEqual(['a', 'an']));
  // The later search is answered first. The late answer for "a" must not push out the names for
  // "an".
  answers.get('an')!([person('Ann'), person('Anna')]);
  answers.get('a')!([person('Abe')]);
  await settled();
  await vi.waitFor(() => expect(names()).toEqual(['Ann', 'Anna']));

  offered()[1].click();
  await vi.waitFor(() => expect(names()).toEqual([]));
  expect(draft()).toEqual({ text: 'Hi @[Anna]', picks: [{ id: 'Anna', name: 'Anna' }] });

  await type('Hi @[Anna] @');
  // The "@" was still open when the draft was emptied; with no text there is nobody to offer.
  draft.set({ text: '', picks: [] });
  await settled();
  expect(offered()).toEqual([]);

  // Case doesn't count, and a match may lie inside a topic: "tr" is in "Trains" and "street food",
  // but not in "art".
  await type('Hi @[Anna] #TR');
  await vi.waitFor(() => expect(names()).toEqual(['#Trains', '#street food']));
  offered()[0].click();
  const text = 'Hi @[Anna] #Trains ';
  await vi.waitFor(() => expect([draft().text, area.value, names()]).toEqual([text, text, []]));
  // A "#" right after a letter starts no tag.
  await type('a#');
  expect(offered()).toEqual([]);

  /** True when the key is left to the text. */
  const press = (key: string) => area.dispatchEvent(new KeyboardEvent('keydown', { key, cancelable: true }));
  // With no offers, the arrow keeps moving the caret.
  expect(press('ArrowUp')).toBe(true);
  await type('On #t');
  expect(press('Enter')).toBe(true);
  // All three topics contain "t". From none chosen, the places go 0, 1, 0 and then round to 2, so
  // Enter takes "art".
  expect(['ArrowDown', 'ArrowDown', 'ArrowUp', 'ArrowUp', 'Enter'].map(press)).not.toContain(true);
  expect(draft().text).toBe('On #art ');
});

it('lets go of a text that is sent before the page was drawn again', async () => {
  const page = TestBed.createComponent(Page);
  const { draft } = page.componentInstance;
  await page.whenStable();
  const area = page.nativeElement.querySelector('textarea') as HTMLTextAreaElement;
  const nothing = draft();
  area.value = 'Quick';
  area.dispatchEvent(new Event('input'));
  expect(draft().text).toBe('Quick');
  // The same draft object as before typing. Had "Quick" not been drawn at once, the page would see
  // no change and leave it in the field.
  draft.set(nothing);
  await page.whenStable();
  expect(area.value).toBe('');
});
