/*
 * Shows what is attached to an unsent text and lets each piece be opened or removed. The
 * attachments are a two-way binding: a removal writes a new value, which goes back to the parent,
 * and what is on display is computed anew from it and from the kinds asked for.
 */
import { Component, computed, input, model } from '@angular/core';
import { closeOutline, documentOutline } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { openAddress } from '../../providers/open-address';
import type { MediaKind, SentAttachment } from '../../records/media';
import { Icon } from '../layout/icon';
import { Film } from './film';
import { NO_MEDIA, type PickedMedia, withoutPicked } from './picked-media';

/** What is attached to a text, each with its way out again. */
@Component({
  selector: 'picked-media-strip',
  imports: [Film, Icon],
  templateUrl: './picked-media-strip.html',
  styleUrl: './picked-media-strip.css',
})
export class PickedMediaStrip {
  readonly media = model<PickedMedia>(NO_MEDIA);
  /** Others don't show, but stay attached. */
  readonly kinds = input<readonly MediaKind[]>(['image', 'video', 'file', 'audio']);

  protected readonly names = controlNames();
  protected readonly icons = { closeOutline, documentOutline };
  /**
   * With `kinds` set to image alone, an attached video is null here but still in `media`. Hidden
   * images become an empty list, not null, so that a loop needs no check.
   */
  protected readonly shown = computed(() => {
    const { images, ...others } = this.media();
    const only = <T>(kind: MediaKind, picked: T) => (this.kinds().includes(kind) ? picked : null);
    return {
      images: only('image', images) ?? [],
      video: only('video', others.video),
      file: only('file', others.file),
      audio: only('audio', others.audio),
    };
  });

  protected remove(attachment: SentAttachment): void {
    // Needs the very object that `media` holds, which `shown` passes on uncopied; an equal copy of
    // an image would remove nothing.
    this.media.update(media => withoutPicked(media, attachment));
  }

  protected open(attachment: SentAttachment): void {
    void openAddress(attachment.url, 'system');
  }
}
