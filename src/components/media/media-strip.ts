import { Component, computed, inject, input } from '@angular/core';
import { arrowDownCircleOutline, documentOutline } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { Navigation } from '../../providers/navigation';
import { openAddress } from '../../providers/open-address';
import type { Attachment } from '../../records/media';
import { Icon } from '../layout/icon';
import { StandIn } from '../layout/stand-in';
import { Film } from './film';

/** Received attachments: the photos side by side, and whatever plays or opens below them, at its full width. */
@Component({
  selector: 'media-strip',
  imports: [Film, Icon, StandIn],
  templateUrl: './media-strip.html',
  styleUrl: './media-strip.css',
})
export class MediaStrip {
  readonly attachments = input.required<Attachment[]>();
  /** A video has a bar below it from which it can be downloaded. */
  readonly bar = input(false);
  /** Photos over the whole screen are left by an arrow instead of a cross. */
  readonly photosBack = input(false);

  private readonly navigation = inject(Navigation);
  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('TIMELINE');
  protected readonly icons = { documentOutline, arrowDownCircleOutline };

  protected readonly photos = computed(() => this.attachments().filter(one => one.url && isPhoto(one)));
  protected readonly others = computed(() => this.attachments().filter(one => one.url && !isPhoto(one)));

  protected view(photo: Attachment): void {
    const photos = this.attachments();
    const params = { photos, initialSlide: photos.indexOf(photo), back: this.photosBack() };
    void this.navigation.modal('PhotoViewerPage', params);
  }

  protected open(address: string): void {
    void openAddress(address, 'system');
  }
}

const isPhoto = ({ attachment_type }: Attachment) => attachment_type === 'image';
