import { Component, DestroyRef, ElementRef, inject, input, ViewEncapsulation } from '@angular/core';
import PhotoSwipe, { type SlideData } from 'photoswipe';
import type { Attachment } from '../../records/media';
import type { PageHooks } from '../page-hooks';

/** Photos over the whole screen, to swipe through and to zoom. What isn't a photo stands among them by its name. */
@Component({
  selector: 'page-photo-viewer',
  template: '',
  styleUrls: ['../../../node_modules/photoswipe/dist/photoswipe.css', './photo-viewer.page.css'],
  // The library makes its own elements.
  encapsulation: ViewEncapsulation.None,
})
export class PhotoViewerPage implements PageHooks {
  modal!: HTMLIonModalElement;

  readonly photos = input<Attachment[]>([]);
  readonly initialSlide = input(0);

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly destroyed = inject(DestroyRef);

  async ionViewDidEnter(): Promise<void> {
    const viewer = new PhotoSwipe({
      dataSource: await Promise.all(this.photos().map(slide)),
      index: this.initialSlide(),
      appendToEl: this.host,
      showHideAnimationType: 'none',
    });
    viewer.on('destroy', () => void this.modal.dismiss());
    this.destroyed.onDestroy(() => viewer.destroy());
    viewer.init();
  }
}

async function slide({ attachment_type, url, name }: Attachment): Promise<SlideData> {
  if (attachment_type !== 'image') {
    const text = document.createElement('p');
    text.textContent = name;
    return { html: text.outerHTML };
  }
  // The viewer has to know the sizes; the photos lie in the cache, because they were just tapped.
  const photo = new Image();
  photo.src = url;
  await photo.decode().catch(() => undefined);
  return { src: url, width: photo.naturalWidth || innerWidth, height: photo.naturalHeight || innerHeight };
}
