import { Component, computed, inject } from '@angular/core';
import { AppConfig } from '../../editions/app-config';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';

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
    const { prefix, icon } = AppConfig.welcomeNote;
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
