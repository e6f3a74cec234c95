import { Component, computed, inject, input, viewChild } from '@angular/core';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { LanguagesProvider } from '../../providers/languages';

/** A date or a year on wheels. Closes with `2001-05-31` or `2001`, or with nothing. */
@Component({
  selector: 'date-picker',
  imports: [IonDatetime],
  template: `
    <h2 class="popover-title">{{ title() }}</h2>
    <ion-datetime
      [presentation]="presentation()"
      [preferWheel]="true"
      [value]="value() || undefined"
      [min]="min()"
      [max]="max()"
      [locale]="locale"
      size="cover"
    />
    <div class="popover-foot">
      <button type="button" class="button text" (click)="modal.dismiss()">{{ labels()['cancel'] }}</button>
      <button type="button" class="button" (click)="confirm()">{{ labels()['OK'] }}</button>
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    ion-datetime {
      --background: var(--card);
      margin-block: 8px;
    }
  `,
})
export class DatePicker {
  readonly title = input('');
  readonly presentation = input<'date' | 'year'>('date');
  readonly value = input('');
  readonly min = input<string>();
  readonly max = input<string>();
  declare readonly result: string;
  modal!: HTMLIonModalElement;

  protected readonly labels = inject(LanguagesProvider).section('MEMBERSHIP');
  protected readonly locale = document.documentElement.lang;
  private readonly picker = viewChild.required(IonDatetime);
  private readonly length = computed(() => (this.presentation() === 'year' ? 4 : 10));

  protected async confirm(): Promise<void> {
    await this.picker().confirm();
    await this.modal.dismiss(String(this.picker().value).slice(0, this.length()));
  }
}
