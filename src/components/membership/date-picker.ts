/*
 * Puts Ionic's datetime wheels between a title and two buttons and closes with the picked value as
 * text. The inputs set what the wheels show and their limits; the result is read from the element
 * itself when the member confirms. Cancelling closes without a value.
 */
import { Component, computed, CUSTOM_ELEMENTS_SCHEMA, type ElementRef, inject, input, viewChild } from '@angular/core';
import { defineCustomElement } from '@ionic/core/components/ion-datetime.js';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';

// The plain element: Ionic's component for it would bring Angular's forms into the first download.
defineCustomElement();

/** A date or a year on wheels. Closes with `2001-05-31` or `2001`, or with nothing. */
@Component({
  selector: 'date-picker',
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <!-- From the last button the key goes on to the wheels. Ionic would lead it past them: it doesn't look into their element. -->
    <h2 #heading class="popover-title" tabindex="-1">{{ title() }}</h2>
    <ion-datetime
      #picker
      [presentation]="presentation()"
      [preferWheel]="true"
      [value]="value() || max()"
      [min]="min()"
      [max]="max()"
      [locale]="locale"
      size="cover"
      [class.year]="presentation() === 'year'"
    />
    <div class="popover-foot">
      <button type="button" class="button text" (click)="close()">{{ labels()['cancel'] }}</button>
      <button type="button" class="button" (keydown.tab)="heading.focus()" (click)="confirm()">
        {{ labels()['OK'] }}
      </button>
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    ion-datetime {
      --background: var(--card);
      margin-block: 8px;
      /* The wheels are drawn in px; so they grow with the texts around them, as far as three of them have room. */
      zoom: calc(min(1rem, 20px, 5vw) / 16px);
    }
    .year {
      zoom: calc(1rem / 16px);
    }
  `,
})
export class DatePicker {
  readonly title = input('');
  readonly presentation = input<'date' | 'year'>('date');
  /**
   * When empty, the wheels start at `max`, the latest value allowed.
   */
  readonly value = input('');
  readonly min = input<string>();
  readonly max = input<string>();
  readonly close = closing<string>();

  protected readonly labels = inject(LanguagesProvider).section('MEMBERSHIP');
  /**
   * Taken once when the picker is created, from the language of the page.
   */
  protected readonly locale = document.documentElement.lang;
  /**
   * Can be read only once the view is drawn; `confirm` runs from a click, so the element is there
   * by then.
   */
  private readonly picker = viewChild.required<ElementRef<HTMLIonDatetimeElement>>('picker');
  /**
   * The leading characters to keep of an ISO text: from `2001-05-31T00:00:00`, 10 leave
   * `2001-05-31` and 4 leave `2001`.
   */
  private readonly length = computed(() => (this.presentation() === 'year' ? 4 : 10));

  protected async confirm(): Promise<void> {
    const picker = this.picker().nativeElement;
    // The element writes what stands on the wheels into its `value` only here. Reading it before
    // this has finished could give the earlier value.
    await picker.confirm();
    await this.close(String(picker.value).slice(0, this.length()));
  }
}
