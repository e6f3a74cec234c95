/*
 * Derives what to show from the zone's record in the shared OpenZone, and hides its own host
 * element whenever there is nothing. The view is computed anew when the record, the closed flag,
 * the labels or the day changes. Closing sets a flag in OpenZone, and while it is set a newer
 * message stays hidden too. Opening the chat goes through ZoneActions with the same record.
 */
import { Component, computed, ElementRef, inject, input } from '@angular/core';
import { closeOutline } from 'ionicons/icons';
import { platformName } from '../../device/platform';
import { Clock } from '../../providers/clock';
import { LanguagesProvider } from '../../providers/languages';
import { personName } from '../../providers/persons';
import { scrollCommentDesp } from '../../text/attachment-line';
import { desChange } from '../../text/mentions';
import { lastMessageTime } from '../../text/short-time';
import { focusNext } from '../layout/focus-next';
import { Icon } from '../layout/icon';
import { PersonPicture } from '../layout/person-picture';
import { KIND_ICONS } from '../media/kind-icons';
import { OpenZone } from './open-zone';
import { ZoneActions } from './zone-actions';

/** The newest message of the zone's chat floats over its page until the member closes it. */
@Component({
  selector: 'last-message',
  imports: [Icon, PersonPicture],
  templateUrl: './last-message.html',
  styleUrl: './last-message.css',
  host: { '[hidden]': '!message()', '[class.pointing]': 'atTop()' },
})
export class LastMessage {
  /** The page stands at its top: the button is there to which the message points. */
  readonly atTop = input(true);

  private readonly actions = inject(ZoneActions);
  private readonly zone = inject(OpenZone);
  private readonly today = inject(Clock).today;
  private readonly focusNext = focusNext();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly months = inject(LanguagesProvider).section('CHATLIST');
  protected readonly nameOf = personName();
  protected readonly labels = inject(LanguagesProvider).section('ZONETIMELINE');
  protected readonly closeOutline = closeOutline;

  protected readonly message = computed(() => {
    const last = this.zone.record()?.last_message;
    // An empty text counts as no message. Null also drives the host's hidden binding.
    if (!last?.message || this.zone.isMessageClosed()) return null;
    // A text of exactly one space stands for an attachment, so its description and icon are shown
    // instead. Without a description the text goes through desChange and there is no icon.
    const attached = last.message === ' ' ? scrollCommentDesp(last) : null;
    return {
      from: last.from,
      time: lastMessageTime(last.sent_at, this.months(), platformName() === 'ios', this.today()),
      text: attached?.text ?? desChange(last.message),
      icon: attached && KIND_ICONS[attached.kind],
    };
  });

  protected groupChat(): void {
    const zone = this.zone.record();
    if (zone) this.actions.chat(zone);
  }

  protected closeToaster(): void {
    this.zone.isMessageClosed.set(true);
    // Setting the flag hides the host, and focus inside it would be lost. It moves on to the
    // element that follows the host.
    this.focusNext(() => this.host.nextElementSibling);
  }
}
