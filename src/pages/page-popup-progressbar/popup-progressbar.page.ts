/*
 * Shows the percentage of a running upload and closes itself once that upload has settled. The
 * opener passes in both the progress, as a signal it goes on updating, and the promise of the
 * upload. The popup only watches the two and neither starts nor stops anything.
 */
import { Component, inject, input, type Signal, signal } from '@angular/core';
import { closeOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { controlNames } from '../../providers/control-names';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';
import type { PageHooks } from '../page-hooks';

/** How far an upload has come. It goes when the upload has ended; closed before, nobody waits for the upload any more. */
@Component({
  selector: 'page-popup-progressbar',
  imports: [Icon],
  template: `
    <p id="uploading">{{ labels()['uploading'] }}</p>
    <button type="button" class="icon-button" [attr.aria-label]="names().cancel_upload" (click)="close()">
      <app-icon [icon]="closeOutline" aria-hidden="true" />
    </button>
    <progress aria-labelledby="uploading" max="100" [value]="uploadProgress()()"></progress>
    <span>{{ uploadProgress()() }}%</span>
  `,
  styleUrl: './popup-progressbar.page.css',
})
export class PopupProgressbarPage implements PageHooks {
  /**
   * 'ended' comes from the upload itself, while the cross closes without a value. That is how the
   * opener tells the two apart.
   */
  readonly close = closing<'ended'>();

  /** Per cent. */
  readonly uploadProgress = input<Signal<number>>(signal(0));
  /**
   * The default is already resolved, so without an upload the popup closes as soon as it has been
   * entered.
   */
  readonly upload = input<Promise<unknown>>(Promise.resolve());

  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('PROGRESSBAR');
  protected readonly closeOutline = closeOutline;

  /**
   * The promise is read once, on entering. An upload that settled earlier still closes the popup,
   * since then() also calls back for a settled promise.
   */
  ionViewDidEnter(): void {
    const close = () => void this.close('ended');
    // Success and failure close it alike with 'ended'. The error stops here, so the opener has to
    // learn of it from its own hold on the promise.
    this.upload().then(close, close);
  }
}
