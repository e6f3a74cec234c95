import { Component, inject } from '@angular/core';
import { cameraOutline, documentOutline, filmOutline, imageOutline, micOutline, videocamOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import type { Choice } from '../../components/media/attachment-picker';
import type { PickWay } from '../../components/media/media-rules';
import { choosePhotos, filmVideo, hasCameraApp, takePhoto } from '../../device/camera';
import { chooseFiles } from '../../device/choose-files';
import { canListen } from '../../device/recorder';
import { closing } from '../../providers/navigation';
import { LanguagesProvider } from '../../providers/languages';

/** The ways to attach something. What is chosen goes on after this has closed. */
@Component({
  selector: 'page-popup-multiple-options',
  imports: [Icon],
  template: `
    @for (way of ways; track way.name) {
      <button type="button" (click)="choose(way.name)">
        <app-icon [icon]="way.icon" aria-hidden="true" />
        {{ labels()[way.name] }}
      </button>
    }
  `,
  styleUrl: './popup-multiple-options.page.css',
})
export class PopupMultipleOptionsPage {
  readonly close = closing<Choice>();

  protected readonly labels = inject(LanguagesProvider).section('MULTIPLEOPTIONS');
  protected readonly ways: { name: PickWay; icon: string }[] = [
    { name: 'photo', icon: imageOutline },
    { name: 'video', icon: filmOutline },
    { name: 'click', icon: cameraOutline },
    { name: 'shoot', icon: videocamOutline },
    { name: 'speak', icon: micOutline },
    { name: 'file', icon: documentOutline },
  ];

  protected async choose(way: PickWay): Promise<void> {
    // Browsers open their choosers only within the tap itself, so this can't wait until the popover has gone.
    const files = this.open(way);
    // Whoever opened the picker tells of a failure.
    const chosen = files?.catch(() => null);
    // A chooser closed without a choice leaves the picker open.
    if (['video', 'speak', 'file'].includes(way) && (await chosen)?.length === 0) return;
    await this.close({ way, files } satisfies Choice);
  }

  private open(way: PickWay): Promise<File[]> | undefined {
    switch (way) {
      case 'photo':
        return choosePhotos();
      case 'video':
        return chooseFiles({ accept: 'video/*' });
      case 'click':
        return hasCameraApp() ? takePhoto() : undefined;
      case 'shoot':
        return hasCameraApp() ? filmVideo() : undefined;
      case 'speak':
        return canListen() ? undefined : chooseFiles({ accept: 'audio/*', capture: true });
      case 'file':
        return chooseFiles();
    }
  }
}
