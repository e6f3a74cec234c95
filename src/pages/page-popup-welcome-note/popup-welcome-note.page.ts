import { Component, computed, inject } from '@angular/core';
import { AppConfig } from '../../editions/app-config';
import type { EditionName } from '../../editions/edition-config';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';

/** How the labels of each edition begin, and whose icon it shows. */
const TEXTS: Record<EditionName, { prefix: string; icon: string }> = {
  tessaloCorp: { prefix: '', icon: 'tqc_icon' },
  Rovanta: { prefix: 'rv_', icon: 'tqc_icon' },
  Vosk: { prefix: 'vosk_', icon: 'vosk_icon' },
  Kelmo: { prefix: 'kelmo_', icon: 'kelmo_icon' },
  Merrow: { prefix: 'merrow_', icon: 'merrow_icon' },
  Pell: { prefix: 'pellhall_', icon: 'pellhall_icon' },
};

/** Greets a member whose card is complete, before it is saved. */
@Component({
  selector: 'page-popup-welcome-note',
  imports: [SafeHtmlPipe],
  templateUrl: './popup-welcome-note.page.html',
  styleUrl: './popup-welcome-note.page.css',
})
export class PopupWelcomeNotePage {
  readonly close = closing();
  private readonly labels = inject(LanguagesProvider).section('WELCOMENOTE');
  protected readonly note = computed(() => {
    const labels = this.labels();
    const { prefix, icon } = TEXTS[AppConfig.appName];
    return {
      title: labels[`${prefix}title`],
      text: labels[`${prefix}welcome_note`],
      // Without this label the note could not be closed.
      button: labels[`${prefix}button`] || 'OK',
      icon: labels[icon],
    };
  });

  protected submit(): void {
    void this.close();
  }
}
