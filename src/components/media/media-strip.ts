import { Component, computed, inject, input } from '@angular/core';
import { arrowDownCircleOutline, documentOutline } from 'ionicons/icons';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { openAddress } from '../../providers/open-address';
import type { Attachment } from '../../records/media';
import { Icon } from '../layout/icon';

/** Received attachments side by side; the first one of a known kind sets the height. */
@Component({
  selector: 'media-strip',
  imports: [Icon],
  templateUrl: './media-strip.html',
  styleUrl: './media-strip.css',
  host: {
    '[style.height.px]': 'height()',
    '[class.single]': 'attachments().length === 1',
    '[class.compact]': 'compact()',
  },
})
export class MediaStrip {
  readonly attachments = input.required<Attachment[]>();
  /** A video has a bar below it from which it can be downloaded. */
  readonly bar = input(false);
  readonly audioHeight = input(90);
  /** Inside a bubble. */
  readonly compact = input(false);

  private readonly navigation = inject(Navigation);
  protected readonly labels = inject(LanguagesProvider).section('TIMELINE');
  protected readonly icons = { documentOutline, arrowDownCircleOutline };

  protected readonly height = computed(() => {
    const audio = this.audioHeight();
    const heights = this.compact()
      ? { image: 205, video: 205, audio: 54, file: 52 }
      : { image: 242, video: this.bar() ? 270 : 245, audio, file: audio };
    return this.attachments()
      .map(({ attachment_type }) => heights[attachment_type])
      .find(height => height !== undefined);
  });

  protected view(position: number): void {
    const params = { photos: this.attachments(), initialSlide: position };
    void this.navigation.modal('PhotoViewerPage', params, { cssClass: 'photo-viewer' });
  }

  protected open(address: string): void {
    void openAddress(address, 'system');
  }
}
