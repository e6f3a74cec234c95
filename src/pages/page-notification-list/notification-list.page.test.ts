/*
 * Checks the list of notifications against a scripted server: first a lost answer followed by a
 * change of identity, then two pages that overlap. The helper that opens the page returns a
 * function that reads the lines afresh, so each check sees the current state.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { Failure } from '../../providers/api/failure';
import { NotificationApi } from '../../providers/api/notification-api';
import { GlobalStore } from '../../providers/global-store';
import { Navigation } from '../../providers/navigation';
import type { Notification } from '../../records/notifications';
import { NotificationListPage } from './notification-list.page';

/**
 * The text doubles as the id, so two notifications with equal text count as the same one.
 */
const told = (text: string): Notification => ({
  id: text,
  icon: '',
  message: [text, '', ''],
  created_at: '2027-01-01T10:00:00',
  unread: 0,
  notification_type: 'comment',
  data: { story_id: '1' },
});

/** The page, and the lines that it shows. `isNear`: its end is in sight. */
function open(list: (page: number) => Promise<Notification[]>, isNear = false) {
  // Stands in for the browser's observer and reports from within observe, so no scrolling or
  // layout is needed to bring the end of the list into sight.
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      readonly tell: (changes: object[]) => void;
      constructor(tell: (changes: object[]) => void) {
        this.tell = tell;
      }
      observe() {
        this.tell([{ isIntersecting: isNear }]);
      }
      unobserve() {}
      disconnect() {}
    },
  );
  TestBed.configureTestingModule({
    providers: [
      { provide: NotificationApi, useValue: { list } },
      { provide: Navigation, useValue: {} },
    ],
  });
  const page = TestBed.createComponent(NotificationListPage);
  return () => [...page.nativeElement.querySelectorAll('.main')].map((line: Element) => line.textContent);
}

it('lists what each identity was told, and asks again for a first page that got lost', async () => {
  let answer = () => {};
  // The promise's function runs at once, so answer already resolves it by the time the test calls
  // it.
  const held = new Promise<Notification[]>(resolve => (answer = () => resolve([told('To the mask')])));
  // Taken in this order: the first request fails, the second brings the member's list, and the
  // third waits until the test lets it go.
  const answers = [new Failure(''), [told('To the member')], held];
  const list = vi.fn(async () => {
    const answer = answers.shift() ?? [];
    if (answer instanceof Failure) throw answer;
    return answer;
  });
  const lines = open(list);
  await vi.waitFor(() => expect(list).toHaveBeenCalled());
  await vi.waitFor(() => {
    // Sent again with every attempt, since the list may not be listening yet at the first one.
    window.dispatchEvent(new Event('online'));
    expect(lines()).toEqual(['To the member']);
  });
  // Changing the identity makes the page empty its list and ask anew, which takes the held answer.
  TestBed.inject(GlobalStore).identity.set(1);
  // Until its own come, the mask sees none of the member's.
  await vi.waitFor(() => expect(lines()).toEqual([]));
  answer();
  await vi.waitFor(() => expect(lines()).toEqual(['To the mask']));
});

it('lists each notification once, also when a new one has moved the pages', async () => {
  const pages = [
    [told('Ben wrote'), told('Ravi wrote')],
    [told('Ravi wrote'), told('Meera wrote')],
  ];
  // Pages count from 1, the array from 0. Past the second page the answer is empty, which gives
  // the list nothing more to add.
  const lines = open(async page => pages[page - 1] ?? [], true);
  await vi.waitFor(() => expect(lines()).toContain('Meera wrote'));
  expect(lines()).toEqual(['Ben wrote', 'Ravi wrote', 'Meera wrote']);
});
