import { Component, computed, inject, input } from '@angular/core';
import { arrowDownCircleOutline, documentOutline } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { openAddress } from '../../providers/open-address';
import type { Attachment } from '../../records/media';
import { Icon } from '../layout/icon';
import { StandIn } from '../layout/stand-in';

/** What one attachment takes, in pixels: on a card, in a bubble of a thread, and in one of a chat. */
const HEIGHTS = {
  card: { image: 242, video: 245, audio: 90, file: 90 },
  thread: { image: 205, video: 205, audio: 54, file: 52 },
  chat: { image: 238, video: 222, audio: 54, file: 52 },
};

/** Received attachments side by side; the first one of a known kind sets the height. */
@Component({
  selector: 'media-strip',
  imports: [Icon, StandIn],
  templateUrl: './media-strip.html',
  styleUrl: './media-strip.css',
  host: {
    '[style.height.px]': 'height()',
    '[class.single]': 'attachments().length === 1',
    '[class.thread]': "place() === 'thread'",
    '[class.chat]': "place() === 'chat'",
  },
})
export class MediaStrip {
  readonly attachments = input.required<Attachment[]>();
  /** A video has a bar below it from which it can be downloaded. */
  readonly bar = input(false);
  /** On a card: the height of recordings and documents. */
  readonly audioHeight = input(90);
  readonly place = input<keyof typeof HEIGHTS>('card');
  /** Photos over the whole screen are left by an arrow instead of a cross. */
  readonly photosBack = input(false);

  private readonly navigation = inject(Navigation);
  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('TIMELINE');
  protected readonly icons = { documentOutline, arrowDownCircleOutline };

  protected readonly height = computed(() => {
    const heights = { ...HEIGHTS[this.place()] };
    if (this.place() === 'card') heights.audio = heights.file = this.audioHeight();
    if (this.bar()) heights.video = 270;
    return this.attachments()
      .map(({ attachment_type }) => heights[attachment_type])
      .find(height => height !== undefined);
  });

  protected view(position: number): void {
    const params = { photos: this.attachments(), initialSlide: position, back: this.photosBack() };
    void this.navigation.modal('PhotoViewerPage', params, { cssClass: 'photo-viewer' });
  }

  protected open(address: string): void {
    void openAddress(address, 'system');
  }
}
