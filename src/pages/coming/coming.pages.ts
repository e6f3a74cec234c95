import { Component, input } from '@angular/core';
import type { TagFilter } from '../../components/hashtags/tag-filter';
import { ComingPage } from '../../components/layout/coming-page';
import { closing, type Needed } from '../../providers/navigation';
import type { HashtagEntry, TagCount } from '../../records/hashtags';

@Component({
  selector: 'page-follow-hash-tags',
  imports: [ComingPage],
  template: `<coming-page title="#Tags" text="The #tags that you follow will stand here." />`,
})
export class FollowHashTagsPage {
  /** The list to begin with. */
  readonly tagsSegment = input<'work' | 'life'>('work');
  /** Shows the tags handed over, from which one may be picked, and not all that the member follows. */
  readonly isExpand = input(false);
  readonly editTag = input(false);
  readonly workTags = input<readonly TagCount[]>([]);
  readonly lifeTags = input<readonly TagCount[]>([]);
  readonly close = closing<TagFilter>();
}

@Component({
  selector: 'page-popup-tag-which-interest-area',
  template: `<p class="popover-title">You will put this #tag into a category here.</p>`,
})
export class PopupTagWhichInterestAreaPage {
  readonly tag: Needed<HashtagEntry> = input.required();
  readonly close = closing<'open' | 'close'>();
}
