import { inject, Injectable, type WritableSignal } from '@angular/core';
import { Overlays } from '../../providers/overlays';
import { Uploads } from '../../providers/uploads';
import type { SentAttachment } from '../../records/media';
import { type PickedMedia, withPicked } from './picked-media';

/** Lets a member attach something to a text: asks what, uploads it, and puts it into the box that asked, and no other. */
@Injectable({ providedIn: 'root' })
export class AttachmentPicker {
  private readonly uploads = inject(Uploads);
  private readonly overlays = inject(Overlays);

  async attach(media: WritableSignal<PickedMedia>, _event?: Event): Promise<void> {
    const pictures = await choosePictures();
    if (!pictures.length) return;
    try {
      const addresses = await this.uploads.photos(pictures);
      const picked = addresses.map((url): SentAttachment => ({ type: 'image', url, name: 'name_image' }));
      media.update(former => withPicked(former, picked));
    } catch (error) {
      await this.overlays.tellFailure(error);
    }
  }
}

function choosePictures(): Promise<File[]> {
  const chooser = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', multiple: true });
  return new Promise(resolve => {
    chooser.onchange = () => resolve([...(chooser.files ?? [])].slice(0, 10));
    chooser.oncancel = () => resolve([]);
    chooser.click();
  });
}
