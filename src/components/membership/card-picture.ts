import { Component, computed, inject, signal } from '@angular/core';
import { cameraOutline } from 'ionicons/icons';
import { SafeHtmlPipe } from '../../pipes/safehtml';
import { LanguagesProvider } from '../../providers/languages';
import { MembershipApi } from '../../providers/api/membership-api';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { Uploads } from '../../providers/uploads';
import { Icon } from '../layout/icon';
import { PersonPicture } from '../layout/person-picture';
import { PictureChooser } from '../media/picture-chooser';

/** The member's own picture on the membership card. A tap changes it, and at once for everybody. */
@Component({
  selector: 'card-picture',
  imports: [Icon, PersonPicture, SafeHtmlPipe],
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
  private readonly api = inject(MembershipApi);
  private readonly chooser = inject(PictureChooser);
  private readonly overlays = inject(Overlays);
  private readonly profile = inject(ProfileService);
  private readonly uploads = inject(Uploads);
  protected readonly labels = inject(LanguagesProvider).section('MEMBERSHIP');

  protected readonly cameraOutline = cameraOutline;
  /** Shows while the new picture is on its way; the former one returns when it doesn't arrive. */
  private readonly preview = signal<string | undefined>(undefined);
  protected readonly picture = computed(() => {
    const preview = this.preview();
    return preview ? { url: preview } : this.profile.me()?.profile_image;
  });

  protected async change(): Promise<void> {
    const picture = await this.chooser.choose();
    if (!picture) return;
    const { uploading_image, profile_uploaded, OK } = this.labels();
    try {
      await this.overlays.during(uploading_image, () => this.store(picture), null);
      await this.overlays.tell(profile_uploaded, { ok: OK, closesOutside: true });
    } catch (error) {
      await this.overlays.tellFailure(error, { ok: OK });
    }
  }

  private async store(picture: Blob): Promise<void> {
    const preview = URL.createObjectURL(picture);
    this.preview.set(preview);
    try {
      const [url = ''] = await this.uploads.photos([picture]);
      await this.api.updateProfleImg(url);
      const me = this.profile.me();
      if (me) await this.profile.take({ ...me, profile_image: { url } });
    } finally {
      this.preview.set(undefined);
      URL.revokeObjectURL(preview);
    }
  }
}
