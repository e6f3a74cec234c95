import { computed } from '@angular/core';
import { SearchedList } from '../../providers/searched-list';
import type { HashtagEntry, TagSearchResult } from '../../records/hashtags';

/**
 * One list of tags, page by page. Each page keeps its own lists: a tag that the member follows in one of them looks as before in
 * the others until those are read again.
 */
export class TagList extends SearchedList<TagSearchResult> {
  constructor(load: (text: string, page: number) => Promise<TagSearchResult>) {
    super(async (text, page) => {
      const found = await load(text, page);
      return found.hashtags.length ? [found] : [];
    });
  }

  readonly tags = computed<readonly HashtagEntry[]>(() => this.items().flatMap(({ hashtags }) => hashtags));
  /** Of all pages, also those that haven't come. */
  readonly count = computed(() => this.items()[0]?.total_count ?? 0);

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
