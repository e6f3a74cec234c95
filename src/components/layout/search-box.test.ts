/*
 * Checks when SearchBox emits `searched`: at once, after a rest, with the Enter key, or not at all
 * once the text was emptied. The helper searchBox() renders the box and collects what it emits,
 * and fake timers let the tests step through the delay exactly.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { SearchBox } from './search-box';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function searchBox(after: number) {
  const fixture = TestBed.createComponent(SearchBox);
  fixture.componentRef.setInput('label', ' SEARCH for people');
  fixture.componentRef.setInput('after', after);
  fixture.detectChanges();
  const searched: string[] = [];
  fixture.componentInstance.searched.subscribe(text => searched.push(text));
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  return {
    fixture,
    field,
    searched,
    type(text: string) {
      // The value has to be set before the event, since the template's handler reads it from the
      // field.
      field.value = text;
      field.dispatchEvent(new Event('input'));
    },
    enter: () => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' })),
  };
}

it('searches with every letter, or once the member rests', () => {
  const eager = searchBox(0);
  eager.type('r');
  eager.type('ra');
  expect(eager.searched).toEqual(['r', 'ra']);

  const patient = searchBox(1000);
  patient.type('r');
  vi.advanceTimersByTime(900);
  patient.type('ra');
  // By now 1800 ms have passed since "r", whose timer would have fired at 1000 had "ra" not
  // cleared it. The next 100 ms complete the rest after "ra".
  vi.advanceTimersByTime(900);
  expect(patient.searched).toEqual([]);
  vi.advanceTimersByTime(100);
  expect(patient.searched).toEqual(['ra']);
});

it('searches at once with the search key, and not again', () => {
  const { enter, searched, type } = searchBox(500);
  type('design');
  enter();
  // The first Enter cleared the waiting timer, so this one finds nothing left to search.
  enter();
  vi.advanceTimersByTime(500);
  expect(searched).toEqual(['design']);
});

it('forgets what the page has emptied', () => {
  const { field, fixture, searched, type } = searchBox(500);
  type('design');
  fixture.componentInstance.text.set('');
  fixture.detectChanges();
  // Emptying the text doesn't stop the timer. It still fires with "design", which no longer equals
  // the text and so isn't emitted.
  vi.advanceTimersByTime(500);
  expect(searched).toEqual([]);
  expect(field.value).toBe('');
});
