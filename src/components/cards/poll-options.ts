/*
 * Turns a card's options into vote buttons and hands each tap to Votes. Whether the list is opened
 * is kept per card in the page's state, not in this component. The rows are derived from that,
 * from the item and from what resultsOf allows to be seen. When the member opens a list whose
 * record is partial, an effect has the store read the card again, and the remaining answers show
 * once an item without options_count comes in.
 */
import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { CardStore } from '../../providers/card-store';
import { answersInList, type FeedItem, isQuestion } from '../../records/card';
import { isPending } from '../../records/card-changes';
import { desChange } from '../../text/mentions';
import { resultsOf } from './card-blocks';
import { CardPage } from './card-page';
import { SeeMore } from './see-more';
import { Votes } from './votes';

/**
 * What can be voted for. Bars and counts show once the member has voted, and always on own cards. Where a question stands among
 * other cards, most of its many answers wait until the member asks for them.
 */
@Component({
  selector: 'poll-options',
  imports: [SeeMore],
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
    @if (hasMore()) {
      <see-more [open]="isOpen()" (toggled)="open().set(!isOpen())" />
    }
  `,
  styleUrl: './poll-options.css',
})
export class PollOptions {
  readonly item = input.required<FeedItem>();

  protected readonly page = inject(CardPage);
  protected readonly votes = inject(Votes);
  private readonly cards = inject(CardStore);
  /** The member has asked for all answers. */
  protected readonly open = computed(() => this.page.state.of(this.item().feed.id).answersOpen);
  /** Some are missing in the record: a list brings only those that it shows. */
  private readonly isPart = computed(() => !!this.item().feed.options_count);
  /**
   * Stays false while the record is partial, even after the member has asked, so the toggle does
   * not look open before the other answers are there.
   */
  protected readonly isOpen = computed(() => this.open()() && !this.isPart());
  /**
   * What shows while the list is closed. Only a question is shortened, and not when it is the
   * single entry of a list without pages; a poll shows its options in full.
   */
  private readonly first = computed(() => {
    const { feed, user } = this.item();
    const { list } = this.page;
    const isAlone = !list.isPaged() && list.entries().length === 1;
    const options = feed.options ?? [];
    return isQuestion(feed) && !isAlone ? answersInList(options, user.user_responses) : options;
  });
  /**
   * Compares with the closed list and not with the drawn rows, so the toggle remains after opening
   * and the list can be closed again.
   */
  protected readonly hasMore = computed(
    () => this.isPart() || this.first().length < (this.item().feed.options?.length ?? 0),
  );
  protected readonly rows = computed(() => {
    const { feed, user } = this.item();
    const isOpen = resultsOf(this.item(), this.page.ownsResults(feed)) === 'visible';
    const options = feed.options ?? [];
    // The total is never less than the sum of the counts: if votes says 4 while the options add up
    // to 5, an option with all 5 gets 100% and not 125%. The sum includes options that are not
    // drawn, so shares don't jump when the list opens.
    const votes = Math.max(
      feed.votes ?? 0,
      options.reduce((sum, option) => sum + option.response_count, 0),
    );
    // A count of null hides bar and number, whereas 0 is shown. Without votes the share is 0,
    // which avoids a division by zero.
    return (this.isOpen() ? options : this.first()).map(option => ({
      option,
      text: desChange(option.name),
      count: isOpen ? option.response_count : null,
      share: votes && (option.response_count / votes) * 100,
      isChosen: user.user_responses.includes(option.id),
      isPending: isPending(option),
    }));
  });

  constructor() {
    // Depends on the open state and on isPart alone. The item is read untracked, or a fresh record
    // that is still partial would start the next reading by itself.
    effect(() => {
      if (this.open()() && this.isPart()) untracked(() => void this.cards.reread(this.item().feed.id));
    });
  }
}
