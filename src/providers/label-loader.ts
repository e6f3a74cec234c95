import { inject, Injectable } from '@angular/core';
import type furtherTexts from '../../server/labels/english.json';
import type texts from '../assets/i18n/english.json';
import type { Language } from '../records/common';
import { Api, path } from './api/api';
import { isRefusal } from './api/failure';

type Texts = typeof texts & typeof furtherTexts;

/** The texts of one screen, which the server hands out under this name. */
export type Section = keyof Texts;
/** The names in this section, or in any of several. */
export type LabelName<S extends Section> = S extends Section ? keyof Texts[S] & string : never;
/** What a screen can ask for: a name that no table has doesn't compile. */
export type LabelsOf<S extends Section> = Readonly<Record<LabelName<S>, string>>;
/** What a piece that stands on several screens can read: only what the section of each of them has. */
export type SharedLabels<S extends Section> = Readonly<Record<keyof Texts[S] & string, string>>;
export type Labels = Record<string, string>;
export type LabelTable = Record<string, Labels>;

/** Fetches a language's labels from the community's server, once in a run. */
@Injectable({ providedIn: 'root' })
export class LabelsTranslateLoader {
  private readonly api = inject(Api);
  private readonly tables = new Map<Language, Promise<LabelTable>>();

  /** The server has answered, or is about to. */
  knows(language: Language): boolean {
    return this.tables.has(language);
  }

  /** An empty table where the server has none, and without an answer until the language is asked for again. */
  async getTranslation(language: Language): Promise<LabelTable> {
    const table =
      this.tables.get(language) ?? this.api.get<LabelTable>(path`/util/get/labels/${language}`, { headers: 'none' });
    this.tables.set(language, table);
    try {
      return await table;
    } catch (error) {
      if (isRefusal(error)) this.tables.set(language, Promise.resolve({}));
      else this.tables.delete(language);
      return {};
    }
  }

  /** The texts that the app brings along; none when even they can't be read. */
  async english(): Promise<LabelTable> {
    const read = async (file: string): Promise<LabelTable> => (await fetch(`assets/i18n/${file}.json`)).json();
    try {
      const [texts, further] = await Promise.all([read('english'), read('further/english')]);
      for (const name in further) texts[name] = { ...texts[name], ...further[name] };
      return texts;
    } catch {
      return {};
    }
  }
}
