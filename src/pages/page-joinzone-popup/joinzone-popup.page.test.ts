import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { Failure } from '../../providers/api/failure';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { PAGES } from '../pages';

// No screen leads here; it opens by name.
it('joins a zone by its code, which can be corrected', async () => {
  // Takes both the toasts and the results of closing, so a single list of calls shows which came
  // first.
  const close = vi.fn();
  const joinByCode = vi.fn(async (code: string) => {
    if (code !== 'merrow') throw new Failure('This code is not valid', 0);
    return { message: 'Welcome', zone: { id: '7' } };
  });
  TestBed.configureTestingModule({
    providers: [
      { provide: LanguagesProvider, useValue: { section: () => () => ({ create: 'CREATE', join: 'JOIN' }) } },
      { provide: Navigation, useValue: { close: (_: Element, result: unknown) => close(result) } },
      { provide: Overlays, useValue: { during: (_: string, work: () => unknown) => work(), toast: close } },
      { provide: ZoneApi, useValue: { joinByCode } },
    ],
  });
  const popover = TestBed.createComponent(await PAGES.JoinzonePopupPage());
  await popover.whenStable();
  const page: HTMLElement = popover.nativeElement;
  const [create, join] = page.querySelectorAll('button');
  const enter = async (code: string) => {
    // Setting the value from code fires no event, so the input event has to be sent by hand.
    const field = page.querySelector('input')!;
    field.value = code;
    field.dispatchEvent(new Event('input'));
    // The button is disabled while the code is empty, and a click on a disabled button does
    // nothing. The new state must be rendered first.
    await popover.whenStable();
    join.click();
    await popover.whenStable();
  };

  expect(join.disabled).toBe(true);
  await enter('marrow');
  expect(page.querySelector('[role=alert]')?.textContent).toBe('This code is not valid');
  // Covers the toast too: a refused code neither greets nor closes.
  expect(close).not.toHaveBeenCalled();
  await enter('merrow');
  expect(close.mock.calls).toEqual([['Welcome'], [{ invite: 'success', succs_msg: 'Welcome', id: '7' }]]);
  create.click();
  expect(close).toHaveBeenLastCalledWith('createzone');
});
