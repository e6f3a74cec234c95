/*
 * Shows a picture below a button to close and one to share. It does neither itself: both clicks go
 * out as events without a value, and the popover around it has to act on them.
 */
import { Component, inject, input, output } from '@angular/core';
import { closeOutline, shareSocialOutline } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import type { ImageRef } from '../../records/common';
import { Icon } from '../layout/icon';

/** What a popover shows of an invitation that is a picture, with the button that shares it. */
@Component({
  selector: 'invitation-picture',
  imports: [Icon],
  template: `
    <button type="button" class="icon-button" [attr.aria-label]="names().close" (click)="closed.emit()">
      <app-icon [icon]="icons.closeOutline" aria-hidden="true" />
    </button>
    <button type="button" class="button" (click)="shared.emit()">
      <app-icon [icon]="icons.shareSocialOutline" aria-hidden="true" />
      {{ labels()['share_invite'] }}
    </button>
    @if (picture()?.url; as url) {
      <img [src]="url" alt="" />
    }
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: 12px;
      padding: calc(4px + var(--ion-safe-area-top, 0px)) calc(16px + var(--beside)) 16px;
    }
    .icon-button {
      justify-self: end;
      margin-block-end: -12px;
      margin-inline-end: -12px;
    }
    img {
      width: 100%;
      border-radius: var(--radius-field);
    }
  `,
})
export class InvitationPicture {
  /**
   * May be missing, or have no url yet: the image is then left out while both buttons stay.
   * `shared` can therefore fire with no picture on display, and whoever listens has to allow for
   * that.
   */
  readonly picture = input<ImageRef>();
  readonly shared = output();
  readonly closed = output();

  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('BROADCASTINVITE');
  /**
   * Held as a field because a template reaches members of its class, not the imports of the
   * module.
   */
  protected readonly icons = { closeOutline, shareSocialOutline };
}
