import { inject, Injectable } from '@angular/core';
import { TranslateLoader, type TranslationObject } from '@ngx-translate/core';
import { catchError, from, type Observable } from 'rxjs';
import type { Language } from '../records/common.ts';
import { Api, path } from './api';

/** The texts that the app brings along. */
export async function englishLabels(): Promise<TranslationObject> {
  return (await fetch('assets/i18n/english.json')).json();
}

/** Fetches a language's labels from the community's server; without an answer the app's own English texts serve. */
@Injectable()
export class LabelsTranslateLoader extends TranslateLoader {
  private readonly api = inject(Api);

  override getTranslation(language: Language): Observable<TranslationObject> {
    return from(this.api.get<TranslationObject>(path`/util/get/labels/${language}`, { headers: 'none' })).pipe(
      catchError(englishLabels),
    );
  }
}
