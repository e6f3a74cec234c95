/*
 * Plays a stream in a video element, beginning a moment after the page is created. Both the wait
 * and the opening of the stream can outlast the page, so each is followed by a check whether it
 * has been destroyed.
 */
import { Component, DestroyRef, type ElementRef, inject, input, type OnInit, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/layout/page-header';
import { playStream } from '../../device/stream';
import { wait } from '../../device/waiting';
import { LanguagesProvider } from '../../providers/languages';
import { Menu } from '../../providers/menu';
import type { Needed } from '../../providers/navigation';
import type { PageHooks } from '../page-hooks';

/** The page has moved in by then. */
const BEGINNING_MS = 1000;

/** A streamed film that somebody named in a chat. */
@Component({
  selector: 'page-play-video',
  imports: [IonContent, PageHeader],
  template: `
    <page-header [title]="labels()['video_player']" />
    <ion-content><video #video controls playsinline [attr.aria-label]="labels()['video_player']"></video></ion-content>
  `,
  styles: `
    video {
      display: block;
      width: 100%;
      max-height: 100%;
      background: #000;
      object-fit: contain;
    }
  `,
})
export class PlayVideoPage implements OnInit, PageHooks {
  readonly url: Needed<string> = input.required();

  private readonly menu = inject(Menu);
  private readonly destroyed = inject(DestroyRef);
  /**
   * A required query throws when it is read before the view exists, so it is read only after the
   * wait.
   */
  private readonly video = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  protected readonly labels = inject(LanguagesProvider).section('PLAYVIDEO');

  async ngOnInit(): Promise<void> {
    await wait(BEGINNING_MS);
    // The member may have left within that second; then no stream is opened.
    if (!this.destroyed.destroyed) await this.play_video(this.video().nativeElement, this.url());
  }

  ionViewDidEnter(): void {
    this.menu.swipes.set(false);
  }

  private async play_video(video: HTMLVideoElement, address: string): Promise<void> {
    // A failed start yields a stop function that does nothing, so the lines below needn't tell the
    // cases apart.
    const stop = await playStream(video, address).catch(() => () => undefined);
    // If the page went away while the stream was opening, its destruction has passed and the
    // stream must be stopped here; otherwise stopping waits for it.
    if (this.destroyed.destroyed) stop();
    else this.destroyed.onDestroy(stop);
  }
}
