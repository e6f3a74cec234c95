import { ApplicationRef, Component, computed, effect, ElementRef, inject, input, viewChild } from '@angular/core';
import type { SentText } from '../../providers/api/card-api';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import type { ChatMessage } from '../../records/chats';
import type { LinkPreview, UrlPreviewResult } from '../../records/media';
import type { MemberSummary } from '../../records/members';
import { LONGEST, refusalOf } from '../../text/lengths';
import { convertTextToId, type Draft, receivedForm, sentForm } from '../../text/mentions';
import { isInFront } from '../layout/in-front';
import { AttachmentPicker } from '../media/attachment-picker';
import { attachmentsOf } from '../media/picked-media';
import { PickedMediaStrip } from '../media/picked-media-strip';
import type { TextBox } from './text-box';
import { asLinkPreview, TypedLink } from './typed-link';
import { TypedLinkBox } from './typed-link-box';
import { THREAD_BOX } from './box-variants';
import { WritingRow } from './writing-row';

/** How a text looks until the server's record has come. */
export interface ShownText {
  text: string;
  link_preview: LinkPreview | null;
  /** The message that it answers, in a chat. */
  quote: ChatMessage | null;
}

export function shownText(box: TextBox, preview: UrlPreviewResult | null): ShownText {
  const draft = box.draft();
  const names = new Map(draft.picks.flatMap(pick => (pick ? [[pick.id, pick]] : [])));
  const text = convertTextToId(draft).replace(/@\[([^\]]+)\]/g, (mark, id) => {
    const pick = names.get(id);
    return pick ? receivedForm(pick) : mark;
  });
  return { text, link_preview: preview && asLinkPreview(preview), quote: box.quote() };
}

/** Where a member writes into a conversation. What stands above the text, such as a quoted message, is its content. */
@Component({
  selector: 'thread-composer',
  imports: [PickedMediaStrip, TypedLinkBox, WritingRow],
  templateUrl: './thread-composer.html',
  styleUrl: './thread-composer.css',
})
export class ThreadComposer {
  readonly box = input.required<TextBox>();
  readonly variant = input(THREAD_BOX);
  /** Nothing can be said any more where the comment has been deleted. */
  readonly closed = input(false);
  readonly placeholder = input('');
  readonly ok = input('OK');
  readonly people = input.required<(query: string) => Promise<MemberSummary[]>>();
  /** #tags to suggest. */
  readonly topics = input<readonly string[]>([]);
  readonly send = input.required<(sent: SentText, shown: ShownText) => Promise<void>>();

  protected readonly me = inject(ProfileService).me;
  private readonly app = inject(ApplicationRef);
  private readonly picker = inject(AttachmentPicker);
  private readonly typedLink = inject(TypedLink);
  private readonly overlays = inject(Overlays);
  private readonly field = viewChild.required(WritingRow);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly text = computed(() => this.box().draft().text);
  protected readonly canSend = computed(() => !this.box().isEmpty() && !this.closed());

  constructor() {
    // Also what came back, or has waited here since the last visit, shows its link.
    effect(() => void this.typedLink.look(this.text, this.variant().linkRests));
  }

  focus(): void {
    this.field().focus();
  }

  protected async type(draft: Draft): Promise<void> {
    this.box().draft.set(draft);
    const { link, linkRests } = this.variant();
    const refusal = await this.typedLink.look(this.text, linkRests);
    if (refusal && link === 'card' && isInFront(this.host)) await this.overlays.tell(refusal, { ok: this.ok() });
  }

  protected attach(event: Event): void {
    void this.picker.attach(this.box(), event, { single: true });
  }

  protected async submit(): Promise<void> {
    if (!this.canSend()) return;
    const box = this.box();
    const refusal = refusalOf(box.draft(), LONGEST.comment);
    if (refusal) return this.overlays.tell(refusal, { ok: this.ok() });
    const shown = shownText(box, this.typedLink.preview(this.text()));
    const unsent = box.take();
    this.field().focus();
    try {
      const text = this.variant().exact ? convertTextToId(unsent.draft).trim() : sentForm(unsent.draft);
      // The server keeps a text without words as a single blank.
      const sent = { text: `${text.trim() && text} `, attachments: attachmentsOf(unsent.media, 'reply') };
      const sending = this.send()(sent, shown);
      this.draw();
      await sending;
    } catch (error) {
      box.giveBack(unsent);
      this.draw();
      if (this.variant().refused === 'toast') await this.overlays.toastFailure(error);
      else await this.overlays.tellFailure(error, { ok: this.ok() });
    }
  }

  /** At once: a letter typed before the field shows what has changed would undo it. */
  private draw(): void {
    this.app.tick();
  }
}
