/*
 * Checks that `sinceNow` ignores a page that is just going, but notices a menu opened after it.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { Opened } from './opened';

it('tells what a page opens by itself whether something else stands there by then', async () => {
  const opened = TestBed.inject(Opened);
  const open = () => {
    let close!: () => void;
    const closed = opened.until(new Promise<void>(resolve => (close = resolve)));
    return () => (close(), closed);
  };
  // The member comes back from another page, which goes a moment later.
  const leave = open();
  // The steps have to be read after the page has gone, as 0: then the menu gives 0 < 1. Read at
  // once they would be 1, and 1 < 1 would miss it.
  const isBusy = opened.sinceNow();
  await leave();
  expect(await isBusy()).toBe(false);
  const closeMenu = open();
  expect(await isBusy()).toBe(true);
  await closeMenu();
  expect(await isBusy()).toBe(false);
});
