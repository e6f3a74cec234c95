/*
 * Shows the edition's description on a card, and the release from the build's settings below it.
 * The labels are a signal, so both parts follow when the labels change.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConfig } from '../../editions/app-config';
import { PageHeader } from '../../components/layout/page-header';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { LanguagesProvider } from '../../providers/languages';

/** What this edition of the platform is for, and which release is installed. */
@Component({
  selector: 'page-about',
  imports: [IonContent, PageHeader, SafeHtmlPipe],
  template: `
    <page-header [title]="labels()['about']" />
    <ion-content>
      @if (content(); as content) {
        <p class="card" [innerHTML]="content | safehtml"></p>
      }
    </ion-content>
    <footer class="second">
      {{ labels()['version'] }} {{ config.releaseVersion }} [{{ config.releaseType }}] | {{ labels()['release_date'] }}
      {{ config.releaseDate }}
    </footer>
  `,
  styles: `
    .card {
      margin-top: 8px;
      font: var(--type-body);
    }
    footer {
      padding: 12px 16px calc(12px + var(--ion-safe-area-bottom, 0px));
      text-align: center;
    }
  `,
})
export class AboutPage {
  /**
   * A template reaches only what its class holds, so the imported settings need a field.
   */
  protected readonly config = AppConfig;
  protected readonly labels = inject(LanguagesProvider).section('ABOUT');
  protected readonly content = computed(() => {
    const key = AppConfig.aboutLabel;
    // Only the server knows each edition's own text; the app brings a general one.
    return key && (this.labels()[key] || this.labels()['content']);
  });
}
