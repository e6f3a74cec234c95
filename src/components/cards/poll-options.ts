import { Component, computed, inject, input } from '@angular/core';
import type { FeedItem } from '../../records/card';
import { isPending } from '../../records/card-changes';
import { desChange } from '../../text/mentions';
import { resultsOf } from './card-blocks';
import { CardPage } from './card-page';
import { Votes } from './votes';

/** What can be voted for. Bars and counts show once the member has voted, and always on own cards. */
@Component({
  selector: 'poll-options',
  template: `
    @for (row of rows(); track $index) {
      <button
        type="button"
        [class.chosen]="row.isChosen"
        [class.held]="page.state.heldOption()?.option === row.option.id"
        [attr.aria-pressed]="row.isChosen"
        [disabled]="row.isPending"
        (click)="votes.response(item(), row.option)"
      >
        @if (row.count !== null) {
          <i [style.inline-size.%]="row.share"></i>
        }
        <span class="two-lines" dir="auto">{{ row.text }}</span>
        @if (row.count !== null) {
          <strong>{{ row.count }}</strong>
        }
      </button>
    }
  `,
  styleUrl: './poll-options.css',
})
export class PollOptions {
  readonly item = input.required<FeedItem>();

  protected readonly page = inject(CardPage);
  protected readonly votes = inject(Votes);
  protected readonly rows = computed(() => {
    const { feed, user } = this.item();
    const isOpen = resultsOf(this.item(), this.page.ownsResults(feed)) === 'visible';
    const options = feed.options ?? [];
    const votes = options.reduce((sum, option) => sum + option.response_count, 0);
    return options.map(option => ({
      option,
      text: desChange(option.name),
      count: isOpen ? option.response_count : null,
      share: votes && (option.response_count / votes) * 100,
      isChosen: user.user_responses.includes(option.id),
      isPending: isPending(option),
    }));
  });
}
