/*
 * Shows the picture that `OwnPicture` holds and hands a tap on to it, together with the texts for
 * the upload. The component provides that service itself, so each card has its own instance. The
 * template picks its caption by whether the picture has a url.
 */
import { Component, inject } from '@angular/core';
import { cameraOutline } from 'ionicons/icons';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { LanguagesProvider } from '../../providers/languages';
import { Icon } from '../layout/icon';
import { PersonPicture } from '../layout/person-picture';
import { OwnPicture } from './own-picture';

/** The member's own picture on the membership card. A tap changes it, and at once for everybody. */
@Component({
  selector: 'card-picture',
  imports: [Icon, PersonPicture, SafeHtmlPipe],
  providers: [OwnPicture],
  template: `
    <button type="button" (click)="change()">
      <span class="picture">
        <person-picture [picture]="picture()" [size]="88" />
        <app-icon [icon]="cameraOutline" aria-hidden="true" />
      </span>
      @if (picture()?.url) {
        <span class="caps">{{ labels()['edit_picture'] }}</span>
      } @else {
        <span class="caps" [innerHTML]="labels()['picture_placeholder'] | safehtml"></span>
      }
    </button>
  `,
  styleUrl: './card-picture.css',
})
export class CardPicture {
  private readonly ownPicture = inject(OwnPicture);
  protected readonly labels = inject(LanguagesProvider).section('MEMBERSHIP');

  protected readonly cameraOutline = cameraOutline;
  /**
   * The service's own signal and not a copy, so a change made there shows here without further
   * work.
   */
  protected readonly picture = this.ownPicture.picture;

  protected change(): void {
    // Read at the tap, so the texts are those of the language in use at that moment.
    const { uploading_image: uploading, profile_uploaded: uploaded, OK: ok } = this.labels();
    void this.ownPicture.change({ uploading, uploaded, ok });
  }
}
