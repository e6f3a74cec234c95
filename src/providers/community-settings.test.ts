/*
 * Checks that `CommunitySettings` survives a lost first answer and fills the store with a later
 * one.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { Api } from './api/api';
import { Failure } from './api/failure';
import { CommunitySettings } from './community-settings';
import { GlobalStore } from './global-store';

it('lets members sign in with phone numbers, also when the first answer got lost', async () => {
  const get = vi.fn().mockRejectedValueOnce(new Failure('')).mockResolvedValue({ mobile_number_validation: 1 });
  TestBed.configureTestingModule({ providers: [{ provide: Api, useValue: { get } }] });
  const { isMobileConfig } = TestBed.inject(GlobalStore);
  await TestBed.inject(CommunitySettings).load();
  expect(isMobileConfig()).toBe(false);
  // The failed request has cleared `loading`, so the next `load()` asks again instead of returning
  // the finished promise.
  window.dispatchEvent(new Event('online'));
  await vi.waitFor(() => expect(isMobileConfig()).toBe(true));
});
