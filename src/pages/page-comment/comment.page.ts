/*
 * Shows the comments under one card on top of the shared thread page. The card's id, given by the
 * opener, picks the thread and is handed to the base class through cardId; deleting and refreshing
 * are inherited. Starting has a fixed order, because the comment store must know the card before
 * the base class begins.
 */
import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LongPress } from '../../components/layout/long-press';
import { PageHeader } from '../../components/layout/page-header';
import { PersonPicture } from '../../components/layout/person-picture';
import { TypedLink } from '../../components/writing/typed-link';
import { CommentStore } from '../../components/thread/comment-store';
import type { Entry } from '../../components/writing/entries';
import { ThreadComposer } from '../../components/writing/thread-composer';
import { ThreadEntry } from '../../components/thread/thread-entry';
import { ThreadPage } from '../../components/thread/thread-page';
import { LanguagesProvider } from '../../providers/languages';
import type { Needed } from '../../providers/navigation';
import { personName, personPicture } from '../../providers/persons';
import type { Comment, Reply } from '../../records/comments';
import type { Id } from '../../records/common';
import { scrollCommentDesp } from '../../text/attachment-line';
import { desChange } from '../../text/mentions';
import type { PageHooks } from '../page-hooks';

/** Everything that is said under a card, with the first replies to each comment. */
@Component({
  selector: 'page-comment',
  imports: [IonContent, LongPress, PageHeader, PersonPicture, ThreadComposer, ThreadEntry],
  providers: [TypedLink],
  templateUrl: './comment.page.html',
  styleUrls: ['../../components/thread/thread-page.css', './comment.page.css'],
})
export class CommentPage extends ThreadPage<Comment> implements OnInit, PageHooks {
  readonly id: Needed<Id> = input.required();

  private readonly comments = inject(CommentStore);

  protected readonly nameOf = personName();
  protected readonly pictureOf = personPicture();
  protected readonly labels = inject(LanguagesProvider).section('COMMENTS');
  /**
   * Computed, so it follows the id as well as the signals that the lookup reads.
   */
  protected readonly thread = computed(() => this.threads.underCard(this.id()));
  /**
   * Empty until the card is there.
   */
  protected readonly title = computed(() => desChange(this.card()?.title ?? ''));

  protected override cardId(): string {
    return this.id();
  }

  override ngOnInit(): void {
    // Both this and the flag come before the base class's own start, which may already rely on
    // them.
    this.comments.begin(this.id());
    this.store.cardInteracted.set(false);
    super.ngOnInit();
  }

  /**
   * The attachment's text goes first, and the description stands in when there is none. An
   * attachment text that is empty still counts, since ?? replaces just null and undefined.
   */
  protected line(reply: Reply): string {
    return scrollCommentDesp(reply)?.text ?? desChange(reply.description);
  }

  protected replies(comment: Entry<Comment>): void {
    // The replies page needs the comment and its card, as the comment's id alone doesn't name the
    // card.
    void this.navigation.push('RepliesPage', { id: comment.id, story_id: this.id() });
  }

  protected async remove(comment: Entry<Comment>): Promise<void> {
    // Refreshes only after a confirmed deletion, and without making the caller wait for it.
    if (await this.delete(this.thread(), comment)) void this.refresh();
  }
}
