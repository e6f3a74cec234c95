/*
 * Switches the head of a chat between two states, driven by the selection that ChatPage shares
 * with the rest of the chat. With nothing being marked it shows the name and picture and reports
 * taps through an output, leaving it to the parent what opens. While messages are marked it offers
 * copying and deleting, and both take the marked messages out of that selection before they act.
 * Deleting goes through the page's current room, after a question to the member.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { copyOutline, trashOutline } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import { Overlays } from '../../providers/overlays';
import { Icon } from '../layout/icon';
import { PageHeader } from '../layout/page-header';
import { PersonPicture } from '../layout/person-picture';
import { copying } from '../writing/copying';
import { ChatPage } from './chat-page';

/** With whom the member talks; while messages are marked, what can be done with them. */
@Component({
  selector: 'chat-bar',
  imports: [Icon, PageHeader, PersonPicture],
  template: `
    @if (page.selection.isOn()) {
      <page-header>
        @if (words()) {
          <button type="button" class="action" (click)="copy()">
            <app-icon [icon]="icons.copyOutline" aria-hidden="true" /> {{ page.labels()['copy'] }}
          </button>
        }
        <button type="button" class="action delete" (click)="deleteMsgs()">
          <app-icon [icon]="icons.trashOutline" aria-hidden="true" /> {{ page.labels()['delete'] }}
        </button>
      </page-header>
    } @else {
      <page-header [title]="name()" [titleCase]="true" [titleTap]="page.variant.titleOpens ? open : undefined">
        @if (picture() || page.variant.noPicture === 'placeholder') {
          <button
            start
            type="button"
            class="icon-button"
            [attr.aria-label]="name() || names().picture"
            (click)="open()"
          >
            <person-picture [picture]="{ url: picture() }" [size]="28" />
          </button>
        }
      </page-header>
    }
  `,
  styles: `
    .action {
      display: flex;
      align-items: center;
      gap: 8px;
      min-height: 44px;
      padding: 0 10px;
      font: 600 15px / 24px var(--font);
    }
    .delete {
      color: var(--danger);
    }
  `,
})
export class ChatBar {
  readonly name = input.required<string>();
  readonly picture = input.required<string>();
  readonly opened = output();

  protected readonly page = inject(ChatPage);
  protected readonly names = controlNames();
  private readonly copying = copying();
  private readonly overlays = inject(Overlays);
  protected readonly icons = { copyOutline, trashOutline };
  /** Of several messages, the oldest one with words is copied. */
  protected readonly words = computed(
    () => this.page.selection.messages().find(({ message }) => message.trim())?.message,
  );

  /**
   * An arrow function, because the template hands it to the header as a value and it must keep its
   * `this` when called from there.
   */
  protected readonly open = () => this.opened.emit();

  protected copy(): Promise<void> {
    // The words are computed from the selection, so they are read before take() is called on it.
    const words = this.words() ?? '';
    this.page.selection.take();
    return this.copying(words, this.page.labels()['message_copied']);
  }

  protected async deleteMsgs(): Promise<void> {
    const labels = this.page.labels();
    const { sureToDelete, onlyOwn } = this.page.variant;
    const [title, cancel] = [labels['alert'], labels['cancel']];
    const sure = { title, message: labels[sureToDelete], buttons: { cancel, delete: labels['delete'] } };
    // Any answer but 'delete', a dismissal included, ends here before take(), so the marks are
    // left as they were.
    if ((await this.overlays.ask(sure)) !== 'delete') return;
    const room = this.page.room();
    const marked = this.page.selection.take();
    // Messages of others can be marked too, but just the member's own ids go to the room for
    // removal.
    const own = marked.filter(message => room.isMine(message));
    // Not awaited here, so the removal starts while the alert is still open. With three marked and
    // two own, 2 < 3 raises the alert and two ids are removed; with three own, `told` is false and
    // no alert appears.
    const told =
      own.length < marked.length &&
      this.overlays.ask({ title, message: labels[onlyOwn], buttons: { cancel, ok: labels['OK'] } });
    // With no message of one's own there is nothing to send; the alert has already said why.
    if (!own.length) return;
    try {
      // What came of it would lie over the alert.
      const words = await room.remove(own.map(({ id }) => id)).finally(() => told);
      // Comes after the alert has closed, since the finally above waits for it. A failed removal
      // waits in the same way before its toast.
      await this.overlays.toast(words, { duration: 1000 });
    } catch (error) {
      await this.overlays.toastFailure(error);
    }
  }
}
