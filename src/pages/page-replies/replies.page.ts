/*
 * Shows a comment and the replies to it, both taken from the shared threads. `thread` holds the
 * replies, while `comments` is the thread of the whole card, in which the comment itself is found.
 * The page can be entered before that card's thread is loaded, so `open` and `look` first check
 * for the comment and fetch it if needed, then go on with what `ThreadPage` does.
 */
import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/layout/page-header';
import { TypedLink } from '../../components/writing/typed-link';
import type { Entry } from '../../components/writing/entries';
import { ThreadComposer } from '../../components/writing/thread-composer';
import { ThreadEntry } from '../../components/thread/thread-entry';
import { ThreadPage } from '../../components/thread/thread-page';
import { LanguagesProvider } from '../../providers/languages';
import type { Needed } from '../../providers/navigation';
import type { Reply } from '../../records/comments';
import type { Id } from '../../records/common';
import type { PageHooks } from '../page-hooks';

/** One comment with all replies to it. */
@Component({
  selector: 'page-replies',
  imports: [IonContent, PageHeader, ThreadComposer, ThreadEntry],
  providers: [TypedLink],
  templateUrl: './replies.page.html',
  styleUrl: '../../components/thread/thread-page.css',
  styles: `
    .reply {
      padding-inline-start: 32px;
    }
  `,
})
export class RepliesPage extends ThreadPage<Reply> implements OnInit, PageHooks {
  readonly id: Needed<Id> = input.required();
  readonly story_id: Needed<Id> = input.required();
  protected override readonly mostCandidates = 10;

  protected readonly comments = computed(() => this.threads.underCard(this.story_id()));
  protected readonly labels = inject(LanguagesProvider).section('REPLIES');
  protected readonly thread = computed(() => this.threads.underComment(this.story_id(), this.id()));
  /**
   * The lookup returns a signal, and the second pair of brackets reads it, so this follows both
   * ids and the comment itself.
   */
  protected readonly comment = computed(() => this.threads.comment(this.story_id(), this.id())());

  protected override cardId(): string {
    // The card is `story_id`; `id` is the comment's.
    return this.story_id();
  }

  /** The comment itself may have to come first. */
  protected override async open(): Promise<void> {
    // Awaited, so the replies are opened only after the comments. If this load fails, the error
    // goes to the caller and the replies aren't opened.
    if (!this.comment()) await this.comments().open();
    await super.open();
  }

  protected override look(): Promise<void> {
    // A comment that is still absent, for example after a failed opening, leads to the full
    // opening again instead of a mere look.
    return this.comment() ? super.look() : this.open();
  }

  protected async remove(reply: Entry): Promise<void> {
    // Refreshes only after a deletion that reports success, and doesn't wait for the refresh to
    // end.
    if (await this.delete(this.thread(), reply)) void this.refresh();
  }
}
