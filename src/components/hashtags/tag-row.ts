import { Component, computed, input, output } from '@angular/core';
import { chevronForward } from 'ionicons/icons';
import type { HashtagEntry } from '../../records/hashtags';
import type { SharedLabels } from '../../text/labels';
import { Icon } from '../layout/icon';

/** A tag in a list: a tap on its name leads to its cards, the button at the end follows it. */
@Component({
  selector: 'tag-row',
  imports: [Icon],
  templateUrl: './tag-row.html',
  styleUrl: './tag-row.css',
})
export class TagRow {
  readonly tag = input.required<HashtagEntry>();
  readonly labels = input.required<SharedLabels<'FOLLOWHASHTAGS' | 'TAGSUSED'>>();
  /** Beside a longer name, a second arrow stands for the words. */
  readonly longest = input.required<number>();
  /** A tag without cards has the same mark as the others. */
  readonly marksAll = input(false);
  readonly opened = output();
  readonly followed = output();

  protected readonly name = computed(() => this.tag().hashtag.name);
  protected readonly hasCards = computed(() => this.tag().hashtag.stories_count > 0);
  protected readonly chevronForward = chevronForward;
}
