/*
 * Checks that an age computed from `Clock` is renewed by the clock's own timer.
 */
import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { getDateFormat } from '../text/ages';
import { Clock } from './clock';

afterEach(() => void vi.useRealTimers());

it('lets what was just written be new, and grow old by itself', () => {
  // Has to come before the clock is injected: its constructor already sets the first timer.
  vi.useFakeTimers({ now: new Date('2026-05-04T12:00:00Z') });
  const { now } = TestBed.inject(Clock);
  vi.advanceTimersByTime(50_000);
  const age = computed(() => getDateFormat('2026-05-04T12:00:49', now()));
  expect(age()).toBe('now');
  // Now 12:02:00, 71 seconds after the stamp.
  vi.advanceTimersByTime(70_000);
  expect(age()).toBe('1 min');
});
