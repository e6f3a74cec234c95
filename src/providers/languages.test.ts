/*
 * Sets LanguagesProvider, with the real store and label loader, over a fake `Api`, and follows a
 * language from the choice to a section's texts and the page's `lang` and `dir`. The community's
 * tables come from `tables`; two tests also replace `fetch`, which brings the app's own English.
 * `isOnline` and `asked` begin afresh before each test, but the document's attributes carry over
 * from one to the next.
 */
import type { Signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Language } from '../records/common';
import type { Labels } from '../text/labels';
import { Api } from './api/api';
import { GlobalStore } from './global-store';
import { LanguagesProvider } from './languages';

/**
 * Hindi and Urdu have no `both`, so under them that text can only come from English.
 */
const tables: Record<string, object> = {
  english: { ABOUT: { about: 'About {{ name }}', both: '{{name}}, {{ name }}' } },
  hindi: { ABOUT: { about: '{{ name }} के बारे में' } },
  urdu: { ABOUT: { about: '{{ name }} کے بارے میں' } },
};

let isOnline = true;
/** What requests named as their language. */
let asked: string[];

beforeEach(() => {
  isOnline = true;
  asked = [];
  // The last part of the path picks the table: `/util/get/labels/hindi` answers with
  // `tables.hindi`.
  const get = async (path: string) => {
    asked.push(document.documentElement.lang);
    return isOnline ? tables[path.split('/').at(-1)!] : Promise.reject(new Error('lost'));
  };
  TestBed.configureTestingModule({ providers: [{ provide: Api, useValue: { get } }] });
});

// The tests that run next would speak the language chosen here.
afterEach(() => localStorage.clear());

// English stands before Kannada in the provider's own list, so the first row fails if that order
// wins.
it.each<[string, Language[] | undefined, string[]]>([
  ['in the community’s order', ['kannada', 'english'], ['ಕನ್ನಡ', 'English']],
  ['without what the app does not know', ['english', 'latin' as Language], ['English']],
  ['none when it knows none', ['latin' as Language], []],
  ['the phone’s when the community names none', [], ['Phone language(English)']],
  ['the same for a missing list', undefined, ['Phone language(English)']],
])('offers languages %s', (_, languages, names) => {
  TestBed.inject(LanguagesProvider).prepareNativeLanguages(languages);
  const offered = TestBed.inject(GlobalStore).native_languages();
  expect(offered.map(entry => entry.name)).toEqual(names);
});

it('fills in the community’s name and follows a change of language', async () => {
  const languages = TestBed.inject(LanguagesProvider);
  const labels = languages.section('ABOUT');
  await languages.restore();
  // In a replacement string `$&` would stand for the matched `{{ name }}`. The provider replaces
  // with a function, so the name arrives as written.
  TestBed.inject(GlobalStore).name.set('A $& B');
  expect(labels()).toEqual({ about: 'About A $& B', both: 'A $& B, A $& B' });
  expect(`${labels()['version']}`).toBe('');
  await languages.choose('hindi');
  expect(labels()['about']).toBe('A $& B के बारे में');
  expect(document.documentElement).toMatchObject({ lang: 'hi', dir: 'ltr' });
  await languages.choose('urdu');
  expect(document.documentElement).toMatchObject({ lang: 'ur', dir: 'rtl' });
});

it('speaks to the server in the stored language from the first request on', async () => {
  // With this, `hi` in the request can only come from `restore`, which writes `lang` before it
  // asks for labels.
  document.documentElement.lang = 'en';
  localStorage.setItem('language', '"hindi"');
  await TestBed.inject(LanguagesProvider).restore();
  expect(asked).toEqual(['hi']);
});

it('has the app’s own English text for one that the community’s table lacks, and nothing until it has come', async () => {
  const own: Record<string, object> = {
    'assets/i18n/english.json': { ABOUT: { about: 'Not this one', both: 'Both of {{ name }}' } },
    'assets/i18n/further/english.json': { ABOUT: { missing: 'Here' }, TAGS: { new: 'NEW' } },
  };
  // One lost file fails the whole first reading, since both are awaited together.
  vi.spyOn(window, 'fetch')
    .mockRejectedValueOnce(new Error('lost'))
    .mockImplementation(async file => Response.json(own[String(file)]));
  const languages = TestBed.inject(LanguagesProvider);
  const [about, tags] = [languages.section('ABOUT') as Signal<Labels>, languages.section('TAGS')];
  await languages.choose('hindi');
  // Hindi's table is there but lacks this key, so this read is what starts the fetching of the
  // English files.
  expect(`${about()['missing']}`).toBe('');
  await vi.waitFor(() => {
    // An event reaches only listeners that are already there, so each round sends another.
    window.dispatchEvent(new Event('online'));
    expect(about()).toMatchObject({ about: 'Merrow के बारे में', both: 'Both of Merrow', missing: 'Here' });
  });
  expect(tags().new).toBe('NEW');
});

it('speaks the chosen language once the connection is back', async () => {
  const languages = TestBed.inject(LanguagesProvider);
  const labels = languages.section('ABOUT');
  isOnline = false;
  vi.spyOn(window, 'fetch')
    .mockRejectedValueOnce(new Error('lost'))
    .mockImplementation(async () => Response.json(tables['english']));
  await languages.choose('urdu');
  expect(labels()).toEqual({});
  // Urdu is still out of reach, but the English files can be read now. Their texts stand in, and
  // the direction stays left to right although the store's language is Urdu.
  await languages.localization();
  expect(labels()['about']).toBe('About Merrow');
  expect(document.documentElement.dir).toBe('ltr');
  isOnline = true;
  await vi.waitFor(() => {
    window.dispatchEvent(new Event('online'));
    expect(labels()['about']).toBe('Merrow کے بارے میں');
  });
  expect(document.documentElement.dir).toBe('rtl');
});
