import { inject, Injectable } from '@angular/core';
import { loadPart } from '../../device/app-parts';
import { choosePhotos } from '../../device/camera';
import { cutPicture } from '../../device/pictures';
import { Refusal } from '../../device/refusal';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';

// A larger file is no photo, and phones run out of memory over it.
const MOST_MEGABYTES = 50;

/** One picture for one place: a member's own, a mask's, a zone's. */
@Injectable({ providedIn: 'root' })
export class PictureChooser {
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);

  /**
   * Lets the member pick a picture and cut it, freely or to a ratio of width to height. Answers nothing when the member
   * changed their mind, or when the picture couldn't be used, which is told. To be called within a tap.
   */
  async choose(ratio?: number): Promise<Blob | undefined> {
    try {
      const [file] = await choosePhotos(1);
      return file && (await this.cut(file, ratio));
    } catch (error) {
      await this.overlays.tellFailure(error);
      return undefined;
    }
  }

  private async cut(file: File, ratio?: number): Promise<Blob | undefined> {
    if (file.size > MOST_MEGABYTES * 2 ** 20) throw new Refusal('too_large', MOST_MEGABYTES);
    const picture = await createImageBitmap(file).catch(() => {
      throw new Refusal('wrong_format');
    });
    const address = URL.createObjectURL(file);
    try {
      // Brings the frame that the cropper draws. Without a connection that is told here, before the picture shows.
      await loadPart(() => import('cropperjs'));
      const { width, height } = picture;
      const area = await this.navigation.modal('PictureCropper', { address, proportion: width / height, ratio });
      return area && (await cutPicture(picture, area, file.type === 'image/png' ? 'image/png' : 'image/jpeg'));
    } finally {
      URL.revokeObjectURL(address);
      picture.close();
    }
  }
}
