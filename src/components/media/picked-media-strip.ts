import { Component, computed, input, model } from '@angular/core';
import { closeOutline, documentOutline } from 'ionicons/icons';
import { openAddress } from '../../providers/open-address';
import type { SentAttachment } from '../../records/media';
import { Icon } from '../layout/icon';
import { NO_MEDIA, type PickedMedia, withoutPicked } from './picked-media';

/** What is attached to a text, each with its way out again. */
@Component({
  selector: 'picked-media-strip',
  imports: [Icon],
  templateUrl: './picked-media-strip.html',
  styleUrl: './picked-media-strip.css',
})
export class PickedMediaStrip {
  readonly media = model<PickedMedia>(NO_MEDIA);
  /** Shows only the last kinds of pictures, video, document, recording: 2 leaves document and recording. */
  readonly last = input(4);

  protected readonly icons = { closeOutline, documentOutline };
  protected readonly shown = computed(() => {
    const { images, video, file, audio } = this.media();
    const hidden = 4 - this.last();
    return {
      images: hidden < 1 ? images : [],
      video: hidden < 2 ? video : null,
      file: hidden < 3 ? file : null,
      audio,
    };
  });

  protected remove(attachment: SentAttachment): void {
    this.media.update(media => withoutPicked(media, attachment));
  }

  protected open(attachment: SentAttachment): void {
    void openAddress(attachment.url, 'system');
  }
}
