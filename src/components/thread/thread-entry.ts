/*
 * Shows one comment or reply from its inputs and reports what the member does with it. Reacting,
 * removing and copying leave as outputs, so the entry itself is changed by the owner and comes
 * back through the input; only opening the profile is handled here. `ThreadPage` looks for the
 * element name `thread-entry` when it moves the focus after a deletion, so the selector has to
 * stay in step with it.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import type { CommentReaction } from '../../providers/api/card-api';
import { Clock } from '../../providers/clock';
import { Navigation } from '../../providers/navigation';
import { personName, personPicture } from '../../providers/persons';
import { getDateFormat } from '../../text/ages';
import type { SharedLabels } from '../../text/labels';
import { CardText } from '../writing/card-text';
import { LongPress } from '../layout/long-press';
import { PersonPicture } from '../layout/person-picture';
import { LinkPreviewBox } from '../media/link-preview-box';
import { MediaStrip } from '../media/media-strip';
import { type Entry, isPending } from '../writing/entries';

/** One comment or reply: who said what, and what can be done about it. The reply control and what follows it are content. */
@Component({
  selector: 'thread-entry',
  imports: [CardText, LinkPreviewBox, LongPress, MediaStrip, PersonPicture],
  templateUrl: './thread-entry.html',
  styleUrl: './thread-entry.css',
  host: { role: 'article' },
})
export class ThreadEntry {
  readonly entry = input.required<Entry>();
  readonly labels = input.required<SharedLabels<'COMMENTS' | 'REPLIES'>>();
  readonly reaction = input<CommentReaction>();
  /**
   * Decided by the owner; it isn't derived from the entry's user here.
   */
  readonly isMine = input(false);
  readonly pictureSize = input(40);
  readonly react = output<CommentReaction>();
  readonly remove = output();
  readonly copyText = output<string>();

  private readonly navigation = inject(Navigation);
  private readonly now = inject(Clock).now;
  private readonly nameOf = personName();
  protected readonly pictureOf = personPicture();

  /**
   * Inside the arrow function the bare name means the imported function, not this field.
   */
  protected readonly isPending = computed(() => isPending(this.entry()));
  /**
   * Reads the clock as a signal, so the age moves on while the entry stays the same.
   */
  protected readonly age = computed(() => getDateFormat(this.entry().created_at, this.now()));
  protected readonly name = computed(() => this.nameOf(this.entry().user.name));

  protected openProfile(): void {
    void this.navigation.push('ProfileUserPage', { id: this.entry().user.id });
  }
}
