/*
 * Prepares one chat message for its template: whose it is, which attachments to show, its time and
 * the sender's badge. These are computed from the message input together with the room, labels and
 * variant of ChatPage, so they follow changes in any of the signals they read. The host element
 * takes its classes and the sender's colour from the same values. A tap on the quoted message may
 * open what it holds through ChatLinks and then has the page's view show it.
 */
import { Component, computed, inject, input } from '@angular/core';
import { banOutline, timeOutline } from 'ionicons/icons';
import { platformName } from '../../device/platform';
import { controlNames } from '../../providers/control-names';
import { personName } from '../../providers/persons';
import type { ChatMessage } from '../../records/chats';
import type { Attachment } from '../../records/media';
import { messageTime } from '../../text/short-time';
import { CardText } from '../writing/card-text';
import { Icon } from '../layout/icon';
import { LinkPreviewBox } from '../media/link-preview-box';
import { MediaStrip } from '../media/media-strip';
import { ChatLinks } from './chat-links';
import { ChatPage } from './chat-page';
import { ChatQuote } from './chat-quote';

/** One message from edge to edge: whom and what it answers, what it holds, when it was sent. */
@Component({
  selector: 'chat-bubble',
  imports: [CardText, ChatQuote, Icon, LinkPreviewBox, MediaStrip],
  templateUrl: './chat-bubble.html',
  styleUrl: './chat-bubble.css',
  host: {
    role: 'article',
    tabindex: '-1',
    '[class]': 'media()[0]?.attachment_type',
    '[class.own]': 'isMine()',
    '[style.--sender]': 'message().from.color',
  },
})
export class ChatBubble {
  readonly message = input.required<ChatMessage>();
  readonly isMarked = input(false);

  protected readonly names = controlNames();
  protected readonly nameOf = personName();
  protected readonly page = inject(ChatPage);
  private readonly links = inject(ChatLinks);
  protected readonly icons = { banOutline, timeOutline };

  protected readonly isMine = computed(() => this.page.room().isMine(this.message()));
  /**
   * Text of nothing but spaces or line breaks counts as no words.
   */
  protected readonly hasWords = computed(() => !!this.message().message.trim());
  protected readonly time = computed(() => messageTime(this.message().sent_at, platformName() === 'ios'));
  protected readonly failedPicture = computed(
    () => this.page.variant.failedPreview.card[this.isMine() ? 'own' : 'others'],
  );
  /** The first attachment decides: it stands alone, or all of them are pictures. */
  protected readonly media = computed((): Attachment[] => {
    const { attachments, deleted_at } = this.message();
    if (deleted_at || !attachments[0]?.url) return [];
    if (attachments[0].attachment_type !== 'image') return [attachments[0]];
    return attachments.map(one => ({ ...one, attachment_type: 'image', url: one.url || 'assets/images/add_pic.svg' }));
  });
  /** Whoever is neither leads without a word. */
  protected readonly badge = computed(() => {
    // An empty or absent female_leader label falls back to leader, so a language without a
    // separate word still gets a badge.
    const { leader, female_leader } = this.page.labels();
    const { gender } = this.message().from;
    return gender === 'male' ? leader : gender === 'female' ? female_leader || leader : '';
  });

  /**
   * The variant decides which tap opens something: either one on the quoted text, or one on the
   * photo when the bubble is the member's own. It is the bubble's sender that counts, not the
   * quote's. The opening is awaited first, and showParentMsg follows for a tap anywhere else in
   * the quote too.
   */
  protected async openQuote(quote: ChatMessage, { target }: Event): Promise<void> {
    const part = target as Element;
    if (this.page.variant.opens && part.closest('card-text')) await this.links.openUrl(quote);
    if (!this.page.variant.opens && this.isMine() && part.closest('.photo')) await this.links.openPreview(quote);
    this.page.view.showParentMsg(quote.id);
  }
}
