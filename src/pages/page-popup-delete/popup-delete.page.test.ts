/*
 * Checks which choices the card menu offers and what it closes with when a card is pinned or
 * unpinned. The server calls, the navigation and the closing are mocks shared by the tests and
 * reset before each one. Every test first sets the answers of the zone, then opens the popup,
 * since it asks for them as it starts.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it, vi } from 'vitest';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { ProfileService } from '../../providers/profile';
import { ZoneApi } from '../../providers/api/zone-api';
import type { Story } from '../../records/card';
import { PopupDeletePage } from './popup-delete.page';

const zones = { status: vi.fn(), zone: vi.fn() };
const navigation = { popover: vi.fn() };
const dismiss = vi.fn();
/**
 * Each label reads as its own key, so rows can be found by key whatever the language.
 */
const labels = signal(new Proxy({} as Record<string, string>, { get: (_, name) => name }));

async function open(card: Partial<Story>, userId = '9'): Promise<HTMLElement> {
  const fixture = TestBed.createComponent(PopupDeletePage);
  // Replaces the page's own closing by a mock, so that the choice can be read from its call. This
  // has to happen before a row is clicked.
  Object.assign(fixture.componentInstance, { close: dismiss });
  fixture.componentRef.setInput('userId', userId);
  // The card is spread last, so a test may replace the default zone.
  fixture.componentRef.setInput('story', { zone: { id: 'z' }, ...card });
  // Waits until the first answers have been rendered, because the pin row depends on the member's
  // role.
  await fixture.whenStable();
  return fixture.nativeElement;
}
const row = (popover: HTMLElement, name: string) =>
  [...popover.querySelectorAll('button')].find(button => button.textContent?.includes(name));

beforeEach(() => {
  vi.resetAllMocks();
  // The reset above drops earlier answers too, so the leader's role is set again after it.
  zones.status.mockResolvedValue({ role: ['LEADER'] });
  TestBed.configureTestingModule({
    providers: [
      { provide: ZoneApi, useValue: zones },
      { provide: Navigation, useValue: navigation },
      { provide: ProfileService, useValue: { me: signal({ id: '7_mask' }) } },
      { provide: LanguagesProvider, useValue: { section: () => labels } },
    ],
  });
});

// Columns: the case, the zone's answer, the row to click, whether this card is pinned, the answer
// to the question, and the expected choice.
it.each([
  ['nothing is pinned yet', { pinstatus: false }, 'Pin this Card', false, undefined, 'Pin this Card'],
  ['the member agrees', { pinstatus: true }, 'Pin this Card', false, 'yes_do_it', 'Pin this Card'],
  ['the member declines', { pinstatus: true }, 'Pin this Card', false, undefined, 'cancel'],
  ['this card is pinned', { pinstatus: true }, 'Un Pin this Card', true, undefined, 'Un Pin this Card'],
])('pinning when %s', async (_, zone, name, pinstatus, answer, result) => {
  zones.zone.mockResolvedValue(zone);
  navigation.popover.mockResolvedValue(answer);
  row(await open({ pinstatus }), name)!.click();
  // Choosing may wait for an answer first, so the call is awaited rather than expected right after
  // the click.
  await vi.waitFor(() => expect(dismiss).toHaveBeenCalledExactlyOnceWith(result));
  // The question comes up just where another card's pin would be replaced: the zone has a pin and
  // this card isn't it.
  expect(navigation.popover).toHaveBeenCalledTimes(zone.pinstatus && !pinstatus ? 1 : 0);
});

it('a plain member pins nothing, and each gets the choices for their own or for another card', async () => {
  zones.status.mockResolvedValue({ role: ['MEMBER'] });
  zones.zone.mockResolvedValue({ pinstatus: false });
  // The profile's id is '7_mask' and the author's '7': both have to count as the same member.
  const own = await open({}, '7');
  expect([row(own, 'Pin'), row(own, 'report_offensive_content')]).toEqual([undefined, undefined]);
  expect(row(own, 'delete_card')).toBeDefined();
  // An empty author stands for a card that isn't the member's own, so it can be hidden from the
  // feed but not deleted.
  const showcase = await open({}, '');
  expect(row(showcase, 'delete_card')).toBeUndefined();
  expect(row(showcase, 'remove_from_my_feed')).toBeDefined();
});
