/*
 * Checks which chips the popup shows for given topics and what its two buttons hand back.
 * Navigation is replaced by a stub that only records the answers, so the popup stays in place
 * after the first click and both buttons can be tried in one run.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { Navigation } from '../../providers/navigation';
import { PopupSendAllusersPage } from './popup-send-allusers.page';

it.each([
  { inputTopics: [], topics: [], chips: [] },
  { inputTopics: ['#tea'], topics: ['#1'], chips: ['#tea', '##1'] },
  { inputTopics: ['#tea', '*milk'], topics: ['cups', 'food', 'home'], chips: ['#tea', '#milk', '+3 Others'] },
])('asks before something goes to all who follow $chips', async ({ chips, ...topics }) => {
  const answers: unknown[] = [];
  const close = async (_: Element, answer: unknown) => answers.push(answer);
  TestBed.configureTestingModule({ providers: [{ provide: Navigation, useValue: { close } }] });
  const fixture = TestBed.createComponent(PopupSendAllusersPage);
  for (const [name, value] of Object.entries(topics)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  expect([...page.querySelectorAll('.chip')].map(chip => chip.textContent)).toEqual(chips);
  // Clicked in the order of the page: cancel, which answers undefined, and then send.
  page.querySelectorAll('button').forEach(button => button.click());
  expect(answers).toEqual([undefined, 'send']);
});
