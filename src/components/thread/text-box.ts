import { computed, inject, Injectable, signal } from '@angular/core';
import { MemberState } from '../../providers/member-state';
import { type Draft, NO_TEXT } from '../../text/mentions';
import { hasMedia, NO_MEDIA, type PickedMedia } from '../media/picked-media';

export interface Unsent {
  draft: Draft;
  media: PickedMedia;
}

/** What a member is writing into one conversation. */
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

/** Texts that were begun or couldn't be sent wait in their conversation until the member comes back to it. */
@Injectable({ providedIn: 'root' })
export class TextBoxes {
  private readonly boxes = new Map<string, TextBox>();

  constructor() {
    inject(MemberState).onDrop(() => this.boxes.clear());
  }

  of(conversation: string): TextBox {
    const box = this.boxes.get(conversation) ?? new TextBox();
    this.boxes.set(conversation, box);
    return box;
  }
}
