import { computed, signal } from '@angular/core';
import { TagList } from '../../components/hashtags/tag-list';
import type { HashtagApi, TagListName } from '../../providers/api/hashtag-api';
import { once } from '../../providers/once';
import type { TagGroup, TagSearchResult } from '../../records/hashtags';

/** What is recommended stands below the followed tags. */
type ShownList = Exclude<TagListName, 'RECOMMENDED'>;

const FIRST = 8;
const RECOMMENDED = 30;
/** The server lists no more at once. */
const MOST = 1000;

/** The tags of work, or those of life, in four lists. */
export class GroupLists {
  private readonly api: HashtagApi;
  private readonly group: TagGroup;
  private readonly lists: Record<TagListName, TagList>;
  private readonly showsAll = signal(false);
  readonly chosen = signal<ShownList>('FOLLOWED');

  constructor(api: HashtagApi, group: TagGroup) {
    this.api = api;
    this.group = group;
    const list = (name: TagListName) => new TagList((text, page) => api.directory(group, name, text, page));
    this.lists = {
      FOLLOWED: list('FOLLOWED'),
      POPULAR: list('POPULAR'),
      NEW: list('NEW'),
      RECOMMENDED: list('RECOMMENDED'),
    };
  }

  readonly list = computed(() => this.lists[this.chosen()]);
  readonly isFollowed = computed(() => this.chosen() === 'FOLLOWED');
  /** Page by page, so that a tap draws one of them again. Of the followed tags only the first few, until the member wants all. */
  readonly pages = computed(() => {
    const pages = this.list()
      .items()
      .map(({ hashtags }) => hashtags);
    return this.isFollowed() && !this.showsAll() ? pages.map(tags => tags.slice(0, FIRST)) : pages;
  });
  /** How many more are followed than show: also of all, once they have been read again, only the first page is there. */
  readonly more = computed(() => {
    const { tags, count } = this.list();
    const isCut = this.isFollowed() && !this.canFold() && tags().length > FIRST;
    return isCut ? count() - (this.showsAll() ? tags().length : FIRST) : 0;
  });
  readonly canFold = computed(() => {
    const { tags, count } = this.list();
    return this.isFollowed() && this.showsAll() && tags().length === Math.min(count(), MOST);
  });
  readonly recommended = computed(() => {
    const list = this.lists.RECOMMENDED;
    return { list, tags: this.isFollowed() ? list.tags().slice(0, RECOMMENDED) : [] };
  });

  /** Shows a list and reads it afresh, whatever was searched in it. */
  choose(list: ShownList): Promise<void> {
    this.chosen.set(list);
    return this.readAll(list);
  }

  readAll(list: ShownList): Promise<void> {
    this.lists[list].search.set('');
    return this.read(list);
  }

  /** Reads the shown list once more. */
  readonly readAgain = () => this.read();

  async read(list = this.chosen()): Promise<void> {
    try {
      const isListed = await this.lists[list].first();
      // What is recommended depends on what is followed.
      if (isListed && list === 'FOLLOWED') await this.lists.RECOMMENDED.first();
    } catch {
      // The list knows why, and keeps what it held.
    }
  }

  /** Brings all followed tags, or all that were found among them. */
  readonly unfold = once(async () => {
    const { FOLLOWED } = this.lists;
    await FOLLOWED.updateWith(this.all(FOLLOWED.foundBy(), FOLLOWED.count()), (_, found) => {
      this.showsAll.set(true);
      return [found];
    });
  });

  /** There may be more than were counted: the member goes on to follow others. */
  private async all(text: string, counted: number): Promise<TagSearchResult> {
    const size = Math.min(counted, MOST);
    const found = await this.api.directory(this.group, 'FOLLOWED', text, 1, size);
    return Math.min(found.total_count, MOST) > size ? this.all(text, found.total_count) : found;
  }

  fold(): void {
    this.showsAll.set(false);
  }
}
