/*
 * Runs Navigation without Ionic's real stack: plain objects and elements stand in for the page
 * stack and the popover, and the page table is empty because no page is opened by name. What is
 * checked is how `close` finds what to close from the place of an element in the document, and how
 * `awaited` and `here` compare the present with the moment they were called. The calls at the top
 * are there for their types alone.
 */
import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { IonNav } from '@ionic/angular/ion-nav';
import { expect, it, vi } from 'vitest';
import { closing, Navigation, PAGE_TABLE, type PageTable } from './navigation';
import { Overlays } from './overlays';

/** Never called: the compiler refuses each of these, or the build of the tests fails. */
export function refusedByTheCompiler(navigation: Navigation): void {
  // @ts-expect-error Replies belong to a comment.
  void navigation.push('RepliesPage');
  // @ts-expect-error And the comment to a card.
  void navigation.push('RepliesPage', { id: '1' });
  // @ts-expect-error Nobody reads this one.
  void navigation.push('AboutPage', { anything: 1 });
  // @ts-expect-error A page closes with what it declares, or with nothing.
  void navigation.pop({ anything: 1 });
  // @ts-expect-error It answers "yes_do_it".
  void navigation.popover('PopupPinCardPage').then(answer => answer === 'yes');
}

@Component({ selector: 'test-question', template: `{{ text() }}` })
class Question {
  readonly text = input('');
  /**
   * `closing` injects Navigation and the host element, so it has to run while the component is
   * being created, as a field does.
   */
  readonly close = closing<'yes'>();
}

it('a popover closes itself with its result', async () => {
  TestBed.configureTestingModule({ providers: [{ provide: PAGE_TABLE, useValue: {} as PageTable }] });
  const question = TestBed.createComponent(Question);
  const dismiss = vi.fn().mockResolvedValue(true);
  // `close` looks for the nearest `ion-popover` around the component, so a bare element with a
  // `dismiss` is enough.
  const popover = Object.assign(document.createElement('ion-popover'), { dismiss });
  popover.append(question.nativeElement);
  await question.componentInstance.close('yes');
  expect(dismiss).toHaveBeenCalledExactlyOnceWith('yes');
});

it('a popover that the member has closed takes no page along when its answer comes', async () => {
  TestBed.configureTestingModule({ providers: [{ provide: PAGE_TABLE, useValue: {} as PageTable }] });
  const pop = vi.fn();
  const page = { element: document.createElement('div') };
  const stack: unknown = { getActive: async () => page, canGoBack: async () => true, pop };
  TestBed.inject(Navigation).useStack(stack as IonNav);
  // This question stands in neither an overlay nor the active page, so `close` leaves the stack
  // alone. The second one is inside the page's element, and there the same call pops.
  await TestBed.createComponent(Question).componentInstance.close('yes');
  expect(pop).not.toHaveBeenCalled();
  const question = TestBed.createComponent(Question);
  page.element.append(question.nativeElement);
  await question.componentInstance.close('yes');
  expect(pop).toHaveBeenCalledOnce();
});

it('tells whether the member still waits for an answer, and is still on the page that asked for it', async () => {
  TestBed.configureTestingModule({ providers: [{ provide: PAGE_TABLE, useValue: {} as PageTable }] });
  let page = {};
  const navigation = TestBed.inject(Navigation);
  navigation.useStack({ getActive: async () => page } as unknown as IonNav);
  // Both remember the active page at this call, and `awaited` also the count of signs given up, so
  // they must be made before either changes.
  const [isAwaited, isHere] = [navigation.awaited(), navigation.here()];
  expect([await isAwaited(), await isHere()]).toEqual([true, true]);
  TestBed.inject(Overlays).signsGivenUp++;
  expect([await isAwaited(), await isHere()]).toEqual([false, true]);
  // Pages are compared by identity: another empty object is another page.
  page = {};
  expect(await isHere()).toBe(false);
});
