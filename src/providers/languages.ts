import { computed, inject, Injectable, type Signal, signal } from '@angular/core';
import { nextTry } from '../device/network';
import { readStored, writeStored } from '../device/storage';
import { wait } from '../device/waiting';
import type { Language } from '../records/common';
import type { Labels, LabelsOf, LabelTable, Section } from '../text/labels';
import { Api } from './api/api';
import { GlobalStore, type LanguageEntry } from './global-store';
import { LabelsTranslateLoader } from './label-loader';
import { NO_INTERNET, type NoInternetTexts } from './no-internet';
import { once } from './once';

/** Every language by its name in its own script. */
const LANGUAGES: readonly LanguageEntry[] = [
  { name: 'English', value: 'english' },
  { name: 'हिंदी', value: 'hindi' },
  { name: 'ಕನ್ನಡ', value: 'kannada' },
  { name: 'తెలుగు', value: 'telugu' },
  { name: 'தமிழ்', value: 'tamil' },
  { name: 'മലയാളം', value: 'malayalam' },
  { name: 'বাংলা', value: 'bengali' },
  { name: 'मराठी', value: 'marathi' },
  { name: 'ગુજરાતી', value: 'gujarati' },
  { name: 'اردو', value: 'urdu' },
  { name: 'ଓଡିଆ', value: 'odia' },
  { name: 'ਪੰਜਾਬੀ', value: 'punjabi' },
];

/** For the page's `lang`, which picks fonts, spacing and a screen reader's voice. */
const CODES: Record<Language, string> = {
  english: 'en',
  hindi: 'hi',
  kannada: 'kn',
  telugu: 'te',
  tamil: 'ta',
  malayalam: 'ml',
  bengali: 'bn',
  marathi: 'mr',
  gujarati: 'gu',
  urdu: 'ur',
  odia: 'or',
  punjabi: 'pa',
};

// Then the app's own English texts stand in for labels that are still on their way.
const LABELS_TIMEOUT_MS = 3000;

const isEmpty = (table: LabelTable): boolean => !Object.keys(table).length;

/** The member's language and its labels, switched while the app runs. */
@Injectable({ providedIn: 'root' })
export class LanguagesProvider {
  private readonly api = inject(Api);
  private readonly store = inject(GlobalStore);
  private readonly loader = inject(LabelsTranslateLoader);
  private readonly table = signal<LabelTable>({});
  /** The app's own texts, read when the community's table lacks one, or doesn't come. */
  private readonly english = signal<LabelTable>({});
  private gaps?: Promise<void>;
  private readonly sections = new Map<string, Signal<Labels>>();

  readonly noInternet = computed<NoInternetTexts>(() => this.getErrorMessage(this.store.language()));

  /** The server has answered with the labels in use. */
  get haveCome(): boolean {
    return this.loader.knows(this.store.language());
  }

  /** The language chosen on this phone, before anything is shown. */
  async restore(): Promise<void> {
    const language = (await readStored<Language>('language')) ?? 'english';
    this.store.language.set(language);
    // Requests name it to the server, and the first ones leave before the labels have come.
    document.documentElement.lang = CODES[language];
    await Promise.race([this.localization(), wait(LABELS_TIMEOUT_MS)]);
    if (isEmpty(this.table())) await this.fillGaps();
  }

  /** Loads the labels of the store's language and switches every page to them. */
  async localization(): Promise<void> {
    const language = this.store.language();
    const table = await this.loader.getTranslation(language);
    if (isEmpty(table)) await this.fillGaps();
    if (language !== this.store.language()) return;
    this.table.set(table);
    document.documentElement.lang = CODES[language];
    // English stands in for a table that is missing.
    document.documentElement.dir = language === 'urdu' && !isEmpty(table) ? 'rtl' : 'ltr';
    if (!this.loader.knows(language)) void this.tryAgain();
  }

  private readonly tryAgain = once(async () => {
    await nextTry();
    void this.localization();
  });

  async choose(language: Language): Promise<void> {
    this.store.language.set(language);
    await writeStored('language', language);
    await this.localization();
  }

  /** The server writes to the member in the chosen language too. What it couldn't be told goes out with a later home timeline. */
  async tellServer(): Promise<boolean> {
    try {
      await this.api.post('/user/set/language', { language: this.store.language() }, { headers: 'lang' });
      this.store.update_language.set(false);
      return true;
    } catch {
      this.tellServerLater();
      return false;
    }
  }

  tellServerLater(): void {
    this.store.update_language.set(true);
  }

  /** One screen's labels, with the community's name filled in; they follow a change of language. */
  section<S extends Section>(name: S): Signal<LabelsOf<S>> {
    let section = this.sections.get(name);
    if (!section) {
      section = computed(() => this.complete(this.fill({ ...this.english()[name], ...this.table()[name] })));
      this.sections.set(name, section);
    }
    return section as Signal<LabelsOf<S>>;
  }

  getErrorMessage(language: Language): NoInternetTexts {
    return NO_INTERNET[language] ?? NO_INTERNET.english;
  }

  prepareNativeLanguages(offered: Language[] | undefined): void {
    const entries = (offered ?? []).flatMap(value => LANGUAGES.filter(entry => entry.value === value));
    this.store.native_languages.set(
      offered?.length ? entries : [{ name: 'Phone language(English)', value: 'english' }],
    );
  }

  /** A text that nobody has given yet is an empty one, not the word "undefined" in a field. */
  private complete(labels: Labels): Labels {
    return new Proxy(labels, {
      get: (texts, key) => {
        if (typeof key !== 'string' || key in texts) return Reflect.get(texts, key);
        // Without a table they are still on their way.
        if (!isEmpty(this.table())) void this.fillGaps();
        return '';
      },
    });
  }

  private fillGaps(): Promise<void> {
    return (this.gaps ??= this.readEnglish());
  }

  private async readEnglish(): Promise<void> {
    const english = await this.loader.english();
    if (!isEmpty(english)) return this.english.set(english);
    this.gaps = undefined;
    void nextTry().then(() => this.fillGaps());
  }

  private fill(labels: Labels): Labels {
    const name = this.store.name();
    if (!name) return labels;
    const filled = Object.entries(labels).map(([key, text]) => [
      key,
      typeof text === 'string' ? text.replace(/\{\{\s*name\s*\}\}/g, () => name) : text,
    ]);
    return Object.fromEntries(filled);
  }
}
