/*
 * Puts a yes-or-no question and hands the answer to whoever opened it. It changes no pin itself:
 * the replacing is left to the opener, which has to wait for the answer.
 */
import { Component } from '@angular/core';
import { closing } from '../../providers/navigation';
import { spoken } from '../../providers/own-texts';

/** A zone has one pinned card: is it to give way? */
@Component({
  selector: 'page-popup-pin-card',
  template: `
    <h2 class="popover-title">{{ texts().alert }}</h2>
    <p>{{ texts().pinned }}<br />{{ texts().replace }}</p>
    <div class="popover-foot">
      <button type="button" class="button text" (click)="close()">{{ texts().no }}</button>
      <button type="button" class="button" (click)="close('yes_do_it')">{{ texts().yes }}</button>
    </div>
  `,
  styles: `
    :host {
      text-align: center;
    }
    p {
      padding: 8px 20px 20px;
      font: var(--type-body);
    }
    .button {
      flex: 1 1 auto;
      padding-inline: 12px;
    }
  `,
})
export class PopupPinCardPage {
  /**
   * Only this value means yes. The other button closes without a value, so undefined has to be
   * taken as no.
   */
  readonly close = closing<'yes_do_it'>();
  /**
   * The template reads these texts by key, so a key added for one language is needed in the other
   * too.
   */
  protected readonly texts = spoken({
    english: {
      alert: 'Alert!',
      pinned: "There's already a Pin in this Zone.",
      replace: 'Replace it?',
      no: 'No, cancel',
      yes: 'Yes, replace',
    },
    hindi: {
      alert: 'ध्यान दें!',
      pinned: 'इस ज़ोन में पहले से एक कार्ड पिन है।',
      replace: 'क्या उसे बदल दें?',
      no: 'नहीं, रहने दें',
      yes: 'हाँ, बदल दें',
    },
  });
}
