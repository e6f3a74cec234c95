/*
 * Serves two questions with one popup, and the isvideocall flag picks which. When it is set, the
 * two buttons only hand back the choice between call and message. Otherwise the popup itself opens
 * the page of the chosen meeting service and closes without an answer.
 */
import { Component, inject, input } from '@angular/core';
import { filmOutline, videocamOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { AppConfig } from '../../editions/app-config';
import { path } from '../../providers/api/api';
import { LanguagesProvider } from '../../providers/languages';
import { closing, type Needed } from '../../providers/navigation';
import { openAddress } from '../../providers/open-address';
import type { Zone } from '../../records/zones';

/** Leads to the zone's room at one of two meeting services. Or asks, with `isvideocall`, for a call or a message. */
@Component({
  selector: 'page-popup-video-call',
  imports: [Icon],
  template: `
    @if (isvideocall()) {
      <button type="button" class="option-row" (click)="close('video_call')">
        <app-icon [icon]="icons.videocamOutline" aria-hidden="true" />
        {{ labels()['video_call'] }}
      </button>
      <p class="second">{{ labels()['or'] }}</p>
      <button type="button" class="option-row" (click)="close('video_msg')">
        <app-icon [icon]="icons.filmOutline" aria-hidden="true" />
        {{ labels()['video_msg'] }}
      </button>
    } @else {
      <h2 class="popover-title">{{ labels()['invitiate_video_call'] }}</h2>
      <button type="button" class="option-row" (click)="videoCall('agora')">Agora</button>
      <button type="button" class="option-row" (click)="videoCall('zoom')">Zoom</button>
    }
  `,
  styles: `
    :host {
      display: block;
      padding-bottom: 8px;
    }
    p {
      padding-inline: 20px;
    }
  `,
})
export class PopupVideoCallPage {
  /**
   * Needed in both cases, as the input is required, though only the opening of a meeting page
   * reads it.
   */
  readonly zone: Needed<Zone> = input.required();
  readonly isvideocall = input(false);
  /**
   * Undefined after a meeting service was chosen, so an opener can't learn from it which one it
   * was.
   */
  readonly close = closing<'video_call' | 'video_msg'>();

  protected readonly labels = inject(LanguagesProvider).section('POPUPVIDEOCALL');
  protected readonly icons = { filmOutline, videocamOutline };

  protected async videoCall(service: 'agora' | 'zoom'): Promise<void> {
    // The default covers only a room that is undefined; the address then carries an empty
    // roomName.
    const { id, video_room = '' } = this.zone();
    // Taken by position: the room page has to come first in the configuration and the meeting page
    // second.
    const [room, meeting] = AppConfig.meetingPages;
    // Only the room page is told the zone and its room. The address for zoom is used as
    // configured, the same for every zone. The opening isn't awaited, so the popup closes without
    // waiting for it.
    void openAddress(service === 'zoom' ? meeting : room + path`?roomName=${video_room}&zoneid=${id}`, 'system');
    await this.close();
  }
}
