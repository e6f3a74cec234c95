/*
 * Derives what a row of the chat list shows from a single `item`. Partner, time, text and
 * attachment are computed signals, so they follow a new item, and where they read them also the
 * profile, the labels and the current day. A chat without a last message yields an empty time, no
 * attachment label, and its text is made from an empty string.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { platformName } from '../../device/platform';
import { controlNames } from '../../providers/control-names';
import { LanguagesProvider } from '../../providers/languages';
import { personName } from '../../providers/persons';
import { ProfileService } from '../../providers/profile';
import { Clock } from '../../providers/clock';
import type { ChatListItem } from '../../records/chats';
import { desChange } from '../../text/mentions';
import { chatTime } from '../../text/short-time';
import { Icon } from '../layout/icon';
import { PersonPicture } from '../layout/person-picture';
import { KIND_ICONS } from '../media/kind-icons';
import { ZoneInitial } from '../zones/zone-initial';
import { partnerIn } from './partner';

const ATTACHED = {
  image: { icon: KIND_ICONS.image, label: 'posted_photo' },
  video: { icon: KIND_ICONS.video, label: 'posted_video' },
  audio: { icon: KIND_ICONS.audio, label: 'voice_message' },
  file: { icon: KIND_ICONS.file, label: 'posted_file' },
} as const;

/** A chat in the list: with whom, what was said last, and how much of it is new. */
@Component({
  selector: 'chat-row',
  imports: [Icon, PersonPicture, ZoneInitial],
  templateUrl: './chat-row.html',
  styleUrl: './chat-row.css',
  host: { '[class.unread]': 'item().user.unread' },
})
export class ChatRow {
  readonly item = input.required<ChatListItem>();
  readonly opened = output();

  protected readonly nameOf = personName();
  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('CHATLIST');
  private readonly me = inject(ProfileService).me;
  private readonly today = inject(Clock).today;

  /**
   * The own id is needed to pick the other one of two; a zone is shown under its own name and
   * picture.
   */
  protected readonly partner = computed(() => partnerIn(this.item(), this.me()?.id));
  protected readonly last = computed(() => this.item().chat.last_message);
  protected readonly time = computed(() => {
    const sent_at = this.last()?.sent_at;
    return sent_at ? chatTime(sent_at, this.labels(), platformName() === 'ios', this.today()) : '';
  });
  protected readonly text = computed(() => desChange(this.last()?.message ?? ''));
  /**
   * A message of exactly one space counts as one without words, and its first attachment picks
   * icon and label. With words, or without an attachment, it is undefined.
   */
  protected readonly attached = computed(() => {
    const last = this.last();
    return last?.message === ' ' ? ATTACHED[last.attachments[0]?.attachment_type] : undefined;
  });
}
