import { computed, inject, Injectable, signal } from '@angular/core';
import { Navigation } from '../../providers/navigation';
import { onItsWay } from '../../providers/on-its-way';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import { Uploads } from '../../providers/uploads';
import type { MemberProfile } from '../../records/members';
import { PictureChooser } from '../media/picture-chooser';
import { OwnCard } from './own-card';

/** What a page says about it, and its own way to bring the picture to the server. */
interface PictureChange {
  /** While the picture is on its way. */
  uploading: string | undefined;
  /** Afterwards; left out where the picture speaks for itself. */
  uploaded?: string;
  ok?: string;
  upload?: (picture: Blob) => Promise<string>;
}

/** The own picture, changed at once for everybody. Provided by whatever shows it. */
@Injectable()
export class OwnPicture {
  private readonly chooser = inject(PictureChooser);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly ownCard = inject(OwnCard);
  private readonly profile = inject(ProfileService);
  private readonly uploads = inject(Uploads);

  /** Shows while the new picture is on its way; the former one returns when it doesn't arrive. */
  private readonly preview = signal<string | undefined>(undefined);
  readonly picture = computed(() => {
    const preview = this.preview();
    return preview ? { url: preview } : this.profile.me()?.profile_image;
  });

  /** To be called within a tap. A photo on a mask would tell whose it is: there a tap only shows the picture. */
  readonly change = once(async (words: PictureChange): Promise<void> => {
    const me = this.profile.me();
    if (me?.user_mode !== 'NORMAL') return this.view();
    const picture = await this.chooser.choose();
    if (!picture) return;
    const { uploading = '', uploaded, ok } = words;
    try {
      const save = () => onItsWay(check => this.store(picture, me, words, check));
      await this.overlays.during(uploading, save, null);
      if (uploaded) await this.overlays.tell(uploaded, { ok, closesOutside: true });
    } catch (error) {
      await this.overlays.tellFailure(error, { ok });
    }
  });

  private async view(): Promise<void> {
    const url = this.profile.me()?.profile_image?.url;
    if (!url) return;
    const photos = [{ attachment_type: 'image' as const, url, name: '' }];
    await this.navigation.modal('PhotoViewerPage', { photos });
  }

  private async store(
    picture: Blob,
    begunAs: MemberProfile,
    { upload = this.uploadPhoto }: PictureChange,
    check: () => void,
  ): Promise<void> {
    const preview = URL.createObjectURL(picture);
    this.preview.set(preview);
    try {
      const url = await upload(picture);
      check();
      await this.ownCard.savePicture(begunAs.id, url);
      const me = this.profile.me();
      if (me?.id === begunAs.id) await this.profile.take({ ...me, profile_image: { url } });
    } finally {
      this.preview.set(undefined);
      URL.revokeObjectURL(preview);
    }
  }

  private readonly uploadPhoto = async (picture: Blob): Promise<string> => {
    const [url = ''] = await this.uploads.photos([picture]);
    return url;
  };
}
