/*
 * Checks the branch of `geocode` that uses the map service, with a stub on the window.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { Api } from './api/api';
import { AppConfig } from '../editions/app-config';
import { geocode } from './geocoder';

afterEach(() => {
  // `AppConfig` is a shared object, so the change would outlast the test.
  AppConfig.localServices = true;
  vi.unstubAllGlobals();
});

it('asks the map service where a community uses one', async () => {
  class Geocoder {
    async geocode(question: { placeId: string }) {
      // `askMapService` turns this rejection into a status other than `OK`, hence `undefined` for
      // the caller.
      if (question.placeId !== 'pune') throw Object.assign(new Error(), { code: 'ZERO_RESULTS' });
      return { results: [{ formatted_address: 'Pune, Maharashtra, India' }] };
    }
  }
  AppConfig.localServices = false;
  const api = TestBed.inject(Api);
  // Found by `mapService`, which then adds no script.
  vi.stubGlobal('google', { maps: { Geocoder } });
  expect(await geocode(api, { placeId: 'pune' })).toEqual({ formatted_address: 'Pune, Maharashtra, India' });
  expect(await geocode(api, { placeId: 'atlantis' })).toBeUndefined();
});
