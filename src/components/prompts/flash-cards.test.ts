/*
 * Checks when the strip of cards moves by itself. Fake timers drive the component's interval, and
 * calls to a stubbed scrollTo are counted as moves. The strip has to stop while a dialog is open
 * or its page has no width, and go on once the dialog closes.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { PromptApi } from '../../providers/api/prompt-api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import type { FlashCard } from '../../records/prompts';
import { Invitations } from '../members/invitations';
import { FlashCards } from './flash-cards';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('stands still while one of its dialogs or another tab is open', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  const cards = ['1', '2'].map(id => ({ id, interaction: 'URL', card_type: 'CARD', title: `Card ${id}` }) as FlashCard);
  let answer = () => {};
  // The dialog stays open until the test calls answer, which holds the component in its paused
  // state.
  const popover = () => new Promise<void>(resolve => (answer = resolve));
  TestBed.configureTestingModule({
    providers: [
      { provide: PromptApi, useValue: { flashCards: async () => cards } },
      { provide: LanguagesProvider, useValue: { section: () => () => ({}) } },
      { provide: Navigation, useValue: { popover } },
      { provide: Invitations, useValue: {} },
    ],
  });
  const prompts = TestBed.createComponent(FlashCards);
  // Lets the promises of the loading settle, so that the cards exist before they are rendered.
  await vi.advanceTimersByTimeAsync(0);
  prompts.detectChanges();
  const element: HTMLElement = prompts.nativeElement;
  const slides = element.querySelector('section')!.parentElement!;
  // The component takes a width of zero for a page that isn't shown, so the strip needs a width
  // before it can move.
  const width = vi.spyOn(slides, 'clientWidth', 'get').mockReturnValue(300);
  const scrollTo = vi.fn();
  slides.scrollTo = scrollTo;
  const movesIn = async (seconds: number) => {
    scrollTo.mockClear();
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return scrollTo.mock.calls.length;
  };

  // Nine seconds at one step every three seconds make three moves.
  expect(await movesIn(9)).toBe(3);
  element.querySelector<HTMLElement>('section button[aria-label]')!.click();
  expect(await movesIn(9)).toBe(0);
  // The dialog closes without an answer, so both cards stay and the moves begin again.
  answer();
  expect(await movesIn(9)).toBe(3);
  // Stands for another tab being open: the strip still exists but takes up no room.
  width.mockReturnValue(0);
  expect(await movesIn(9)).toBe(0);
});
