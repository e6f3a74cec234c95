/*
 * Shows that a recording is running and offers a button to stop it; it handles no sound itself.
 */
import { Component, inject } from '@angular/core';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';

/** Stands there while the microphone listens; closing it in whatever way ends the recording. */
@Component({
  selector: 'page-popup-audio',
  template: `
    <p role="status">{{ labels()['recording_on'] }}</p>
    <button type="button" class="button" (click)="close()">{{ labels()['stop_recording'] }}</button>
  `,
  styles: `
    :host {
      display: grid;
      gap: 20px;
      padding: 24px 20px 20px;
      text-align: center;
    }
    p {
      font: var(--type-title);
    }
  `,
})
export class PopupAudioPage {
  /**
   * Called without a value: the popup hands back no recording, its closing is the whole message.
   */
  readonly close = closing();

  protected readonly labels = inject(LanguagesProvider).section('POPUPAUDIO');
}
