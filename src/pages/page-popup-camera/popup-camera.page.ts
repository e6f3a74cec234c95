/*
 * Shows the live camera picture and hands back a photo or a video as a file. Entering the view
 * opens the stream and puts it into a signal, which the shutter then reads: without `films` a tap
 * copies the current frame, with it the first tap starts a recording and the next one ends it.
 * Both ways finish through `close` with a File, and a camera that can't be opened closes the popup
 * with the error instead. Leaving the page stops the timer and the stream.
 */
import { Component, DestroyRef, type ElementRef, inject, input, signal, viewChild } from '@angular/core';
import { closeOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { closeStream, openStream, record } from '../../device/recorder';
import type { Refusal } from '../../device/refusal';
import type { PageHooks } from '../page-hooks';
import { controlNames } from '../../providers/control-names';
import { closing } from '../../providers/navigation';

/**
 * Ten minutes, in milliseconds.
 */
const LONGEST_CLIP_MS = 600_000;

/** What the camera sees, in browsers without a camera app: one tap takes the photo, or begins and ends the video. */
@Component({
  selector: 'page-popup-camera',
  imports: [Icon],
  templateUrl: './popup-camera.page.html',
  styleUrl: './popup-camera.page.css',
})
export class PopupCameraPage implements PageHooks {
  readonly close = closing<File | Refusal>();

  readonly films = input(false);

  protected readonly names = controlNames();
  protected readonly closeOutline = closeOutline;
  protected readonly stream = signal<MediaStream | undefined>(undefined);
  /**
   * Set while a clip is being recorded; undefined means that the next tap begins one.
   */
  protected readonly stop = signal<(() => Promise<Blob>) | undefined>(undefined);
  private readonly view = viewChild.required<ElementRef<HTMLVideoElement>>('view');
  private closed = false;
  private end: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.closed = true;
      clearTimeout(this.end);
      closeStream(this.stream());
    });
  }

  async ionViewDidEnter(): Promise<void> {
    try {
      const stream = await openStream('video');
      // Opening can outlast the page. The destroy hook has then run without a stream to close, so
      // a late one is closed here; otherwise the camera would stay on.
      if (this.closed) closeStream(stream);
      else this.stream.set(stream);
    } catch (error) {
      await this.close(error as Refusal);
    }
  }

  protected async shoot(): Promise<void> {
    const stop = this.stop();
    if (!this.films()) return this.takePhoto();
    if (!stop) {
      this.stop.set(record(this.stream()!, 'video'));
      // At the limit the timer does what a tap would do: it finds `stop` set and ends the clip.
      this.end = setTimeout(() => void this.shoot(), LONGEST_CLIP_MS);
      return;
    }
    // Without this, the timer could call `shoot` again for a clip that has already been ended by
    // hand.
    clearTimeout(this.end);
    const film = await stop();
    // A type of 'video/mp4' gives the name 'video.mp4'.
    const ending = film.type.split('/')[1];
    await this.close(new File([film], `video.${ending}`, { type: film.type }));
  }

  private async takePhoto(): Promise<void> {
    const view = this.view().nativeElement;
    const canvas = document.createElement('canvas');
    // A new canvas has a default size of its own, so it takes the picture's size first; setting
    // the size later would wipe what was drawn.
    canvas.width = view.videoWidth;
    canvas.height = view.videoHeight;
    canvas.getContext('2d')!.drawImage(view, 0, 0);
    const photo = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/jpeg', 0.9));
    await this.close(new File(photo ? [photo] : [], 'photo.jpg', { type: 'image/jpeg' }));
  }
}
