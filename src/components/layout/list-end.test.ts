/*
 * Runs ListEnd on a PagedList, with Screen in place of the browser's IntersectionObserver. Screen
 * calls the end of the list visible while fewer entries than rows have come, so every look ListEnd
 * takes can lead to another request. Rows and list are static because ListEnd builds the observer
 * itself, and both must be set before it looks.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PagedList } from '../../providers/paged-list';
import { ListEnd } from './list-end';

/** A screen that has room for `rows`. */
class Screen {
  static rows = 0;
  static list: PagedList<number>;
  private readonly tell: (seen: { isIntersecting: boolean }[]) => void;
  constructor(tell: IntersectionObserverCallback) {
    this.tell = tell as never;
  }
  observe(): void {
    // A browser tells how it was before, too, when it had no time meanwhile.
    const changes = () => [{ isIntersecting: false }, { isIntersecting: Screen.list.items().length < Screen.rows }];
    queueMicrotask(() => this.tell(changes()));
  }
  unobserve(): void {}
  disconnect(): void {}
}

beforeEach(() => void vi.stubGlobal('IntersectionObserver', Screen));
afterEach(() => void vi.unstubAllGlobals());

it.each([
  { rows: 10, pages: [4, 4, 4, 4], asked: [1, 2, 3] },
  { rows: 10, pages: [4, 0], asked: [1, 2] },
  { rows: 3, pages: [4, 4], asked: [1] },
  { rows: 10, pages: [4, 'lost'], asked: [1, 2] },
])('pages of $pages on a screen for $rows: asks for $asked', async ({ rows, pages, asked }) => {
  const requests: number[] = [];
  Screen.rows = rows;
  Screen.list = new PagedList(async page => {
    requests.push(page);
    const size = pages[page - 1];
    if (typeof size !== 'number') throw new Error('lost');
    return Array(size).fill(page);
  });
  const fixture = TestBed.createComponent(ListEnd);
  fixture.componentRef.setInput('list', Screen.list);
  await Screen.list.first();
  // Pages of 4 on 10 rows go on at 4 and 8 entries and stop at 12, after page 3. The spare rounds
  // would bring out a request too many.
  for (let round = 0; round < 10; round++) await fixture.whenStable();
  expect(requests).toEqual(asked);
});
