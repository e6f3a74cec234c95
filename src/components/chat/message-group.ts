/*
 * Draws one group of rows as bubbles and marks those that are selected, found through a quote or
 * being answered. The rows come in ready made, while the marks are read from the shared
 * `ChatPage`, so a selection needs no new rows.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Clock } from '../../providers/clock';
import { messageDay } from '../../text/short-time';
import { ChatBubble } from './chat-bubble';
import { ChatPage } from './chat-page';
import type { Row } from './message-list';

/** Some messages that follow each other, and above the first of each day its name. */
@Component({
  selector: 'message-group',
  imports: [ChatBubble],
  template: `
    @for (row of rows(); track row.message.key ?? row.message.id) {
      @if (row.isNewDay) {
        <h2 class="caps">{{ day(row.message.sent_at) }}</h2>
      }
      @let isMarked = page.selection.ids().has(row.message.id);
      <chat-bubble
        [message]="row.message"
        [isMarked]="isMarked"
        [attr.data-message]="row.message.id"
        [class.picked]="isMarked || page.view.found() === row.message.id"
        [class.answers]="row.message.id && answered() === row.message.id"
      />
    }
  `,
  styles: `
    :host {
      display: block;
      contain-intrinsic-size: auto calc(var(--rows) * 72px);
      /* Here alone: one inside the other, iPhones lose the place. */
      content-visibility: auto;
    }
    h2 {
      padding: 16px 16px 8px;
      text-align: center;
    }
  `,
  host: { '[style.--rows]': 'rows().length' },
})
export class MessageGroup {
  /**
   * Their number also sets the height reserved for a group not yet drawn: 10 rows count as 720px.
   */
  readonly rows = input.required<readonly Row[]>();

  protected readonly page = inject(ChatPage);
  private readonly today = inject(Clock).today;
  /**
   * Undefined without a quote in the box; then no row matches.
   */
  protected readonly answered = computed(() => this.page.room().box.quote()?.id);

  protected day(sent_at: string): string {
    return messageDay(sent_at, this.page.labels(), this.today());
  }
}
