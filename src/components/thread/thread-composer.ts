/*
 * Takes a member's text from typing to sending. Draft and media stay in the `TextBox` handed in,
 * so they aren't tied to this component; `typed` derives a preview entry from them. `submit` takes
 * the content out of the box, passes it to the `send` input together with an entry to show
 * meanwhile, and gives it back if sending fails.
 */
import { Component, computed, inject, input, viewChild } from '@angular/core';
import { arrowUp, attachOutline } from 'ionicons/icons';
import type { SentText } from '../../providers/api/card-api';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import type { Comment } from '../../records/comments';
import type { MemberSummary } from '../../records/members';
import { LONGEST, refusalOf } from '../../text/lengths';
import { convertTextToId, type Draft, receivedForm, sentForm } from '../../text/mentions';
import { Icon } from '../layout/icon';
import { PersonPicture } from '../layout/person-picture';
import { AttachmentPicker } from '../media/attachment-picker';
import { attachmentsOf } from '../media/picked-media';
import { PickedMediaStrip } from '../media/picked-media-strip';
import { asLinkPreview, TypedLink } from '../writing/typed-link';
import { MentionField } from '../writing/mention-field';
import type { TextBox } from '../writing/text-box';

/**
 * The key under which `look`, `preview` and `drop` meet in `TypedLink`; all three have to use the
 * same one.
 */
const BOX = 'thread';

/** Where a member writes into a conversation. */
@Component({
  selector: 'thread-composer',
  imports: [Icon, MentionField, PersonPicture, PickedMediaStrip],
  templateUrl: './thread-composer.html',
  styleUrl: './thread-composer.css',
})
export class ThreadComposer {
  readonly box = input.required<TextBox>();
  /** Nothing can be said any more where the comment has been deleted. */
  readonly closed = input(false);
  readonly placeholder = input('');
  readonly ok = input('OK');
  readonly people = input.required<(query: string) => Promise<MemberSummary[]>>();
  /** Sends the text; `shown` is how it looks until the server's record has come. */
  readonly send = input.required<(sent: SentText, shown: Comment) => Promise<void>>();

  protected readonly navigation = inject(Navigation);
  protected readonly me = inject(ProfileService).me;
  private readonly picker = inject(AttachmentPicker);
  private readonly typedLink = inject(TypedLink);
  private readonly overlays = inject(Overlays);
  private readonly field = viewChild.required(MentionField);

  protected readonly icons = { arrowUp, attachOutline };
  protected readonly canSend = computed(() => !this.box().isEmpty() && !this.closed());

  /** The text being typed as it will look, while it holds a link whose preview has come. */
  readonly typed = computed(() => {
    const preview = this.typedLink.preview(BOX);
    // A missing preview is passed on as it is, which lets `submit` fall back to an entry without
    // one.
    return preview && { ...this.entry(this.box().draft()), link_preview: asLinkPreview(preview) };
  });

  protected type(draft: Draft): void {
    this.box().draft.set(draft);
    this.typedLink.look(BOX, draft.text);
  }

  protected attach(event: Event): void {
    void this.picker.attach(this.box(), event, { single: true });
  }

  /**
   * Taking the content empties the box before anything is awaited, so a second press meanwhile
   * finds `canSend` false and sends nothing twice. A failure is told here and not thrown on.
   */
  protected async submit(): Promise<void> {
    if (!this.canSend()) return;
    // Held for the whole run: the input may point to another conversation by the time sending
    // fails, and the text belongs back where it was written.
    const box = this.box();
    const refusal = refusalOf(box.draft(), LONGEST.comment);
    // Nothing has been taken yet, so a refused text stays in the field to be changed.
    if (refusal) return this.overlays.tell(refusal, { ok: this.ok() });
    // Has to come before `take` and `drop`, since both the draft and the link preview are read
    // here.
    const shown = this.typed() ?? this.entry(box.draft());
    const unsent = box.take();
    this.typedLink.drop(BOX);
    this.field().focus();
    try {
      // The server keeps a text without words as a single blank.
      const text = `${sentForm(unsent.draft)} `;
      await this.send()({ text, attachments: attachmentsOf(unsent.media, 'reply') }, shown);
    } catch (error) {
      // Given back before the message is awaited, so the text doesn't depend on the member closing
      // it.
      box.giveBack(unsent);
      await this.overlays.tellFailure(error, { ok: this.ok() });
    }
  }

  private entry({ text, picks }: Draft): Comment {
    const me = this.me();
    // Picks can have gaps, which `flatMap` leaves out; the others are found by their id.
    const names = new Map(picks.flatMap(pick => (pick ? [[pick.id, pick]] : [])));
    // Brings the text into the form in which the server's texts arrive. A mark such as `@[7]`
    // becomes the received form of the pick with id 7; without such a pick the mark stays as
    // typed.
    const description = convertTextToId({ text, picks }).replace(/@\[([^\]]+)\]/g, (mark, id) => {
      const pick = names.get(id);
      return pick ? receivedForm(pick) : mark;
    });
    // A stand-by entry with no id of its own. It carries no attachments, even when media go along
    // with the text, and blank names while the profile isn't there.
    return {
      id: '',
      user: { id: me?.id ?? '', name: me?.name ?? '', profile_image: me?.profile_image ?? null },
      description,
      created_at: 'now',
      likes: 0,
      dislikes: 0,
      link_preview: null,
      attachments: [],
      replies: [],
    };
  }
}
