import { computed, signal } from '@angular/core';
import type { ChatMessage } from '../../records/chats';
import { type Draft, joined, NO_TEXT } from '../../text/mentions';
import type { Attachable } from '../media/attachment-picker';
import { hasMedia, joinedMedia, NO_MEDIA, type PickedMedia } from '../media/picked-media';
import { Sending } from './sending';

interface Unsent {
  draft: Draft;
  media: PickedMedia;
  quote?: ChatMessage | null;
  /** Which text it was. */
  text?: object;
}

/** What a member is writing in one place, with its attachments. */
export class TextBox implements Attachable {
  readonly draft = signal(NO_TEXT);
  readonly media = signal<PickedMedia>(NO_MEDIA);
  /** In a chat: the message that is being answered. */
  readonly quote = signal<ChatMessage | null>(null);
  readonly sending = new Sending();
  readonly hasText = computed(() => !!this.draft().text.trim());
  readonly isEmpty = computed(() => !this.hasText() && !hasMedia(this.media()));
  /** Another one as soon as this one was sent. */
  private text = {};
  /** The texts that came back, at the beginning of the draft. */
  private returned = NO_TEXT;

  attaching(): (change: (media: PickedMedia) => PickedMedia) => void {
    const { text } = this;
    return change => {
      if (text === this.text) this.media.update(change);
    };
  }

  take(): Unsent {
    const taken = { draft: this.draft(), media: this.media(), quote: this.quote(), text: this.text };
    this.text = {};
    this.draft.set(NO_TEXT);
    this.media.set(NO_MEDIA);
    this.quote.set(null);
    this.returned = NO_TEXT;
    return taken;
  }

  /** Takes back what couldn't be sent: in its order, above whatever was begun meanwhile. */
  giveBack({ draft, media, quote = null, text = this.text }: Unsent): void {
    if (this.isEmpty()) this.text = text;
    const now = this.draft();
    const above = now.text.startsWith(this.returned.text) ? this.returned : NO_TEXT;
    const begun = {
      text: now.text.slice(above.text.length).replace(/^\n/, ''),
      picks: now.picks.slice(above.picks.length),
    };
    this.returned = joined(above, draft);
    this.draft.set(joined(this.returned, begun));
    this.media.update(begun => joinedMedia(media, begun));
    this.quote.update(begun => begun ?? quote);
  }
}
