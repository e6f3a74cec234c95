import { inject, Injectable } from '@angular/core';
import type { Language } from '../records/common';
import type { LabelTable } from '../text/labels';
import { Api, path } from './api/api';
import { isRefusal } from './api/failure';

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
