import { Component, DestroyRef, ElementRef, inject, input, ViewEncapsulation } from '@angular/core';
import { arrowBack } from 'ionicons/icons';
import PhotoSwipe, { type SlideData } from 'photoswipe';
import type { Attachment } from '../../records/media';
import type { PageHooks } from '../page-hooks';
import { controlNames } from '../../providers/control-names';
import { closing } from '../../providers/navigation';

/** Photos over the whole screen, to swipe through and to zoom. What isn't a photo stands among them by its name. */
@Component({
  selector: 'page-photo-viewer',
  template: `<h2 hidden>{{ names().photos }}</h2>`,
  styleUrls: ['../../../node_modules/photoswipe/dist/photoswipe.css', './photo-viewer.page.css'],
  // The library makes its own elements.
  encapsulation: ViewEncapsulation.None,
  host: { '[class.back]': 'back()' },
})
export class PhotoViewerPage implements PageHooks {
  readonly photos = input<Attachment[]>([]);
  readonly initialSlide = input(0);
  /** An arrow leads back, in place of the cross that closes. */
  readonly back = input(false);

  readonly close = closing();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly destroyed = inject(DestroyRef);
  protected readonly names = controlNames();

  ionViewDidEnter(): void {
    const slides = this.photos().map(slide);
    const names = this.names();
    const viewer = new PhotoSwipe({
      dataSource: slides,
      index: this.initialSlide(),
      appendToEl: this.host,
      showHideAnimationType: 'none',
      // The modal around it does that, and lets go of it for an alert.
      trapFocus: false,
      // Small photos fill the screen too.
      initialZoomLevel: ({ panAreaSize, elementSize }) =>
        panAreaSize && elementSize ? Math.min(panAreaSize.x / elementSize.x, panAreaSize.y / elementSize.y) : 1,
      secondaryZoomLevel: ({ initial }) => 2.5 * initial,
      maxZoomLevel: ({ initial }) => 4 * initial,
      closeTitle: this.back() ? names.back : names.close,
      ...(this.back() ? { closeSVG: arrowBack.slice(arrowBack.indexOf(',') + 1) } : {}),
      zoomTitle: names.zoom,
      arrowPrevTitle: names.previous,
      arrowNextTitle: names.next,
      errorMsg: names.photo_failed,
    });
    viewer.on('loadComplete', ({ content }) => {
      const { naturalWidth: width = 0, naturalHeight: height = 0 } = (content.element ?? {}) as HTMLImageElement;
      const known = slides[content.index];
      if (!width || (known.width === width && known.height === height)) return;
      slides[content.index] = { ...known, width, height };
      viewer.refreshSlideContent(content.index);
    });
    viewer.on('keydown', event => {
      const typedInto = event.originalEvent.target as Node;
      // An alert above the photos has its own keys.
      if (typedInto !== document.body && !this.host.contains(typedInto)) event.preventDefault();
    });
    viewer.on('destroy', () => void this.close());
    this.destroyed.onDestroy(() => viewer.destroy());
    viewer.init();
    // The modal around it is the dialog.
    viewer.element?.removeAttribute('role');
    viewer.element?.focus();
  }
}

function slide({ attachment_type, url, name }: Attachment): SlideData {
  if (attachment_type !== 'image') {
    const text = document.createElement('p');
    text.textContent = name;
    return { html: text.outerHTML };
  }
  // The viewer wants sizes. A photo fills the screen until it has come and its own size is known.
  return { src: url, width: innerWidth, height: innerHeight };
}
