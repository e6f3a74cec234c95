import { inject, Injectable, signal } from '@angular/core';
import { CardApi } from '../../providers/api/card-api';
import { HashtagApi } from '../../providers/api/hashtag-api';
import { GlobalStore } from '../../providers/global-store';
import { MemberState } from '../../providers/member-state';
import { Navigation } from '../../providers/navigation';
import { Overlays } from '../../providers/overlays';
import { ProfileService } from '../../providers/profile';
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
interface FollowTexts {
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
  private readonly profile = inject(ProfileService);
  private readonly store = inject(GlobalStore);
  private readonly accepted = signal(0);
  /** Rises with each tag that was followed or unfollowed, also where the feed is to keep its place. */
  readonly toggled = this.accepted.asReadonly();
  /** What a further tap does to a tag whose request is on its way. */
  private readonly underWay = new Map<string, () => void>();
  private readonly answers = new Set<Promise<void>>();
  /** The tags that were followed or unfollowed since the app has known who the member is. */
  private readonly changed = new Map<string, { follows: boolean; isRead: () => boolean }>();

  constructor() {
    inject(MemberState).onDrop(() => this.changed.clear());
  }

  /** As it was left here last, or as the profile has it that was read since; undefined for a tag that wasn't touched. */
  isFollowed(name: string): boolean | undefined {
    const change = this.changed.get(name);
    const me = this.profile.me();
    if (!me || !change?.isRead()) return change?.follows;
    return [...me.work_tags, ...me.life_tags].some(tag => tag.name === name);
  }

  /**
   * Follows or unfollows a tag. It looks so at once, and as before when that is refused. Of several quick taps the last one
   * counts.
   */
  toggle(list: TagEntries, entry: HashtagEntry, way: FollowWay, texts: FollowTexts = {}): Promise<void> {
    const answer = this.turn(list, entry, way, texts).finally(() => this.answers.delete(answer));
    this.answers.add(answer);
    return answer;
  }

  /** Ends when everything that was tapped so far has been answered; nothing when that is so already. */
  answered(): Promise<unknown> | undefined {
    return this.answers.size ? Promise.allSettled(this.answers) : undefined;
  }

  private async turn(list: TagEntries, entry: HashtagEntry, way: FollowWay, texts: FollowTexts): Promise<void> {
    const { name, hashtag_group_type } = entry.hashtag;
    const again = this.underWay.get(name);
    if (again) return again();
    this.underWay.set(name, () => undefined);
    try {
      const { uncategorised } = way;
      const asksFirst = !entry.is_following && !hashtag_group_type && uncategorised !== 'as-it-is';
      if (asksFirst && !(await this.categorise(entry, uncategorised))) return;
      const tag = new ShownTag(list, entry, way.counts);
      this.underWay.set(name, () => tag.turn());
      tag.turn();
      await this.send(tag, way, texts);
    } finally {
      this.underWay.delete(name);
    }
  }

  /**
   * All cards with a tag, or those of one zone, asked for under the page's own words. Nothing when they don't come: the member is
   * told so.
   */
  async cardsOf(tag: string, loading: string, zone?: Id): Promise<FeedItem[] | null> {
    try {
      return await this.overlays.during(loading, () => this.cards.byTag(tag, zone));
    } catch (error) {
      void this.overlays.toastFailure(error, AT_TOP);
      return null;
    }
  }

  private async send(tag: ShownTag, way: FollowWay, texts: FollowTexts): Promise<void> {
    let follows: boolean;
    do {
      follows = tag.isFollowed;
      try {
        await (follows ? this.api.follow([tag.name], way.zone) : this.api.unfollow(tag.name));
      } catch (error) {
        tag.putBack();
        const isOwnText = way.refused === 'label' || (way.refused === 'label-or-server' && follows);
        if (isOwnText && texts.failed) void this.overlays.toast(texts.failed, AT_TOP);
        else void this.overlays.toastFailure(error, { ...AT_TOP, fallback: texts.failed });
        return;
      }
      tag.keep(follows);
      this.changed.set(tag.name, { follows, isRead: this.profile.readFromNow() });
      this.accepted.update(count => count + 1);
      if (way.marks) this.store.tagChanges.update(count => count + 1);
    } while (tag.isFollowed !== follows);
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

/** A tag in a list while the server is asked about it. A list that was read again meanwhile stays as it came. */
class ShownTag {
  private readonly list: TagEntries;
  private readonly counts: boolean;
  /** As the server knows it. */
  private stored: HashtagEntry;
  private shown: HashtagEntry;

  constructor(list: TagEntries, entry: HashtagEntry, counts: boolean) {
    this.list = list;
    this.counts = counts;
    this.stored = this.shown = entry;
  }

  get name(): string {
    return this.stored.hashtag.name;
  }

  get isFollowed(): boolean {
    return this.shown.is_following;
  }

  turn(): void {
    this.show(this.as(!this.isFollowed));
  }

  keep(is_following: boolean): void {
    this.stored = this.as(is_following);
  }

  putBack(): void {
    this.show(this.stored);
  }

  private as(is_following: boolean): HashtagEntry {
    const { hashtag } = this.stored;
    if (is_following === this.stored.is_following) return this.stored;
    const followers_count = hashtag.followers_count + (is_following ? 1 : -1);
    return { ...this.stored, is_following, hashtag: this.counts ? { ...hashtag, followers_count } : hashtag };
  }

  private show(next: HashtagEntry): void {
    const before = this.shown;
    this.shown = next;
    this.list.change(this.name, entry => (entry === before ? (next as typeof entry) : entry));
  }
}
