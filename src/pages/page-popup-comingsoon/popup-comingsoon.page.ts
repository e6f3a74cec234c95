/*
 * Shows one centred line, the translated text for something that is still to come, and takes no
 * input.
 */
import { Component, inject } from '@angular/core';
import { LanguagesProvider } from '../../providers/languages';

@Component({
  selector: 'page-popup-comingsoon',
  template: `<p>{{ labels()['coming_soon'] }}</p>`,
  styles: `
    p {
      padding: 20px;
      font: var(--type-strong);
      text-align: center;
    }
  `,
})
export class PopupComingsoonPage {
  protected readonly labels = inject(LanguagesProvider).section('OTHER');
}
