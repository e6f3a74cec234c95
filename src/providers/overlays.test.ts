/*
 * Checks with fake controllers when `Overlays` shows its waiting sign and when it holds a toast
 * back.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Overlays } from './overlays';

const indicator = {
  present: vi.fn(),
  dismiss: vi.fn(),
  remove: vi.fn(),
  // Both resolve at once, so `under` counts the sign as given up while the work goes on. The
  // answer must still come through.
  onWillDismiss: () => Promise.resolve(),
  onDidDismiss: () => Promise.resolve(),
};
/**
 * Finishes the making of the indicator, at the moment the test chooses.
 */
let made: (element: typeof indicator) => void;

beforeEach(() => {
  vi.useFakeTimers();
  const create = () => new Promise(resolve => (made = resolve));
  TestBed.configureTestingModule({ providers: [{ provide: LoadingController, useValue: { create } }] });
});

afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
});

// The indicator is asked for after 250 ms and ready at 500. Work of 100 ms never asks for it, work
// of 400 ms has ended by then, and work of 2000 ms gets it shown once and dismissed once.
it.each([
  ['quick work', 100, 0],
  ['work that ends while the indicator is being made', 400, 0],
  ['slow work', 2000, 1],
])('an indicator for %s', async (_, duration, shown) => {
  const work = new Promise(resolve => setTimeout(() => resolve('done'), duration));
  const answer = TestBed.inject(Overlays).unlessQuick('Loading', work);
  await vi.advanceTimersByTimeAsync(500);
  made?.(indicator);
  await vi.advanceTimersByTimeAsync(2000);
  expect(await answer).toBe('done');
  expect(indicator.present).toHaveBeenCalledTimes(shown);
  expect(indicator.dismiss).toHaveBeenCalledTimes(shown);
});

it('a toast stays away while an alert says the same', async () => {
  const alert = Object.assign(document.createElement('div'), {
    present: async () => undefined,
    // Never resolves, so the alert goes on standing through both toasts.
    onDidDismiss: () => new Promise(() => undefined),
  });
  const toast = { present: vi.fn() };
  TestBed.overrideProvider(AlertController, { useValue: { create: async () => alert } });
  TestBed.overrideProvider(ToastController, { useValue: { create: async () => toast } });
  const overlays = TestBed.inject(Overlays);
  // Not awaited, since `tell` ends only with the alert. `ask` notes the message before its first
  // wait, so the toast on the next line finds it already.
  void overlays.tell('Connection dropped', { title: 'No internet?' });
  await overlays.toast('Connection dropped');
  expect(toast.present).not.toHaveBeenCalled();
  await overlays.toast('Your card is posted');
  expect(toast.present).toHaveBeenCalledOnce();
});
