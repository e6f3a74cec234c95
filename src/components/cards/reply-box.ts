import { afterNextRender, Component, computed, ElementRef, EnvironmentInjector, inject, input } from '@angular/core';
import { once } from '../../providers/once';
import { cardMethod, type FeedItem } from '../../records/card';
import type { Draft } from '../../text/mentions';
import { focusNext } from '../layout/focus-next';
import { AttachmentPicker } from '../media/attachment-picker';
import { PickedMediaStrip } from '../media/picked-media-strip';
import { TypedLink } from '../writing/typed-link';
import { TypedLinkBox } from '../writing/typed-link-box';
import { WritingRow } from '../writing/writing-row';
import { CardPage } from './card-page';
import { Replies } from './replies';

/** Where members answer right under a card. On a rating card its text goes along with the rating. */
@Component({
  selector: 'reply-box',
  imports: [PickedMediaStrip, TypedLinkBox, WritingRow],
  templateUrl: './reply-box.html',
  styleUrl: './reply-box.css',
})
export class ReplyBox {
  readonly item = input.required<FeedItem>();

  protected readonly page = inject(CardPage);
  private readonly focusNext = focusNext();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** The box itself may be gone before what it waits for has come. */
  private readonly injector = inject(EnvironmentInjector);
  private readonly picker = inject(AttachmentPicker);
  private readonly typedLink = inject(TypedLink);
  private readonly replies = inject(Replies);
  private readonly label = this.page.label;

  protected readonly view = computed(() => this.page.state.of(this.item().feed.id));
  protected readonly isOpen = computed(() => !this.view().reply.isEmpty());
  protected readonly placeholder = computed(() => {
    const method = cardMethod(this.item().feed);
    if (method === 'rate') return this.label('your_feedback');
    return this.label(method === 'poll' ? 'say_something' : 'what_say_you').trim();
  });
  /** A page has many of these boxes. */
  protected readonly name = computed(() => `${this.placeholder()} ${this.item().feed.user.name}`.trim());
  protected readonly people = (query: string) => this.page.people(query);

  protected postCommentChange(draft: Draft): void {
    const { reply } = this.view();
    reply.draft.set(draft);
    void this.keepInSight(this.typedLink.look(() => reply.draft().text));
  }

  protected uploadMedia(event: Event): void {
    void this.keepInSight(this.picker.attach(this.view().reply, event));
  }

  /** A preview or a picture comes above the text, and would push it off the screen while somebody writes. */
  private async keepInSight(above: Promise<unknown>): Promise<void> {
    await above;
    const show = () => {
      if (!this.host.contains(document.activeElement)) return;
      this.host.querySelector('writing-row')?.scrollIntoView({ block: 'nearest' });
    };
    afterNextRender(show, { injector: this.injector });
  }

  protected readonly submitComment = once(async () => {
    if (!this.isOpen()) return;
    // The button goes dead with the empty box.
    this.focusNext(() => this.host.querySelector('textarea'));
    await this.replies.submitComment(this.item());
  });
}
