/*
 * Draws a button with a chat icon and passes a tap on to ChatOpener.startChat, which makes the
 * request and does the navigation. The member and the loading text come from the parent and go
 * through unchanged. As the icon is hidden from screen readers, the button's spoken name is put
 * together from the 'chats' label and the member's name.
 */
import { Component, inject, input } from '@angular/core';
import { chatbubbleOutline } from 'ionicons/icons';
import { LanguagesProvider } from '../../providers/languages';
import { personName } from '../../providers/persons';
import type { MemberSummary } from '../../records/members';
import { Icon } from '../layout/icon';
import { ChatOpener } from './chat-opener';

/** Opens the chat with the member beside whom it stands. */
@Component({
  selector: 'chat-button',
  imports: [Icon],
  template: `
    <button
      type="button"
      class="icon-button"
      [attr.aria-label]="labels()['chats'] + ', ' + nameOf(member().name)"
      (click)="opener.startChat(member(), loading())"
    >
      <app-icon [icon]="chatbubbleOutline" aria-hidden="true" />
    </button>
  `,
  styles: `
    /* The drawing, not its target, ends where the row's texts would. */
    .icon-button {
      margin-inline-end: -10px;
      color: var(--accent);
      font-size: 24px;
    }
  `,
})
export class ChatButton {
  /**
   * Typed with just the fields that startChat asks for, so a smaller record than a full
   * MemberSummary fits here as well.
   */
  readonly member = input.required<Pick<MemberSummary, 'id' | 'name' | 'profile_image'>>();
  /** What the page says while the chat is on its way. */
  readonly loading = input.required<string>();

  protected readonly nameOf = personName();
  protected readonly opener = inject(ChatOpener);
  protected readonly labels = inject(LanguagesProvider).section('CHATLIST');
  protected readonly chatbubbleOutline = chatbubbleOutline;
}
