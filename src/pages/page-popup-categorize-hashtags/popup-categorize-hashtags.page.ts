/*
 * Lets the member mark each offered tag as work, life or both, and sends the marks in one request.
 * Taps change a map from tag to categories, which the template reads back to show what is marked.
 * The final step turns that map into entries for the server and closes the popup once the request
 * has succeeded. After a failure the popup stays open with its marks, so the member can try again.
 */
import { Component, inject, input, signal } from '@angular/core';
import { closing } from '../../providers/navigation';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { LanguagesProvider } from '../../providers/languages';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import type { HashtagEntry } from '../../records/hashtags';

type Category = 'work' | 'life';

/**
 * A tag of 13 characters still counts as short, one of 14 as long.
 */
const LONGEST_BESIDE = 13;

/** Offers to file new #tags under work, life or both. Nothing is sent before DONE. */
@Component({
  selector: 'page-popup-categorize-hashtags',
  templateUrl: './popup-categorize-hashtags.page.html',
  styleUrl: './popup-categorize-hashtags.page.css',
})
export class PopupCategorizeHashtagsPage {
  readonly tags_list = input<readonly HashtagEntry[]>([]);
  /** The page of followed tags opened it and wants to hear of it. */
  readonly is_follow_tags = input(false);

  readonly close = closing<'close' | 'done' | { type: 'done'; is_follow_tags: true }>();
  private readonly api = inject(HashtagApi);
  private readonly overlays = inject(Overlays);
  protected readonly labels = inject(LanguagesProvider).section('CATEGORIZEHASHTAGS');
  protected readonly categories = ['work', 'life'] as const;
  /** By tag, in the order of the first marks. */
  private readonly marks = signal<ReadonlyMap<string, readonly Category[]>>(new Map());

  protected isLong(tag: string): boolean {
    return tag.length > LONGEST_BESIDE;
  }

  protected isMarked(tag: string, category: Category): boolean {
    return !!this.marks().get(tag)?.includes(category);
  }

  protected categorySelection(tag: string, category: Category): void {
    const marked = this.marks().get(tag) ?? [];
    // A second tap on the same category takes its mark away. The tag then stays in the map with an
    // empty list.
    const changed = marked.includes(category) ? marked.filter(other => other !== category) : [...marked, category];
    // The signal notices a change by identity, so the map is copied rather than altered in place.
    this.marks.update(marks => new Map(marks).set(tag, changed));
  }

  protected readonly categorizationDone = once(async () => {
    try {
      // Marks of a: work, b: work and life, c: none are sent as a 'work' and b 'both'; c is
      // dropped, since its list is empty.
      await this.api.categorise(
        [...this.marks()]
          .filter(([, marked]) => marked.length)
          .map(([name, marked]) => ({ name, type: marked.length > 1 ? 'both' : marked[0] })),
      );
      await this.close(this.is_follow_tags() ? { type: 'done', is_follow_tags: true } : 'done');
    } catch (error) {
      await this.overlays.toastFailure(error);
    }
  });
}
