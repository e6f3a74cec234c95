/*
 * Opens the popup from the page table with stubs for the members, the labels and the closing, then
 * taps buttons by their visible names. One test goes from a list one over the limit, where the
 * choice is refused, to a list exactly at the limit, which is handed over whole.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { ZoneApi } from '../../providers/api/zone-api';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import type { ZoneMember } from '../../records/zones';
import { PAGES } from '../pages';

it('calls a thousand members, and says that it can’t call more', async () => {
  const called: ZoneMember[][] = [];
  // 1001 is the smallest number that must be refused, as the alert names 1,000.
  const members = Array.from({ length: 1001 }, (_, n) => ({
    user: { id: `${n}`, name: `Member ${n}` },
    role: ['MEMBER'],
  }));
  TestBed.configureTestingModule({
    providers: [
      { provide: ZoneApi, useValue: { allMembers: async () => members } },
      {
        provide: LanguagesProvider,
        useValue: { section: () => () => ({ select_all: 'Select All', unselect_all: 'Unselect All', start: 'Start' }) },
      },
      {
        provide: Navigation,
        useValue: { close: async (_: Element, chosen: ZoneMember[]) => void called.push(chosen) },
      },
    ],
  });
  const popover = TestBed.createComponent(await PAGES.PopupZoneMembersPage());
  popover.componentRef.setInput('zone', '7');
  await popover.whenStable();
  const element: HTMLElement = popover.nativeElement;
  const tap = async (name: string) => {
    const buttons = [...element.querySelectorAll('button')];
    buttons.find(({ textContent }) => textContent.includes(name))!.click();
    await popover.whenStable();
  };
  const refusal = () => element.querySelector('[role=alert]')?.textContent;

  await tap('Select All');
  expect(refusal()).toContain('1,000');
  expect(element.textContent).not.toContain('Start');
  // The stub returns this same array on each call, so the next load brings 1000 members without a
  // new stub.
  members.pop();
  // Brackets reach the protected field, which a dot would not in TypeScript.
  await popover.componentInstance['zoneMembers'].first();
  await tap('Select All');
  expect(refusal()).toBeUndefined();
  await tap('Start');
  // A single entry also shows that the refused choice closed nothing.
  expect(called.map(({ length }) => length)).toEqual([1000]);
});
