/*
 * Checks small layout components and directives in a rendered fixture, by what ends up in the DOM
 * or by what a host component has heard. Gestures are played as hand-made events, and time is
 * moved by fake timers where a press must last. `Tag` and `Row` are hosts that only record what
 * the directives report, so the tests don't depend on how these work inside.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { describe, expect, it, vi } from 'vitest';
import { Navigation } from '../../providers/navigation';
import { BadgeButton } from './badge-button';
import { LongPress } from './long-press';
import { PageHeader } from './page-header';
import { PersonPicture } from './person-picture';
import { Swipe } from './swipe';

describe('badge button', () => {
  it.each([
    [undefined, 'Chats', undefined],
    [0, 'Chats', undefined],
    [1, 'Chats, 1', '1'],
    [99, 'Chats, 99', '99'],
    [100, 'Chats, 99+', '99+'],
  ])('counts %s', async (count, name, badge) => {
    const fixture = TestBed.createComponent(BadgeButton);
    // Required inputs must be set before the first rendering, as reading one without a value
    // throws.
    fixture.componentRef.setInput('icon', '');
    fixture.componentRef.setInput('label', 'Chats');
    fixture.componentRef.setInput('count', count);
    await fixture.whenStable();
    const button = fixture.nativeElement.querySelector('button');
    expect(button.getAttribute('aria-label')).toBe(name);
    // Without a badge the query gives null, and `?.` turns that into the undefined of the first
    // two rows.
    expect(button.querySelector('.badge')?.textContent).toBe(badge);
  });
});

describe('person picture', () => {
  it('shows the placeholder in place of a picture that fails, and tries the next one', async () => {
    const fixture = TestBed.createComponent(PersonPicture);
    const image: HTMLImageElement = fixture.nativeElement.querySelector('img');
    const show = async (picture: { url?: string } | null) => {
      fixture.componentRef.setInput('picture', picture);
      await fixture.whenStable();
      return image.getAttribute('src');
    };
    // Read from the component, so the test needn't know which picture it is.
    const placeholder = await show(null);
    await show({ url: '/lost.png' });
    // The second round lets the placeholder itself fail: it must stay, not set off another change.
    for (const failing of ['/lost.png', placeholder]) {
      expect(image.getAttribute('src')).toBe(failing);
      image.dispatchEvent(new Event('error'));
      await fixture.whenStable();
    }
    expect(image.getAttribute('src')).toBe(placeholder);
    // A failure counts for its own picture only, and the next one gets its chance.
    expect(await show({ url: '/new.png' })).toBe('/new.png');
  });
});

// The rows put the time a press needs somewhere between 100 and 600 ms. On `<i>` the event starts
// at a child and has to bubble up to the button.
describe('long press', () => {
  @Component({
    imports: [LongPress],
    template: `<button type="button" (click)="heard.push('tap')" (longPress)="heard.push('press')"><i></i></button>`,
  })
  class Tag {
    readonly heard: string[] = [];
  }

  it.each([
    { rests: 600, on: 'button', clicks: 1, heard: ['press'] },
    { rests: 600, on: 'i', clicks: 1, heard: ['press'] },
    { rests: 100, on: 'button', clicks: 1, heard: ['tap'] },
    // No tap ended the press; then came a key.
    { rests: 600, on: 'button', clicks: 0, heard: ['press', 'tap'] },
  ])('of $rests ms on <$on> and $clicks clicks are heard as $heard', ({ rests, on, clicks, heard }) => {
    vi.useFakeTimers();
    try {
      const fixture = TestBed.createComponent(Tag);
      const touched: HTMLElement = fixture.nativeElement.querySelector(on);
      touched.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }));
      vi.advanceTimersByTime(rests);
      touched.dispatchEvent(new MouseEvent('pointerup', { bubbles: true }));
      // `detail` is the number of clicks: 1 for a finger or a mouse, 0 for a click made by a key.
      touched.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: clicks }));
      expect(fixture.componentInstance.heard).toEqual(heard);
      touched.click();
      // A press swallows one click at most, so this later one is heard as a tap in every row.
      expect(fixture.componentInstance.heard).toEqual([...heard, 'tap']);
    } finally {
      // Even after a failed expectation, or the next tests would wait on a clock that stands
      // still.
      vi.useRealTimers();
    }
  });

  it.each([
    { key: 'ContextMenu', shiftKey: false, heard: ['press'] },
    { key: 'F10', shiftKey: true, heard: ['press'] },
    { key: 'Tab', shiftKey: false, heard: [] },
  ])('is heard as $heard after the key $key, whatever a browser tells of the menu', ({ key, shiftKey, heard }) => {
    const fixture = TestBed.createComponent(Tag);
    const button: HTMLElement = fixture.nativeElement.querySelector('button');
    // `dispatchEvent` returns false once a listener has called `preventDefault`, so true means
    // that the browser's menu would open.
    const openMenu = () => button.dispatchEvent(new MouseEvent('contextmenu', { cancelable: true, detail: 1 }));
    button.dispatchEvent(new KeyboardEvent('keydown', { key, shiftKey }));
    expect(openMenu()).toBe(!heard.length);
    // The other mouse button goes on opening the browser's own menu.
    button.dispatchEvent(new MouseEvent('pointerdown', { button: 2 }));
    expect(openMenu()).toBe(true);
    // Still just what the key brought: the menu of the mouse button added no press.
    expect(fixture.componentInstance.heard).toEqual(heard);
  });

  it('is not ended on what has opened under the finger', () => {
    vi.useFakeTimers();
    // Stands outside the fixture, like a dialog that a press has opened, so the click that ends
    // the press lands on a foreign element.
    const opened = document.body.appendChild(document.createElement('button'));
    const chosen = vi.fn();
    opened.addEventListener('click', chosen);
    try {
      const tag: HTMLElement = TestBed.createComponent(Tag).nativeElement.querySelector('button');
      tag.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }));
      vi.advanceTimersByTime(600);
      // The finger lifts here without a new `pointerdown`, so this click still belongs to the
      // press.
      opened.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
      expect(chosen).not.toHaveBeenCalled();
      // A new touch begins, and from now on clicks reach the button again.
      opened.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }));
      opened.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
      expect(chosen).toHaveBeenCalledOnce();
    } finally {
      // The body is shared by the tests of this file, and the button would stay in it.
      opened.remove();
      vi.useRealTimers();
    }
  });
});

it('a page header without a title has no heading', async () => {
  // An empty object is enough, as nothing is tapped that would navigate.
  TestBed.configureTestingModule({ providers: [{ provide: Navigation, useValue: {} }] });
  const fixture = TestBed.createComponent(PageHeader);
  await fixture.whenStable();
  expect(fixture.nativeElement.querySelector('h1')).toBeNull();
  fixture.componentRef.setInput('title', 'Zones');
  await fixture.whenStable();
  expect(fixture.nativeElement.querySelector('h1').textContent.trim()).toBe('Zones');
});

describe('swipe', () => {
  @Component({
    imports: [Swipe],
    template: `<p [style.direction]="direction" (swipedRight)="heard = heard + 1"></p>`,
  })
  class Row {
    direction = 'ltr';
    heard = 0;
  }

  // 40px are too few and 60px enough; going on to 80px doesn't count a second time. From right to
  // left the direction is mirrored. In the last row the finger sinks 90px over 60px, which is
  // scrolling, not a swipe.
  it.each([
    { way: [20, 40, 60, 80], heard: 1 },
    { way: [20, 40], heard: 0 },
    { way: [-20, -40, -60], heard: 0 },
    { way: [-20, -40, -60], direction: 'rtl', heard: 1 },
    { way: [20, 40, 60], sinks: 30, heard: 0 },
  ])('over $way px is heard $heard times', ({ way, direction = 'ltr', sinks = 0, heard }) => {
    const fixture = TestBed.createComponent(Row);
    fixture.componentInstance.direction = direction;
    // Draws the row first, so that its direction is in the styles when the touch begins.
    fixture.detectChanges();
    const row: HTMLElement = fixture.nativeElement.querySelector('p');
    const touch = (type: string, clientX = 0, clientY = 0) =>
      row.dispatchEvent(new MouseEvent(type, { clientX, clientY, bubbles: true }));
    touch('pointerdown');
    // The finger sinks evenly: with `sinks` at 30, the three steps are at 30, 60 and 90px.
    way.forEach((x, step) => touch('pointermove', x, sinks * (step + 1)));
    touch('pointerup');
    // Far enough for a swipe and in the same direction as before, but the finger is up, so it must
    // not count.
    touch('pointermove', 200 * Math.sign(way[0]));
    expect(fixture.componentInstance.heard).toBe(heard);
  });
});
