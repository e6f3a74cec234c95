import { Component, input, output } from '@angular/core';
import type { HashtagEntry } from '../../records/hashtags';
import { LongPress } from '../layout/long-press';

/** Tags to follow and unfollow with a tap: the filled ones are followed. */
@Component({
  selector: 'tag-chips',
  imports: [LongPress],
  host: { class: 'chips' },
  template: `
    @for (tag of tags(); track tag.hashtag.name) {
      <button
        type="button"
        class="chip"
        dir="auto"
        [attr.aria-pressed]="tag.is_following"
        (click)="tapped.emit(tag)"
        (longPress)="held.emit(tag)"
      >
        #{{ tag.hashtag.name }}
      </button>
    }
    <ng-content />
  `,
  styles: `
    /* A finger that rests on a tag selects no text. */
    button {
      -webkit-touch-callout: none;
      user-select: none;
    }
  `,
})
export class TagChips {
  readonly tags = input.required<readonly HashtagEntry[]>();
  readonly tapped = output<HashtagEntry>();
  /** A page that does nothing else with a tag that is held takes it for a tap. */
  readonly held = output<HashtagEntry>();
}
