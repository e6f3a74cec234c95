import { inject, Injectable } from '@angular/core';
import { type Reason, Refusal } from '../../device/refusal';
import { later } from '../../providers/later';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import type { PickWay } from './media-rules';
import { NO_MEDIA, type PickedMedia, withPicked } from './picked-media';

// What the member has to allow is told until they have read it; the rest passes by.
const NEEDS_ACTION: Reason[] = ['camera', 'microphone', 'photos'];

export interface Choice {
  way: PickWay;
  /** Missing where the app itself shows the camera or listens. */
  files?: Promise<File[]>;
}

/** A place to write in, with attachments. */
export interface Attachable {
  /** Returns what changes the attachments of the text being written now, and no longer does once that text was sent. */
  attaching(): (change: (media: PickedMedia) => PickedMedia) => void;
}

/** Lets a member attach something to a text: asks what, and puts it into the box that asked, and no other. */
@Injectable({ providedIn: 'root' })
export class AttachmentPicker {
  private readonly files = later(() => import('./picked-files').then(m => m.PickedFiles));
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);

  /** `single`: the box holds one kind at a time, so a new pick replaces whatever was there. */
  async attach(box: Attachable, event?: Event, { single = false } = {}): Promise<void> {
    const change = box.attaching();
    // It comes while the member chooses; what gets lost is asked for again below.
    this.files().catch(() => undefined);
    const choice = await this.navigation.popover('PopupMultipleOptionsPage', {}, { event });
    if (!choice) return;
    try {
      const picked = await (await this.files()).upload(choice);
      if (picked.length) change(former => withPicked(single ? NO_MEDIA : former, picked));
    } catch (error) {
      await this.tell(error);
    }
  }

  private async tell(error: unknown): Promise<void> {
    const isPassing = error instanceof Refusal && !NEEDS_ACTION.includes(error.reason);
    await (isPassing ? this.overlays.toastFailure(error) : this.overlays.tellFailure(error));
  }
}
