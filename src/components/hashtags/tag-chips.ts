import { Component, inject, input, output } from '@angular/core';
import { LanguagesProvider } from '../../providers/languages';
import type { HashtagEntry, ZoneHashtag } from '../../records/hashtags';
import { LongPress } from '../layout/long-press';

/** Tags to follow and unfollow with a tap: the filled ones are followed. */
@Component({
  selector: 'tag-chips',
  imports: [LongPress],
  host: { class: 'chips' },
  template: `
    @for (tag of tags(); track tag.hashtag.name) {
      <button
        #chip
        type="button"
        class="chip"
        [attr.aria-pressed]="tag.is_following"
        (click)="tapped.emit(tag)"
        (longPress)="hold(tag, chip)"
      >
        <span dir="auto">#{{ tag.hashtag.name }}</span>
        @if (tag.new && !tag.is_following) {
          <span class="badge">{{ labels()['new'] }}</span>
        }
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
    /* The badge reaches over the edge. Only the name, which members write, is cut. */
    .chip {
      overflow: visible;
      clip-path: none;
    }
    .badge {
      position: absolute;
      top: -11px;
      inset-inline-end: -8px;
      box-shadow: 0 0 0 2px var(--card);
    }
  `,
})
export class TagChips {
  /** Those of a zone may be new. */
  readonly tags = input.required<readonly (HashtagEntry & Partial<ZoneHashtag>)[]>();
  readonly tapped = output<HashtagEntry>();
  /** A page that does nothing else with a tag that is held takes it for a tap. */
  readonly held = output<HashtagEntry>();

  protected readonly labels = inject(LanguagesProvider).section('ZONETIMELINE');

  /** Whatever opens now gives the focus back when it closes: to this tag, not to what was tapped last, maybe far away. */
  protected hold(tag: HashtagEntry, chip: HTMLElement): void {
    chip.focus({ preventScroll: true });
    this.held.emit(tag);
  }
}
