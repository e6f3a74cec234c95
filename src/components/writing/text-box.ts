import { computed, signal } from '@angular/core';
import { type Draft, NO_TEXT } from '../../text/mentions';
import { hasMedia, NO_MEDIA, type PickedMedia } from '../media/picked-media';

export interface Unsent {
  draft: Draft;
  media: PickedMedia;
}

/** What a member is writing in one place, with its attachments. */
export class TextBox {
  readonly draft = signal(NO_TEXT);
  readonly media = signal<PickedMedia>(NO_MEDIA);
  readonly hasText = computed(() => !!this.draft().text.trim());
  readonly isEmpty = computed(() => !this.hasText() && !hasMedia(this.media()));
  private returned: Draft | undefined;

  take(): Unsent {
    const taken = { draft: this.draft(), media: this.media() };
    this.draft.set(NO_TEXT);
    this.media.set(NO_MEDIA);
    return taken;
  }

  /** Takes back what couldn't be sent, several texts one below the other. Whatever was begun meanwhile is worth more. */
  giveBack({ draft, media }: Unsent): void {
    const former = this.draft();
    if (this.isEmpty()) {
      this.returned = draft;
      this.media.set(media);
    } else if (former === this.returned) {
      this.returned = { text: `${former.text}\n${draft.text}`, picks: [...former.picks, ...draft.picks] };
      if (!hasMedia(this.media())) this.media.set(media);
    } else {
      return;
    }
    this.draft.set(this.returned);
  }
}
