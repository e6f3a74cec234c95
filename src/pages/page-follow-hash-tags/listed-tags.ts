import { computed, signal } from '@angular/core';
import type { TagEntries } from '../../components/hashtags/hashtag-actions';
import type { HashtagEntry, TagGroup } from '../../records/hashtags';

/** The tags of work, or those of life, with what the member changes about them. */
export class ListedTags implements TagEntries {
  private readonly stored = signal<readonly HashtagEntry[]>([]);
  private readonly followed = signal(0);
  private readonly isTurned = signal(false);

  readonly count = this.followed.asReadonly();
  readonly tags = computed(() => (this.isTurned() ? this.stored().toReversed() : this.stored()));

  take(tags: readonly HashtagEntry[]): void {
    this.stored.set(tags);
    this.followed.set(tags.filter(({ is_following }) => is_following).length);
    this.restoreOrder();
  }

  change(name: string, change: <T extends HashtagEntry>(entry: T) => T): void {
    for (const entry of this.stored().filter(({ hashtag }) => hashtag.name === name)) {
      const changed = change(entry);
      this.stored.update(tags => tags.map(tag => (tag === entry ? changed : tag)));
      this.followed.update(count => count + Number(changed.is_following) - Number(entry.is_following));
    }
  }

  /** Adds a new tag, which stands first for the moment; one that is listed keeps its entry. Returns how to take it back. */
  add(name: string, group: TagGroup): () => void {
    const hashtag = { name, hashtag_group_type: group, followers_count: 1, stories_count: 0 };
    const listed = this.stored().find(entry => entry.hashtag.name === name);
    const added = { hashtag, ...listed, is_following: true };
    this.stored.update(tags => (listed ? tags.map(tag => (tag === listed ? added : tag)) : [...tags, added]));
    this.followed.update(count => count + 1);
    this.isTurned.set(true);
    return () => {
      this.stored.update(tags => tags.flatMap(tag => (tag === added ? (listed ?? []) : tag)));
      this.followed.update(count => count - 1);
    };
  }

  restoreOrder(): void {
    this.isTurned.set(false);
  }
}
