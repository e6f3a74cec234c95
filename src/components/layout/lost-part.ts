import { Component, inject } from '@angular/core';
import { LanguagesProvider } from '../../providers/languages';
import { EmptyList } from './empty-list';

/** Stands where a part of the app got lost on its way. It is asked for again by itself (`latePart`). */
@Component({
  selector: 'lost-part',
  imports: [EmptyList],
  template: `<empty-list [text]="texts().reconnect" />`,
})
export class LostPart {
  protected readonly texts = inject(LanguagesProvider).noInternet;
}
