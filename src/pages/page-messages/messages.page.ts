import { Component, computed, forwardRef, input } from '@angular/core';
import { ChatBar } from '../../components/chat/chat-bar';
import { ChatPage } from '../../components/chat/chat-page';
import { ChatRoom } from '../../components/chat/chat-room';
import { ONE_TO_ONE } from '../../components/chat/chat-variants';
import { TypedLink } from '../../components/writing/typed-link';
import type { Needed } from '../../providers/navigation';
import type { Id } from '../../records/common';
import type { PageHooks } from '../page-hooks';

/** The chat with one member, or with a mask. */
@Component({
  selector: 'page-messages',
  imports: [ChatBar, ChatRoom],
  providers: [{ provide: ChatPage, useExisting: forwardRef(() => MessagesPage) }, TypedLink],
  template: `
    <chat-bar [name]="name()" [picture]="profileImage()" (opened)="openProfile(userId())" />
    <chat-room />
  `,
})
export class MessagesPage extends ChatPage implements PageHooks {
  readonly chatId: Needed<Id> = input.required();
  /** The other member. */
  readonly userId: Needed<Id> = input.required();
  readonly name = input('');
  readonly profileImage = input('');
  /** The chat's channel. A tapped push message doesn't know it. */
  readonly webChatId = input('');

  readonly variant = ONE_TO_ONE;
  readonly place = computed(() => ({ kind: 'chat' as const, id: this.chatId() }));

  override ionViewDidEnter(): void {
    // It belongs to the member or to the mask that opened it.
    if (this.isForeign) return void this.navigation.pop();
    super.ionViewDidEnter();
    this.listen(this.webChatId());
  }
}
