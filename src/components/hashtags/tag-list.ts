import { computed, signal } from '@angular/core';
import { messageOf } from '../../providers/api/api';
import { SearchedList } from '../../providers/searched-list';
import type { HashtagEntry, TagSearchResult } from '../../records/hashtags';

/**
 * One list of tags, page by page. Each page keeps its own lists: a tag that the member follows in one of them looks as before in
 * the others until those are read again.
 */
export class TagList extends SearchedList<TagSearchResult> {
  private readonly failed = signal<string | null>(null);

  constructor(load: (text: string, page: number) => Promise<TagSearchResult>) {
    super(async (text, page) => {
      const found = await load(text, page);
      return found.hashtags.length ? [found] : [];
    });
  }

  readonly tags = computed<readonly HashtagEntry[]>(() => this.items().flatMap(({ hashtags }) => hashtags));
  /** Of all pages, also those that haven't come. */
  readonly count = computed(() => this.items()[0]?.total_count ?? 0);
  /** What the server said when it refused the first page, "" when it said nothing; null when the list has come. */
  readonly failure = this.failed.asReadonly();

  override async first(): Promise<boolean> {
    try {
      const isListed = await super.first();
      if (isListed) this.failed.set(null);
      return isListed;
    } catch (error) {
      this.failed.set(messageOf(error));
      throw error;
    }
  }

  change(name: string, change: (entry: HashtagEntry) => HashtagEntry): void {
    const isMeant = ({ hashtag }: HashtagEntry) => hashtag.name === name;
    const changed = (page: TagSearchResult) => ({
      ...page,
      hashtags: page.hashtags.map(entry => (isMeant(entry) ? change(entry) : entry)),
    });
    // The other pages stay the same objects, and aren't drawn again.
    this.update(pages => pages.map(page => (page.hashtags.some(isMeant) ? changed(page) : page)));
  }
}
