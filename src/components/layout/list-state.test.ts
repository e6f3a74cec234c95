/*
 * Drives ListState with a scripted list and checks how often it asks and what text it leaves on
 * the page. The helper opened() loads the first page, then alternates settling and `online`
 * events, so that a lost request gets its chances to be repeated while a refused one has to stay
 * as it is.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { Failure } from '../../providers/api/failure';
import { PagedList } from '../../providers/paged-list';
import { SearchedList } from '../../providers/searched-list';
import { ListState } from './list-state';

const LOST = new Failure('');
const REFUSED = new Failure('Not today', 0);

/** A page whose list gets these answers, one after the other, while the connection keeps coming back. */
async function opened(answers: (Error | string[])[], kind: typeof PagedList<string> = PagedList) {
  const ask = vi.fn(async () => {
    // The running call is already counted, so the first one reads index 0. The last answer
    // repeats: with two answers, a third call gets min(3, 2) - 1 = 1 again.
    const answer = answers[Math.min(ask.mock.calls.length, answers.length) - 1];
    if (answer instanceof Error) throw answer;
    return answer;
  });
  const list = new kind(ask as never);
  const page = TestBed.createComponent(ListState);
  page.componentRef.setInput('list', list);
  // The rejection is swallowed here because the failure is checked through what the page says.
  await list.first().catch(() => undefined);
  const says = () => (page.nativeElement as HTMLElement).textContent!.replace(/\s+/g, ' ').trim();
  for (let round = 0; round < 5; round++) {
    await page.whenStable();
    window.dispatchEvent(new Event('online'));
  }
  await page.whenStable();
  return { ask, list, page, says };
}

it.each([
  { answers: [['tea']], asked: 1, says: '' },
  { answers: [[]], asked: 1, says: 'Sorry, no results' },
  { answers: [LOST, LOST, ['tea']], asked: 3, says: '' },
  { answers: [LOST, new Failure('Closed for a moment', 503), []], asked: 3, says: 'Sorry, no results' },
  { answers: [REFUSED, ['tea']], asked: 1, says: 'Not todayRETRY' },
  { answers: [LOST, REFUSED, ['tea']], asked: 2, says: 'Not todayRETRY' },
])('$answers: asks $asked times and says "$says"', async ({ answers, asked, says }) => {
  const page = await opened(answers);
  expect(page.ask).toHaveBeenCalledTimes(asked);
  expect(page.says()).toBe(says);
});

it('says nothing over an older answer to the same question, and why another one doesn’t come', async () => {
  const { list, page, says } = await opened([['tea'], REFUSED], SearchedList as never);
  await list.first().catch(() => undefined);
  await page.whenStable();
  expect(says()).toBe('');
  // The second request was refused for the question that already had its tea, so nothing was said.
  // A new question has no older answer, and the repeated refusal now shows.
  (list as SearchedList<string>).search.set('team');
  await list.first().catch(() => undefined);
  await page.whenStable();
  expect(says()).toBe('Not todayRETRY');
});

it('asks no more once the page has closed', async () => {
  const { ask, list, page } = await opened([['tea'], LOST]);
  list.show([]);
  await list.first().catch(() => undefined);
  await page.whenStable();
  page.destroy();
  window.dispatchEvent(new Event('online'));
  // A timer runs after the promise callbacks already queued, so a third request set off by the
  // event would be counted before the check.
  await new Promise(resolve => setTimeout(resolve));
  expect(ask).toHaveBeenCalledTimes(2);
});
