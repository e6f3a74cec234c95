import { inject } from '@angular/core';
import { isBlank } from '../text/blank';
import { LanguagesProvider } from './languages';

/** What to call somebody by the name on the record: whoever has none yet is there all the same, and can be tapped. */
export function personName(): (name: string | undefined) => string {
  const labels = inject(LanguagesProvider).section('COMMENTS');
  return name => (name && !isBlank(name) ? name : labels()['user']);
}
