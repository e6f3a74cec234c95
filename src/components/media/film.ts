import { Directive, ElementRef, inject } from '@angular/core';

/**
 * A film among texts. Before its own first picture has come, which iPhones fetch only to play it, another one stands there: as
 * a background, since browsers keep a `poster` until the film is played.
 */
@Directive({
  selector: 'video.film',
  host: {
    preload: 'metadata',
    playsinline: '',
    style: 'background: url(assets/images/video-placeholder.svg) center / cover',
    '(loadeddata)': "film.style.background = ''",
  },
})
export class Film {
  protected readonly film = inject<ElementRef<HTMLVideoElement>>(ElementRef).nativeElement;
}
