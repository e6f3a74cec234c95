/*
 * Shows the message that a chat replies to: its sender's name, its text, its first attachment as a
 * picture and the time it was sent. Everything comes from the one required input: the quote is
 * computed from the chat and the time from the quote, so a new chat value renews all of it.
 * Nothing is handed back; the one button just closes the popup.
 */
import { Component, computed, input } from '@angular/core';
import { closeOutline } from 'ionicons/icons';
import { CardText } from '../../components/writing/card-text';
import { Icon } from '../../components/layout/icon';
import { StandIn } from '../../components/layout/stand-in';
import { platformName } from '../../device/platform';
import { controlNames } from '../../providers/control-names';
import { closing, type Needed } from '../../providers/navigation';
import { personName } from '../../providers/persons';
import type { ChatMessage } from '../../records/chats';
import { quotedTime } from '../../text/short-time';

/** The message that another one quotes, on its own. */
@Component({
  selector: 'page-popup-parent-msg',
  imports: [CardText, Icon, StandIn],
  template: `
    <button type="button" class="icon-button" [attr.aria-label]="names().close" (click)="close()">
      <app-icon [icon]="closeOutline" aria-hidden="true" />
    </button>
    @if (quoted(); as quoted) {
      <div class="quoted">
        <div>
          <h2 dir="auto">{{ nameOf(quoted.from.name) }}</h2>
          <card-text [text]="quoted.message" [taps]="false" [breaks]="true" [firstLinkOnly]="true" />
        </div>
        @if (quoted.attachments[0]?.url; as picture) {
          <img [src]="picture" standIn="assets/images/add_pic.svg" alt="" />
        }
      </div>
      <small class="second">{{ time() }}</small>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      justify-items: end;
      padding: 4px 4px 12px;
    }
    .quoted {
      display: grid;
      grid-template-columns: minmax(0, 2fr) minmax(0, 1fr);
      gap: 12px;
      justify-self: stretch;
      overflow-wrap: anywhere;
      padding: 0 16px;
    }
    h2 {
      color: var(--quoted);
      text-transform: capitalize;
    }
    img {
      width: 100%;
      aspect-ratio: 1;
      border-radius: var(--radius-field);
      background: var(--line);
    }
    small {
      padding: 8px 16px 0;
    }
  `,
})
export class PopupParentMsgPage {
  readonly chat: Needed<ChatMessage> = input.required();

  readonly close = closing();
  protected readonly nameOf = personName();
  protected readonly names = controlNames();
  protected readonly closeOutline = closeOutline;
  /**
   * Null or undefined when the chat replies to nothing. The template then leaves out the whole
   * block, and only the close button remains.
   */
  protected readonly quoted = computed(() => this.chat().in_reply_to);
  /**
   * The template reads this only inside the block for a quote, and a computed runs only when read.
   * The empty string thus serves the type and never reaches the screen. The second argument is
   * true on iOS alone.
   */
  protected readonly time = computed(() => quotedTime(this.quoted()?.sent_at ?? '', platformName() === 'ios'));
}
