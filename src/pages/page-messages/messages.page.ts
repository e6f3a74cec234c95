/*
 * Supplies the shared chat page with what is particular to a chat between two: its place, its
 * channel, and the name and picture of the partner. Name and picture come from the inputs where
 * given, otherwise from the messages in the room. A chat that is foreign to the current identity
 * skips the base class's preparation for entering and is left again once the page is shown.
 */
import { Component, computed, forwardRef, inject, input } from '@angular/core';
import { ChatBar } from '../../components/chat/chat-bar';
import { ChatPage } from '../../components/chat/chat-page';
import { ChatRoom } from '../../components/chat/chat-room';
import { ONE_TO_ONE } from '../../components/chat/chat-variants';
import { TypedLink } from '../../components/writing/typed-link';
import { painted } from '../../device/waiting';
import { ChatApi } from '../../providers/api/chat-api';
import type { Needed } from '../../providers/navigation';
import { personName } from '../../providers/persons';
import type { Id } from '../../records/common';
import type { PageHooks } from '../page-hooks';

/** The chat with one member, or with a mask. */
@Component({
  selector: 'page-messages',
  imports: [ChatBar, ChatRoom],
  providers: [{ provide: ChatPage, useExisting: forwardRef(() => MessagesPage) }, TypedLink],
  template: `
    <chat-bar [name]="partner()" [picture]="picture()" (opened)="openProfile(userId())" />
    <chat-room />
  `,
})
export class MessagesPage extends ChatPage implements PageHooks {
  readonly chatId: Needed<Id> = input.required();
  /** The other member. */
  readonly userId: Needed<Id> = input.required();
  readonly name = input('');
  readonly profileImage = input('');
  readonly webChatId = input('');

  protected readonly nameOf = personName();
  private readonly api = inject(ChatApi);
  readonly variant = ONE_TO_ONE;
  readonly place = computed(() => ({ kind: 'chat' as const, id: this.chatId() }));
  /** A tapped push message names nobody: what the other one wrote does. */
  protected readonly other = computed(() => {
    // Groups are flattened into one run of rows, and the first message that is not the member's
    // own tells who the partner is. Undefined as long as the other one has written nothing.
    const rows = this.room()
      .groups()
      .flatMap(group => group.rows);
    return rows.find(({ message }) => !this.room().isMine(message))?.message.from;
  });
  /**
   * Empty until either the input or a message of the partner gives a name.
   */
  protected readonly partner = computed(() => {
    const other = this.other();
    return this.name() || (other ? this.nameOf(other.name) : '');
  });
  /**
   * The messages' picture is used only when no name was handed in. Opened with the name Ravi and
   * no picture, the chat shows none, even if his messages carry one.
   */
  protected readonly picture = computed(
    () => this.profileImage() || (this.name() ? '' : (this.other()?.profile_image?.url ?? '')),
  );

  override ionViewWillEnter(): void {
    if (!this.isForeign) super.ionViewWillEnter();
  }

  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    // Only the member or the mask that opened the chat can read it. The page above has to be gone first.
    if (this.isForeign) void painted().then(() => this.navigation.pop());
  }

  /**
   * A channel that was handed in saves the request; otherwise the server is asked for the chat
   * with this member.
   */
  protected async findChannel(): Promise<string> {
    return this.webChatId() || (await this.api.chatWith(this.userId())).chat_websocket_channel;
  }
}
