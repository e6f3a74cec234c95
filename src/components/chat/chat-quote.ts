import { Component, computed, inject, input } from '@angular/core';
import type { ChatMessage } from '../../records/chats';
import { sameMember } from '../../text/ids';
import { desChange } from '../../text/mentions';
import { personName } from '../../providers/persons';
import { ProfileService } from '../../providers/profile';
import { CardText } from '../writing/card-text';
import { Icon } from '../layout/icon';
import { StandIn } from '../layout/stand-in';
import { Film } from '../media/film';
import { KIND_ICONS } from '../media/kind-icons';
import { ChatPage } from './chat-page';

/** A quoted message in short: who said it, its words or what was attached, and a small picture of that. */
@Component({
  selector: 'chat-quote',
  imports: [CardText, Film, Icon, StandIn],
  templateUrl: './chat-quote.html',
  styleUrl: './chat-quote.css',
})
export class ChatQuote {
  readonly quote = input.required<ChatMessage>();
  /** Where it stands: above the text being written, or inside a message of the member or of somebody else. */
  readonly place = input.required<'box' | 'own' | 'others'>();

  protected readonly page = inject(ChatPage);
  private readonly nameOf = personName();
  private readonly me = inject(ProfileService).me;
  protected readonly icons = KIND_ICONS;

  protected readonly sender = computed(() => {
    const { from } = this.quote();
    const isMe = sameMember(from.id, this.me()?.id);
    return isMe && (this.place() === 'box' || this.page.variant.quotedMe === 'you')
      ? this.you()
      : this.nameOf(from.name);
  });
  protected readonly attached = computed(() => {
    const [first] = this.quote().attachments;
    return first?.url || first?.attachment_type === 'file' ? first : null;
  });
  protected readonly words = computed(() => desChange(this.quote().message));
  protected readonly hasWords = computed(() => !!this.quote().message.trim());
  protected readonly linkPicture = computed(() => {
    const preview = this.quote().link_preview;
    return preview && (preview.image?.url || 'assets/images/person.svg');
  });
  protected readonly noPicture = computed(
    () => this.page.variant.failedPreview.quote[this.place() === 'own' ? 'own' : 'others'],
  );

  /** In what others say it reads the same in every language. */
  private readonly you = computed(() => (this.place() === 'others' ? 'You' : this.page.labels()['you']));
}
