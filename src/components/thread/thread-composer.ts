import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { arrowUp, attachOutline } from 'ionicons/icons';
import type { SentText } from '../../providers/card-api';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
import type { Comment } from '../../records/comments';
import type { MemberSummary } from '../../records/members';
import { straighten } from '../../text/encode';
import { convertTextToId, type Draft, receivedForm } from '../../text/mentions';
import { PersonPicture } from '../layout/person-picture';
import { AttachmentPicker } from '../media/attachment-picker';
import { attachmentsOf, hasMedia, NO_MEDIA, type PickedMedia } from '../media/picked-media';
import { PickedMediaStrip } from '../media/picked-media-strip';
import { asLinkPreview, TypedLink } from '../media/typed-link';
import { MentionField } from '../members/mention-field';

const EMPTY: Draft = { text: '', picks: [] };
const BOX = 'thread';

/** Where a member writes into a conversation. */
@Component({
  selector: 'thread-composer',
  imports: [IonIcon, MentionField, PersonPicture, PickedMediaStrip],
  templateUrl: './thread-composer.html',
  styleUrl: './thread-composer.css',
})
export class ThreadComposer {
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
  protected readonly draft = signal(EMPTY);
  protected readonly media = signal<PickedMedia>(NO_MEDIA);
  protected readonly hasText = computed(() => !!this.draft().text.trim());
  protected readonly canSend = computed(() => this.hasText() || hasMedia(this.media()));

  /** The text being typed as it will look, while it holds a link whose preview has come. */
  readonly typed = computed(() => {
    const preview = this.typedLink.preview(BOX);
    return preview && { ...this.entry(this.draft()), link_preview: asLinkPreview(preview) };
  });

  protected type(draft: Draft): void {
    this.draft.set(draft);
    this.typedLink.look(BOX, draft.text);
  }

  protected attach(event: Event): void {
    void this.picker.attach(this.media, event, { single: true });
  }

  protected async submit(): Promise<void> {
    if (!this.canSend()) return;
    const draft = this.draft();
    const media = this.media();
    const shown = this.typed() ?? this.entry(draft);
    this.draft.set(EMPTY);
    this.media.set(NO_MEDIA);
    this.typedLink.drop(BOX);
    this.field().focus();
    try {
      // The server keeps a text without words as a single blank.
      const text = `${straighten(convertTextToId(draft))} `;
      await this.send()({ text, attachments: attachmentsOf(media, 'reply') }, shown);
    } catch (error) {
      // Whatever was begun meanwhile is worth more than the way back of the old text.
      if (!this.canSend()) {
        this.draft.set(draft);
        this.media.set(media);
      }
      await this.overlays.tellFailure(error, { ok: this.ok() });
    }
  }

  private entry({ text, picks }: Draft): Comment {
    const me = this.me();
    const names = new Map(picks.flatMap(pick => (pick ? [[pick.id, pick]] : [])));
    const description = convertTextToId({ text, picks }).replace(/@\[([^\]]+)\]/g, (mark, id) => {
      const pick = names.get(id);
      return pick ? receivedForm(pick) : mark;
    });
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
