/*
 * Checks both touch filters by sending made-up events through a small page and noting which ones
 * still reach a listener outside. After a test the body is emptied, but listeners set on
 * `document` or the body stay, so a new test with clicks also runs through the filter of the
 * first.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { meetOnePlace, moveOneThing } from './touches';

afterEach(() => document.body.replaceChildren());

it('lets the second tap of a quick finger choose nothing on another page', () => {
  document.body.innerHTML = `
    <div class="ion-page"><button>1</button><button>2</button></div>
    <div class="ion-page"><button>3</button></div>`;
  const [first, second, other] = document.querySelectorAll('button');
  const tapped = vi.fn();
  meetOnePlace();
  document.body.addEventListener('click', ({ target }) => tapped((target as Element).textContent));
  // `detail` is the count of quick taps that a browser puts into a click.
  const tap = (button: Element, detail: number) =>
    button.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail }));
  tap(first, 1);
  // Swallowed: a second tap within 300 ms on another page than the first.
  tap(other, 2);
  tap(second, 2);
  tap(other, 1);
  expect(tapped.mock.calls.flat()).toEqual(['1', '2', '3']);
});

it('pulls no side menu out with a slider', () => {
  document.body.innerHTML = '<main><input type="range" /><p></p></main>';
  const heard = vi.fn();
  document.addEventListener('touchstart', ({ target }) => heard((target as Element).localName));
  moveOneThing(document.querySelector('main')!);
  for (const part of document.querySelectorAll('input, p'))
    part.dispatchEvent(new Event('touchstart', { bubbles: true }));
  expect(heard.mock.calls.flat()).toEqual(['p']);
});
