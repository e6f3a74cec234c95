import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { GlobalStore } from '../../providers/global-store';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { BroadcastInviteZonesPage } from './broadcast-invite-zones.page';

// Otherwise the replaced `navigator` would outlive this test.
afterEach(() => vi.unstubAllGlobals());

it('shares the picture of a zone with the addresses of the app, and tells when that can’t be done', async () => {
  const told: string[] = [];
  TestBed.configureTestingModule({
    providers: [
      { provide: Navigation, useValue: {} },
      { provide: Overlays, useValue: { tell: async (words: string) => told.push(words) } },
    ],
  });
  // Not among the providers above, so this is the real store, and the page reads the addresses set
  // here.
  const store = TestBed.inject(GlobalStore);
  store.ios_url.set('https://ios.example');
  store.android_url.set('https://android.example');
  const fixture = TestBed.createComponent(BroadcastInviteZonesPage);
  fixture.componentRef.setInput('zone', { master_invite_attachment: { url: 'https://a.example/zone.png' } });
  await fixture.whenStable();
  const tapShare = async () => {
    fixture.nativeElement.querySelector('.button').click();
    await fixture.whenStable();
  };

  const share = vi.fn(async () => undefined);
  vi.stubGlobal('navigator', { share });
  await tapShare();
  // The web address depends on the edition and is left open. The picture's address goes out as
  // `url`.
  expect(share).toHaveBeenCalledWith({
    text: expect.stringMatching(/^\n\nWeb: \S+\nApple: https:\/\/ios.example\nAndroid:https:\/\/android.example$/),
    url: 'https://a.example/zone.png',
  });
  expect(told).toEqual([]);

  vi.stubGlobal('navigator', {});
  await tapShare();
  // The message follows several awaits after the tap, so it is waited for.
  await vi.waitFor(() => expect(told).toEqual(['This could not be shared from here']));
});
