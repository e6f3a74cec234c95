import { Component, computed, inject, input, model, output } from '@angular/core';
import { closeOutline } from 'ionicons/icons';
import { controlNames } from '../../providers/control-names';
import type { HashtagEntry } from '../../records/hashtags';
import { CardPage } from '../cards/card-page';
import { Icon } from '../layout/icon';
import { HashtagActions, ON_FILTER_STRIP, type TagEntries } from './hashtag-actions';

/** Filters that nobody can follow: they name what is shown, not a tag. */
const NO_TAGS = ['NOTIFICATION ALERT', 'Collections'];

/** Stands over a list of cards that shows one tag only: which one, following it, and the way back to all cards. */
@Component({
  selector: 'filter-strip',
  imports: [Icon],
  templateUrl: './filter-strip.html',
  styleUrl: './filter-strip.css',
})
export class FilterStrip {
  readonly tag = input.required<string>();
  /** The member follows the tag. */
  readonly followed = model(false);
  readonly closed = output();

  private readonly actions = inject(HashtagActions);
  protected readonly names = controlNames();
  protected readonly label = inject(CardPage).label;
  protected readonly closeOutline = closeOutline;
  protected readonly canFollow = computed(() => !NO_TAGS.includes(this.tag()));

  protected async toggle(): Promise<void> {
    const hashtag = { name: this.tag(), hashtag_group_type: '', followers_count: 0, stories_count: 0 } as const;
    let shown: HashtagEntry = { hashtag, is_following: this.followed() };
    const change: TagEntries['change'] = (_, change) => {
      shown = change(shown);
      this.followed.set(shown.is_following);
    };
    await this.actions.toggle({ change }, shown, ON_FILTER_STRIP, {
      added: this.label('added_to_profile'),
      removed: this.label('removed_from_profile'),
      failed: this.label('something_went_wrong'),
    });
  }
}
