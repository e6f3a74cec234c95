import { Component, inject, input, model, output, viewChild } from '@angular/core';
import { arrowUp, attachOutline } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { Navigation } from '../../providers/navigation';
import { ProfileService } from '../../providers/profile';
import type { MemberSummary } from '../../records/members';
import type { Draft } from '../../text/mentions';
import { Icon } from '../layout/icon';
import { PersonPicture } from '../layout/person-picture';
import { MentionField } from './mention-field';

/** The line in which a member answers: the own picture, the text with its paper clip, and the arrow that sends it. */
@Component({
  selector: 'writing-row',
  imports: [Icon, MentionField, PersonPicture],
  templateUrl: './writing-row.html',
  styleUrl: './writing-row.css',
})
export class WritingRow {
  readonly draft = model.required<Draft>();
  readonly people = input.required<(query: string) => Promise<MemberSummary[]>>();
  /** #tags to suggest. */
  readonly topics = input<readonly string[]>([]);
  /** The field's name for screen readers. */
  readonly label = input.required<string>();
  readonly placeholder = input('');
  readonly startsWithText = input(false);
  /** The own picture, which may lead to the own profile. */
  readonly me = input<'none' | 'shown' | 'opens'>('none');
  readonly canSend = input(false);
  /** The text keeps the focus when it is sent, and with it the phone's keyboard. */
  readonly goesOn = input(false);
  readonly isSending = input(false);
  /** The arrow draws the eye to itself. */
  readonly pulses = input(false);
  readonly attached = output<Event>();
  readonly submitted = output();

  protected readonly names = controlNames();
  protected readonly navigation = inject(Navigation);
  protected readonly profile = inject(ProfileService).me;
  protected readonly icons = { arrowUp, attachOutline };
  private readonly field = viewChild.required(MentionField);

  focus(): void {
    this.field().focus();
  }

  protected press(event: Event): void {
    if (this.goesOn()) event.preventDefault();
  }
}
