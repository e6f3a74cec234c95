import { NgTemplateOutlet } from '@angular/common';
import { Component, input } from '@angular/core';
import { openAddress } from '../../providers/open-address';
import type { LinkPreview } from '../../records/media';
import { StandIn } from '../layout/stand-in';

const ADD_PICTURE = 'assets/images/add_pic.svg';

/** The preview that was kept with a comment, reply or message. */
@Component({
  selector: 'link-preview-box',
  imports: [NgTemplateOutlet, StandIn],
  template: `
    @if (taps()) {
      <button type="button" class="link" (click)="open()">
        <ng-container [ngTemplateOutlet]="content" />
      </button>
    } @else {
      <div class="link"><ng-container [ngTemplateOutlet]="content" /></div>
    }
    <ng-template #content>
      @if (preview().image?.url || noPicture(); as picture) {
        <img [src]="picture" [standIn]="failedPicture()" alt="" loading="lazy" />
      }
      <span>
        <strong class="two-lines" dir="auto">{{ preview().title }}</strong>
        <span class="description" dir="auto">{{ preview().description }}</span>
        @if (taps()) {
          <small class="second one-line address">{{ preview().url }}</small>
        }
      </span>
    </ng-template>
  `,
  styleUrl: './link-box.css',
})
export class LinkPreviewBox {
  readonly preview = input.required<LinkPreview>();
  /** False inside something that is tapped as a whole. */
  readonly taps = input(true);
  /** Stands for a picture that is missing. */
  readonly noPicture = input(ADD_PICTURE);
  /** Stands for one that fails to load. */
  readonly failedPicture = input(ADD_PICTURE);

  protected open(): void {
    void openAddress(this.preview().url, 'system');
  }
}
