import { Component, computed, inject, input, output, type Signal } from '@angular/core';
import { LanguagesProvider } from '../../providers/languages';

/** Says why the list below isn't the one that was asked for, and lets the member ask again. */
@Component({
  selector: 'list-trouble',
  host: { role: 'status' },
  template: `
    @if (list().failure() !== null) {
      <p class="second">{{ text() }}</p>
      <button type="button" class="button text" (click)="retried.emit()">{{ texts().retry }}</button>
    }
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      padding: 0 16px;
      text-align: center;
      text-wrap: balance;
    }
  `,
})
export class ListTrouble {
  readonly list = input.required<{ readonly failure: Signal<string | null> }>();
  readonly retried = output();

  protected readonly texts = inject(LanguagesProvider).noInternet;
  protected readonly text = computed(() => this.list().failure() || this.texts().reconnect);
}
