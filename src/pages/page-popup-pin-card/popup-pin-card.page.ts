import { Component } from '@angular/core';
import { closing } from '../../providers/navigation';

/** A zone has one pinned card: is it to give way? */
@Component({
  selector: 'page-popup-pin-card',
  template: `
    <h2 class="popover-title">Alert!</h2>
    <p>There's already a Pin in this Zone.<br />Replace it?</p>
    <div class="popover-foot">
      <button type="button" class="button text" (click)="close()">No, cancel</button>
      <button type="button" class="button" (click)="close('yes_do_it')">Yes, replace</button>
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
  readonly close = closing<'yes_do_it'>();
}
