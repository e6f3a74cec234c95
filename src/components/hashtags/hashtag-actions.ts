import { inject, Injectable } from '@angular/core';
import { CardApi } from '../../providers/api/card-api';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { GlobalStore } from '../../providers/global-store';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import type { FeedItem } from '../../records/card';
import type { Id } from '../../records/common';
import type { HashtagEntry, TagGroup } from '../../records/hashtags';

/** In what the pages differ on which a tag can be followed. */
export interface FollowWay {
  /** A tag without a category goes into this group first, or the member is asked, or it stays without. */
  uncategorised: TagGroup | 'ask' | 'as-it-is';
  /** The number of followers changes with the button. */
  counts: boolean;
  /** The page says that it was done. */
  told: boolean;
  /** Whose words tell a refusal; with 'label-or-server' the page's own for following, the server's for unfollowing. */
  refused: 'label' | 'server' | 'label-or-server';
  /** Lists that depend on the member's tags read themselves afresh. */
  marks: boolean;
  /** The zone on whose page it happens. */
  zone?: Id;
}

const AT_TOP = { position: 'top' } as const;
const QUIET: FollowWay = { uncategorised: 'as-it-is', counts: false, told: false, refused: 'server', marks: true };

/** `uncategorised` is the group that the tab shows. */
export const ON_TAGS_TAB = (group: TagGroup): FollowWay => ({
  ...QUIET,
  uncategorised: group,
  refused: 'label-or-server',
});
export const ON_FOLLOW_PAGE: FollowWay = { ...QUIET, counts: true };
export const ON_TAGS_OF_CARD: FollowWay = { ...QUIET, uncategorised: 'ask', counts: true };
/** The feed keeps its place behind related cards. */
export const ON_RELATED_CARDS: FollowWay = { ...QUIET, told: true, refused: 'label', marks: false };
export const ON_FILTER_STRIP: FollowWay = { ...QUIET, told: true, refused: 'label' };
export const IN_ZONE = (zone: Id): FollowWay => ({ ...QUIET, zone });

/** What a page says about following, in its own words. */
export interface FollowTexts {
  added?: string;
  removed?: string;
  failed?: string;
}

/** Whatever shows the tag. */
export interface TagEntries {
  change(name: string, change: <T extends HashtagEntry>(entry: T) => T): void;
}

/** What a tap on a tag does, whatever page it stands on. */
@Injectable({ providedIn: 'root' })
export class HashtagActions {
  private readonly api = inject(HashtagApi);
  private readonly cards = inject(CardApi);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(Overlays);
  private readonly store = inject(GlobalStore);
  private readonly underWay = new Set<string>();

  /**
   * Follows or unfollows a tag. It looks so at once, and as before when that is refused. A tag on its way takes no second tap.
   */
  async toggle(list: TagEntries, entry: HashtagEntry, way: FollowWay, texts: FollowTexts = {}): Promise<void> {
    const { name, hashtag_group_type } = entry.hashtag;
    if (this.underWay.has(name)) return;
    this.underWay.add(name);
    try {
      const { uncategorised } = way;
      const asksFirst = !entry.is_following && !hashtag_group_type && uncategorised !== 'as-it-is';
      if (asksFirst && !(await this.categorise(entry, uncategorised))) return;
      await this.follow(list, entry, way, texts);
    } finally {
      this.underWay.delete(name);
    }
  }

  /** All cards with a tag, asked for under the page's own words; nothing when they didn't come. */
  async cardsOf(tag: string, loading: string): Promise<FeedItem[] | null> {
    try {
      return await this.overlays.during(loading, () => this.cards.byTag(tag));
    } catch {
      return null;
    }
  }

  private async follow(list: TagEntries, entry: HashtagEntry, way: FollowWay, texts: FollowTexts): Promise<void> {
    const { name } = entry.hashtag;
    const follows = !entry.is_following;
    const takeBack = show(list, name, follows, way.counts);
    try {
      await (follows ? this.api.follow([name], way.zone) : this.api.unfollow(name));
    } catch (error) {
      takeBack();
      const isOwnText = way.refused === 'label' || (way.refused === 'label-or-server' && follows);
      if (isOwnText && texts.failed) void this.overlays.toast(texts.failed, AT_TOP);
      else void this.overlays.toastFailure(error, { ...AT_TOP, fallback: texts.failed });
      return;
    }
    if (way.marks) this.store.tagChanges.update(count => count + 1);
    const done = follows ? texts.added : texts.removed;
    if (way.told && done) void this.overlays.toast(done, AT_TOP);
  }

  /** False when the tag stays without a category, and so can't be followed yet. */
  private async categorise(tag: HashtagEntry, into: TagGroup | 'ask'): Promise<boolean> {
    if (into === 'ask') return (await this.navigation.popover('PopupTagWhichInterestAreaPage', { tag })) === 'open';
    try {
      await this.api.categorise([{ name: tag.hashtag.name, type: into }]);
      return true;
    } catch {
      return false;
    }
  }
}

/** Shows the tag as followed or not, and returns how to take exactly this back: a list read since then stays. */
function show(list: TagEntries, name: string, follows: boolean, counts: boolean): () => void {
  const before = new Map<HashtagEntry, HashtagEntry>();
  list.change(name, entry => {
    const { hashtag } = entry;
    const followers_count = hashtag.followers_count + (follows ? 1 : -1);
    const shown = { ...entry, is_following: follows, hashtag: counts ? { ...hashtag, followers_count } : hashtag };
    before.set(shown, entry);
    return shown;
  });
  return () => list.change(name, entry => (before.get(entry) as typeof entry | undefined) ?? entry);
}
