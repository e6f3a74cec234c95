import { computed, signal } from '@angular/core';
import { type Draft, joined, NO_TEXT } from '../../text/mentions';
import { hasMedia, joinedMedia, NO_MEDIA, type PickedMedia } from '../media/picked-media';
import { Sending } from './sending';

export interface Unsent {
  draft: Draft;
  media: PickedMedia;
}

/** What a member is writing in one place, with its attachments. */
export class TextBox {
  readonly draft = signal(NO_TEXT);
  readonly media = signal<PickedMedia>(NO_MEDIA);
  readonly sending = new Sending();
  readonly hasText = computed(() => !!this.draft().text.trim());
  readonly isEmpty = computed(() => !this.hasText() && !hasMedia(this.media()));
  /** The texts that came back, at the beginning of the draft. */
  private returned = NO_TEXT;

  take(): Unsent {
    const taken = { draft: this.draft(), media: this.media() };
    this.draft.set(NO_TEXT);
    this.media.set(NO_MEDIA);
    this.returned = NO_TEXT;
    return taken;
  }

  /** Takes back what couldn't be sent: in its order, above whatever was begun meanwhile. */
  giveBack({ draft, media }: Unsent): void {
    const { text, picks } = this.draft();
    const above = text.startsWith(this.returned.text) ? this.returned : NO_TEXT;
    const begun = { text: text.slice(above.text.length).replace(/^\n/, ''), picks: picks.slice(above.picks.length) };
    this.returned = joined(above, draft);
    this.draft.set(joined(this.returned, begun));
    this.media.update(begun => joinedMedia(media, begun));
  }
}
