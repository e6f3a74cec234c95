/*
 * Renders the former membership card under the real rules of four editions and drives it through
 * the DOM. `open` puts one edition's `formerCard` into the shared `AppConfig`, fills the store and
 * creates the page; the cases then click Done or an answer and look at what was sent, enabled or
 * opened. The network is a stub that notes each call in `requests`.
 */
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AppConfig } from '../../editions/app-config';
import { AppConfig as merrow } from '../../editions/merrow.edition';
import { AppConfig as rovanta } from '../../editions/rovanta.edition';
import { AppConfig as tessaloCorp } from '../../editions/tessalocorp.edition';
import { AppConfig as vosk } from '../../editions/vosk.edition';
import { GlobalStore } from '../../providers/global-store';
import { Navigation, PAGE_TABLE } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import type { MemberProfile } from '../../records/members';
import { PAGES } from '../pages';

const me = {
  id: '5',
  name: 'Asha',
  dob: '1990-05-01T00:00:00',
  display_location: 'Pune, Maharashtra ...',
  city: 'Pune',
  attribute_1: '2009',
  attribute_2: 'Studio',
  profile_image: { url: 'https://example.org/asha.jpg' },
} as MemberProfile;

const editions = { merrow, rovanta, tessaloCorp, vosk };
const { formerCard } = AppConfig;
/**
 * The path and the parsed body of each call, in the order they were made.
 */
let requests: [string, Record<string, string>][];

beforeEach(() => {
  document.documentElement.lang = 'en';
  requests = [];
  // Answers success to whatever path is asked; a call without a body is noted with an empty
  // object.
  vi.stubGlobal('fetch', async (path: string, { body }: RequestInit = {}) => {
    requests.push([path, JSON.parse(String(body ?? '{}'))]);
    return Response.json({ status: 1, data: { validation: 1 } });
  });
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ useSetInputAPI: true, animated: false }),
      { provide: PAGE_TABLE, useValue: PAGES },
      { provide: Overlays, useValue: { during: (_: string, work: () => unknown) => work() } },
    ],
  });
});

afterEach(() => {
  // The cases overwrite this on a shared object, so without putting it back one edition's rules
  // would leak into the next case.
  AppConfig.formerCard = formerCard;
  vi.unstubAllGlobals();
});

async function open(edition: keyof typeof editions, profile: MemberProfile) {
  // Comes before the page is created: `AppConfig` is a plain object, so the page's computed values
  // wouldn't notice a later change.
  AppConfig.formerCard = editions[edition].formerCard;
  const store = TestBed.inject(GlobalStore);
  store.myProfileData.set(profile);
  // Without this the rows for the company and the year of passing are left out.
  store.show_extra_fields.set(true);
  const fixture = TestBed.createComponent(await PAGES.OnboardingProfPage());
  fixture.componentRef.setInput('role', 'alumni');
  await fixture.whenStable();
  return fixture.nativeElement as HTMLElement;
}

/**
 * Null when the page shows no such button, which the table of editions below reads as undefined.
 */
const done = (page: HTMLElement) => page.querySelector<HTMLButtonElement>('button[aria-label="Done"]');

it('saves the rows that every member has, then opens the tabs', async () => {
  const setRoot = vi.spyOn(TestBed.inject(Navigation), 'setRoot').mockResolvedValue();
  done(await open('tessaloCorp', me))!.click();
  await vi.waitFor(() => expect(setRoot).toHaveBeenCalledWith('TabsPage'));
  expect(requests.map(([path]) => path)).toEqual([
    '/user/profile/validate',
    '/user/membership/update',
    '/me/system/card/clear',
  ]);
  // The record keeps the year in `attribute_1` and the company in `attribute_2`, the other way
  // round from the page's row keys. Validation gets plain text, the update Base64.
  expect(requests[0]![1]).toMatchObject({ attribute_1: '2009', attribute_2: 'Studio' });
  expect(requests[1]![1]).toMatchObject({ city: 'Pune', name: btoa('Asha'), attribute_2: btoa('Studio') });
  expect(Object.keys(requests[1]![1])).toHaveLength(11);
});

// The last column is whether Done is enabled, with undefined for no button at all. For instance,
// rovanta with the mask on lacks only a name: without one Done is disabled, with 'Owl' it is
// enabled.
it.each<[keyof typeof editions, Partial<MemberProfile>, boolean | undefined]>([
  ['tessaloCorp', { profile_image: null }, false],
  ['rovanta', { avatar_toggle: 1 }, false],
  ['rovanta', { avatar_toggle: 1, avatar_name: 'Owl' }, true],
  ['vosk', {}, false],
  ['vosk', { designation: 'Architect', profile_image: null }, true],
  ['vosk', { designation: 'Architect', avatar_toggle: 1 }, undefined],
  ['merrow', { designation: 'Architect' }, undefined],
])('in %s, a member with %j can finish: %s', async (edition, changes, canFinish) => {
  const button = done(await open(edition, { ...me, ...changes }));
  expect(button ? !button.disabled : undefined).toBe(canFinish);
});

it('shows the day of birth beside the age, of whichever year, and no year of passing that is still to come', async () => {
  const modal = vi.spyOn(TestBed.inject(Navigation), 'modal').mockResolvedValue(undefined);
  const row = (page: HTMLElement, text: string) =>
    [...page.querySelectorAll<HTMLButtonElement>('.answer')].find(({ textContent }) => textContent!.includes(text))!;
  const page = await open('merrow', me);
  row(page, 'May 01, 1990 (').click();
  row(page, '2009').click();
  await vi.waitFor(() => expect(modal).toHaveBeenCalledTimes(2));
  // The calls stand in the order of the clicks: the age row sets no latest year, the row of the
  // year of passing sets the current one.
  const latest = modal.mock.calls.map(([, params]) => (params as { max?: string }).max);
  expect(latest).toEqual([undefined, String(new Date().getFullYear())]);
});
