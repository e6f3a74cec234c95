/*
 * Lists the languages from the store as radio buttons and switches the app as soon as one is
 * picked. The choice takes effect locally first and is then passed to the server: at once for a
 * signed-in member, later for a visitor. The cancel button closes without changing anything.
 */
import { Component, inject } from '@angular/core';
import { closing } from '../../providers/navigation';
import { GlobalStore } from '../../providers/global-store';
import { LanguagesProvider } from '../../providers/languages';
import { Overlays } from '../../providers/overlays';
import { SessionService } from '../../providers/session';
import type { Language } from '../../records/common';

/** Offers the community's languages; the app speaks the chosen one at once. */
@Component({
  selector: 'page-popup-language',
  template: `
    <h2 class="popover-title" id="language-title">SET LANGUAGE</h2>
    <div class="languages" role="radiogroup" aria-labelledby="language-title">
      @for (entry of store.native_languages(); track $index) {
        <label class="option-row">
          <input
            type="radio"
            name="language"
            [value]="entry.value"
            [checked]="entry.value === store.language()"
            (change)="setLanguage(entry.value)"
          />
          {{ entry.name }}
        </label>
      }
    </div>
    <div class="popover-foot">
      <button type="button" class="button text" (click)="close()">CANCEL</button>
    </div>
  `,
  styles: `
    .languages {
      padding: 8px 0;
    }
  `,
})
export class PopupLanguagePage {
  readonly close = closing();

  protected readonly store = inject(GlobalStore);
  private readonly languages = inject(LanguagesProvider);
  private readonly overlays = inject(Overlays);
  private readonly session = inject(SessionService);

  protected async setLanguage(language: Language): Promise<void> {
    // The language in use needs neither a switch nor a request, and the popup stays open.
    if (language === this.store.language()) return;
    // Not awaited, so telling the server doesn't wait for the new language to be ready.
    void this.languages.choose(language);
    // Without a session the server isn't told now; that is put off, and the popup closes right
    // away.
    if (!this.session.signedIn) {
      this.languages.tellServerLater();
      // Closing waits for a successful result. Otherwise the popup stays open, though the app has
      // already been switched to the chosen language.
      await this.close();
    } else if (await this.overlays.during('', () => this.languages.tellServer())) {
      await this.close();
    }
  }
}
