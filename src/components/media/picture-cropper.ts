import { Component, CUSTOM_ELEMENTS_SCHEMA, type ElementRef, inject, input, signal, viewChild } from '@angular/core';
import type { CropperSelection } from 'cropperjs';
import type { PictureArea } from '../../device/pictures';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';

/** The picture with a frame over it that the member moves and pulls. Closes with the part inside the frame. */
@Component({
  selector: 'picture-cropper',
  templateUrl: './picture-cropper.html',
  styleUrl: './picture-cropper.css',
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
})
export class PictureCropper {
  readonly address = input('');
  /** The picture's own width to its height. */
  readonly proportion = input(1);
  /** Of the cut picture; free when left out. */
  readonly ratio = input<number>();
  readonly close = closing<PictureArea>();

  protected readonly labels = inject(LanguagesProvider).section('MEMBERSHIP');
  protected readonly ready = signal(false);
  private readonly frame = viewChild<ElementRef<CropperSelection>>('frame');

  ionViewDidEnter(): void {
    // The frame measures the page, so it waits until the page stands still.
    this.ready.set(true);
  }

  protected confirm(): void {
    const frame = this.frame()?.nativeElement;
    if (!frame) return;
    const { width, height } = frame.parentElement!.getBoundingClientRect();
    void this.close({
      x: frame.x / width,
      y: frame.y / height,
      width: frame.width / width,
      height: frame.height / height,
    });
  }
}
