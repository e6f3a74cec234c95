import { Component, inject } from '@angular/core';
import { LanguagesProvider } from '../../providers/languages';
import { EmptyList } from './empty-list';

/** Stands where the connection broke while a part of the app was on its way. Only a new start brings that part. */
@Component({
  selector: 'lost-part',
  imports: [EmptyList],
  template: `
    <empty-list [text]="texts().reconnect">
      <button type="button" class="button" (click)="restart()">{{ texts().retry }}</button>
    </empty-list>
  `,
})
export class LostPart {
  protected readonly texts = inject(LanguagesProvider).noInternet;

  protected restart(): void {
    location.reload();
  }
}
